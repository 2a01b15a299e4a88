import { ref, watch } from 'vue'
import { DAYS_WITH, getRecordedDays } from '@/api/checkIns'
import { alert } from '@/common/alert'
import { today } from '@/kit/serverClock'
import { useLoad } from '@/composables/useLoad'
import { usePageDay } from '@/composables/usePageDay'

const NAMES = { dietAndSport: '饮食运动', mood: '心情', water: '饮水', sleep: '睡眠' }

/**
 * The day that a check-in page works on, for its `DayBar`: the one that it was opened with, else today. That day can be
 * changed; of those to which the user steps then, only today. What `isHeld` is about to be saved keeps its day.
 */
export function useCheckInDay(kind: keyof typeof DAYS_WITH, opened?: string, isHeld?: () => boolean) {
  const time = usePageDay(opened, isHeld)
  const isPast = ref(false)
  // The page may go over to it by itself, from a day that is over.
  watch(time, day => day === today() && (isPast.value = false), { flush: 'sync' })
  const { data: recorded, reload: reloadRecorded } = useLoad(() => getRecordedDays(DAYS_WITH[kind]), {
    everyShow: true,
  })

  function mayChange() {
    if (isPast.value) alert.error(`不可修改过往${NAMES[kind]}打卡！`)
    return !isPast.value
  }

  return { time, isPast, recorded, reloadRecorded, mayChange }
}

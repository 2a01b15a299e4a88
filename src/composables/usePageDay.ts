import { ref } from 'vue'
import { onShow } from '@/kit/pages'
import { clockIsKnown, today } from '@/kit/serverClock'
import { dayOf } from '@/rules/time'

/**
 * The day that a page is about: the one that it was opened with, else today. Who left today's page open overnight means
 * the new day when he comes back, unless the page still holds something of the earlier one.
 */
export function usePageDay(opened?: number | string, isHeld = () => false) {
  let latest = today()
  const day = ref(Number(opened) ? dayOf(Number(opened)) : latest)
  function follow() {
    if (day.value === latest) {
      if (isHeld()) return
      day.value = today()
    }
    latest = today()
  }
  onShow(follow)
  // A day that was asked for isn't today only because the phone's clock is behind.
  void clockIsKnown.then(() => (Number(opened) ? void (latest = today()) : follow()))
  return day
}

/** For a page's address: one that is opened for today is still for today when the phone loads it again tomorrow. */
export const dayQuery = (day: number) => (day === today() ? {} : { time: day })

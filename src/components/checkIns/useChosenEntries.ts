import { watch } from 'vue'
import type { AmountEntry } from '@/api/foods'
import { useDraft } from '@/composables/useDraft'
import { usePageDay } from '@/composables/usePageDay'

/** What is chosen for a day's record, and that day: it is still the same when the phone loads the page again tomorrow. */
export function useChosenEntries(opened?: string) {
  const recordList = useDraft<AmountEntry[]>('recordList', [])
  const chosenFor = useDraft('chosenFor', 0)
  const isHeld = () => recordList.value.length > 0
  const day = usePageDay(isHeld() ? chosenFor.value : opened, isHeld)
  watch(recordList, () => (chosenFor.value = day.value))
  return { recordList, day }
}

import { useDraft } from '@/composables/useDraft'

/**
 * Tells what one page sends, however often it has to ask, from the same bought once more. It outlasts a restart of the
 * app: the answer may have got lost with it.
 */
export function useRequestNo() {
  const request_no = useDraft('requestNo', '')
  request_no.value ||= `${Date.now()}${Math.random().toString().slice(2, 8)}`
  return request_no.value
}

import { call } from '@/common/call'

/** Which entries the server has switched on; only the number 1 shows one. */
export interface EntranceFlags {
  ai_entrance_button?: number
  tongue_diagnosis_entrance_button?: number
  evaluation_entrance_button?: number
  body_circumference_entrance_button?: number
}

export const getEntranceFlags = () =>
  call<{ data?: EntranceFlags }>('GET', '/api/get/entrance/button/display/configuration', undefined, {
    quiet: true,
  }).then(answer => answer.data ?? {})

/** Succeeds when the pick-up order holds the goods that a plan needs. */
export const checkPlanOrder = (order_sn: string) =>
  call('GET', '/api/scale/fat/reduction/plan/check/order', { order_sn }, { quiet: true, isLoading: true })

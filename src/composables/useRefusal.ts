import { alert } from '@/common/alert'
import { isFinal, NOTHING } from '@/common/call'
import { backOrHome } from '@/kit/pages'
import type { ApiResponse } from '@/store/services'
import { useHere } from './useHere'

/**
 * For the load of a page on which nothing is left to do without its data: a dialog says why the server refuses them and
 * leads away. The load goes on until then, or the page behind the dialog would say the same.
 */
export function useRefusal(leave: () => Promise<unknown> = backOrHome) {
  const here = useHere()
  return async (reason: unknown): Promise<never> => {
    if (isFinal(reason)) {
      await here()
      // Without a reason, the number by which customer service finds the call.
      const { error_msg, request_id } = reason as ApiResponse & { request_id?: string }
      await alert.info({ title: '温馨提示', content: error_msg || request_id || NOTHING.error_msg })
      await leave().catch(() => undefined)
    }
    throw reason
  }
}

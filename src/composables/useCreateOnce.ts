import { ref } from 'vue'
import { endFailure } from '@/common/call'
import type { ApiResponse } from '@/store/services'

/**
 * Creates something that must not be there twice, and then leaves the page. Where the next page doesn't open, another
 * try only opens it again. A refusal ends here, since the user has been told of it; `refused` is for who goes on from one.
 */
export function useCreateOnce<Created>(leave: (created: Created) => Promise<unknown>) {
  const isCreating = ref(false)
  let created: Promise<Created> | undefined

  async function create(send: () => Promise<Created>, refused?: (reason: ApiResponse) => unknown) {
    if (isCreating.value) return
    isCreating.value = true
    let result: Created
    try {
      result = await (created ??= send())
    } catch (reason) {
      created = undefined
      isCreating.value = false
      await refused?.(reason as ApiResponse)
      return endFailure(reason)
    }
    try {
      await leave(result)
      // Where the page stays under the next one, what is ordered there later is something else.
      created = undefined
    } catch (reason) {
      endFailure(reason)
    } finally {
      isCreating.value = false
    }
  }
  return { isCreating, create }
}

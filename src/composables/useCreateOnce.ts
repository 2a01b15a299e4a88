import { ref } from 'vue'

/**
 * Creates something that must not be there twice, and then leaves the page. Where the next page doesn't open, another
 * try only opens it again.
 */
export function useCreateOnce<Created>(leave: (created: Created) => Promise<unknown>) {
  const isCreating = ref(false)
  let created: Promise<Created> | undefined

  async function create(send: () => Promise<Created>) {
    if (isCreating.value) return
    isCreating.value = true
    try {
      created ??= send()
      const result = await created.catch(reason => {
        created = undefined
        throw reason
      })
      await leave(result)
      // Where the page stays under the next one, what is ordered there later is something else.
      created = undefined
    } finally {
      isCreating.value = false
    }
  }
  return { isCreating, create }
}

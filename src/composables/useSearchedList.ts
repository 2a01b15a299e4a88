import type { PagedList } from '@/store/services'
import { usePagedList } from './usePagedList'

/**
 * A paged list for what somebody searches or chooses: `reload` takes over the choice as it stands by then. Where that
 * fails the earlier list stays, and its further pages still belong to the earlier choice.
 */
export function useSearchedList<Item, Choice extends object>(
  choice: () => Choice,
  load: (choice: Choice & { page: number }) => Promise<PagedList<Item>>,
) {
  let asked: Choice
  let shown: Choice
  return usePagedList(async page => {
    const wanted = page === 1 ? (asked = choice()) : shown
    const list = await load({ ...wanted, page })
    if (wanted === asked) shown = wanted
    return list
  })
}

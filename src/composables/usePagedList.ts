import { ref, shallowRef, toRaw, type Ref } from 'vue'
import { isForUsers } from '@/common/call'
import { noPage, type PagedList } from '@/store/services'
import { turns } from './turns'
import { keepLoaded, troubleOf, type LoadOptions } from './useLoad'

/** The names under which lists tell their rows apart. */
const IDS = ['id', 'circle_article_id', 'article_id', 'user_id'] as const

/** What a row is known by, if it has an id: a post and an article may have the same number. */
function nameOf(item: unknown) {
  const row = Object(item) as Partial<Record<(typeof IDS)[number] | 'type' | 'created_at', unknown>>
  const id = IDS.find(id => row[id])
  // A person's entries in a ledger are told apart by their time.
  return id && `${row.type} ${id} ${row[id]} ${id === 'user_id' ? row.created_at : ''}`
}

/** A page, alone or with what the server says beside it. */
type Answer<Item, Beside> = PagedList<Item> | { list?: PagedList<Item>; data?: Beside }

function partsOf<Item, Beside>(answer: Answer<Item, Beside> | undefined) {
  const isList = !answer || Array.isArray(answer.data)
  const { list, data } = (isList ? { list: answer } : answer) as { list?: PagedList<Item>; data?: Beside }
  return { list: list ?? noPage<Item>(), data }
}

/** "more": a further page can be asked for; "failed": again, since one didn't come. */
export type ListState = 'more' | 'failed' | 'loading' | 'noMore'

/**
 * A list that the server hands out page by page. `reload` starts again with page 1; `next` brings the next page, or the
 * one that failed. A `LoadMore` under the list asks for it in time. `remove` is for what one deletes. `outdated` items
 * belong to an earlier choice. `data` is what came beside the latest page.
 */
export function usePagedList<Item, Beside = undefined>(
  load: (page: number) => Promise<Answer<Item, Beside> | undefined>,
  options: LoadOptions = {},
) {
  const items = ref([]) as Ref<Item[]>
  const data = shallowRef<Beside>()
  const state = ref<ListState>('loading')
  const error = shallowRef<unknown>()
  const outdated = ref(false)
  const nextTurn = turns()
  let askedPage = 1
  /** The last page that has come, and whether there are more behind it. */
  let lastPage = 0
  let perPage = 1
  let hasMore = true
  /** How many were dropped since: so many of those behind have moved up, onto pages that are here already. */
  let dropped = 0
  let trouble: unknown

  async function fetch(page: number) {
    const isLatest = nextTurn()
    askedPage = page
    state.value = 'loading'
    error.value = trouble = undefined
    const first = Math.max(1, Math.min(page, lastPage + 1 - Math.ceil(dropped / perPage)))
    try {
      const pages = Array.from({ length: page - first + 1 }, (_, place) => load(first + place))
      const answers = (await Promise.all(pages)).map(partsOf<Item, Beside>)
      if (!isLatest()) return
      const isNew = first === 1
      // What has come on top meanwhile has moved earlier rows onto this page.
      const known = new Set(isNew ? [] : toRaw(items.value).map(nameOf))
      const rows = answers
        .flatMap(({ list }) => list.data ?? [])
        .filter(row => row !== null && !(nameOf(row) && known.has(nameOf(row))))
      if (isNew) items.value = rows
      else items.value.push(...rows)
      const { list, data: beside } = answers.at(-1)!
      const { data: latest = [], per_page, next_page_url, ...at } = list
      const { current_page = page, last_page = next_page_url ? Infinity : 0 } = at
      data.value = beside
      lastPage = page
      perPage = per_page || 1
      hasMore = latest.length > 0 && current_page < last_page
      dropped = 0
      // The end of the list is where it was: nobody would ask for more.
      if (!rows.length && hasMore) return void (await fetch(page + 1))
    } catch (reason) {
      const found = troubleOf(reason)
      if (!isLatest()) return
      trouble = found
      if (outdated.value || isForUsers(trouble)) {
        items.value = []
        startAnew()
      }
      if (!items.value.length) error.value = trouble
    }
    outdated.value = false
    if (hasMore) state.value = trouble ? 'failed' : 'more'
    else state.value = 'noMore'
  }

  function startAnew() {
    hasMore = true
    askedPage = 1
    lastPage = 0
  }

  /** Takes out what the server has dropped, too. What is on its way may still hold it: that is asked for anew. */
  function drop(isGone: (item: Item) => boolean) {
    const left = items.value.filter(item => !isGone(item))
    dropped += Math.max(1, items.value.length - left.length)
    items.value = left
    return state.value === 'noMore' ? Promise.resolve() : fetch(askedPage)
  }

  /**
   * Waits until the server has deleted something, then drops it. After a failure the list is read again: it may be gone
   * all the same, by this call or an earlier one whose answer got lost.
   */
  async function remove(sent: Promise<unknown>, isGone: (item: Item) => boolean) {
    try {
      await sent
    } catch (reason) {
      void reload()
      throw reason
    }
    void drop(isGone)
  }

  const reload = () => fetch(1)
  const loading = () => state.value === 'loading'
  const next = () => (hasMore && !loading() ? fetch(lastPage + 1) : Promise.resolve())

  const loadMissing = () => fetch(loading() || trouble ? askedPage : 1)
  keepLoaded(loadMissing, { loading, trouble: () => trouble }, options, () => {
    outdated.value = items.value.length > 0
    startAnew()
  })
  return { items, data, state, error, outdated, reload, next, remove }
}

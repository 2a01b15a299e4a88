import { ref } from 'vue'
import { decoded } from '@/common/records'
import type { PagedList } from '@/store/services'
import { usePagedList } from '@/composables/usePagedList'

/** What people have written about some words: first those of the address, then those that are typed. */
export function useContentSearch<Item>(
  keywords: string | undefined,
  load: (page: number, title: string) => Promise<PagedList<Item>>,
) {
  const search = ref(decoded(keywords ?? '').trim())
  const asked = ref(search.value)
  const results = usePagedList(page => load(page, asked.value), { follows: asked })

  function find(text: string) {
    const wanted = text.trim()
    if (wanted === asked.value) return void results.reload()
    asked.value = wanted
  }
  return { ...results, search, find }
}

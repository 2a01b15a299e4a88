import { ref, type Ref } from 'vue'
import { usePage, type Page } from '@/kit/pages'

const drafts = new WeakMap<Page, Map<string, Ref>>()

/**
 * What one writes in a part of a page. The part goes with the data that it stands on when a login has ended; what was
 * written is there again with it, for as long as the page is open.
 */
export function useDraft<Value>(name: string, empty: Value): Ref<Value> {
  const page = usePage()
  const ofPage = drafts.get(page) ?? new Map<string, Ref>()
  drafts.set(page, ofPage)
  const draft = ofPage.get(name) ?? ref(empty)
  ofPage.set(name, draft)
  return draft
}

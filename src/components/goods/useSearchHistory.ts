import { shallowRef } from 'vue'
import { cache } from '@/common/cache'
import { rememberWord, type SearchedWord } from '@/rules/goodsSearch'

const KEY = 'historyList'

function stored(): SearchedWord[] {
  try {
    return JSON.parse(cache.get(KEY))
  } catch {
    return []
  }
}

/** The words that were searched for in the shop; all its search pages share them. */
export function useSearchHistory() {
  const history = shallowRef(stored())
  return {
    history,
    remember(title: string) {
      history.value = rememberWord(stored(), title)
      cache.set(KEY, JSON.stringify(history.value))
    },
    forget() {
      history.value = []
      cache.del(KEY)
    },
  }
}

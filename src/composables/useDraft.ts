import { effectScope, ref, watch, type Ref } from 'vue'
import { knownUserId } from '@/common/loginStatus'
import { keepOn, keptOn } from '@/kit/keptOnPages'
import { usePage, type Page } from '@/kit/pages'

/** `cameBack`: it has stood there before. Then it comes before what the server gives a form to begin with. */
export type Draft<Value> = Ref<Value> & { cameBack: boolean }

const drafts = new WeakMap<Page, Map<string, Draft<any>>>()

/**
 * What somebody writes, chooses or has begun on a page. It is there until he leaves the page, also after a restart of
 * the app, and when the part of the page that shows it goes for a while, as with the end of a login. It has to be what
 * JSON can hold. Never for it: passwords, codes from text messages, numbers of bank and identity cards, files that
 * aren't uploaded yet.
 */
export function useDraft<Value>(name: string, empty: Value): Draft<Value> {
  const page = usePage()
  const ofPage = drafts.get(page) ?? new Map<string, Draft<any>>()
  drafts.set(page, ofPage)
  const earlier: Draft<Value> | undefined = ofPage.get(name)
  if (earlier) return Object.assign(earlier, { cameBack: true })
  const kept = keptOn(page, knownUserId())
  const cameBack = name in kept
  const draft = Object.assign(ref(cameBack ? kept[name] : empty) as Ref<Value>, { cameBack })
  ofPage.set(name, draft)
  // For as long as the page is open: what shows it may go before.
  effectScope(true).run(() => watch(draft, value => keepOn(page, knownUserId(), name, value), { deep: true }))
  return draft
}

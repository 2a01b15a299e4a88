import { onShow, usePage } from '@/kit/pages'

/**
 * Gives a function whose promise resolves as soon as the page is in front, and never once the user has left it. It
 * stands between an answer and what it leads to: a save that is answered late must not close somebody else's page.
 */
export function useHere() {
  const page = usePage()
  const waiting: (() => void)[] = []
  onShow(() => waiting.splice(0).forEach(goOn => goOn()))
  return () => new Promise<void>(resolve => (page.shown.value ? resolve() : waiting.push(resolve)))
}

import { alert } from '@/common/alert'
import { backOrHome, usePage } from '@/kit/pages'
import { useDraft } from './useDraft'

const QUESTION = { content: '离开后，刚才填写的内容不会保留', confirmText: '离开', cancelText: '继续填写' }

/** The back key and the arrow ask first where they would take what somebody has worked on. */
export function useLeaveQuestion(wouldLose: () => boolean) {
  usePage().asksToStay = () => {
    const asks = wouldLose()
    if (asks) void alert.confirm(QUESTION, () => void backOrHome().catch(() => undefined))
    return asks
  }
}

/**
 * For forms that don't begin empty: `begin` when all stands there that nobody has written now. Where the form `cameBack`
 * after a restart, what stood there comes first.
 */
export function useBeginning(written: () => unknown) {
  const begun = useDraft('begun', '')
  const text = () => JSON.stringify(written())
  return {
    cameBack: begun.cameBack,
    begin: () => void (begun.value ||= text()),
    isChanged: () => Boolean(begun.value) && text() !== begun.value,
  }
}

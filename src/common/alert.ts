import { showModal, showToast, type ModalOptions } from '@/kit/feedback'
import { showLoading } from '@/kit/loading'
import { useStore } from '@/store'

type Dialog = string | Pick<ModalOptions, 'title' | 'content' | 'confirmText' | 'cancelText'>

const dialogOptions = (dialog: Dialog): ModalOptions => ({
  title: '提示',
  ...(typeof dialog === 'string' ? { content: dialog } : dialog),
})

const message = (title: string, duration = 3000) => showToast({ title, duration, mask: true })

const ends: (() => void)[] = []

export const alert = {
  /** Calls may be nested: one spinner shows until the last of them is closed. */
  loading(title = '') {
    const store = useStore()
    store.SET_LOADING_NUM(store.loadingNum + 1)
    store.SET_REQUEST_STATUS(true)
    ends.push(showLoading(title))
  },

  closeLoading() {
    const store = useStore()
    if (!store.onRequest) return
    ends.pop()?.()
    store.SET_LOADING_NUM(store.loadingNum - 1)
    if (store.loadingNum <= 0) store.SET_REQUEST_STATUS(false)
  },

  /** A dialog with one button, for what the user must have seen. */
  async info(dialog: Dialog, callback?: () => void) {
    await showModal({ ...dialogOptions(dialog), showCancel: false })
    callback?.()
  },

  /** For a question after whose no nothing follows: it rejects. Where a no leads on as well, `showModal` asks. */
  confirm(dialog: Dialog, confirmed?: () => void, cancelled?: () => void) {
    const answer = showModal(dialogOptions(dialog)).then(yes => {
      if (yes) return confirmed?.()
      cancelled?.()
      throw undefined
    })
    // Most screens give callbacks and don't look at the promise.
    answer.catch(() => undefined)
    return answer
  },

  /** Says what is to be read before the next tap: for 3 s, which take none. In passing, `showToast` says it. */
  message,
  warning: message,
  success: (title: string, duration = 3000) => showToast({ title, duration, mask: true, icon: 'success' }),
  /** Shows a server's `error_msg`; an empty one shows nothing. */
  error: (title?: string, duration?: number) => void (title && message(title, duration)),
}

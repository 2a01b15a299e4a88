import { reactive, shallowRef } from 'vue'

// What `FeedbackLayer.vue` draws over all pages.

export interface Toast {
  title: string
  icon?: 'success' | 'none'
  mask?: boolean
  /** Above the middle, where it hides no button that is needed next. */
  high?: boolean
  /** At the bottom, for what is only worth a glance. */
  low?: boolean
}

export const toast = shallowRef<Toast>()

export interface ModalOptions {
  title?: string
  content?: string
  showCancel?: boolean
  confirmText?: string
  cancelText?: string
  confirmColor?: string
  cancelColor?: string
}

interface Question<Options, Answer> {
  options: Options
  answer: (answer: Answer) => void
}

export const modals = reactive<Question<ModalOptions, boolean>[]>([])
export const actionSheet = shallowRef<Question<string[], number>>()

let toastTimer: ReturnType<typeof setTimeout> | undefined

/** Says something in passing: for 1.5 s, while taps go through. What is to be read first is for `alert.message`. */
export function showToast(options: Toast & { duration?: number }) {
  toast.value = options
  clearTimeout(toastTimer)
  toastTimer = setTimeout(hideToast, options.duration ?? 1500)
}

export function hideToast() {
  toast.value = undefined
}

/** What was said before something opens moves to its edge: there it neither hides that nor takes its taps. */
export function makeRoom() {
  if (toast.value) toast.value = { ...toast.value, high: true, low: false, mask: false }
}

/**
 * Resolves with true when the user confirms. Dialogs wait for one another. It is for questions whose no leads on as
 * well, and for dialogs with looks of their own; the usual ones are `alert.info` and `alert.confirm`.
 */
export function showModal(options: ModalOptions) {
  makeRoom()
  return new Promise<boolean>(resolve => {
    modals.push({
      options,
      answer: confirmed => {
        modals.shift()
        resolve(confirmed)
      },
    })
  })
}

/** Resolves with the position of the chosen entry, or with -1 when the sheet was dismissed. */
export function showActionSheet(entries: string[]) {
  return new Promise<number>(resolve => {
    actionSheet.value?.answer(-1)
    actionSheet.value = {
      options: entries,
      answer: position => {
        actionSheet.value = undefined
        resolve(position)
      },
    }
  })
}

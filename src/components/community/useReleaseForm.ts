import { onBeforeUnmount, ref } from 'vue'
import { alert } from '@/common/alert'
import { isFinal, isForUsers } from '@/common/call'
import { isNextLogin, knownUserId } from '@/common/loginStatus'
import { backOrHome, useLater, usePage } from '@/kit/pages'
import { useDraft } from '@/composables/useDraft'
import { useStore } from '@/store'
import type { ApiResponse } from '@/store/services'

interface Release<Content extends object> {
  /** Why it can't be published; empty when it can. */
  trouble: () => string
  /** All that is sent of it. */
  content: () => Content
  /** Something was written or uploaded: what was chosen besides isn't worth a question alone. */
  hasWork: () => boolean
  save: (draft: number) => Promise<unknown>
  /** Whether this stands among what the user has published. */
  isPublished: (sent: Content) => Promise<boolean>
  /** Also when no answer came: it may be there all the same. */
  published: () => void
  /** Drops the draft that the form began with, if there was one. What is published takes its place by itself. */
  dropDraft: () => void
}

/** What all forms do by which people publish something: publish, keep as a draft, ask before they are left. */
export function useReleaseForm<Content extends object>({
  trouble,
  content,
  hasWork,
  save,
  isPublished,
  published,
  dropDraft,
}: Release<Content>) {
  const isSaving = ref(false)
  const asksToLeave = ref(false)
  /** Sent to be published. It stays known after the answer: the app may end before the form has closed. */
  const unanswered = useDraft<Content | null>('unanswered', null)
  const later = useLater()
  let isLeft = false
  let writer = 0
  onBeforeUnmount(() => (isLeft = true))
  const back = () => void backOrHome().catch(() => undefined)
  const written = () => JSON.stringify(content())

  async function submit(draft: number) {
    asksToLeave.value = false
    const missing = draft ? '' : trouble()
    if (missing) return alert.message(missing)
    if (isSaving.value) return
    isSaving.value = true
    writer = knownUserId() || writer
    try {
      if (await hasArrived()) return await end(0)
      await send(draft)
      await end(draft)
    } catch (reason) {
      const text = (reason as ApiResponse | undefined)?.error_msg
      if (!text && !draft) published()
      if (await isOthersTurn()) return
      const isThere = await hasArrived().catch(() => false)
      // It takes a while to look.
      if (await isOthersTurn()) return
      if (isThere) return end(0)
      isSaving.value = false
      if (isLeft) askToKeep(text)
      else if (text) void alert.info(text)
    }
  }

  /** Who has left the form is asked about it after his next login, and nobody else is. */
  const isOthersTurn = async () => isLeft && !(await isNextLogin(writer))

  async function send(draft: number) {
    if (!draft) unanswered.value = content()
    try {
      await save(draft)
    } catch (reason) {
      if (isFinal(reason) || isForUsers(reason)) unanswered.value = null
      throw reason
    }
  }

  /** An answer may get lost: then what was sent stands among his own, and a second one must not. */
  const hasArrived = async () => Boolean(unanswered.value) && isPublished(unanswered.value!)

  async function end(draft: number) {
    if (!draft) published()
    const isWhole = draft || JSON.stringify(unanswered.value) === written()
    if (isWhole) alert.success(draft ? '草稿保存成功' : '动态发布成功', 1500)
    else await alert.info('刚才的内容已经发布成功，之后的修改没有包括在内')
    // Nothing more is sent from here: a second tap would publish it twice.
    later(300, back)
  }

  /** Who has left the form before the answer came can't see any more what he wrote. */
  const askToKeep = (reason = '') =>
    alert.confirm(
      { content: `${reason}\n刚才写的内容要存为草稿吗？`.trim(), confirmText: '存为草稿', cancelText: '不保存' },
      () => void submit(1),
    )

  const begun = useDraft('begun', { hasWork: false, written: '' })
  /** What it begins with stands there. */
  function begin() {
    if (!begun.cameBack) begun.value = { hasWork: hasWork(), written: written() }
  }

  /** Who would lose something is asked first. A draft goes when everything was taken out of it. */
  function beforeLeaving() {
    if (isSaving.value) return false
    const isUploading = useStore().onRequest
    asksToLeave.value = isUploading || (hasWork() && written() !== begun.value.written)
    if (begun.value.hasWork && !hasWork() && !isUploading) dropDraft()
    return asksToLeave.value
  }
  usePage().asksToStay = beforeLeaving

  /** The draft stays as it was before. */
  function drop() {
    asksToLeave.value = false
    back()
  }

  return { isSaving, asksToLeave, cameBack: begun.cameBack, begin, submit, drop }
}

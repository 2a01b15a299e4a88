import { onBeforeUnmount, ref } from 'vue'
import { alert } from '@/common/alert'
import { isNextLogin, knownUserId } from '@/common/loginStatus'
import { backOrHome, useLater, usePage } from '@/kit/pages'
import { useStore } from '@/store'
import type { ApiResponse } from '@/store/services'

interface Release {
  /** Why it can't be published; empty when it can. */
  trouble: () => string
  /** All that is sent of it. */
  content: () => object
  /** Something was written or uploaded: what was chosen besides isn't worth a question alone. */
  hasWork: () => boolean
  save: (draft: number) => Promise<unknown>
  /** Also when no answer came: it may be there all the same. */
  published: () => void
  /** Drops the draft that the form began with, if there was one. What is published takes its place by itself. */
  dropDraft: () => void
}

/** What all forms do by which people publish something: publish, keep as a draft, ask before they are left. */
export function useReleaseForm({ trouble, content, hasWork, save, published, dropDraft }: Release) {
  const isSaving = ref(false)
  const asksToLeave = ref(false)
  const later = useLater()
  let isLeft = false
  let writer = 0
  onBeforeUnmount(() => (isLeft = true))
  const back = () => void backOrHome().catch(() => undefined)

  async function submit(draft: number) {
    asksToLeave.value = false
    const missing = draft ? '' : trouble()
    if (missing) return alert.message(missing)
    if (isSaving.value) return
    isSaving.value = true
    writer = knownUserId() || writer
    try {
      await save(draft)
      alert.success(draft ? '草稿保存成功' : '动态发布成功', 1500)
      if (!draft) published()
      // Nothing more is sent from here: a second tap would publish it twice.
      later(300, back)
    } catch (reason) {
      isSaving.value = false
      const text = (reason as ApiResponse | undefined)?.error_msg
      if (!text && !draft) published()
      if (isLeft) void askToKeep(text)
      else if (text) void alert.info(text)
    }
  }

  /** Who has left the form before the answer came can't see any more what he wrote. Nobody else is asked about it. */
  async function askToKeep(reason = '') {
    if (!(await isNextLogin(writer))) return
    void alert.confirm(
      { content: `${reason}\n刚才写的内容要存为草稿吗？`.trim(), confirmText: '存为草稿', cancelText: '不保存' },
      () => void submit(1),
    )
  }

  const written = () => JSON.stringify(content())
  const begun = { hasWork: false, written: '' }
  /** What it begins with stands there. */
  const begin = () => void Object.assign(begun, { hasWork: hasWork(), written: written() })

  /** Who would lose something is asked first. A draft goes when everything was taken out of it. */
  function beforeLeaving() {
    if (isSaving.value) return false
    const isUploading = useStore().onRequest
    asksToLeave.value = isUploading || (hasWork() && written() !== begun.written)
    if (begun.hasWork && !hasWork() && !isUploading) dropDraft()
    return asksToLeave.value
  }
  usePage().asksToStay = beforeLeaving

  /** The draft stays as it was before. */
  function drop() {
    asksToLeave.value = false
    back()
  }

  return { isSaving, asksToLeave, begin, submit, drop }
}

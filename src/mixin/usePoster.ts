import { nextTick, ref, useTemplateRef } from 'vue'
import { alert } from '@/common/alert'
import { capture } from '@/kit/capture'

/** Makes a picture of a node; says so while it lasts, and when it fails. Gives nothing then. */
export async function makePoster(node: HTMLElement | null | undefined) {
  if (!node) return ''
  alert.loading('海报生成中...')
  try {
    return await capture(node)
  } catch (error) {
    console.error('海报没有生成：', error)
    alert.message('海报没有生成，请再试一次')
    return ''
  } finally {
    alert.closeLoading()
  }
}

/** A poster that is shared: the template names its node "poster" and its share popup "share". */
export function usePoster() {
  const poster = useTemplateRef<HTMLElement>('poster')
  const share = useTemplateRef<{ open: () => void }>('share')
  /** The finished picture. */
  const shareUrl = ref('')

  async function sharePoster() {
    const picture = await makePoster(poster.value)
    if (!picture) return
    if (shareUrl.value) URL.revokeObjectURL(shareUrl.value)
    shareUrl.value = picture
    await nextTick()
    share.value?.open()
  }
  return { shareUrl, sharePoster }
}

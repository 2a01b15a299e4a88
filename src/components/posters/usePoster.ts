import { nextTick, ref, useTemplateRef } from 'vue'
import { alert } from '@/common/alert'
import { weChatAuth } from '@/common/weChatAuth'
import { capture } from '@/kit/capture'
import { showModal } from '@/kit/feedback'
import { savePicture } from '@/kit/pictures'

const ALBUM = 'scope.writePhotosAlbum'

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

/** Asks for the album where it must. Gives whether a picture may be put there. */
async function mayUseAlbum() {
  const { getAPermission, getAuthorize, openSetting } = weChatAuth('writePhotosAlbum')
  const permission = await getAPermission()
  if (permission) return true
  if (permission === undefined) {
    return getAuthorize(ALBUM).then(
      () => true,
      () => false,
    )
  }
  const question = { title: '温馨提示', content: '请先授权保存到相册', cancelText: '取消', confirmText: '去打开' }
  return (await showModal(question)) && Boolean((await openSetting()).authSetting[ALBUM])
}

/** Puts a finished poster into the album, which the app may use, and says so. Gives whether it is there. */
export async function putIntoAlbum(picture: string) {
  try {
    await savePicture(picture)
    alert.message('海报已保存到相册', 1500)
    return true
  } catch {
    alert.message('没有保存成功，请再试一次', 1500)
    return false
  }
}

/** The same, once the user has let the app into his album. */
export const savePoster = async (picture: string) => (await mayUseAlbum()) && putIntoAlbum(picture)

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

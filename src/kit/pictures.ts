import { shallowRef } from 'vue'
import { device } from './device'
import { showModal, showToast } from './feedback'
import { download } from './http'

export interface PickerOptions {
  /** 9 when it is not given. */
  count?: number
  /** Only "original" alone keeps a large picture as large as it is. */
  sizeType?: ('original' | 'compressed')[]
  /** Where the picture comes from; with "camera" alone the camera opens at once. */
  sourceType?: ('album' | 'camera')[]
  success?: (result: { tempFilePaths: string[] }) => void
  fail?: (error: { errMsg: string }) => void
  complete?: () => void
}

/** The files that the user chooses; none when he says no. Who only goes away may never answer. */
async function pickFiles(question: string, settings: Record<string, string>) {
  const picker = document.createElement('input')
  picker.type = 'file'
  picker.hidden = true
  for (const [name, value] of Object.entries(settings)) picker.setAttribute(name, value)
  // Some browsers forget a picker that is not on the page.
  document.body.append(picker)
  const chosen = new Promise<File[]>(resolve => {
    picker.oncancel = picker.onchange = () => {
      picker.remove()
      resolve([...(picker.files ?? [])])
    }
  })
  try {
    // iPhones ignore a mere click that doesn't come within the tap, and don't say so.
    picker.showPicker()
  } catch {
    // Some seconds after a tap nothing opens any more: who has thought about a permission taps anew.
    if (await showModal({ content: question, confirmText: '继续' })) picker.showPicker()
    else picker.dispatchEvent(new Event('cancel'))
  }
  return chosen
}

/** Lets the user choose pictures; `success` gets addresses that the app can show and upload. */
export async function chooseImage({ count = 9, sizeType, sourceType, success, fail, complete }: PickerOptions) {
  const isCamera = sourceType?.length === 1 && sourceType[0] === 'camera'
  // Where the app hasn't been given the permission before, the system asks now.
  if ((await device().requestPermission(isCamera ? 'takePictures' : 'choosePictures')) !== 'granted') {
    fail?.({ errMsg: 'chooseImage:fail auth deny' })
    return complete?.()
  }
  const files = await pickFiles(isCamera ? '现在可以拍照了' : '现在可以选择照片了', {
    accept: 'image/*',
    ...(count > 1 && { multiple: '' }),
    ...(isCamera && { capture: 'environment' }),
  })
  if (files.length) {
    if (files.length > count) showToast({ title: `最多选择${count}张图片` })
    const keepsSize = sizeType?.length === 1 && sizeType[0] === 'original'
    const pictures = await Promise.all(files.slice(0, count).map(file => (keepsSize ? file : smaller(file))))
    success?.({ tempFilePaths: pictures.map(picture => URL.createObjectURL(picture)) })
  } else {
    fail?.({ errMsg: 'chooseImage:fail cancel' })
  }
  complete?.()
}

const LONGEST_SIDE = 1920
const SMALL_ENOUGH = 1_000_000

/** Phones take pictures of many megabytes; nobody sees the difference on a phone, but everybody waits for it. */
async function smaller(file: Blob): Promise<Blob> {
  if (file.size <= SMALL_ENOUGH || file.type === 'image/gif') return file
  try {
    const picture = await createImageBitmap(file)
    const scale = Math.min(1, LONGEST_SIDE / Math.max(picture.width, picture.height))
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(picture.width * scale)
    canvas.height = Math.round(picture.height * scale)
    const context = canvas.getContext('2d')!
    context.fillStyle = '#fff'
    context.fillRect(0, 0, canvas.width, canvas.height)
    context.drawImage(picture, 0, 0, canvas.width, canvas.height)
    picture.close()
    const result = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, 'image/jpeg', 0.85))
    return result && result.size < file.size ? result : file
  } catch {
    // The server says whether it can take a kind of picture that the browser can't read.
    return file
  }
}

/** The pictures that are shown over everything, and the first of them to be seen. */
export const preview = shallowRef<{ pictures: string[]; start: number }>()

/** Shows pictures full-screen, to swipe through and to look at closely. */
export function previewPictures(pictures: string[], first = pictures[0]!) {
  preview.value = { pictures, start: Math.max(0, pictures.indexOf(first)) }
}

/** Lets the user choose a film, once the app may; gives nothing when he says no. */
export async function chooseVideo() {
  if ((await device().requestPermission('choosePictures')) !== 'granted') return ''
  const [film] = await pickFiles('现在可以选择视频了', { accept: 'video/*' })
  return film ? URL.createObjectURL(film) : ''
}

/** Keeps a picture on the phone. Rejects when it can't be fetched or kept. */
export const savePicture = async (address: string) => device().saveToAlbum(await download(address))

/** A picture as a text that holds it whole, so that it stands in a poster wherever it came from. */
export async function urlToBase64(address: string) {
  if (address.startsWith('data:')) return address
  const picture = await download(address)
  return new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(picture)
  })
}

import { createHmac, randomBytes } from 'node:crypto'
import { partOf } from './fileParts'
import { DAY, entries, formBody, ok, Refusal, state, subject, user, visitor, type Call } from './frame'
import { newHiddenId, part } from './world'

interface Upload {
  id: number
  user_id: number
  upload_type: string
  name: string
  created_at?: number
}

export const uploads = part('uploads', (): Upload[] => [])

const MEGABYTE = 1024 * 1024

const TYPES = [
  { kind: 'image', ending: 'jpg', mime: 'image/jpeg', starts: /^\xff\xd8\xff/ },
  { kind: 'image', ending: 'png', mime: 'image/png', starts: /^\x89PNG\r\n\x1a\n/ },
  { kind: 'image', ending: 'gif', mime: 'image/gif', starts: /^GIF8[79]a/ },
  { kind: 'image', ending: 'webp', mime: 'image/webp', starts: /^RIFF[\s\S]{4}WEBP/ },
  { kind: 'video', ending: 'mp4', mime: 'video/mp4', starts: /^[\s\S]{4}ftyp/ },
  { kind: 'video', ending: 'webm', mime: 'video/webm', starts: /^\x1a\x45\xdf\xa3/ },
  { kind: 'audio', ending: 'mp3', mime: 'audio/mpeg', starts: /^(ID3|\xff[\xe2-\xfb])/ },
]

const MOST_BYTES: Record<string, number> = { image: 10 * MEGABYTE, video: 100 * MEGABYTE, audio: 10 * MEGABYTE }

/** With room for the form around the file; films are only for those who are logged in. */
export const largestUpload = (isLoggedIn: boolean) => MOST_BYTES[isLoggedIn ? 'video' : 'image']! + MEGABYTE

const FILMS_A_DAY = 20
/** Of all guests together: each of them can be a new one any time. */
const GUEST_FILES_A_DAY = 200

const uploadedToday = (c: Call, user_id: number) =>
  state(c, uploads).filter(one => one.user_id === user_id && Date.now() - (one.created_at ?? 0) < DAY)

function checkFilms(c: Call) {
  const films = uploadedToday(c, user(c).id).filter(({ name }) => /\.(mp4|webm)$/.test(name))
  if (films.length >= FILMS_A_DAY) throw new Refusal(`一天最多上传${FILMS_A_DAY}个视频，请明天再试`)
}

function checkGuests(c: Call) {
  if (uploadedToday(c, 0).length >= GUEST_FILES_A_DAY) throw new Refusal('现在上传的人太多，请登录后再上传')
}

export const UPLOADS = '/api/wechat/miniapp/uploads'

const KINDS: Record<string, string[] | undefined> = {
  fat_loss_competition_video: ['video'],
  chat: ['image', 'video'],
  // A story may bring a film along.
  feedback_img: ['image', 'video'],
  chat_voice: ['audio'],
}
const PICTURES = [
  'photo_front',
  'photo_back',
  'shop_logo',
  'headimg',
  'body_photo',
  'proof',
  'transfer_img',
  'bank_transfer',
  'identity_card',
  'tongue_photo',
  'scale_contrast_img',
  'rir_activity',
  'guoqing',
  'fat_loss_competition_image',
  'material',
]
for (const type of PICTURES) KINDS[type] = ['image']

/** The ids of the files that a form lists. */
export const uploadIds = (sent: unknown) => entries<{ id: number }>(sent).map(({ id }) => Number(id))

/** Papers by which somebody shows who he is. */
const PAPERS = ['identity_card', 'photo_front', 'photo_back']

/**
 * Where a file lies that a form names by its id, if it was uploaded for that, and by the person himself or by somebody
 * who wasn't logged in. Papers are their owner's alone.
 */
export function uploadedAddress(c: Call, upload_id: unknown, type: string) {
  const file = state(c, uploads).find(({ id }) => id === Number(upload_id))
  const owners = PAPERS.includes(type) ? [visitor(c)?.id] : [0, visitor(c)?.id]
  return file?.upload_type === type && owners.includes(file.user_id) ? `/files/uploads/${file.name}` : undefined
}

/** Where a file lies that a form names by its address, if the person has uploaded it for that. */
export function uploadedAt(c: Call, address: string, type: string) {
  const file = state(c, uploads).find(({ name }) => address.endsWith(`/files/uploads/${name}`))
  return file && uploadedAddress(c, file.id, type)
}

/** Where a certain person's file lies, for whoever was shown it. */
export function uploadedBy(c: Call, user_id: number, upload_id: unknown, type: string) {
  const file = state(c, uploads).find(({ id }) => id === Number(upload_id))
  return file?.upload_type === type && file.user_id === user_id ? `/files/uploads/${file.name}` : undefined
}

const SHOWN_FOR = 30 * 60_000

const paperKey = part('paperKey', () => ({ key: randomBytes(32).toString('hex') }))

const signature = (c: Call, name: string, until: string) =>
  createHmac('sha256', state(c, paperKey).key).update(`${name} ${until}`).digest('hex')

/** The address at which a paper can be seen for a while; without what stands behind its name nobody sees it. */
export function paperAddress(c: Call, path: string) {
  if (!path) return ''
  const until = String(Date.now() + SHOWN_FOR)
  return `${path}?until=${until}&key=${signature(c, path.split('/').at(-1)!, until)}`
}

/** Where a file lies whose address was sent back: phones put the server's own name before it. */
export const pathOf = (address: string) => address.replace(/^https?:\/\/[^/]+/, '')

/** The same for the passing address of a paper. */
export const paperPath = (address: string) => pathOf(address).split('?')[0]!

function isShown(c: Call, name: string) {
  const { until = '', key = '' } = c.req.query()
  return Number(until) > Date.now() && key === signature(c, name, until)
}

export const uploading = subject()

uploading.post(UPLOADS, async c => {
  const form = await formBody(c)
  const upload_type = String(form.upload_type ?? '')
  const kinds = KINDS[upload_type]
  if (!kinds) throw new Refusal('不支持的上传类型')
  const user_id = PAPERS.includes(upload_type) ? user(c).id : (visitor(c)?.id ?? 0)
  if (!(form.file instanceof File) || !form.file.size) throw new Refusal('没有收到文件')

  const content = new Uint8Array(await form.file.arrayBuffer())
  const start = Buffer.from(content.subarray(0, 16)).toString('latin1')
  // What a file is shows in its content; its name and type are only what the sender says.
  const type = TYPES.find(({ kind, starts }) => kinds.includes(kind) && starts.test(start))
  if (!type) throw new Refusal('文件格式不支持')
  if (content.length > MOST_BYTES[type.kind]!) throw new Refusal('文件太大了')
  if (type.kind === 'video') checkFilms(c)
  if (!user_id) checkGuests(c)

  const name = `${randomBytes(16).toString('hex')}.${type.ending}`
  c.var.world.saveUpload(name, content)
  const id = newHiddenId()
  state(c, uploads).push({ id, user_id, upload_type, name, created_at: Date.now() })
  const path = `uploads/${name}`
  const url = `/files/${path}`
  return c.json(ok({ upload_id: id, url: PAPERS.includes(upload_type) ? paperAddress(c, url) : url, path }))
})

uploading.get('/files/uploads/:name', c => {
  const record = state(c, uploads).find(({ name }) => name === c.req.param('name'))
  if (!record || (PAPERS.includes(record.upload_type) && !isShown(c, record.name))) return c.notFound()
  const { mime } = TYPES.find(({ ending }) => record.name.endsWith(ending))!
  return partOf(c, new Uint8Array(c.var.world.readUpload(record.name)), {
    'Content-Type': mime,
    'X-Content-Type-Options': 'nosniff',
    'Cache-Control': 'private, max-age=31536000',
  })
})

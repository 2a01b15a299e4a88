import { createHash, randomBytes, randomInt } from 'node:crypto'
import type { Finding, TongueCount, TongueReport } from '../src/api/tongue'
import { body, mine, ok, okList, pageCode, Refusal, state, subject, user, visitor, type Call } from './frame'
import { storedGoods } from './goods'
import { banner } from './pictureAddress'
import { PHYSIQUES } from './tongueTable'
import { uploadedAddress, uploads } from './uploads'
import { part } from './world'

interface StoredReport {
  id: number
  user_id: number
  /** Surface, underside, face. */
  images: string[]
  physique: number
}

const reports = part('tongueReports', (): StoredReport[] => [])
const GIVEN = 3
const accounts = part('tongueAccounts', (): { user_id: number; left: number; ticket: string }[] => [])

function accountOf(c: Call, user_id: number) {
  const all = state(c, accounts)
  const known = all.find(account => account.user_id === user_id)
  if (known) return known
  const account = { user_id, left: GIVEN, ticket: randomBytes(12).toString('hex') }
  all.push(account)
  return account
}

export const tongue = subject()

tongue.get('/api/tongue/report/count', c => {
  const person = visitor(c)
  const account = person && accountOf(c, person.id)
  const data: TongueCount = {
    is_can_use: Number(Boolean(account?.left)),
    id: (person && mine(c, state(c, reports)).at(-1)?.id) ?? '',
    cover_image: banner('tongue', ['AI舌诊', '三张照片', '看看身体在说什么'], {
      colors: '0b6e57-1aa884',
      size: '750x1100',
    }),
    ...(account && { ticket: account.ticket }),
  }
  return c.json(ok(data))
})

tongue.get('/api/tongue/report/get/share/qrcode', c => {
  const page = `/subPackages/tongue/start${visitor(c) ? `?iv_code=${visitor(c)!.id}` : ''}`
  return c.json(ok(pageCode(c, page)))
})

const PHOTOS = ['tf_image_id', 'tb_image_id', 'ff_image_id'] as const

/** The same photo always says the same. */
function physiqueIn(c: Call, ids: unknown[]) {
  const hash = createHash('sha256')
  for (const id of ids) {
    const file = state(c, uploads).find(one => one.id === Number(id))
    if (file) hash.update(c.var.world.readUpload(file.name))
  }
  return hash.digest()[0]! % PHYSIQUES.length
}

/** Another account's detections are used only by whoever brings its ticket. */
function ownerOf(c: Call, { user_id, ticket }: { user_id?: unknown; ticket?: unknown }) {
  const person = user(c)
  const wanted = Number(user_id) || person.id
  if (wanted !== person.id && accountOf(c, wanted).ticket !== ticket) {
    throw new Refusal('请在APP里重新开始检测', 'FORBIDDEN', 403)
  }
  return wanted
}

const THOUGHT = 4000

tongue.post('/api/tongue/report/get/report', async c => {
  const form = await body<Record<(typeof PHOTOS)[number] | 'is_all' | 'user_id' | 'ticket', unknown>>(c)
  const user_id = ownerOf(c, form)
  const sent = PHOTOS.filter(name => form[name])
  const images = sent.map(name => uploadedAddress(c, form[name], 'tongue_photo'))
  if (!sent.length || images.includes(undefined)) throw new Refusal('没有收到照片，请重新拍摄')
  if (!Number(form.is_all)) {
    const { tongue, bottom, face } = PHYSIQUES[physiqueIn(c, [form[sent[0]!]])]!
    const seen = [tongue, bottom, face][PHOTOS.indexOf(sent[0]!)]!
    return c.json(okList(seen.map(([group, name]) => `${group}：${name}`)))
  }
  if (sent.length < PHOTOS.length) throw new Refusal('三张照片还没有拍完')
  await new Promise(resolve => setTimeout(resolve, THOUGHT))
  const all = state(c, reports)
  // Asked for again, since its answer was lost or the page has loaded anew.
  const made = all.find(report => report.user_id === user_id && String(report.images) === String(images))
  if (made) return c.json({ ...ok(made.id), list: {} })
  const account = accountOf(c, user_id)
  if (!account.left) throw new Refusal('您暂无可用次数')
  account.left--
  const physique = physiqueIn(
    c,
    PHOTOS.map(name => form[name]),
  )
  const report = { id: randomInt(1e9, 9e9), user_id, images: images as string[], physique }
  all.push(report)
  return c.json({ ...ok(report.id), list: {} })
})

/** A report is sent around by its link: nobody guesses its number. */
function reportNamed(c: Call) {
  const report = state(c, reports).find(({ id }) => id === Number(c.req.query('id')))
  if (!report) throw new Refusal('没有找到这份报告')
  return report
}

const findings = (rows: [string, string, string][]): Finding[] =>
  rows.map(([feature_group, feature_name, feature_interpret]) => ({ feature_group, feature_name, feature_interpret }))

tongue.get('/api/tongue/report/get/last/report', c => {
  const { id, user_id, images, physique } = reportNamed(c)
  const { tongue, bottom, face, goods: _goods, ...texts } = PHYSIQUES[physique]!
  const report: TongueReport = {
    ...texts,
    id,
    user_id,
    features_error: {
      tongue: { image: images[0]!, value: findings(tongue) },
      tongue_bottom: { image: images[1]!, value: findings(bottom) },
      facial: { image: images[2]!, value: findings(face) },
    },
  }
  return c.json(okList(report))
})

tongue.get('/api/tongue/report/get/goods', c => {
  const { goods } = PHYSIQUES[reportNamed(c).physique]!
  const list = goods.flatMap(id => {
    const found = state(c, storedGoods).find(one => one.id === id)
    const sku = found?.sku[0]
    return sku
      ? [{ id, name: found.name, main_image: sku.image, sale_price: sku.sale_price, cost_price: sku.sale_price }]
      : []
  })
  return c.json({ ...okList(list), data: { content: '<p>食物和营养品不能代替药物。正在吃药的朋友，先问过医生。</p>' } })
})

/** The house gives somebody more detections. */
tongue.post('/simulator/tongue', async c => {
  const { token = '' } = await body<{ token: string }>(c)
  c.set('token', token)
  accountOf(c, user(c).id).left += GIVEN
  return c.json(ok())
})

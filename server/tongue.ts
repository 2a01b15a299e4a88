/*
 * Serves the tongue check: reads uploaded photos, makes a report out of three of them and suggests
 * goods to go with it. A photo's content leads to a number in PHYSIQUES; reports keep only such
 * numbers, and texts and goods are looked up when they are asked for. A new report costs its
 * account one detection, while reading a single photo costs none. The simulator routes choose what
 * new photos show and hand out more detections.
 */
import { createHash, randomBytes } from 'node:crypto'
import type { Finding, TongueCount, TongueReport } from '../src/api/tongue'
import {
  body,
  flag,
  mine,
  ok,
  okList,
  pageCode,
  Refusal,
  state,
  subject,
  text,
  user,
  visitor,
  whole,
  type Call,
} from './frame'
import { storedGoods } from './goods'
import { tongueCover } from './mouths'
import { PHYSIQUES } from './content/tongueTable'
import { uploadedAddress, uploads } from './uploads'
import { newHiddenId, part } from './world'

/**
 * Both lists follow the order of PHOTOS. physiques are positions in PHYSIQUES, so moving rows of
 * that table changes what old reports say.
 */
interface StoredReport {
  id: number
  user_id: number
  /** Surface, underside, face. */
  images: string[]
  /** What each of them shows. */
  physiques: number[]
}

const reports = part('tongueReports', (): StoredReport[] => [], 2)
const GIVEN = 3
const accounts = part('tongueAccounts', (): { user_id: number; left: number; ticket: string }[] => [])

/**
 * Makes the account at the first question about it. Callers get the stored object itself and
 * change left on it.
 */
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
    cover_image: tongueCover,
    ...(account && { ticket: account.ticket }),
  }
  return c.json(ok(data))
})

tongue.get('/api/tongue/report/get/share/qrcode', c => {
  const page = `/subPackages/tongue/start${visitor(c) ? `?iv_code=${visitor(c)!.id}` : ''}`
  return c.json(ok(pageCode(c, page)))
})

const PHOTOS = ['tf_image_id', 'tb_image_id', 'ff_image_id'] as const

/** What the person's next photos show, as the panel beside the phone says. */
const held = part('tonguesHeld', (): Record<number, number> => ({}))
/**
 * By the hash of the content, as each upload of the same photo gets another id and name.
 */
const seen = part('tonguesSeen', (): Record<string, number> => ({}))

/** The same photo always says the same. */
function physiqueIn(c: Call, upload_id: unknown) {
  const { name } = state(c, uploads).find(({ id }) => id === Number(upload_id))!
  const photo = createHash('sha256').update(c.var.world.readUpload(name)).digest('hex')
  // The setting counts only at the first reading: a photo read at 1 stays 1 after the panel moves
  // to 2. It is the caller's setting, even if the report is for another account.
  return (state(c, seen)[photo] ??= state(c, held)[user(c).id] ?? 0)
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
  if (!flag(form.is_all)) {
    const { tongue, bottom, face } = PHYSIQUES[physiqueIn(c, form[sent[0]!])]!
    // The photo's result picks the row, its place in PHOTOS the column: tb_image_id alone with
    // result 2 gives PHYSIQUES[2].bottom.
    const found = [tongue, bottom, face][PHOTOS.indexOf(sent[0]!)]!
    return c.json(okList(found.map(([group, name]) => `${group}：${name}`)))
  }
  if (sent.length < PHOTOS.length) throw new Refusal('三张照片还没有拍完')
  // The wait must stay before the search. From there to the push nothing is awaited, so of two
  // equal requests the second finds the report of the first instead of using up another detection.
  await new Promise(resolve => setTimeout(resolve, THOUGHT))
  const all = state(c, reports)
  // Asked for again, since its answer was lost or the page has loaded anew.
  const made = all.find(report => report.user_id === user_id && String(report.images) === String(images))
  // Comes before the check of what is left, so a report that took the last detection can still be
  // asked for again.
  if (made) return c.json({ ...ok(made.id), list: {} })
  const account = accountOf(c, user_id)
  if (!account.left) throw new Refusal('您暂无可用次数')
  account.left--
  const physiques = PHOTOS.map(name => physiqueIn(c, form[name]))
  const report = { id: newHiddenId(), user_id, images: images as string[], physiques }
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
  const { id, user_id, images, physiques } = reportNamed(c)
  const [surface, underside, front] = physiques.map(physique => PHYSIQUES[physique]!)
  // The general texts follow the surface photo alone. What remains of its row goes to the app as
  // it is, so the findings and goods are taken out first.
  const { tongue, bottom: _bottom, face: _face, goods: _goods, ...texts } = surface!
  const report: TongueReport = {
    ...texts,
    id,
    user_id,
    features_error: {
      tongue: { image: images[0]!, value: findings(tongue) },
      tongue_bottom: { image: images[1]!, value: findings(underside!.bottom) },
      facial: { image: images[2]!, value: findings(front!.face) },
    },
  }
  return c.json(okList(report))
})

tongue.get('/api/tongue/report/get/goods', c => {
  const { goods } = PHYSIQUES[reportNamed(c).physiques[0]!]!
  // Goods that are no longer stored or have no sku are passed over; the first sku gives picture
  // and price.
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
  c.set('token', text((await body<{ token: string }>(c)).token))
  accountOf(c, user(c).id).left += GIVEN
  return c.json(ok())
})

const names = PHYSIQUES.map(({ physique_name }) => physique_name)

tongue.get('/simulator/tongues', c => {
  c.set('token', c.req.query('token') ?? '')
  return c.json(ok({ names, shown: state(c, held)[visitor(c)?.id ?? 0] ?? 0 }))
})

tongue.post('/simulator/tongues', async c => {
  const form = await body<{ token: string; shown: number }>(c)
  c.set('token', text(form.token))
  // Keeps the number within the table, as later lookups in PHYSIQUES take the row for granted.
  const shown = whole(form.shown, 0, PHYSIQUES.length - 1, '没有这样的舌头')
  state(c, held)[user(c).id] = shown
  return c.json(ok())
})

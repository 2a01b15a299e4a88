/*
 * Answers the calls about body girths: measuring, charts, the choice of parts and the bound tape.
 * A posted record has its lengths cleaned, takes sex and height from the profile, gets its ratio
 * and score in derived and is stored; seeded records pass through derived too. Reading goes
 * through mine or own, which narrow the state to the person who asks. STANDARD sets the ids, the
 * order and the codes under which records keep their values, while own parts are matched by name.
 * Records have to stay oldest first, because the newest are found by reversing, not by sorting.
 */
import type {
  ChartPeriod,
  GirthDetail,
  GirthPart,
  GirthRecord,
  MeasuredPart,
  SwitchedPart,
  Tape,
} from '../src/api/girth'
import type { GirthRange, OwnGirth, PartCode } from '../src/rules/girth'
import {
  body,
  DAY,
  dayOf,
  entries,
  flag,
  HOUR,
  mine,
  nextId,
  ok,
  okList,
  own,
  pagedRows,
  Refusal,
  replaceOrAdd,
  startOfDay,
  state,
  subject,
  text,
  user,
  whole,
  type Call,
} from './frame'
import { profileOf } from './bodyProfile'
import { COACH, XIAOMAN } from './people'
import { storeOnce } from './storeOnce'
import { part } from './world'

interface StandardPart extends GirthPart {
  code: PartCode
  /** Measured by those who haven't chosen yet. */
  isUsual: boolean
}

/** In the order in which one measures: what tells most comes first. */
const STANDARD: StandardPart[] = (
  [
    ['waist', '腰围'],
    ['buttocks', '臀围'],
    ['chest', '胸围'],
    ['left_arm', '左臂'],
    ['right_arm', '右臂'],
    ['left_thigh', '左大腿'],
    ['right_thigh', '右大腿'],
    ['left_calf', '左小腿'],
    ['right_calf', '右小腿'],
    ['shoulder', '肩围'],
    ['neck', '颈围', false],
    ['head', '头围', false],
  ] as const
).map(([code, name, isUsual = true], place) => ({ id: place + 1, code, name, isUsual }))

/**
 * Not one of STANDARD, so it is neither scored nor switched on and off, but charts can ask for it
 * like a part because records hold it under this very name.
 */
const RATIO = 'waist_to_hip_ratio'

/** What somebody measures of the standard parts, where he has chosen. */
const choices = part('girthChoices', (): { user_id: number; part_id: number; is_open: number }[] => [])

/**
 * The name has to equal the key in the coach's seeded records, since values of own parts are found
 * by name.
 */
const ownParts = part('girthParts', (): { id: number; user_id: number; name: string }[] => [
  { id: 1, user_id: COACH, name: '手腕' },
])

/** Own parts stand in one list with the standard ones. */
const OWN_PARTS_FROM = 1000

/**
 * At most one for each person: binding replaces by user_id, and the current tape is simply the
 * first one found.
 */
export const tapes = part('girthTapes', (): (Tape & { user_id: number; version: string })[] => [])

/**
 * Sex and height are kept with the record so that its score and its limits go on matching each
 * other when the profile changes later.
 */
interface StoredRecord extends GirthRecord {
  user_id: number
  /** As the person was that day. */
  sex: number
  height: number
}

const round = (value: number, digits = 1) => Number(value.toFixed(digits))

/** One measurement a week, from what a part was at first to what it is now. */
function weeksOfGirths(
  began: number,
  weeks: number,
  { user_id, sex, height }: Pick<StoredRecord, 'user_id' | 'sex' | 'height'>,
  spans: Partial<Record<PartCode, [first: number, latest: number]>>,
  own: Record<string, number> = {},
): Omit<StoredRecord, 'id'>[] {
  // 07:42 in Shanghai on the day before the state began, so no seeded record lies in the future.
  const morning = startOfDay(dayOf(began)) - DAY + 7.7 * HOUR
  return Array.from({ length: weeks }, (_, week) => {
    // Falls from 1 in the first week to 0 in the last; a single week would divide by zero.
    const left = 1 - week / (weeks - 1)
    const values = Object.entries(spans).map(([code, [first, latest]], place) => {
      // Two steps forward, one back.
      const sway = Math.sin(week * 1.9 + place) * 0.006 * latest * Math.min(1, left * 8)
      // The sway fades out over the last eighth, so the last week gives exactly the latest value.
      // A waist of [88.6, 78.4] starts at 78.4 + 10.2 = 88.6 and ends at 78.4.
      return [code, round(latest + (first - latest) * left ** 1.3 + sway)]
    })
    return derived({
      ...(Object.fromEntries(values) as Partial<Record<PartCode, number>>),
      ...(Object.keys(own).length && {
        custom_parameters: Object.entries(own).map(([name, value]) => ({ name, value })),
      }),
      user_id,
      sex,
      height,
      type: 1,
      created_at: morning - (weeks - 1 - week) * 7 * DAY,
    })
  })
}

/**
 * Ids follow the place in the joined list: 1 to 30 for the first person, 31 to 100 for the second.
 * Within each person the oldest comes first, as newestFirst needs.
 */
const records = part('girthRecords', (began): StoredRecord[] =>
  [
    ...weeksOfGirths(
      began,
      30,
      { user_id: XIAOMAN, sex: 2, height: 165 },
      {
        waist: [88.6, 78.4],
        buttocks: [101.3, 95.2],
        chest: [96.8, 92.2],
        left_arm: [30.4, 27.6],
        right_arm: [30.8, 27.9],
        left_thigh: [59.2, 54.8],
        right_thigh: [59.6, 55.1],
        left_calf: [37.4, 35.9],
        right_calf: [37.5, 36.1],
      },
    ),
    ...weeksOfGirths(
      began,
      70,
      { user_id: COACH, sex: 2, height: 168 },
      { waist: [72.5, 67.8], buttocks: [95.4, 92.1], chest: [88.2, 86.4], left_thigh: [54.1, 51.7] },
      { 手腕: 15.2 },
    ),
  ].map((record, place) => ({ ...record, id: place + 1 })),
)

type Limits = Record<GirthRange, [min: number, max: number]>

/** What is normal for somebody, mostly as a share of his height; nothing is known of people without a profile. */
function limitsFor({ sex, height }: Pick<StoredRecord, 'sex' | 'height'>): Limits | undefined {
  // A sex or height of 0 stands for a missing profile. Such records get no score and their detail
  // brings no limits.
  if (!sex || !height) return undefined
  // For a height of 168, 0.51 and 0.565 give 85.7 and 94.9.
  const shares = (min: number, max: number): [number, number] => [round(min * height), round(max * height)]
  const common = { calf: shares(0.195, 0.235) }
  return sex === 1
    ? {
        ...common,
        waist: [round(0.4 * height), 85],
        waist_to_buttocks: [0.75, 0.9],
        buttocks: shares(0.49, 0.57),
        shoulder: shares(0.6, 0.69),
        chest: shares(0.5, 0.58),
        arm: shares(0.16, 0.205),
        thigh: shares(0.285, 0.34),
      }
    : {
        ...common,
        waist: [round(0.38 * height), 80],
        waist_to_buttocks: [0.67, 0.85],
        buttocks: shares(0.51, 0.565),
        shoulder: shares(0.56, 0.63),
        chest: shares(0.49, 0.55),
        arm: shares(0.145, 0.18),
        thigh: shares(0.29, 0.345),
      }
}

/**
 * Both arms share the limits of "arm". "neck" and "head" stay as they are and have no limits, so
 * they never count in a score.
 */
const rangeOf = (code: PartCode) => code.replace(/^(left|right)_/, '') as GirthRange

/** With the ratio, and with a score: each per cent beyond what is normal costs four points of a part's hundred. */
function derived<T extends Omit<StoredRecord, 'id'>>(record: T): T {
  // The record passed in is itself changed and returned; its sex and height must be set by now.
  const { waist, buttocks } = record
  if (waist && buttocks) record[RATIO] = round(Number(waist) / Number(buttocks), 2)
  const limits = limitsFor(record)
  const scores = STANDARD.flatMap(({ code }) => {
    const [min, max] = limits?.[rangeOf(code)] ?? []
    const value = Number(record[code])
    // What wasn't measured or has no limits is left out instead of counting as 0, so measuring few
    // parts costs no points.
    if (!value || !min || !max) return []
    // A waist of 88.6 against a maximum of 80 is 0.1075 beyond, which leaves 100 - 43 = 57. From a
    // quarter beyond, the part scores 0.
    const beyond = Math.max(0, min / value - 1, value / max - 1)
    return Math.max(0, 100 - beyond * 400)
  })
  if (scores.length) record.score = round(scores.reduce((sum, score) => sum + score, 0) / scores.length, 2)
  return record
}

/**
 * Nobody logged in means a refusal from mine, so the routes that start here need no check of their
 * own.
 */
const newestFirst = (c: Call) => mine(c, state(c, records)).toReversed()

/**
 * A field added to StoredRecord reaches the app unless it is taken off here as well.
 */
const shown = ({ user_id: _user, sex: _sex, height: _height, ...record }: StoredRecord): GirthRecord => record

/** All parts of the person who asks: the standard ones, then his own. */
function partsOf(c: Call): SwitchedPart[] {
  // A stored choice wins even when it is 0, hence ?? below; without one isUsual decides. Own part
  // 1 goes out as 1001, clear of the standard ids.
  const chosen = mine(c, state(c, choices))
  return [
    ...STANDARD.map(({ id, code, name, isUsual }) => ({
      id,
      code,
      name,
      is_customize_part: 0,
      is_open: chosen.find(({ part_id }) => part_id === id)?.is_open ?? Number(isUsual),
    })),
    ...mine(c, state(c, ownParts)).map(({ id, name }) => ({
      id: OWN_PARTS_FROM + id,
      code: '',
      name,
      is_customize_part: 1,
      is_open: 1,
    })),
  ]
}

/**
 * Own parts have an empty code and are looked up by name, so one that was removed finds its old
 * values when it is named the same again.
 */
const valueOf = (record: GirthRecord, { code, name }: GirthPart) =>
  code ? record[code as PartCode] : record.custom_parameters?.find(own => own.name === name)?.value

export const girth = subject()

const GIRTH = '/api/body/circumference/measurement'

girth.get(`${GIRTH}/fixed/part/list`, c => {
  const list: GirthPart[] = STANDARD.map(({ id, code, name }) => ({ id, code, name }))
  // The ratio takes the id after the last standard part, 13.
  return c.json(okList([...list, { id: STANDARD.length + 1, code: RATIO, name: '腰臀比' }]))
})

const LATEST = 14
/**
 * Infinity puts the start before every record; period 1 is then cut by count, to the newest
 * LATEST.
 */
const DAYS: Record<ChartPeriod, number> = { 1: Infinity, 2: 30, 3: 365 }

girth.get(`${GIRTH}/chart`, c => {
  const code = c.req.query('code') as PartCode
  const period = Number(c.req.query('type')) as ChartPeriod
  if (!DAYS[period]) throw new Refusal('请选择时间范围')
  const since = Date.now() - DAYS[period] * DAY
  // Records without the wanted part are dropped, so a day on which it wasn't measured makes no
  // point.
  const measured = newestFirst(c).filter(record => record[code] && record.created_at >= since)
  const points = measured.map(record => ({ created_at: record.created_at, [code]: record[code] }))
  return c.json(ok(period === 1 ? points.slice(0, LATEST) : points))
})

girth.get(`${GIRTH}/current/device`, c => {
  // Without a tape the answer is still ok, only without data.
  const [tape] = mine(c, state(c, tapes))
  return c.json(
    ok<Tape | undefined>(tape && { id: tape.id, name: tape.name, bluetooth_address: tape.bluetooth_address }),
  )
})

function nameFrom(value: unknown) {
  // Cut to 20 characters before trimming, so a name of blanks alone ends up empty and is refused.
  const name = text(value, 20).trim()
  if (!name) throw new Refusal('请输入名称')
  return name
}

girth.post(`${GIRTH}/device`, async c => {
  const { id: user_id } = user(c)
  const sent = await body<Tape & { version: string }>(c)
  const bluetooth_address = text(sent.bluetooth_address, 64)
  if (!bluetooth_address) throw new Refusal('没有找到这个体围尺')
  const all = state(c, tapes)
  const tape = {
    id: nextId(all),
    user_id,
    name: nameFrom(sent.name),
    bluetooth_address,
    version: text(sent.version, 10),
  }
  // Matching on user_id alone lets a second tape overwrite the first, whatever its address.
  replaceOrAdd(all, tape, 'user_id')
  return c.json(ok())
})

girth.put(`${GIRTH}/device/:id`, async c => {
  const tape = own(c, state(c, tapes))
  tape.name = nameFrom((await body<Tape>(c)).name)
  return c.json(ok())
})

girth.delete(`${GIRTH}/device/:id`, c => {
  const all = state(c, tapes)
  // own returns the very object held in the list or throws before anything is removed, so indexOf
  // can't give -1 here.
  all.splice(all.indexOf(own(c, all)), 1)
  return c.json(ok())
})

girth.get(`${GIRTH}/measure/part/list`, c => {
  // Each part looks for its own newest value, so the list may mix values from different days.
  const past = newestFirst(c)
  const list: MeasuredPart[] = partsOf(c)
    .filter(({ is_open }) => is_open)
    .map(({ is_open: _open, ...part }) => ({
      ...part,
      info: past.map(record => valueOf(record, part)).find(Boolean) ?? '',
    }))
  return c.json(okList(list))
})

girth.get(`${GIRTH}/customize/part/list`, c => c.json(okList(partsOf(c))))

girth.post(`${GIRTH}/part/edit`, async c => {
  const { id: user_id } = user(c)
  const { part, parameter } = await body<{ part: unknown; parameter: unknown }>(c)
  if (Array.isArray(part)) {
    for (const { id, is_open } of entries<SwitchedPart>(part)) {
      // Only standard parts can be switched; own ones are open for as long as they exist.
      const part_id = whole(id, 1, STANDARD.length, '没有找到这个部位')
      replaceOrAdd(state(c, choices), { user_id, part_id, is_open: flag(is_open) ? 1 : 0 }, 'user_id', 'part_id')
    }
  } else if (Array.isArray(parameter)) {
    const names = parameter.map(nameFrom)
    const taken = [...STANDARD.map(({ name }) => name), ...names]
    // Covers a name sent twice and one that a standard part bears: 手腕 twice makes 14 names but 13
    // different ones. Nothing has been changed yet when this refuses.
    if (new Set(taken).size < taken.length) throw new Refusal('已经有这个部位了')
    const all = state(c, ownParts)
    const kept = mine(c, all)
    // kept is a list of its own, so removing from all doesn't disturb the loop. Names that stay
    // keep their ids.
    for (const gone of kept.filter(({ name }) => !names.includes(name))) all.splice(all.indexOf(gone), 1)
    for (const name of names.filter(name => !kept.some(part => part.name === name))) {
      all.push({ id: nextId(all), user_id, name })
    }
  } else throw new Refusal('请选择部位')
  return c.json(ok())
})

/** Longer than any tape. */
const LONGEST = 300

/** Undefined where nothing was measured, which arrives as an empty text or as "0". */
function lengthFrom(value: unknown) {
  // Text that is no number counts as not measured, while a negative length or one above 300
  // refuses the whole record.
  const length = Number(value) || 0
  if (length < 0 || length > LONGEST) throw new Refusal('围度有误，没有保存')
  return length ? round(length) : undefined
}

girth.post(`${GIRTH}/record`, async c => {
  const person = user(c)
  const profile = profileOf(c, person)
  const sent = await body<Record<PartCode, unknown> & { custom_parameters: OwnGirth[]; type: number }>(c)
  // Parts without a value are left out altogether, so the record has no key for them and earlier
  // values stay the latest.
  const values = STANDARD.map(({ code }) => [code, lengthFrom(sent[code])] as const).filter(([, value]) => value)
  const named = entries<OwnGirth>(sent.custom_parameters)
    .map(({ name, value }) => ({ name: nameFrom(name), value: lengthFrom(value) ?? '' }))
    .filter(({ value }) => value)
  if (!values.length && !named.length) throw new Refusal('请测量数据')
  const all = state(c, records)
  // derived wraps the finished object because it needs sex and height. Without a profile both are
  // 0: the ratio is still worked out, the score is not.
  const create = (): StoredRecord =>
    derived({
      ...(Object.fromEntries(values) as Partial<Record<PartCode, number>>),
      ...(named.length && { custom_parameters: named }),
      id: nextId(all),
      user_id: person.id,
      sex: profile?.sex ?? 0,
      height: profile?.height ?? 0,
      type: sent.type === 2 ? 2 : 1,
      created_at: Date.now(),
    })
  const { id } = await storeOnce(c, all, create)
  return c.json(ok({ id }))
})

girth.get(`${GIRTH}/record`, c => {
  // A missing or unreadable bound leaves that side open, and so does 0; both bounds are inclusive.
  const from = Number(c.req.query('start_time')) || 0
  const to = Number(c.req.query('end_time')) || Infinity
  const found = newestFirst(c).filter(({ created_at }) => created_at >= from && created_at <= to)
  return c.json(okList(pagedRows(c, found, shown)))
})

girth.get(`${GIRTH}/record/:id`, c => {
  const record = own(c, state(c, records))
  // Worked out from the stored sex and height, as the score was. Each range becomes two fields: a
  // woman of 165 gets waist_min 62.7 and waist_max 80.
  const limits = Object.entries(limitsFor(record) ?? {}).flatMap(([range, [min, max]]) => [
    [`${range}_min`, min],
    [`${range}_max`, max],
  ])
  return c.json(ok<GirthDetail>({ ...shown(record), ...Object.fromEntries(limits) }))
})

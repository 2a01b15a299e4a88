/** The parts of the body that everybody can measure, in the order in which records show them. */
export const STANDARD_PARTS = [
  { code: 'waist', name: '腰', range: 'waist' },
  { code: 'buttocks', name: '臀', range: 'buttocks' },
  { code: 'head', name: '头' },
  { code: 'neck', name: '颈' },
  { code: 'shoulder', name: '肩', longName: '肩围', range: 'shoulder' },
  { code: 'chest', name: '胸', range: 'chest' },
  { code: 'left_arm', name: '左臂', range: 'arm' },
  { code: 'right_arm', name: '右臂', range: 'arm' },
  { code: 'left_thigh', name: '左大腿', range: 'thigh' },
  { code: 'right_thigh', name: '右大腿', range: 'thigh' },
  { code: 'left_calf', name: '左小腿', range: 'calf' },
  { code: 'right_calf', name: '右小腿', range: 'calf' },
] as const satisfies StandardPart[]

interface StandardPart {
  code: string
  name: string
  /** In a record's details, where it differs. */
  longName?: string
  /** What its normal range is called in a record. */
  range?: string
}

export type PartCode = (typeof STANDARD_PARTS)[number]['code']

/** Not measured but calculated, and no length. */
export const RATIO = 'waist_to_hip_ratio'

export type GirthRange = Extract<(typeof STANDARD_PARTS)[number], { range: string }>['range'] | 'waist_to_buttocks'

/** In cm. Empty or zero where nothing was measured. */
export type Girth = number | string | null

export interface OwnGirth {
  name: string
  value: Girth
}

export interface GirthValues extends Partial<Record<PartCode | typeof RATIO | 'score', Girth>> {
  /** The parts that the person has added himself. */
  custom_parameters?: OwnGirth[] | null
}

/** 0 where nothing was measured, however the server writes that. */
export const girthOf = (value?: Girth) => Number(value) || 0

/** All with the same number of digits, so that they stand in line and don't dance while they change. */
export const inCm = (value: number) => value.toFixed(1)

const OTHER_ICONS: Record<string, string> = {
  [RATIO]: 'approve/waist_to_hip_ratio-icon.png',
  score: 'body-round/score-icon.png',
}

/** The picture of a part in the folder `ossApi`; without a code that of an own part. */
export function partIcon(code?: string | null, isChosen = false) {
  if (code && OTHER_ICONS[code]) return OTHER_ICONS[code]
  const isStandard = STANDARD_PARTS.some(part => part.code === code)
  return `body-round/${isStandard ? code!.replaceAll('_', '-') : 'defalut'}-icon${isChosen ? '2' : ''}.png`
}

/** Finds a part again in a list that has come anew. Own parts have no code, and may get other ids with each change. */
export const partKey = ({ code, name }: { code?: string | null; name: string }) => code || name

/** The parts that a stored record shows in a list. */
export const listedGirths = (record: GirthValues) =>
  STANDARD_PARTS.map(({ code, name }) => ({ code, name, value: girthOf(record[code]) })).filter(({ value }) => value)

export type GirthLevel = '偏低' | '标准' | '偏高'

/** How a value compares with what is normal, and where its dot stands on a bar of three parts, in per cent. */
export function girthLevel(value: number, min: number, max: number): { name: GirthLevel; place: number } {
  if (value < min) return { name: '偏低', place: Math.max(0, (value / min) * 33.3) }
  if (value > max) return { name: '偏高', place: Math.min(97, 66 + ((value - max) / 40) * 33) }
  return { name: '标准', place: max > min ? 33 + ((value - min) / (max - min)) * 33 : 49.5 }
}

const STEPS = [1, 2, 3, 5, 10]

/** Where an axis from 0 ends that has five even divisions and holds all values. */
export function axisEnd(values: number[]) {
  const least = Math.max(...values, 0.1) / 5
  const power = 10 ** Math.floor(Math.log10(least))
  return Number((STEPS.find(step => step * power >= least)! * power * 5).toFixed(2))
}

type Limits = Partial<Record<`${GirthRange}_${'min' | 'max'}`, Girth>>

export interface GirthRow {
  /** Own parts have none. */
  code?: string
  name: string
  value: string
  /** Where it is known what is normal. */
  range?: { min: number; max: number; level: ReturnType<typeof girthLevel> }
}

const textOf = (code: string | undefined, value: number) =>
  value ? (code === RATIO || code === 'score' ? value.toFixed(2) : inCm(value)) : ''

/** What a stored record tells in full. */
export function girthRows(record: GirthValues & Limits): GirthRow[] {
  const row = (code: PartCode | typeof RATIO, name: string, range?: GirthRange): GirthRow => {
    const value = girthOf(record[code])
    const [min, max] = range ? [girthOf(record[`${range}_min`]), girthOf(record[`${range}_max`])] : []
    return {
      code,
      name,
      value: textOf(code, value),
      range: min && max ? { min, max, level: girthLevel(value, min, max) } : undefined,
    }
  }
  return [
    row(RATIO, '腰臀比', 'waist_to_buttocks'),
    ...STANDARD_PARTS.map((part: StandardPart) =>
      row(part.code as PartCode, part.longName ?? part.name, part.range as GirthRange | undefined),
    ),
    ...(record.custom_parameters ?? []).map(({ name, value }) => ({ name, value: textOf(undefined, girthOf(value)) })),
    { code: 'score', name: '体围得分', value: textOf('score', girthOf(record.score)) },
  ].filter(({ value }) => value)
}

/** What is sent to be stored: standard parts as text under their codes, the person's own ones by name. */
export function girthRecord(
  parts: { code?: string | null; name: string; is_customize_part?: number; value: Girth }[],
  type: 1 | 2,
) {
  const own = parts.filter(part => part.is_customize_part).map(({ name, value }) => ({ name, value }))
  const standard = parts.filter(part => !part.is_customize_part).map(({ code, value }) => [code, String(value ?? '')])
  return {
    ...(Object.fromEntries(standard) as Partial<Record<PartCode, string>>),
    ...(own.length && { custom_parameters: own }),
    type,
  }
}

/** The page of a record that was just saved, or of all where it isn't known which that is. */
export const girthRoute = (id: number) =>
  id ? `/subPackages/body-round/record-detail?id=${id}` : '/subPackages/body-round/record'

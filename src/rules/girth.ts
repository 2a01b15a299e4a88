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

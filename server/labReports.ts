import type { LabValueName, IndicatorRow } from '../src/api/assistant'
import { DAY, type Call, state } from './frame'
import { XIAOMAN } from './people'
import { part } from './world'

interface LabValue {
  name: string
  unit: string
  /** What the laboratory takes for usual. */
  from: number
  to: number
  /** The curve that it belongs to. */
  field?: LabValueName
  /** What helps when it is too high. */
  advice?: string
}

/** Usual values of adults, after the national standards for laboratories (WS/T 404) and the guidelines for each illness. */
const VALUES = {
  systolic: {
    name: '收缩压',
    unit: 'mmHg',
    from: 90,
    to: 139,
    field: 'systolic_pressure',
    advice: '每天的盐减到一啤酒瓶盖，先从酱油和咸菜减起。',
  },
  diastolic: { name: '舒张压', unit: 'mmHg', from: 60, to: 89, field: 'diastolic_pressure' },
  glucose: {
    name: '空腹血糖',
    unit: 'mmol/L',
    from: 3.9,
    to: 6.1,
    field: 'blood_sugar',
    advice: '白米饭换一半成糙米或燕麦，先吃菜和肉，再吃主食；饭后走十五分钟。',
  },
  uricAcid: {
    name: '尿酸',
    unit: 'μmol/L',
    from: 155,
    to: 357,
    field: 'uric_acid',
    advice: '先停啤酒、浓肉汤和动物内脏，每天喝够两升水；减重要慢，突然节食会让尿酸更高。',
  },
  triglyceride: {
    name: '甘油三酯',
    unit: 'mmol/L',
    from: 0.3,
    to: 1.7,
    field: 'blood_fat',
    advice: '先换掉油炸的和甜的，晚饭主食减到半碗；每周吃两次鱼。',
  },
  cholesterol: { name: '总胆固醇', unit: 'mmol/L', from: 2.9, to: 5.2, advice: '肥肉、黄油和椰子油换成鱼和菜籽油。' },
  alt: { name: '谷丙转氨酶', unit: 'U/L', from: 7, to: 40, advice: '这个月不喝酒，也别自己加保健品。' },
  haemoglobin: { name: '血红蛋白', unit: 'g/L', from: 115, to: 150 },
} satisfies Record<string, LabValue>

type ValueName = keyof typeof VALUES

const USUAL: Record<ValueName, number> = {
  systolic: 118,
  diastolic: 76,
  glucose: 5.1,
  uricAcid: 286,
  triglyceride: 1.2,
  cholesterol: 4.5,
  alt: 21,
  haemoglobin: 131,
}

export interface LabReport {
  id: string
  name: string
  found: Partial<Record<ValueName, number>>
  /** What a plan could aim at. */
  target: string
}

/** What a photo can show; the last one is no report at all. */
export const LAB_REPORTS: LabReport[] = [
  {
    id: 'lipids',
    name: '血脂偏高的体检报告',
    found: { ...USUAL, triglyceride: 2.3, cholesterol: 5.6 },
    target: '减掉肚子上的肉',
  },
  { id: 'sugar', name: '血糖偏高的体检报告', found: { ...USUAL, glucose: 6.7 }, target: '减掉肚子上的肉' },
  {
    id: 'pressure',
    name: '血压和尿酸偏高的体检报告',
    found: { ...USUAL, systolic: 146, diastolic: 92, uricAcid: 421 },
    target: '睡得更好',
  },
  { id: 'fine', name: '全部正常的体检报告', found: USUAL, target: '吃够蛋白质' },
  { id: 'other', name: '一张猫的照片', found: {}, target: '' },
]

const rowsOf = ({ found }: LabReport) =>
  (Object.entries(found) as [ValueName, number][]).map(([name, value]) => {
    const known: LabValue = VALUES[name]
    const mark = value > known.to ? '偏高' : value < known.from ? '偏低' : ''
    return { ...known, value, mark }
  })

/** A report in words: what stands out first, then all of it. */
export function readingOf(report: LabReport) {
  const rows = rowsOf(report)
  const striking = rows.filter(({ mark }) => mark)
  const table = [
    '| 项目 | 结果 | 参考范围 |',
    '|---|---|---|',
    ...[...striking, ...rows.filter(({ mark }) => !mark)].map(
      ({ name, value, unit, from, to, mark }) =>
        `| ${name} | ${mark ? `**${value} ${mark}**` : value} | ${from}–${to} ${unit} |`,
    ),
  ].join('\n')
  if (!striking.length) {
    return `**${rows.length} 项都在参考范围内。**照现在的样子吃和动，一年后再查一次就好。\n\n${table}`
  }
  const advice = striking.flatMap(one => (one.advice ? [`- **${one.name}**：${one.advice}`] : []))
  return [
    `**${striking.map(({ name, value, mark }) => `${name} ${value}，${mark}`).join('；')}。**其余 ${rows.length - striking.length} 项都在参考范围内。`,
    table,
    '### 先做这几件事',
    advice.join('\n'),
    nextTest(report),
    '这些话代替不了医生：正在吃药，或者哪里不舒服，先去看医生。',
  ].join('\n\n')
}

/** What stood out in a report, by name. */
export const strikingIn = (report: LabReport) => rowsOf(report).filter(({ mark }) => mark)

const PRESSURE = ['收缩压', '舒张压']

/** When to look again at what stood out. Blood pressure doesn't wait for the next blood test. */
export function nextTest(report: LabReport) {
  const names = strikingIn(report).map(({ name }) => name)
  const others = names.filter(name => !PRESSURE.includes(name))
  return [
    others.length < names.length && '**血压这一周就量：早晚各一次。**一周后还是高，去看医生；超过 180/110，当天就去。',
    others.length && `**三个月后复查${others.join('、')}。**抽血前一晚八点后只喝水，早上空腹去。`,
  ]
    .filter(Boolean)
    .join('\n\n')
}

interface StoredIndicators extends IndicatorRow {
  user_id: number
}

/** Earlier reports: months apart, each with what was measured then. */
export const indicators = part('labIndicators', (began): StoredIndicators[] =>
  (
    [
      [330, { systolic_pressure: 131, diastolic_pressure: 86, blood_sugar: 5.9, uric_acid: 352, blood_fat: 2.4 }],
      [241, { systolic_pressure: 127, diastolic_pressure: 83, blood_sugar: 5.7, uric_acid: 338 }],
      [152, { systolic_pressure: 126, diastolic_pressure: 82, blood_sugar: 5.8, blood_fat: 2.1 }],
      [96, { systolic_pressure: 122, blood_sugar: 5.4, uric_acid: 317, blood_fat: 1.9 }],
      [24, { systolic_pressure: 119, diastolic_pressure: 78, blood_sugar: 5.2, uric_acid: 301, blood_fat: 1.6 }],
      [9, { systolic_pressure: 121, diastolic_pressure: 79, blood_sugar: 5.3 }],
    ] as const
  ).map(([days, found]) => ({ user_id: XIAOMAN, created_at: began - days * DAY, ...found })),
)

/** Keeps what a report says for the curves. */
export function keepIndicators(c: Call, user_id: number, report: LabReport) {
  const found = rowsOf(report).flatMap(({ field, value }) => (field ? [[field, value]] : []))
  if (found.length) state(c, indicators).push({ user_id, created_at: Date.now(), ...Object.fromEntries(found) })
}

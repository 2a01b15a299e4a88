import type { ScaleReading } from '@/kit/scale'

/** The indicators that a stored reading keeps, by the names of the scale's maker. */
export const AllKeysMap = {
  ppWeightKg: 'weight',
  ppBMI: 'bmi',
  ppBodyAge: 'bodyage',
  ppBoneKg: 'boneamount',
  ppBodyfatKg: 'fatamount',
  ppFat: 'fat',
  ppBMR: 'mbr',
  ppWaterPercentage: 'moisture',
  ppBodySkeletal: 'muscle',
  ppProteinPercentage: 'protein',
  ppMusclePercentage: 'totalmuscle',
  ppMuscleKg: 'totalmuscleamount',
  ppVisceralFat: 'visceralfat',
  ppBodyFatSubCutPercentage: 'subcutis_fat_rate',
  ppBodyScore: 'score',
  ppFatGrade: 'fat_grade',
  ppBodyHealth: 'body_grade',
  ppHeartRate: 'heart_rate',
  ppBodyType: 'body_type',
  ppLoseFatWeightKg: 'fat_weight',
  ppControlWeightKg: 'control_weight',
  ppBodyMuscleControl: 'body_muscle_control',
  ppBodyStandardWeightKg: 'body_standard_weight',
  ppFatControlKg: 'fat_control',
} as const

export type IndicatorName = (typeof AllKeysMap)[keyof typeof AllKeysMap]

/** Each value, sent as text, with its grade in the field named after it with "_type". */
export type IndicatorFields = Partial<Record<IndicatorName, string | number> & Record<`${IndicatorName}_type`, string>>

export interface ServiceIndicator {
  bodyParamKey: string
  currentValue: number
  /** The grade's word. */
  standardTitle: string
}

/** The reading and the person, as the service of the scale's maker wants them. */
export interface ServiceInput extends Partial<ScaleReading> {
  impedance: number
  weightKg: string
  age: number | ''
  /** 0 female, 1 male. */
  sex: number
  height: number | ''
}

export const serviceInput = (
  reading: ScaleReading,
  person: { sex?: number; age?: number | ''; height?: number | '' },
): ServiceInput => ({
  ...reading,
  impedance: reading.resistance ?? 0,
  weightKg: weightKg(reading),
  age: person.age ?? '',
  sex: person.sex === 2 ? 0 : 1,
  height: person.height ?? '',
})

export const weightKg = ({ weight }: ScaleReading) => (Math.round(weight / 10) / 10).toFixed(1)

/** What is sent of a reading to be stored. */
export type ScaleRecord = IndicatorFields & { impedance: string }

export function scaleRecord(impedance: number, indicators: ServiceIndicator[]) {
  const record: ScaleRecord = { impedance: String(impedance) }
  const fields: Record<string, IndicatorName | undefined> = AllKeysMap
  for (const { bodyParamKey, currentValue, standardTitle } of indicators) {
    const field = fields[bodyParamKey]
    if (!field) continue
    record[field] = String(currentValue)
    record[`${field}_type`] = standardTitle
  }
  return record
}

/** What tells one weigh-in from another; a list of them needn't hold all of it. */
const FIGURES = ['weight', 'bmi', 'fat', 'impedance'] as const

type Figures = Partial<Record<(typeof FIGURES)[number], string | number>>

/** Whether two records came from the same stand on the scale, or from two that can't be told apart. */
export const isSameReading = (one: Figures, other: Figures) =>
  FIGURES.every(name => !one[name] || !other[name] || Number(one[name]) === Number(other[name]))

const errorMsg: Record<string, string | undefined> = {
  PP_ERROR_TYPE_IMPEDANCE_TWO_LEGS: '阻抗有误(明文阻抗 200~1200)',
  PP_ERROR_TYPE_HEIGHT: '身高有误，请输入正确的身高（90-220厘米)',
  PP_ERROR_TYPE_AGE: '年龄有误，请输入正确的年龄（6-99岁)',
  PP_ERROR_TYPE_WEIGHT: '体重有误，请输入正确的体重（20.0-400.0斤)',
  PP_ERROR_TYPE_PEOPLE_TYPE: '人群类型有误（0=普通人；1=运动员)',
  PP_ERROR_TYPE_SEX: '性别有误（0=女；1=男）',
}

/** Why the service could not make anything of a reading. */
export const serviceError = (type: string) =>
  errorMsg[type] ?? (type.startsWith('PP_ERROR_TYPE_IMPEDANCE') ? '阻抗有误' : '这次没有算出结果')

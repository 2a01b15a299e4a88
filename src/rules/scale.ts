/** The indicators that a stored reading keeps, by the names of the scale's maker. */
export const AllKeysMap: Record<string, string | undefined> = {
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
}

export interface ServiceIndicator {
  bodyParamKey: string
  currentValue: number
  standardTitle: string
}

/** What is stored of a reading: texts, each value with its grade. */
export function scaleRecord(impedance: number, indicators: ServiceIndicator[]) {
  const record: Record<string, string> = { impedance: String(impedance) }
  for (const { bodyParamKey, currentValue, standardTitle } of indicators) {
    const field = AllKeysMap[bodyParamKey]
    if (!field) continue
    record[field] = String(currentValue)
    record[`${field}_type`] = standardTitle
  }
  return record
}

const LEG_ERROR = '阻抗有误(明文阻抗 200~1200)'

export const errorMsg: Record<string, string | undefined> = {
  PP_ERROR_TYPE_IMPEDANCE_TWO_LEGS: LEG_ERROR,
  PP_ERROR_TYPE_HEIGHT: '身高有误，请输入正确的身高（90-220厘米)',
  PP_ERROR_TYPE_AGE: '年龄有误，请输入正确的年龄（6-99岁)',
  PP_ERROR_TYPE_WEIGHT: '体重有误，请输入正确的体重（20.0-400.0斤)',
  PP_ERROR_TYPE_PEOPLE_TYPE: '人群类型有误（0=普通人；1=运动员)',
  PP_ERROR_TYPE_SEX: '性别有误（0=女；1=男）',
}

export const serviceError = (type: string) =>
  errorMsg[type] ?? (type.startsWith('PP_ERROR_TYPE_IMPEDANCE') ? '阻抗有误' : '这次没有算出结果')

export interface Reading {
  /** Whole hundredths of a kilogram. */
  weight?: number
  resistance?: number
  isEnd?: boolean
  dateStr?: string
  [field: string]: unknown
}

/** Why an ended measurement is no use; empty when it is. */
export function endOf({ weight, resistance }: Reading) {
  if (!weight) return '未接收到数据'
  return resistance ? '' : '未获取阻抗值'
}

/** The reading and the person, as the service of the scale's maker wants them. It codes 0 female and 1 male. */
export const serviceInput = (reading: Reading, person: { sex: number; age: number | ''; height: number | '' }) => ({
  ...reading,
  weight: reading.weight ?? 0,
  impedance: reading.resistance ?? 0,
  weightKg: ((reading.weight ?? 0) / 100).toFixed(1),
  age: person.age,
  sex: person.sex === 2 ? 0 : 1,
  height: person.height,
})

/** The rows of a result, in their order. */
const ROWS = [
  { key: 'fat_grade', name: '肥胖等级', unit: '' },
  { key: 'bmi', name: 'BMI', unit: '' },
  { key: 'fatamount', name: '体脂', unit: '斤' },
  { key: 'fat', name: '体脂率', unit: '%' },
  { key: 'visceralfat', name: '内脏脂肪指数', unit: '' },
  { key: 'protein', name: '蛋白质率', unit: '%' },
  { key: 'totalmuscle', name: '肌肉率', unit: '%' },
  { key: 'muscle', name: '骨骼肌', unit: '%' },
  { key: 'moisture', name: '水分率', unit: '%' },
  { key: 'mbr', name: '参考基础代谢', unit: '' },
  { key: 'bodyage', name: '身体年龄', unit: '岁' },
] as const

export function resultRows(record: Record<string, string | number>) {
  return ROWS.filter(({ key }) => key in record).map(({ key, name, unit }) => {
    const label = String(record[`${key}_type`] ?? '')
    if (key === 'fat_grade') return { key, name, unit, value: label, label: '' }
    const value = unit === '斤' ? (Number(record[key]) * 2).toFixed(2) : String(record[key])
    return { key, name, unit, value, label }
  })
}

const NORMAL = '#00D4CF'
const colorArr: Record<string, string | undefined> = {
  偏重: '#CABB4F',
  偏低: '#CABB4F',
  偏大: '#CABB4F',
  不足: '#CABB4F',
  偏高: '#d4522b',
  正常: NORMAL,
  优秀: '#02C82D',
  年轻: '#13c886',
  标准: '#13c886',
  超高: '#FF1A1A',
}

export const gradeColor = (label: string) => colorArr[label] ?? NORMAL

/** The indicators that are shown on a bar, in their order. */
export const zbList = [
  'weight',
  'bmi',
  'fat',
  'visceralfat',
  'totalmuscle',
  'muscle',
  'moisture',
  'protein',
  'mbr',
] as const

export type IndicatorBarName = (typeof zbList)[number]

/** Those of them that tell muscle from fat. */
export const bondList = ['weight', 'muscle', 'fat'] as const

export const bmiGrade = ['偏瘦', '正常', '偏胖', '肥胖I级', '肥胖II级', '肥胖III级']

/** The same grades under their drawings. */
export const fatList = ['偏瘦', '正常', '超重', 'I级', 'II级', 'III级']

export const diagnosisList = [
  '低体重/虚弱型',
  '低体重/肌肉型',
  '标准体重/肥胖型',
  '标准体重/虚弱型',
  '标准体重/健康型',
  '标准体重/肌肉型',
  '高体重/虚弱型',
  '高体重/肥胖型',
  '高体重/肌肉型',
]

/** Whether a grade asks for nothing to be done. */
export const isFine = (grade = '') => !/^(偏|超|不足|亚)/.test(grade)

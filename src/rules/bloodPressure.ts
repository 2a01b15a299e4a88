// Readings to show what the page will tell: no device measures them yet.

export const periods = [
  { id: 'day', name: '日' },
  { id: 'week', name: '周' },
  { id: 'month', name: '月' },
] as const

/**
 * Derived from `periods`, so an entry added there makes the compiler ask for its key in every
 * `Record<Period, …>` below.
 */
export type Period = (typeof periods)[number]['id']

/**
 * Labels and readings belong together by position: the third of `day`, 07:00, goes with 125 and 85
 * in `pressures`. Each list here has seven entries, and so must the matching `values`.
 */
export const lineCategories: Record<Period, string[]> = {
  day: ['00:00', '03:00', '07:00', '11:00', '14:09', '18:35', '22:09'],
  week: ['周一', '周二', '周三', '周四', '周五', '周六', '周日'],
  month: ['1月', '2月', '3月', '4月', '5月', '6月', '7月'],
}

export const pressures: { name: string; colour: string; values: Record<Period, number[]> }[] = [
  {
    name: '收缩压',
    colour: '#63c2c2',
    values: {
      day: [120, 115, 125, 110, 130, 125, 120],
      week: [118, 122, 120, 125, 121, 119, 123],
      month: [120, 118, 122, 119, 124, 121, 125],
    },
  },
  {
    name: '舒张压',
    colour: '#ff651d',
    values: {
      day: [80, 75, 85, 70, 90, 85, 80],
      week: [78, 82, 80, 85, 81, 79, 83],
      month: [80, 78, 82, 79, 84, 81, 85],
    },
  },
]

/** Share in percent of the 23 readings, and how many they were. */
export const gradeShares = [
  { name: '正常血压', share: 56.5, count: 13, colour: '#5fe764' },
  { name: '正常高值', share: 30.4, count: 7, colour: '#63c2c2' },
  { name: '低血压', share: 13, count: 3, colour: '#ff651d' },
]

const labels = ['全天血压', '家测血压', '觉醒血压', '睡眠血压', '白昼血压', '夜间血压', '清晨血压', '凌晨血压']

/**
 * Every label gets the same pair, as texts, unlike the numbers in `pressures`.
 */
export const bpData = labels.map(label => ({ label, systolic: '101', diastolic: '78' }))

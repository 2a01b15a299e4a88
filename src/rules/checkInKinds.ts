/** The kinds of check-in by their numbers, which servers and links know; 4 to 6 are eaten between and after the meals. */
export const KIND_NAMES = {
  1: '早餐',
  2: '午餐',
  3: '晚餐',
  4: '早加餐',
  5: '午加餐',
  6: '晚加餐',
  7: '运动',
  8: '饮水',
} as const

export type CheckInKind = keyof typeof KIND_NAMES

export const EXTRA_MEALS = [4, 5, 6] as const
export const SPORT = 7
export const WATER = 8

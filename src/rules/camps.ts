import { date } from './time'

interface Phase {
  name: string
  isLive?: boolean
}

/** The phases as lists count them. */
export const LIST_PHASES: Record<number, Phase | undefined> = {
  1: { name: '进行中', isLive: true },
  2: { name: '已结束' },
  3: { name: '未开始' },
  4: { name: '报名中', isLive: true },
}

/** The phases as a camp's own page counts them. */
export const CAMP_PHASES: Record<number, Phase | undefined> = {
  0: { name: '报名未开始' },
  1: { name: '报名中', isLive: true },
  2: { name: '报名已结束' },
  3: { name: '活动未开始' },
  4: { name: '活动进行中', isLive: true },
  5: { name: '活动已结束' },
}

const OPEN = 1
const WAITING = 0
const ACCEPTED = 1

/** What somebody can do in a camp: the sign-up comes first, whatever became of an earlier one. */
export function campStep({ status, health_status }: { status: number; health_status?: number }) {
  if (status === OPEN) return 'signUp'
  if (health_status === WAITING) return 'waiting'
  return health_status === ACCEPTED ? 'weighIn' : undefined
}

export const period = (from: number, to: number, format: string) => `${date(format, from)}-${date(format, to)}`

/** The box that a sign-up is for, or what is wrong with what was typed. */
export function boxNumber(typed: string): number | string {
  const box = Number(typed)
  if (Number.isNaN(box)) return '请输入正整数'
  return box > 0 ? Math.max(1, Math.floor(box)) : '不能小于 0'
}

/** Links that were built from an unset value carry such texts. */
export const campIn = (camp_id?: string) => (camp_id && camp_id !== 'undefined' ? camp_id : '')

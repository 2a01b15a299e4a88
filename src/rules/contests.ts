import type { Contest } from '@/api/contests'

const TO_COME = 2
const ENDED = 3
const OPEN = 4
const RUNNING = 5

/** In words, and whether something can be done now. */
export function contestState({ activity_status }: Pick<Contest, 'activity_status'>) {
  if (activity_status === TO_COME) return { text: '未开始', isOn: false }
  if (activity_status === ENDED) return { text: '已结束', isOn: false }
  return { text: '进行中', isOn: activity_status === OPEN || activity_status === RUNNING }
}

export interface ContestStep {
  text: string
  /** Nothing when there is nothing to do but wait. */
  does?: 'sign' | 'weigh'
}

/** What somebody can do in a contest beside looking at its ranking. */
export function contestStep({
  activity_status,
  enroll_status = 0,
}: Pick<Contest, 'activity_status' | 'enroll_status'>): ContestStep | undefined {
  if (activity_status === ENDED) return undefined
  if (activity_status === TO_COME) return { text: '活动未开始' }
  if (enroll_status === 0 && activity_status === OPEN) return { text: '立即报名', does: 'sign' }
  if (enroll_status === 1 && activity_status !== RUNNING) return { text: '待审核' }
  if (enroll_status === 2) return { text: '上秤打卡', does: 'weigh' }
  if (enroll_status === 3 && activity_status !== RUNNING) return { text: '重新报名', does: 'sign' }
  return undefined
}

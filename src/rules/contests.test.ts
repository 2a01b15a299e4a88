/*
 * Checks the step offered for pairs of contest state and sign-up state, where an absent sign-up
 * state counts as 0.
 */
import { expect, test } from 'vitest'
import { contestStep } from './contests'

test.each([
  [2, 0, '活动未开始'],
  [3, 2, undefined],
  [4, 0, '立即报名'],
  [4, undefined, '立即报名'],
  [4, 1, '待审核'],
  [4, 2, '上秤打卡'],
  [4, 3, '重新报名'],
  [5, 0, undefined],
  [5, 1, undefined],
  [5, 2, '上秤打卡'],
  [5, 3, undefined],
])('contest in state %i, sign-up in state %s: %s', (activity_status, enroll_status, text) => {
  // Where no step is offered, contestStep returns undefined and `?.` passes that on.
  expect(contestStep({ activity_status, enroll_status })?.text).toBe(text)
})

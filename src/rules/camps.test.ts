/*
 * Runs typed box numbers and camp states through boxNumber and campStep, comparing a number with a
 * message, or a step with undefined.
 */
import { expect, test } from 'vitest'
import { boxNumber, campStep } from './camps'

// An empty text counts as 0, because Number('') is 0; 0.5 floors to 0 and is raised to box 1.
test.each([
  ['abc', '请输入正整数'],
  ['0', '不能小于 0'],
  ['-1', '不能小于 0'],
  ['', '不能小于 0'],
  ['2.7', 2],
  ['0.5', 1],
])('box "%s" is taken as %s', (typed, box) => {
  expect(boxNumber(typed)).toBe(box)
})

test.each([
  [{ status: 1, health_status: 0 }, 'signUp'],
  [{ status: 2, health_status: 0 }, 'waiting'],
  [{ status: 4, health_status: 1 }, 'weighIn'],
  [{ status: 4, health_status: 2 }, undefined],
  [{ status: 4 }, undefined],
])('in a camp with %j one can do: %s', (camp, step) => {
  expect(campStep(camp)).toBe(step)
})

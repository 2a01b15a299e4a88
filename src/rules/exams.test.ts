/*
 * Checks how exam questions are numbered, what stops a paper that is handed in by hand, and which
 * answers are sent. Both paper functions take the items that toAnswer builds, with a few fields
 * filled in as if somebody had answered.
 */
import { expect, test } from 'vitest'
import { answersOf, chineseNumeral, paperObstacle, toAnswer, type QuestionItem } from './exams'

test('questions are numbered in words up to a hundred', () => {
  expect([1, 10, 12, 20, 23, 99, 100, 101].map(chineseNumeral)).toEqual([
    '一',
    '十',
    '十二',
    '二十',
    '二十三',
    '九十九',
    '一百',
    '',
  ])
})

const item = (id: number, type: number, answered: Partial<QuestionItem> = {}): QuestionItem => ({
  ...toAnswer({ id, type, content: '', answer: [] }),
  ...answered,
})

// The first obstacle in the order of the paper is the one reported, and places count from 1,
// whatever the ids are.
test.each([
  [[item(1, 1, { val: ['2'] }), item(2, 3)], '第2道题未输入答案！'],
  [[item(1, 2), item(2, 3)], '第1道题未选择答案！'],
  [[item(1, 2, { val: ['2'] })], '第1是多选题,请至少选择2个答案！'],
  [[item(1, 1, { val: ['2'] }), item(2, 2, { val: ['1', '2'] }), item(3, 3, { content: '贫血' })], ''],
])('a paper is handed in by hand once it is whole (%#)', (items, obstacle) => {
  expect(paperObstacle(items)).toBe(obstacle)
})

// Question 2 has one choice of several, which paperObstacle would refuse, but answersOf sends it.
// A written one goes out even when empty.
test('what time cuts off is sent as it stands, without the choices that were not made', () => {
  expect(answersOf([item(1, 1), item(2, 2, { val: ['3'] }), item(3, 3)])).toEqual([
    { id: 2, answer: ['3'], content: '' },
    { id: 3, answer: [0], content: '' },
  ])
})

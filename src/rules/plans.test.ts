import { expect, test } from 'vitest'
import { isOrderNumber, planStep, shownEntries } from './plans'

test.each([
  ['no_birthday', undefined, { open: '/health/improve-info' }],
  ['exist_doing_scale_fat_reduction_plan', 7, { open: '/subPackages/fat-plan/detail', query: { id: 7 } }],
  ['exist_doing_scale_fat_reduction_plan', undefined, undefined],
  ['no_goods', undefined, { ask: 'order' }],
  ['', undefined, undefined],
])('plan status "%s" with plan %s leads to %j', (status, id, step) => {
  expect(planStep(status, id)).toEqual(step)
})

test.each([
  ['1234 5678 9012 3456 7890', true],
  ['1234567890123456789', false],
  ['123456789012345678901', false],
])('order number "%s" counts: %s', (typed, valid) => {
  expect(isOrderNumber(typed)).toBe(valid)
})

test('only entries that the server switched on with the number 1 are shown', () => {
  const flags = { ai_entrance_button: 1, tongue_diagnosis_entrance_button: '1' as unknown as number }
  expect(shownEntries(flags).map(entry => entry.title)).toEqual(['Tazu'])
})

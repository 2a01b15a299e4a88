/*
 * Pins down the rules around a fat reduction plan: the step that its status leads to, its
 * calendar, its reminders, its chart and the advice in its report. Most cases sit on a limit,
 * where a changed comparison or rounding would show at once. Times are written with +08:00, since
 * the rules read days in China's time and not in that of the machine.
 */
import { expect, test } from 'vitest'
import {
  FIRST_WEIGH_IN,
  hoursUp,
  isOrderNumber,
  planChart,
  planReminder,
  planStep,
  planWeeks,
  shownEntries,
  sleepAdvice,
  waterAdvice,
} from './plans'

// A running plan without an id leads nowhere, as there would be no page to open. An empty status
// matches no case, unlike an undefined one, which asks for the missing data.
test.each([
  ['no_birthday', undefined, { open: '/health/improve-info' }],
  [undefined, undefined, { open: '/health/improve-info' }],
  ['exist_doing_scale_fat_reduction_plan', 7, { open: '/subPackages/fat-plan/detail', query: { id: 7 } }],
  ['exist_doing_scale_fat_reduction_plan', undefined, undefined],
  ['no_goods', undefined, { ask: 'order' }],
  ['no_enough_weight', undefined, { say: '体重偏低，不适合减脂，请咨询医生' }],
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

// The cast lets the text '1' past the type; the comparison is strict, so that entry stays hidden.
test('only entries that the server switched on with the number 1 are shown', () => {
  const flags = { ai_entrance_button: 1, tongue_diagnosis_entrance_button: '1' as unknown as number }
  expect(shownEntries(flags).map(entry => entry.title)).toEqual(['Tazu'])
})

// Ids count from the plan's first day. A Wednesday has three cells before it, so 3 + 20 days need
// four weeks, and the last cell is 27 - 3 = 24.
test.each([
  // A Wednesday, a Sunday, and a Monday whose last day is a Saturday.
  ['2026-12-16T00:00:00+08:00', 20, [-3, 24], 4],
  ['2026-12-20T00:00:00+08:00', 20, [0, 20], 3],
  ['2026-12-21T00:00:00+08:00', 20, [-1, 19], 3],
])('the weeks of a plan that starts on %s', (start, days, [first, last], count) => {
  const weeks = planWeeks(Date.parse(start), days)
  expect(weeks).toHaveLength(count)
  expect([weeks[0]![0]!.id, weeks.at(-1)![6]!.id]).toEqual([first, last])
  expect(weeks.flat().find(({ id }) => id === 0)!.day).toBe(Number(start.slice(8, 10)))
})

// Lacking sleep matters on the 21st day only; before that just the weigh-in is asked for. Flags
// left out ask for nothing. Only the page is compared, so the second and fourth rows look alike
// although their texts differ.
test.each([
  [{ is_21th_day: true, is_today_weight: false, is_20th_day_sleep: false }, '/health/clock/record'],
  [{ is_21th_day: true, is_today_weight: false, is_20th_day_sleep: true }, FIRST_WEIGH_IN.opens],
  [{ is_21th_day: true, is_today_weight: true, is_20th_day_sleep: false }, '/health/clock/sleep'],
  [{ is_21th_day: false, is_today_weight: false, is_20th_day_sleep: false }, FIRST_WEIGH_IN.opens],
  [{ is_21th_day: true, is_today_weight: true, is_20th_day_sleep: true }, undefined],
  [{}, undefined],
])('a plan with %j asks for %s', (plan, opens) => {
  expect(planReminder(plan)?.opens).toBe(opens)
})

// 27,000,000 ms are exactly 7.5 hours; a single millisecond more already makes 7.6.
test('hours of sleep are rounded up to one decimal', () => {
  expect([hoursUp(27_000_000), hoursUp(27_000_001), hoursUp()]).toEqual([7.5, 7.6, 0])
})

// This midnight in China is still the 1st in UTC, so '02' proves which day is taken.
test('a chart begins at its lowest value and names its days by two digits', () => {
  const x = Date.parse('2024-06-02T00:00:00+08:00')
  const points = [45, 0, 70].map((y, day) => ({ x: x + day * 86_400_000, y }))
  expect(planChart(points, 'weight_analysis')).toEqual({
    categories: ['02', '03', '04'],
    lines: [[45, 0, 70]],
    unit: '斤',
    from: 0,
  })
  // The empty list stays as an empty line, and days and lowest value come from the other one.
  const motion = { calorie_consume: [{ x, y: 300 }], calorie_intake: [] }
  expect(planChart(motion, 'diet_motion_analysis')).toMatchObject({ from: 300, lines: [[300], []] })
  expect(planChart([], 'water_analysis')).toBeUndefined()
  expect(planChart(undefined, 'water_analysis')).toBeUndefined()
})

// The third head judges the sum: 15 + 15 reaches 30 although neither share does so alone. With 10
// + 10 only the praise is left.
test.each([
  [30, 0, ['入睡时间晚于23点的天数占比≥30%', '6小时的天数占比≥30%']],
  [10, 10, ['占比＜30%']],
  [15, 15, ['占比≥30%']],
  [40, 40, ['占比≥30%', '占比≥30%', '占比≥30%']],
])('late nights on %d %% and short ones on %d %% of the days', (late, short, heads) => {
  const advice = sleepAdvice({ sleep_time_precent: late, sleep_duration_precent: short } as never)
  expect(advice.map(({ head }) => head)).toEqual(heads.map(head => expect.stringContaining(head)))
  // Shares are told as days.
  if (late === 40) expect(advice[0]!.text).toContain('有8天23点后睡觉')
})

test('water is judged by two litres a day', () => {
  expect([1999, 2000, undefined].map(water => waterAdvice(water)?.head)).toEqual([
    '饮水（日饮水量＜2000ml）',
    '饮水（日饮水量≥2000ml）',
    undefined,
  ])
})

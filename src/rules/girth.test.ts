/*
 * Checks how body measurements are shown and stored: icons, the level against a normal range, the
 * end of a chart's axis, and the way from a stored record to rows and from measured parts to what
 * is sent.
 */
import { expect, test } from 'vitest'
import { axisEnd, girthLevel, girthRecord, girthRows, listedGirths, partIcon } from './girth'

// The ratio and the score have one picture each, so being chosen changes nothing for them.
test.each([
  ['left_arm', true, 'body-round/left-arm-icon2.png'],
  ['waist_to_hip_ratio', false, 'approve/waist_to_hip_ratio-icon.png'],
  ['score', false, 'body-round/score-icon.png'],
  ['wrist', false, 'body-round/defalut-icon.png'],
  ['', true, 'body-round/defalut-icon2.png'],
])('the part "%s" (chosen: %s) has the picture %s', (code, isChosen, path) => {
  expect(partIcon(code, isChosen)).toBe(path)
})

// The limits themselves still count as normal. Equal limits put the dot in the middle at 49.5,
// which avoids dividing by zero, and 180 would land at 148.5 but is held at 97.
test.each([
  [30, 60, 80, '偏低', 16.65],
  [60, 60, 80, '标准', 33],
  [80, 60, 80, '标准', 66],
  [80, 80, 80, '标准', 49.5],
  [100, 60, 80, '偏高', 82.5],
  [180, 60, 80, '偏高', 97],
])('%d cm between %d and %d cm are %s', (value, min, max, name, place) => {
  expect(girthLevel(value, min, max)).toEqual({ name, place: expect.closeTo(place) })
})

// A fifth of the largest value is rounded up to 1, 2, 3, 5 or 10 times a power of ten: 101.3 / 5 =
// 20.26 becomes 30, so the axis ends at 150. An empty list falls back to 0.1.
test.each([
  [[78.4, 88.6], 100],
  [[67.8], 100],
  [[100], 100],
  [[101.3], 150],
  [[27.6], 50],
  [[0.74, 0.88], 1],
  [[], 0.1],
])('a curve of %j stands on an axis up to %d', (values, end) => {
  expect(axisEnd(values)).toBe(end)
})

/**
 * Mixes the ways in which a missing value can arrive: "0.00", null, an empty text or no key.
 */
const record = {
  waist: '78.40',
  buttocks: '0.00',
  head: null,
  shoulder: 101,
  left_arm: '',
  left_calf: 36,
  waist_min: '62.7',
  waist_max: 80,
  shoulder_max: 104,
  custom_parameters: [
    { name: '手腕', value: '15.2' },
    { name: '脚踝', value: '0' },
  ],
  score: '93.5',
}

test('a record shows what was measured, and compares it where both limits are known', () => {
  expect(listedGirths(record).map(({ name, value }) => [name, value])).toEqual([
    ['腰', 78.4],
    ['肩', 101],
    ['左小腿', 36],
  ])
  // The shoulder has only an upper limit, so it gets no range. Scores show two decimals, lengths
  // one.
  expect(girthRows(record).map(({ name, value, range }) => [name, value, range?.level.name])).toEqual([
    ['腰', '78.4', '标准'],
    ['肩围', '101.0', undefined],
    ['左小腿', '36.0', undefined],
    ['手腕', '15.2', undefined],
    ['体围得分', '93.50', undefined],
  ])
})

test('standard parts are stored as text, own ones by name and only where there are any', () => {
  const waist = { code: 'waist', name: '腰围', is_customize_part: 0, value: 72.5 }
  const neck = { code: 'neck', name: '颈围', is_customize_part: 0, value: null }
  const wrist = { code: '', name: '手腕', is_customize_part: 1, value: 15 }
  // With no own parts the key custom_parameters is absent, not an empty list.
  expect(girthRecord([waist, neck], 1)).toEqual({ waist: '72.5', neck: '', type: 1 })
  expect(girthRecord([waist, wrist], 2)).toEqual({
    waist: '72.5',
    custom_parameters: [{ name: '手腕', value: 15 }],
    type: 2,
  })
})

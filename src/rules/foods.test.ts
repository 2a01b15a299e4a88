/*
 * Checks the arithmetic behind logging food and sport: typing an amount, turning it into energy
 * and grams, adding up a meal, merging repeated sports and ranking a food. The entries `apple` and
 * `run` are shared by several tests, which spread them into copies instead of changing them.
 */
import { expect, test } from 'vitest'
import type { AmountEntry } from '@/api/foods'
import { addSport, batchOf, energyOf, gramsOf, rankOf, totalOf, typeAmount } from './foods'

// A second point is ignored, and a digit replaces a lone "0" but follows "0.".
test.each([
  [['7'], '7'],
  [['.', '.', '5'], '0.5'],
  [['1', '2', '.', '5'], '12.5'],
  [['0', '0', '7'], '7'],
  [['1', '2', 'delete'], '1'],
  [['7', 'delete', 'delete'], '0'],
  [['.', 'delete'], '0'],
])('the keys %j give %s', (keys, amount) => {
  expect(keys.reduce(typeAmount, '0')).toBe(amount)
})

const apple: AmountEntry = { id: 1, name: '苹果', calory: 52, protein: 0.3, edible: 85 }
const run: AmountEntry = { id: 2, type: 7, name: '慢跑', old_burn_calorie: 300, sport_time: 60 }

// Energy is the reference energy times amount, divided by the reference amount: 300 * 45 / 60 =
// 225 for the run. Without a sport_time, `edible` takes its place: 300 * 45 / 30 = 450. With
// neither the division gives Infinity, which becomes 0. The soup comes to a hair under 100.5 in
// binary and must still round up to 101.
test.each<[AmountEntry, number, number]>([
  [apple, 150, 78],
  [apple, 1, 1],
  [{ name: '蛋糕', old_burn_calorie: '57.5', calory: 1 }, 10, 6],
  [{ name: '汤', calory: 1.005 }, 10_000, 101],
  [run, 45, 225],
  [{ ...run, type: '7', sport_time: undefined, edible: 30 }, 45, 450],
  [{ ...run, sport_time: 0 }, 45, 0],
  [{ name: '没有数据' }, 100, 0],
])('the energy of %j at %d is %d kcal', (entry, amount, energy) => {
  expect(energyOf(entry, amount)).toBe(energy)
})

test('the totals of a meal are rounded entry by entry, to hundredths', () => {
  expect(totalOf('calory', [{ ...apple, quantity: 150 }])).toBe(78)
  // 0.3 * 150 = 45 is rounded as hundredths and divided by 100 only after adding.
  expect(totalOf('protein', [{ ...apple, quantity: 150 }])).toBe(0.45)
  const trace = { name: '茶', protein: 0.2, quantity: 1 }
  expect(totalOf('protein', [trace, trace])).toBe(0)
  // No more protein than there is in the food, however little of it can be eaten.
  expect(gramsOf('protein', { name: '小龙虾', protein: 18.9, edible: 21, quantity: 150 })).toBe(28)
})

test('the same sport twice is one entry with the time of both', () => {
  // The second entry has the same id, so it lengthens the first: 30 + 15 = 45 minutes, with the
  // energy worked out anew.
  const entries = [30, 15].reduce<AmountEntry[]>((all, value) => addSport(all, { ...run, value, quantity: value }), [])
  expect(entries).toEqual([{ ...run, value: 45, quantity: 45, burn_calorie: 225 }])
  expect(batchOf(7, entries)).toMatchObject({
    type: '7',
    type_name: '运动',
    list: [{ sport_id: 2, quantity: 45, is_revise: 1, is_delete: 1 }],
  })
})

// The rank is 100 minus the share: 80 gives 20 of the 33 in the first band, 50 gives (50 - 34) /
// 32, half of the second.
test.each([
  [100, { band: 0, position: 0 }],
  [80, { band: 0, position: (20 / 33) * 100 }],
  [50, { band: 1, position: 50 }],
  [0, { band: 2, position: 100 }],
  [101, undefined],
])('with %d %% of grains above it a food stands at %j', (percent, place) => {
  expect(rankOf(percent)).toEqual(place)
})

/*
 * Checks how the rows of a check-in day are added to, changed, removed, sent and merged. Small
 * builders make the foods, rows and batches, and most results are reduced to kind, total and
 * joined names, so that order and sums show at once. The last two tests play through a day that
 * was also changed elsewhere, where a merge must keep both sides and a save is judged by comparing
 * days.
 */
import { expect, test } from 'vitest'
import type { CheckInRow } from '@/api/checkIns'
import { addBatch, changeStored, entriesToSave, hasArrived, hoursOf, removeEntry, withChanges } from './checkInEntries'

const food = (name: string, burn_calorie: number, more: object = {}) => ({
  name,
  burn_calorie,
  picture: '',
  quantity: 100,
  is_revise: 1,
  ...more,
})
/**
 * The total has to be the sum of the entries, since the functions under test recompute it and
 * whole rows are compared with these.
 */
const breakfast = (...list: ReturnType<typeof food>[]): CheckInRow => ({
  type: 1,
  type_name: '早餐',
  burn_calorie: list.reduce((sum, entry) => sum + entry.burn_calorie, 0),
  list,
})
const water: CheckInRow = {
  type: 8,
  type_name: '饮水',
  burn_calorie: 300,
  list: [{ id: 1, water_value: 300, created_at: 0 }],
}
const batch = (type: string, ...list: ReturnType<typeof food>[]) => ({
  type,
  type_name: '',
  burn_calorie: 0 as const,
  list,
})
/**
 * Water entries have no name, so each one reads as 水.
 */
const outline = (rows: CheckInRow[]) =>
  rows.map(row => [row.type, row.burn_calorie, row.list.map(entry => ('name' in entry ? entry.name : '水')).join('')])

test('what was chosen comes before what was there, and a new kind before all others', () => {
  // The batch is reversed when it joins an existing row: A, B before X becomes B, A, X, with 20 +
  // 30 + 10 = 60.
  const rows = addBatch([water, breakfast(food('X', 10))], batch('1', food('A', 20, { id: 7 }), food('B', 30)))
  expect(outline(rows)).toEqual([
    [8, 300, '水'],
    [1, 60, 'BAX'],
  ])
  // The food's own id must not be taken for that of a stored entry.
  expect(rows[1]!.list[1]).not.toHaveProperty('id')
  // A row for a new kind keeps the order of its batch, so 走 stays before 跑.
  expect(outline(addBatch(rows, batch('7', food('走', 90), food('跑', 10))))[0]).toEqual([7, 100, '走跑'])
})

test('a change meets its own entry, though the same food stands twice', () => {
  const [first, second] = [food('蛋', 80, { id: 1, food_id: 5 }), food('蛋', 80, { id: 2, food_id: 5 })]
  // The type only serves to find the row. Just the quantity and the energy are copied into the
  // entry, which is why the expected one has no type.
  const changed = { ...second, type: 1, quantity: 200, burn_calorie: 160 }
  expect(changeStored([water, breakfast(first, second)], changed)).toEqual([
    water,
    breakfast(first, { ...second, quantity: 200, burn_calorie: 160 }),
  ])
  // The row is found but id 2 is not in it, so the place is -1 and the row stays as it was.
  expect(changeStored([breakfast(first)], changed)).toEqual([breakfast(first)])
})

test('a row goes with its last entry', () => {
  const rows = removeEntry([breakfast(food('A', 20), food('B', 30)), water], 1, 0)
  expect(outline(rows)[0]).toEqual([1, 30, 'B'])
  expect(removeEntry(rows, 1, 0)).toEqual([water])
})

test('a day is sent from its last entry to its first', () => {
  // The food_id of 9 is a decoy: for sport, cen_id must come from sport_id.
  const sport = { ...batch('7'), type: 7 as const, list: [food('走', 90, { sport_id: 3, food_id: 9 })] }
  const rows = [breakfast(food('A', 20, { food_id: 1 }), food('B', 30, { food_id: 2 })), sport, water]
  expect(entriesToSave(rows).map(({ type, cen_id }) => [type, cen_id])).toEqual([
    [8, undefined],
    [7, 3],
    [1, 2],
    [1, 1],
  ])
})

// 7.35 hours are 73.5 tenths, which round up to 74; a whole number still keeps its decimal.
test.each([
  [7.35, '7.4'],
  [8, '8.0'],
])('%s hours of sleep read %s', (hours, text) => {
  expect(hoursOf(hours * 3_600_000)).toBe(text)
})

test('what was changed on a day joins what was recorded elsewhere meanwhile', () => {
  // Entries are told apart by kind, food number and quantity, so each food needs a food_id of its
  // own, here 1 to 4.
  const [egg, rice, milk, tea] = ['蛋', '饭', '奶', '茶'].map((name, id) => food(name, 10, { food_id: id + 1 }))
  const before = [breakfast(egg!, rice!)]
  const elsewhere = [breakfast(milk!, egg!, rice!), water]
  const names = (changed: CheckInRow[], now = elsewhere) => outline(withChanges(now, before, changed))
  // Nothing was changed here, so the day as it is now is returned.
  expect(names(before)).toEqual(outline(elsewhere))
  // Nothing was recorded elsewhere, so the changed rows are taken over in their own order.
  expect(names([breakfast(tea!, rice!)], before)).toEqual([[1, 20, '茶饭']])
  // Against the earlier day 蛋 is gone, while 茶 and a second 饭 are new. 蛋 is taken out of the
  // present day, which leaves 奶饭, and the two additions go in front in the order they had on the
  // screen.
  expect(names([breakfast(tea!, rice!, rice!)])).toEqual([
    [1, 40, '茶饭奶饭'],
    [8, 300, '水'],
  ])
})

test('a save without an answer has arrived where its changes stand, whatever was recorded since', () => {
  const [egg, rice, milk, tea] = ['蛋', '饭', '奶', '茶'].map((name, id) => food(name, 10, { food_id: id + 1 }))
  const before = [breakfast(egg!, rice!)]
  const sent = [breakfast(tea!, egg!)]
  // The day differs from what was sent by 奶 alone, but from the earlier day by three entries: 奶, 茶
  // and 饭.
  expect(hasArrived([breakfast(milk!, tea!, egg!), water], before, sent)).toBe(true)
  // Now the earlier day is nearer: one entry apart, against three for what was sent.
  expect(hasArrived([breakfast(milk!, egg!, rice!)], before, sent)).toBe(false)
  expect(hasArrived(before, before, [breakfast(egg!)])).toBe(false)
})

import type { CheckInEntry, CheckInRow, DietAndSport, EnergyRow, Tip, WaterRow } from '@/api/checkIns'
import type { AmountBatch, AmountEntry } from '@/api/foods'
import { SPORT, WATER } from './checkInKinds'

export const isWater = (row: CheckInRow): row is WaterRow => row.type === WATER

const isOf = (row: CheckInRow, kind: number | string): row is EnergyRow => !isWater(row) && row.type === Number(kind)

/** Its total is what its entries give. */
const withEntries = (row: EnergyRow, list: CheckInEntry[]): EnergyRow => ({
  ...row,
  list,
  burn_calorie: list.reduce((sum, entry) => sum + (entry.burn_calorie || 0), 0),
})

/** What was chosen, as an entry of the day. The id that it brings is the food's own. */
const newEntry = ({ id: _food, ...entry }: AmountEntry): CheckInEntry => ({
  ...entry,
  picture: entry.picture ?? entry.cover ?? '',
  quantity: Number(entry.quantity),
  burn_calorie: Number(entry.burn_calorie) || 0,
  is_revise: 1,
})

/** Puts what was chosen before the entries of its kind, the latest first; a kind that is new comes first of all. */
export function addBatch(rows: CheckInRow[], batch: AmountBatch): CheckInRow[] {
  const added = batch.list.map(newEntry)
  if (rows.some(row => isOf(row, batch.type))) {
    return rows.map(row => (isOf(row, batch.type) ? withEntries(row, [...added.reverse(), ...row.list]) : row))
  }
  const { type_name } = batch
  const type = Number(batch.type) as EnergyRow['type']
  return [withEntries({ type, type_name, burn_calorie: 0, list: [] }, added), ...rows]
}

type Change = Pick<CheckInEntry, 'quantity' | 'burn_calorie'>

export const changeEntry = (rows: CheckInRow[], kind: number | string, place: number, change: Change) =>
  rows.map(row => {
    if (!isOf(row, kind) || !row.list[place]) return row
    const { quantity, burn_calorie } = change
    return withEntries(row, row.list.with(place, { ...row.list[place], quantity, burn_calorie }))
  })

/** A change that was made where the same day was shown. The same food may stand twice: the stored entry counts. */
export function changeStored(rows: CheckInRow[], changed: AmountEntry & Change) {
  const row = rows.find(row => isOf(row, changed.type ?? 0)) as EnergyRow | undefined
  const place = row?.list.findIndex(entry =>
    changed.id ? entry.id === changed.id : entry.food_id === changed.food_id && entry.sport_id === changed.sport_id,
  )
  return row ? changeEntry(rows, row.type, place ?? -1, changed) : rows
}

/** A row goes with its last entry. */
export const removeEntry = (rows: CheckInRow[], kind: number | string, place: number) =>
  rows.flatMap((row): CheckInRow[] => {
    if (!isOf(row, kind)) return [row]
    return row.list.length > 1 ? [withEntries(row, row.list.toSpliced(place, 1))] : []
  })

/** The day as it is sent: its entries from the last on the screen to the first. */
export const entriesToSave = (rows: CheckInRow[]): DietAndSport['cen'] =>
  rows
    .flatMap(row =>
      isWater(row)
        ? row.list.map(() => ({ type: WATER }))
        : row.list.map(({ food_id, sport_id, quantity, is_revise }) => ({
            type: row.type,
            cen_id: row.type === SPORT ? sport_id : food_id,
            quantity,
            is_revise,
          })),
    )
    .reverse()

/** What a day holds of food and sport, each by its kind, its number and its amount: not every server gives them ids. */
const namesOf = (rows: CheckInRow[]) =>
  entriesToSave(rows.filter(row => !isWater(row))).map(({ type, cen_id, quantity }) =>
    [type, cen_id, quantity].map(Number).join(),
  )

/** The entries that another day lacks; one that stands twice here and once there is lacking once. */
function lackingIn(other: CheckInRow[], rows: CheckInRow[]): EnergyRow[] {
  const names = namesOf(other)
  return rows.flatMap(row => {
    if (isWater(row)) return []
    const list = row.list.filter(entry => {
      const place = names.indexOf(namesOf([{ ...row, list: [entry] }])[0]!)
      if (place >= 0) names.splice(place, 1)
      return place < 0
    })
    return list.length ? [withEntries(row, list)] : []
  })
}

/** How many entries only one of two days holds. */
const differences = (one: CheckInRow[], other: CheckInRow[]) =>
  namesOf([...lackingIn(one, other), ...lackingIn(other, one)]).length

/** Whether two days hold the same food and sport, in whatever order they stand. */
export const hasSameEntries = (one: CheckInRow[], other: CheckInRow[]) => !differences(one, other)

/** Whether a day has taken in what was sent for it, also when more was recorded since. */
export const hasArrived = (now: CheckInRow[], before: CheckInRow[], sent: CheckInRow[]) =>
  differences(now, sent) < differences(now, before)

/** Water has a page of its own, and comes last. */
export const withWaterOf = (now: CheckInRow[], rows: CheckInRow[]) => [
  ...rows.filter(row => !isWater(row)),
  ...now.filter(isWater),
]

/** A day as the server has it now, with what somebody has changed on it since it stood as `before`. */
export function withChanges(now: CheckInRow[], before: CheckInRow[], changed: CheckInRow[]) {
  if (hasSameEntries(before, changed)) return now
  // All stays in its place.
  if (hasSameEntries(before, now)) return withWaterOf(now, changed)
  const removed = lackingIn(changed, before)
  const left = now.flatMap((row): CheckInRow[] => (isWater(row) ? [row] : lackingIn(removed, [row])))
  return lackingIn(before, changed).reduce<CheckInRow[]>((rows, { type, type_name, list }) => {
    return addBatch(rows, { type: String(type), type_name, burn_calorie: 0, list: list.toReversed() })
  }, left)
}

/** In hours with one decimal. */
export const hoursOf = (milliseconds: number) => (Math.round(milliseconds / 360_000) / 10).toFixed(1)

const escaped = (text: string) => text.replace(/[&<>"]/g, character => `&#${character.charCodeAt(0)};`)

/** A tip as rich text in which its goods stand out. A name may hold anything, "$&" as well as "<". */
export const highlighted = ({ content, goods_name }: Tip) =>
  content.replaceAll('$goods_name', () => `<b style="color: var(--accent)">${escaped(goods_name)}</b>`)

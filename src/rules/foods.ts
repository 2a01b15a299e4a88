import type { AmountBatch, AmountEntry, Food, Sport } from '@/api/foods'
import { KIND_NAMES, SPORT, type CheckInKind } from './checkInKinds'

const isSport = ({ type }: Pick<AmountEntry, 'type'>) => Number(type) === SPORT

/** Halves go up, also those that binary fractions miss by a hair. */
const whole = (value: number) => (Number.isFinite(value) ? Math.round(Number(value.toPrecision(12))) : 0)

/** What the keyboard holds after a key: a digit, the point or "delete". Nothing typed is "0". */
export function typeAmount(typed: string, key: string) {
  if (key === 'delete') return typed.slice(0, -1) || '0'
  if (key === '.') return typed.includes('.') ? typed : `${typed}.`
  return typed === '0' ? key : typed + key
}

/** The energy to which the reference amount refers. */
export const referenceEnergy = ({ old_burn_calorie, calory }: AmountEntry) => Number(old_burn_calorie || calory) || 0

/** The amount to which the energy refers: 100 g of a food, an hour of a sport for instance. */
export const referenceAmount = (entry: AmountEntry) =>
  isSport(entry) ? Number(entry.sport_time || entry.edible) || 0 : 100

/** In whole kcal; 0 where something isn't known. */
export const energyOf = (entry: AmountEntry, amount: number) =>
  whole((referenceEnergy(entry) * amount) / referenceAmount(entry))

type Nutrient = 'calory' | 'protein' | 'fat' | 'carbohydrate'

/** In whole grams. The figures hold for 100 g of what is eaten, however much of the food that is. */
export const gramsOf = (nutrient: Nutrient, entry: AmountEntry) =>
  whole(((entry[nutrient] ?? 0) * Number(entry.quantity)) / 100)

/** In kcal or grams, with up to two decimals. */
export const totalOf = (nutrient: Nutrient, entries: AmountEntry[]) =>
  entries.reduce((sum, entry) => sum + whole((entry[nutrient] ?? 0) * Number(entry.quantity)), 0) / 100

export const foodEntry = (food: Food): AmountEntry => ({
  ...food,
  quantity: food.value,
  unit: '克',
  food_id: food.id,
  sport_time: food.edible,
  burn_calorie: food.calory,
  cover: food.large_image_url,
})

export const sportEntry = (sport: Sport): AmountEntry => ({
  ...sport,
  old_burn_calorie: sport.burn_calorie,
  type: SPORT,
})

/** The same sport once more makes its time longer. */
export function addSport(entries: AmountEntry[], added: AmountEntry) {
  const known = entries.find(({ id }) => id === added.id)
  if (!known) return [...entries, added]
  const quantity = Number((Number(known.quantity) + Number(added.quantity)).toPrecision(12))
  const longer = { ...known, quantity, value: quantity, burn_calorie: energyOf(known, quantity) }
  return entries.map(entry => (entry === known ? longer : entry))
}

/** The entries as the day's check-in takes them over. */
export const batchOf = (kind: number | string, entries: AmountEntry[]): AmountBatch => ({
  burn_calorie: 0,
  type: String(kind),
  type_name: KIND_NAMES[Number(kind) as CheckInKind] ?? '',
  list: entries.map(entry => ({
    quantity: entry.value,
    picture: entry.cover,
    is_revise: 1,
    is_delete: 1,
    ...(Number(kind) === SPORT && { sport_id: entry.id }),
    ...entry,
  })),
})

export const BANDS = ['相对较低', '相对一般', '相对较高']

/**
 * Where a food's energy lies on the scale of three bands, given the share of grains that have more: the band, and the
 * part of its width in per cent. Nothing for what lies below the scale.
 */
export function rankOf(percent: number) {
  const rank = 100 - percent
  if (!(rank >= 0)) return undefined
  if (rank <= 33) return { band: 0, position: (rank / 33) * 100 }
  if (rank <= 66) return { band: 1, position: Math.max(0, (rank - 34) / 32) * 100 }
  return { band: 2, position: Math.max(0, (rank - 67) / 33) * 100 }
}

/** The nutrients that a table sets in bold. */
export const isMainElement = (element_id: number | string) => [20, 2, 12, 15, 6].includes(Number(element_id))

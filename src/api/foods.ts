import { call } from '@/common/call'
import { completed, deleteObj } from '@/common/records'
import { noPage, type PagedList } from '@/store/services'

/** Energy in kcal, the rest in grams, all for 100 g. */
export interface Food {
  id: number
  name: string
  large_image_url: string
  calory: number
  protein: number
  fat: number
  carbohydrate: number
  /** How much of 100 g can be eaten. */
  edible: number
  /** An amount in grams to start from. */
  value?: number
}

export interface FoodCategory {
  /** 0: all foods. */
  id: number
  name: string
}

export interface FoodDetail extends Pick<Food, 'id' | 'name' | 'large_image_url' | 'calory' | 'edible'> {
  /** The share of natural grains whose energy is higher, in per cent. */
  percent: number
  /** What speaks for it, in a few words each. */
  lights: string[]
  elements: { id: number; name: string; value: number; unit: string }[]
  /** Glycaemic index and load, each with its grade. */
  gi: number | string
  gi_desc: string
  gl: number | string
  gl_desc: string
}

export interface FoodElement {
  id: number
  /** Which nutrient it is. */
  element_id: number
  element_name: string
  /** For 100 g. */
  value: number
  element_unit: string
}

export interface Sport {
  id: number
  name: string
  cover: string
  /** What `sport_time` of it burns, in kcal. */
  burn_calorie: number
  sport_time: number
  unit: string
}

/**
 * A food or a sport on its way through the amount keyboard: the record itself, which travels along whole, and what the
 * keyboard reads and writes.
 */
export interface AmountEntry extends Partial<Omit<Food, 'id'>> {
  id?: number
  /** The kind of check-in: 7 is sport, everything else food. */
  type?: number | string
  name: string
  cover?: string
  /** The amount's unit. */
  unit?: string
  /** The energy of the reference amount in kcal; without it `calory` holds. */
  old_burn_calorie?: number | string
  /** The reference amount of a sport; without it `edible` holds. That of a food is always 100 g. */
  sport_time?: number | string
  /** The amount; the keyboard starts from it. */
  quantity?: number | string
  /** The energy of the amount in kcal. */
  burn_calorie?: number | string
  food_id?: number
  sport_id?: number
  picture?: string
  /** A hint under the typed amount. */
  tips?: string
  /** Truthy: the amount may be changed, and the entry deleted. */
  is_revise?: number | boolean
  is_delete?: number
  /** Truthy: the entry is stored already, so that deleting it takes the server. */
  isRecord?: number | boolean
}

/** What the food database and the sport list hand to the day's check-in. */
export interface AmountBatch {
  /** The kind of check-in, 1 to 7. */
  type: string
  type_name: string
  burn_calorie: 0
  list: AmountEntry[]
  /** The day in milliseconds, as it was handed to the page; empty for today. */
  time?: number | string
}

export const getFoodCategories = () =>
  call<{ list: FoodCategory[] }>('GET', '/api/scale/food/categorys', undefined, { isLoading: true }).then(
    ({ list = [] }) => list,
  )

/** Category 0 holds all foods. */
export const getFoods = (choice: { cat_id?: number; name?: string; page?: number }) =>
  call<{ list: PagedList<Food> }>('GET', '/api/scale/foods', deleteObj({ ...choice, cat_id: choice.cat_id || '' }), {
    isLoading: true,
  }).then(({ list = noPage() }) => list)

export const getFood = (id: string) =>
  call<{ data: FoodDetail }>('GET', `/api/scale/foods/${id}`).then(
    ({ data }) => data && completed(data, { lights: [], elements: [] }),
  )

export const getFoodElements = (id: string) =>
  call<{ list: FoodElement[] }>('GET', `/api/scale/food/elements/${id}`).then(({ list = [] }) => list)

/** A failure says nothing: what was there stays. */
export const getSports = (choice: { name?: string; page: number }) =>
  call<{ list: PagedList<Sport> }>('GET', '/api/scale/sports', deleteObj({ ...choice }), {
    isLoading: true,
    quiet: true,
  }).then(({ list = noPage() }) => list)

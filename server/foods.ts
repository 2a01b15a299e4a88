/*
 * Turns two text tables into lists of foods and sports when it is loaded, and answers searches and
 * details from them. Ids come from the place of a row, so the order of the tables is part of the
 * data. A list request is narrowed by category and name first and cut into pages after that. The
 * detail of a food is reckoned from its figures for 100 g at each request, and what a sport burns
 * depends on the weight of whoever asks.
 */
import type { Food, FoodCategory, FoodDetail, FoodElement, Sport } from '../src/api/foods'
import { FOOD_TABLE } from './content/foodTable'
import { ok, okList, paged, pagedRows, Refusal, subject, visitor, type Call } from './frame'
import { picture, type Ground } from './pictureAddress'
import { weightOf } from './scale'
import { SPORT_TABLE } from './content/sportTable'

/**
 * A food with everything the table says of it. Lists send only the Food part, by way of listed().
 */
interface StoredFood extends Food {
  category: number
  emoji: string
  /** In grams, as the other figures for 100 g. */
  fibre: number
  alcohol: number
  /** In milligrams. */
  sodium: number
  calcium: number
  potassium: number
  /**
   * Missing where the table notes no index; bloodSugar() then says that there is none.
   */
  gi?: number
}

/** The ground on which a food's picture stands: one that lets its colours speak. */
const GROUNDS: Partial<Record<Ground, string>> = {
  lemon: 'egg cooking banana lemon ear-of-corn beans cheese-wedge butter pineapple honey-pot popcorn french-fries',
  sky: 'glass-of-milk fish tumbler-glass squid bowl-with-spoon teacup-without-handle baby-bottle bento-box ice-cream',
  lilac: 'roasted-sweet-potato grapes blueberries eggplant garlic onion oyster soft-ice-cream candy lollipop',
  rose: 'red-apple strawberry cherries watermelon tomato lobster crab cut-of-meat bacon shortcake hot-pepper',
  peach: 'peach shrimp carrot tangerine mango poultry-leg fried-shrimp hot-dog meat-on-bone pizza moon-cake',
  mint: 'leafy-green broccoli cucumber herb seedling pea-pod avocado kiwi-fruit pear melon green-salad olive',
}
/**
 * Compares whole names. Searching the plain text would find melon inside watermelon and put it on
 * rose instead of mint. A picture in none of the lists stands on sand.
 */
const groundOf = (emoji: string) =>
  (Object.keys(GROUNDS) as Ground[]).find(ground => GROUNDS[ground]!.split(' ').includes(emoji)) ?? 'sand'

const drawing = (emoji: string) => `${picture(emoji, groundOf(emoji), [240, 240])}&share=66`

const rowsOf = (table: string) => table.trim().split('\n')

/**
 * Numbered by their order in the table, and food ids build on these numbers: the second category
 * starts at 2001. A new category belongs at the end, or the ids of those behind it change.
 */
export const categories: FoodCategory[] = Object.keys(FOOD_TABLE).map((name, place) => ({ id: place + 1, name }))

/** Days that people have recorded name foods by id: it stays when others join at the end of their category. */
const idOf = (category: number, place: number) => category * 1000 + place + 1

export const foodList: StoredFood[] = categories.flatMap(({ id: category, name }) =>
  rowsOf(FOOD_TABLE[name]!).map((row, place) => {
    // Single spaces part the fields, so a name can't hold one. After name and picture come eight
    // figures in fixed order, then notes in any order.
    const [name = '', emoji = '', ...figures] = row.split(' ')
    const [calory, protein, fat, carbohydrate, fibre, sodium, calcium, potassium] = figures.map(Number)
    // Finds a note by its form, wherever it stands: 85% gives 85 and GI36 gives 36. Without a
    // match Number() yields NaN, which becomes undefined so that the defaults below take effect.
    const noted = (note: RegExp) => Number(figures.map(figure => note.exec(figure)?.[1]).find(Boolean)) || undefined
    return {
      id: idOf(category, place),
      category,
      name,
      emoji,
      large_image_url: drawing(emoji),
      calory: calory!,
      protein: protein!,
      fat: fat!,
      carbohydrate: carbohydrate!,
      fibre: fibre!,
      sodium: sodium!,
      calcium: calcium!,
      potassium: potassium!,
      edible: noted(/^(\d+)%$/) ?? 100,
      gi: noted(/^GI(\d+)$/),
      alcohol: noted(/^酒([\d.]+)$/) ?? 0,
    }
  }),
)

/** All foods, the usual ones first: each category begins with what is eaten most. */
const mixedList = foodList.toSorted((one, other) => (one.id % 1000) - (other.id % 1000))

/**
 * Names each field, so what is added to StoredFood doesn't slip into the lists.
 */
const listed = ({ id, name, large_image_url, calory, protein, fat, carbohydrate, edible }: StoredFood): Food => ({
  id,
  name,
  large_image_url,
  calory,
  protein,
  fat,
  carbohydrate,
  edible,
})

function foodAskedFor(c: Call) {
  const food = foodList.find(({ id }) => id === Number(c.req.param('id')))
  if (!food) throw new Refusal('没有找到这种食物')
  return food
}

/**
 * Category 1 is whichever stands first in the table, so the grains have to stay there.
 */
const grains = foodList.filter(({ category }) => category === 1)

/**
 * The percentage of grains with more energy than this: 3 out of 4 give 75. A grain with just as
 * much doesn't count.
 */
const shareOfGrainsAbove = (calory: number) =>
  Math.round((grains.filter(grain => grain.calory > calory).length / grains.length) * 100)

/** What may be said of a food by the national standard for nutrition labels. */
const highlights = ({ calory, protein, fat, fibre, sodium, calcium, gi }: StoredFood) =>
  [
    calory <= 40 && '低热量',
    protein >= 12 && '高蛋白',
    fat <= 3 && '低脂肪',
    fibre >= 6 ? '高膳食纤维' : fibre >= 3 && '含膳食纤维',
    calcium >= 240 && '高钙',
    sodium <= 120 && '低钠',
    gi && gi <= 55 && '低升糖',
  ].filter(text => typeof text === 'string')

/**
 * The lower limit still counts as low, the upper one already as high: with 55 and 70, 55 is 低, 69
 * is 中 and 70 is 高.
 */
const grade = (value: number, low: number, high: number) => (value <= low ? '低' : value < high ? '中' : '高')

function bloodSugar({ gi, carbohydrate, fibre }: StoredFood) {
  if (!gi) return { gi: '暂无', gi_desc: '', gl: '暂无', gl_desc: '' }
  // The load of 100 g, to one decimal: an index of 36 and 12 g without fibre make 432, then 43.2,
  // rounded 43, and so 4.3.
  const gl = Math.round((gi * (carbohydrate - fibre)) / 10) / 10
  return { gi, gi_desc: `${grade(gi, 55, 70)}GI`, gl, gl_desc: `${grade(gl, 10, 20)}GL` }
}

/** The main nutrients bear the numbers that the app sets in bold. */
const elementsOf = (food: StoredFood): FoodElement[] =>
  (
    [
      [20, '热量', food.calory, '千卡'],
      [2, '蛋白质', food.protein, '克'],
      [12, '脂肪', food.fat, '克'],
      [15, '碳水化合物', food.carbohydrate, '克'],
      [6, '膳食纤维', food.fibre, '克'],
      [21, '钠', food.sodium, '毫克'],
      [22, '钙', food.calcium, '毫克'],
      [23, '钾', food.potassium, '毫克'],
      ...(food.alcohol ? [[24, '酒精', food.alcohol, '克'] as const] : []),
    ] as const
  ).map(([element_id, element_name, value, element_unit]) => ({
    id: food.id * 100 + element_id,
    element_id,
    element_name,
    value,
    element_unit,
  }))

export const foods = subject()

const wantedName = (c: Call) => (c.req.query('name') ?? '').trim().toLowerCase()

/** Those whose name holds the text; the ones that begin with it come first. */
function found<Item extends { name: string }>(c: Call, items: Item[]) {
  // An empty search returns the list untouched. Otherwise filter() makes a new array, so sorting
  // leaves the shared lists alone, and names of equal rank keep their order.
  const text = wantedName(c)
  const rank = ({ name }: Item) => (name === text ? 0 : name.toLowerCase().startsWith(text) ? 1 : 2)
  return text
    ? items.filter(({ name }) => name.toLowerCase().includes(text)).sort((one, other) => rank(one) - rank(other))
    : items
}

foods.get('/api/scale/food/categorys', c => c.json(okList(categories)))

foods.get('/api/scale/foods', c => {
  // A missing cat_id becomes NaN and, like 0, means all foods, in the mixed order.
  const category = Number(c.req.query('cat_id'))
  const list = found(c, category ? foodList.filter(food => food.category === category) : mixedList)
  return c.json(okList(pagedRows(c, list, listed, 20)))
})

foods.get('/api/scale/foods/:id', c => {
  const food = foodAskedFor(c)
  const { id, name, large_image_url, calory, edible } = food
  // The elements leave out the first, energy, because calory already carries it. It therefore has
  // to stay first in elementsOf().
  const answer: FoodDetail = {
    id,
    name,
    large_image_url,
    calory,
    edible,
    percent: shareOfGrainsAbove(calory),
    lights: highlights(food),
    elements: elementsOf(food)
      .slice(1)
      .map(({ element_id, element_name, value, element_unit }) => ({
        id: element_id,
        name: element_name,
        value,
        unit: element_unit,
      })),
    ...bloodSugar(food),
  }
  return c.json(ok(answer))
})

foods.get('/api/scale/food/elements/:id', c => c.json(okList(elementsOf(foodAskedFor(c)))))

/**
 * A sport's id is its line in the table, so a new one in the middle would renumber those after it.
 */
const sportList = rowsOf(SPORT_TABLE).map((row, place) => {
  const [name = '', emoji = '', met] = row.split(' ')
  return { id: place + 1, name, cover: drawing(emoji), met: Number(met) }
})

const MINUTES = 60

/** Of somebody who has never said what he weighs. */
const USUAL_WEIGHT = 60

/** The sports with what an hour of each burns at a weight in kg: one kilocalorie a kilo and MET. */
export const sportsAt = (weight: number): Sport[] =>
  sportList.map(({ met, ...sport }) => ({
    ...sport,
    burn_calorie: Math.round(met * (weight || USUAL_WEIGHT)),
    sport_time: MINUTES,
    unit: '分钟',
  }))

/** With what they burn in the person who asks. */
export function sportsFor(c: Call) {
  // Nobody logged in counts as weight 0, which sportsAt() replaces by the usual 60 kg: 2.8 MET
  // then burn 168, against 169 at 60.5 kg.
  const person = visitor(c)
  return sportsAt(person ? weightOf(c, person) : 0)
}

// Searched before it is cut into pages, so a name is found whichever page it would stand on.
foods.get('/api/scale/sports', c => c.json(okList(paged(c, found(c, sportsFor(c)), 20))))

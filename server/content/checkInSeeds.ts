import type { DaySummary } from '../../src/api/checkIns'
import { BREAKFAST, LUNCH, SPORT } from '../checkInKinds'
import { foodList, sportsAt } from '../foods'
import { DAY, dayOf, HOUR, startOfDay } from '../frame'
import { XIAOMAN, ZHOU } from '../people'

/** What people have recorded by the time the server starts, and what plans propose. */

export interface StoredEntry {
  id: number
  user_id: number
  /** As 2024-05-09, here and below. */
  day: string
  /** One of `KINDS`. */
  type: number
  /** The food, or with sport the sport. */
  cen_id: number
  quantity: number
  is_revise: number
  /** What the reference amount gave when it was recorded: a person who has lost weight burns less than he did. */
  old_burn_calorie: number
}

export interface StoredDrink {
  id: number
  user_id: number
  day: string
  water_value: number
  created_at: number
}

export interface StoredMood {
  user_id: number
  day: string
  mood_type_id: number
}

export interface StoredSleep {
  user_id: number
  day: string
  sleep_time: number
  wake_time: number
  sleep_awakening_id: number
  sleep_time_id: number
}

/** Meals with the grams of each food, by kind. */
const MEALS: Record<number, string[]> = {
  1: [
    '水煮蛋 60,全麦面包 70,纯牛奶 250',
    '燕麦粥 300,水煮蛋 60,蓝莓 80',
    '无糖豆浆 300,菜包子 100,茶叶蛋 55',
    '希腊酸奶 150,即食燕麦片 40,香蕉 100',
    '小米粥 300,煎蛋 55,凉拌黄瓜 100',
  ],
  2: [
    '糙米饭 150,宫保鸡丁 150,蒜蓉生菜 200',
    '米饭 120,清蒸鲈鱼 150,清炒西兰花 200',
    '荞麦面 250,酱牛肉 80,拍黄瓜 150',
    '米饭 130,番茄炒蛋 200,清炒时蔬 200',
  ],
  3: [
    '蒸红薯 150,白灼虾 150,清炒时蔬 200',
    '杂粮饭 120,家常豆腐 150,紫菜蛋花汤 250',
    '番茄蛋汤 300,水煮鸡胸肉 120,蒸南瓜 150',
    '甜玉米 150,酱牛肉 60,凉拌木耳 120',
    '馄饨 300,清炒西兰花 200',
    '杂粮饭 100,红烧鱼 120,蒜蓉生菜 200',
    '蒸紫薯 120,水煮蛋 60,蔬菜沙拉 200',
  ],
  4: ['苹果 150', '', '', '', '圣女果 150', '', '', ''],
  5: ['', '混合坚果 20', '', '无糖酸奶 150', '', '黑巧克力（70%） 15'],
}

const SPORTS = ['快走 40', '瑜伽 45', '', '慢跑 30', '快走 35', '跳绳（慢速） 15', '']

export const MOODS = [
  ['开心', 'beaming-face-with-smiling-eyes'],
  ['平静', 'relieved-face'],
  ['干劲十足', 'star-struck'],
  ['有点累', 'sleepy-face'],
  ['焦虑', 'anxious-face-with-sweat'],
  ['难过', 'crying-face'],
  ['生气', 'face-with-steam-from-nose'],
  ['压力大', 'persevering-face'],
] as const

export type Portion = Pick<StoredEntry, 'type' | 'cen_id' | 'quantity' | 'old_burn_calorie'>

const amounts = (text = '') =>
  text
    .split(',')
    .filter(Boolean)
    .map(part => [part.slice(0, part.lastIndexOf(' ')), Number(part.slice(part.lastIndexOf(' ') + 1))] as const)

const portions = (type: number, meal?: string): Portion[] =>
  amounts(meal).map(([name, quantity]) => {
    const { id, calory } = foodList.find(food => food.name === name)!
    return { type, cen_id: id, quantity, old_burn_calorie: calory }
  })

const workouts = (text: string, weight: number): Portion[] =>
  amounts(text).map(([name, quantity]) => {
    const { id, burn_calorie } = sportsAt(weight).find(sport => sport.name === name)!
    return { type: SPORT, cen_id: id, quantity, old_burn_calorie: burn_calorie }
  })

const turn = <Item>(items: readonly Item[], place: number) => items[place % items.length]!

/** The days of a plan repeat after a while. What is only pictured may be eaten without weighing it. */
const RECIPES = [
  {
    1: '水煮蛋 60,纯牛奶 250,甜玉米 150,混合坚果 10',
    2: '糙米饭 180,清蒸鲈鱼 200',
    3: '水煮鸡胸肉 150,蒸红薯 150',
    5: '苹果 150',
    free: '蒜蓉生菜 200',
  },
  {
    1: '燕麦粥 350,水煮蛋 60,混合坚果 10',
    2: '糙米饭 200,酱牛肉 120',
    3: '白灼虾 200,杂粮饭 120',
    free: '清炒西兰花 200',
  },
  {
    1: '无糖豆浆 300,全麦馒头 100,茶叶蛋 55',
    2: '杂粮饭 180,水煮鸡胸肉 150',
    3: '家常豆腐 200,蒸紫薯 150',
    4: '圣女果 150',
    free: '清炒时蔬 200',
  },
  {
    1: '希腊酸奶 150,即食燕麦片 40,蓝莓 80',
    2: '米饭 120,水煮鸡胸肉 80,凉拌木耳 120',
    3: '番茄蛋汤 300,蒸红薯 150',
    free: '蒜蓉生菜 200',
  },
  {
    1: '小米粥 300,水煮蛋 60,花卷 50',
    2: '糙米饭 150,白灼虾 150',
    3: '红烧鱼 120,杂粮饭 100',
    5: '无糖酸奶 150',
    free: '清炒时蔬 200',
  },
  {
    1: '全麦面包 70,水煮蛋 60,纯牛奶 250',
    2: '米饭 200,水煮鸡胸肉 120',
    3: '清蒸鲈鱼 150,甜玉米 150',
    free: '清炒西兰花 200',
  },
  {
    1: '无糖豆浆 300,水煮蛋 60,蒸红薯 150',
    2: '杂粮饭 150,清蒸鲈鱼 120',
    3: '水煮鸡胸肉 60,甜玉米 100,蔬菜沙拉 200',
    4: '圣女果 150',
    free: '清炒时蔬 200',
  },
]

const PLAN_SPORTS = ['快走 40', '瑜伽 45', '慢跑 30', '快走 40', '跳绳（慢速） 15']

/** What a plan asks somebody to do on a day. */
export const workoutFor = (day: number, weight: number) => workouts(turn(PLAN_SPORTS, day), weight)

type Needs = Pick<DaySummary, 'recommend_calorie' | 'recommend_protein'>

const foodOf = ({ cen_id }: Portion) => foodList.find(({ id }) => id === cen_id)!
const holds = (meals: Portion[], nutrient: 'calory' | 'protein') =>
  meals.reduce((sum, portion) => sum + (foodOf(portion)[nutrient] * portion.quantity) / 100, 0)

/** Meat, eggs, milk and beans: nearly a fifth of their energy, or more, is protein. */
const isRich = (portion: Portion) => foodOf(portion).protein * 4 >= foodOf(portion).calory * 0.19
/** Rice, bread, potatoes and nuts: nobody fills himself up with soup and fruit. */
const isFilling = (portion: Portion) => !isRich(portion) && foodOf(portion).calory >= 80

/** Weighed in the kitchen. */
const timesAs = (portion: Portion, factor: number) => {
  const step = portion.quantity < 50 ? 5 : 10
  return { ...portion, quantity: Math.max(step, Math.round((portion.quantity * factor) / step) * step) }
}

/** Portions for one person: as much of what is rich in protein as he needs, then what fills until he has had enough. */
function served(meals: Portion[], free: Portion[], { recommend_calorie, recommend_protein }: Needs) {
  if (!recommend_calorie) return meals
  // Some protein comes with the rest.
  const protein = (recommend_protein * 0.85) / holds(meals.filter(isRich), 'protein')
  const enriched = meals.map(portion => (isRich(portion) ? timesAs(portion, protein) : portion))
  const filling = holds(meals.filter(isFilling), 'calory')
  const left = recommend_calorie - holds([...enriched, ...free], 'calory') + filling
  return enriched.map(portion => (isFilling(portion) ? timesAs(portion, left / filling) : portion))
}

/** The food of a plan's day, as its recipe proposes it to somebody. */
export function recipeFor(
  day: number,
  needs: Needs,
): { recipe_id: number; proposed: (Portion & { is_revise: number })[] } {
  const { free: greens, ...meals } = turn(RECIPES, day)
  const free = portions(LUNCH, greens)
  const measured = Object.entries(meals).flatMap(([type, meal]) => portions(Number(type), meal))
  return {
    recipe_id: (day % RECIPES.length) + 1,
    proposed: [
      ...served(measured, free, needs).map(portion => ({ ...portion, is_revise: 1 })),
      ...free.map(portion => ({ ...portion, is_revise: 0 })),
    ],
  }
}

const WEEKS = 5

/** The days until today, the last one first. Today has only just begun; who follows a plan still has it before him. */
function days(began: number) {
  const dayOfPerson = (user_id: number, daysAgo: number, weight: number) => {
    const midnight = startOfDay(dayOf(began)) - daysAgo * DAY
    return { daysAgo, midnight, day: dayOf(midnight), user_id, weight }
  }
  return [
    ...Array.from({ length: WEEKS * 7 }, (_, daysAgo) => dayOfPerson(XIAOMAN, daysAgo, 60.5 + daysAgo * 0.115)),
    ...[1, 2, 3, 4, 5].map(daysAgo => dayOfPerson(ZHOU, daysAgo, 79)),
  ]
}

const numbered = <Item extends object>(items: Item[]) => items.map((item, place) => ({ id: place + 1, ...item }))

export const seededEntries = (began: number): StoredEntry[] =>
  numbered(
    days(began)
      // Nobody thinks of it every day.
      .filter(({ daysAgo }) => daysAgo % 11 !== 8)
      .flatMap(({ daysAgo, day, user_id, weight }) =>
        [
          ...Object.entries(MEALS).flatMap(([type, meals]) =>
            daysAgo && type !== String(BREAKFAST) ? portions(Number(type), turn(meals, daysAgo)) : [],
          ),
          ...portions(BREAKFAST, turn(MEALS[BREAKFAST]!, daysAgo)),
          ...(daysAgo ? workouts(turn(SPORTS, daysAgo), weight) : []),
        ]
          // The latest stands first on the screen.
          .toReversed()
          .map(portion => ({ user_id, day, is_revise: 1, ...portion })),
      ),
  )

const SIPS = [
  [7.2, 300],
  [10.75, 400],
  [14.3, 500],
  [17.6, 500],
  [20, 300],
] as const

export const seededDrinks = (began: number): StoredDrink[] =>
  numbered(
    days(began)
      .filter(({ daysAgo }) => daysAgo % 8 !== 6)
      .flatMap(({ daysAgo, midnight, day, user_id }) =>
        SIPS.slice(0, daysAgo ? 3 + (daysAgo % 3) : 1).map(([hour, water_value]) => ({
          user_id,
          day,
          water_value,
          created_at: Math.min(began, midnight + (hour + (daysAgo % 5) / 12) * HOUR),
        })),
      ),
  )

export const seededMoods = (began: number): StoredMood[] =>
  days(began)
    .filter(({ daysAgo }) => daysAgo && daysAgo % 7 !== 3)
    .map(({ daysAgo, day, user_id }) => ({ user_id, day, mood_type_id: [2, 1, 3, 2, 4, 1, 5][daysAgo % 7]! }))

export const seededSleep = (began: number): StoredSleep[] =>
  days(began)
    .filter(({ daysAgo }) => daysAgo % 10 !== 4)
    .map(({ daysAgo, midnight, day, user_id }) => ({
      user_id,
      day,
      sleep_time: midnight - (1.2 - (daysAgo % 4) * 0.4) * HOUR,
      wake_time: Math.min(began, midnight + (6.3 + (daysAgo % 5) * 0.25) * HOUR),
      sleep_awakening_id: 1 + (daysAgo % 3),
      sleep_time_id: 1 + (daysAgo % 2),
    }))

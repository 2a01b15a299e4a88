/*
 * Records what people eat, drink, do, feel and sleep, and sums up each day. Records carry a person
 * and a day as text, and ofDay picks those that belong together. Food and sport go through rowsOf,
 * which groups them by kind, and summaryOf joins these rows with water, mood, sleep, plan and
 * recommendation; the daily page and the analysis both start from that summary. Whoever posts has
 * his input checked before the stored lists change, so a refusal leaves them as they were.
 */
import type {
  CheckInRow,
  Choice,
  DaySummary,
  DietAndSport,
  EnergyRow,
  Mood,
  SleepForm,
  SleepRecord,
} from '../src/api/checkIns'
import { analysisOf } from './checkInAnalysis'
import { BREAKFAST, DINNER, EXTRA_MEALS, KINDS, LUNCH, SPORT, WATER } from './checkInKinds'
import {
  MOODS,
  recipeFor,
  seededDrinks,
  seededEntries,
  seededMoods,
  seededSleep,
  type Portion,
  type StoredEntry,
} from './content/checkInSeeds'
import { foodList, sportsAt } from './foods'
import {
  body,
  DAY,
  dayOf,
  entries,
  flag,
  mine,
  nextId,
  ok,
  okList,
  Refusal,
  replaceOrAdd,
  startOfDay,
  state,
  subject,
  user,
  type Call,
} from './frame'
import { storedGoods } from './goods'
import { avatar } from './pictureAddress'
import type { Person } from './people'
import { planOn } from './plans'
import { gradingOf, recordsOf, weightAdvice, weightOf, weightOn } from './scale'
import { part } from './world'

const storedEntries = part('dietAndSport', seededEntries)
const drinks = part('drinks', seededDrinks)
const targets = part('waterTargets', (): { user_id: number; day: string; day_value: number }[] => [])
const moods = part('moods', seededMoods)
const sleeps = part('sleep', seededSleep)

/** Years have four digits. */
const LAST_MOMENT = Date.parse('9999-01-01')

/** The day of any of its moments; without one it is today. */
function dayAskedFor(moment: unknown) {
  // Anything empty, 0 included, means today.
  const time = moment ? Number(moment) : Date.now()
  // Written as a negation so that NaN is refused too: each comparison with it is false.
  if (!(time > 0 && time < LAST_MOMENT)) throw new Refusal('日期有误')
  return dayOf(time)
}

const dayInQuery = (c: Call, name = 'day_time') => dayAskedFor(c.req.query(name))

/**
 * Keeps the order in which the records were stored, and hands out the stored objects, not copies.
 */
const ofDay = <T extends { user_id: number; day: string }>({ id }: Person, records: T[], day: string) =>
  records.filter(record => record.user_id === id && record.day === day)

/**
 * Rounds to two decimals, which hides the traces of adding fractions: 0.1 and 0.2 give 0.3.
 */
const sum = (values: number[]) => Math.round(values.reduce((total, value) => total + value, 0) * 100) / 100

const MINUTES = 60

/**
 * Turns a stored or merely proposed portion into what the app shows; a proposal has no id and gets
 * none. The energy comes from old_burn_calorie in the portion, so sportsAt is asked with weight 0
 * just for name and picture.
 */
function shown({ type, cen_id, quantity, old_burn_calorie, is_revise, id }: Portion & Partial<StoredEntry>) {
  const isSport = type === SPORT
  const known = isSport ? sportsAt(0).find(one => one.id === cen_id) : foodList.find(one => one.id === cen_id)
  const { name = '', ...more } = known ?? {}
  // Energy is given per 60 minutes of sport or per 100 g of food: 60 g of something with 150 kcal
  // count 90.
  const reference = isSport ? MINUTES : 100
  return {
    ...(id && { id }),
    ...(isSport ? { sport_id: cen_id } : { food_id: cen_id }),
    name,
    picture: ('cover' in more ? more.cover : 'large_image_url' in more && more.large_image_url) || '',
    unit: isSport ? '分钟' : '克',
    quantity,
    burn_calorie: Math.round((old_burn_calorie * quantity) / reference),
    old_burn_calorie,
    edible: 'edible' in more ? more.edible : reference,
    is_revise,
  }
}

/**
 * Rows follow the order of KINDS, and a kind without portions gets none. Each entry is rounded
 * before the row is summed, so a row's energy equals the sum of the entries seen in it.
 */
export function rowsOf(portions: (Portion & Partial<StoredEntry>)[]): EnergyRow[] {
  return KINDS.map(([type, type_name]) => {
    const list = portions.filter(portion => portion.type === type).map(shown)
    return { type, type_name, burn_calorie: sum(list.map(entry => entry.burn_calorie)), list }
  }).filter(({ list }) => list.length)
}

/** The day's entries, the newest first. */
const entriesOf = (c: Call, person: Person, day: string) => ofDay(person, state(c, storedEntries), day).toReversed()

const drinksOf = (c: Call, person: Person, day: string) =>
  ofDay(person, state(c, drinks), day)
    .toReversed()
    .map(({ id, water_value, created_at }) => ({ id, water_value, created_at }))

/**
 * Holds for the days before somebody's first target. With targets set for the 3rd and the 7th, the
 * 2nd has 2000 and the 5th has that of the 3rd.
 */
const USUAL_TARGET = 2000

/** In ml. It holds until another one is set. */
export const targetOn = (c: Call, { id }: Person, day: string) =>
  state(c, targets)
    .filter(target => target.user_id === id && target.day <= day)
    .sort((one, other) => one.day.localeCompare(other.day))
    .at(-1)?.day_value ?? USUAL_TARGET

/** Less than this feeds no adult, in kcal. */
const LEAST = { men: 1500, women: 1200 }

/**
 * What a day should bring in kcal and grams: the need at rest by Mifflin and St Jeor and some movement, less what a
 * pound a week asks for where somebody wants to lose weight, but never less than the need at rest, as worked out here and
 * as his own report says. Protein goes by a healthy weight: fat needs none.
 */
export function recommendationFor(c: Call, person: Person, day: string) {
  // The end of the day, so that a weighing on the day itself counts but a later one doesn't change
  // an earlier day.
  const before = startOfDay(day) + DAY
  const known = weightAdvice(c, person, before)
  // Zeros stand for "not known yet"; the analysis leaves out its food topics when
  // recommend_calorie is 0.
  if (!known) return { recommend_calorie: 0, recommend_protein: 0, recommend_fat: 0, recommend_carbs: 0 }
  const { age, height, isMale, weight, least, most, isChild, goal } = known
  // For a man of 80 kg, 176 cm and 35 years: 800 + 1100 - 175 + 5 = 1730.
  const atRest = 10 * weight + 6.25 * height - 5 * age + (isMale ? 5 : -161)
  const reading = recordsOf(c, person).findLast(({ created_at }) => created_at < before)
  // The largest of three wins. In the example 1730 * 1.375 gives 2380, or 1980 with a lower goal;
  // both lie above the need at rest and above 1500. A child has no fixed least amount. The need at
  // rest is rounded up, so that rounding can't fall below it.
  const recommend_calorie = Math.max(
    Math.round((atRest * 1.375 - (goal && goal < weight ? 400 : 0)) / 10) * 10,
    Math.ceil(Math.max(atRest, (reading && gradingOf(reading).mbr.value) || 0) / 10) * 10,
    isChild ? 0 : isMale ? LEAST.men : LEAST.women,
  )
  // The weight is held between least and most first. If most is 77, the 80 kg count as 77, which
  // gives 108 g.
  const recommend_protein = Math.round(Math.max(least, Math.min(weight, most)) * 1.4)
  // Fat brings 28 percent of the energy at 9 kcal a gram, and carbohydrates get what is left at 4.
  // With 1980 kcal and 108 g of protein that is 62 g of fat and 248 g of carbohydrates.
  const recommend_fat = Math.round((recommend_calorie * 0.28) / 9)
  return {
    recommend_calorie,
    recommend_protein,
    recommend_fat,
    recommend_carbs: Math.round((recommend_calorie - 4 * recommend_protein - 9 * recommend_fat) / 4),
  }
}

/**
 * Sports are taken out first, because their cen_id belongs to another list than foodList. A food
 * that isn't found counts as 0.
 */
function nutrientsOf(portions: Portion[]) {
  const grams = (nutrient: 'protein' | 'fat' | 'carbohydrate') =>
    sum(
      portions
        .filter(({ type }) => type !== SPORT)
        .map(({ cen_id, quantity }) => ((foodList.find(({ id }) => id === cen_id)?.[nutrient] ?? 0) * quantity) / 100),
    )
  return { inc_protein: grams('protein'), inc_fat: grams('fat'), inc_carbohydrate: grams('carbohydrate') }
}

/**
 * is_sleep is the length in milliseconds. The stored ids count from 1, the lists of names from 0.
 */
function sleepOf(c: Call, person: Person, day: string) {
  const sleep = ofDay(person, state(c, sleeps), day)[0]
  if (!sleep) return { is_sleep: 0, sleep: null }
  const { sleep_time, wake_time, sleep_time_id, sleep_awakening_id } = sleep
  return {
    is_sleep: wake_time - sleep_time,
    sleep: {
      sleep_time,
      wake_time,
      sleep_time_id,
      sleep_awakening_id,
      time_name: `${FALLING_ASLEEP[sleep_time_id - 1]}入睡`,
      up_name: AWAKENINGS[sleep_awakening_id - 1]!,
      review_name: [],
    },
  }
}

/** What the plan that a person follows on a day proposes. */
function recipeOf(c: Call, person: Person, day: string) {
  // Noon falls half a day after a plan's midnight start, so rounding down gives whole days: 0 on
  // the first day, 1 on the second.
  const noon = startOfDay(day) + DAY / 2
  const plan = planOn(c, person, noon)
  return plan && recipeFor(Math.floor((noon - plan.start_at) / DAY), recommendationFor(c, person, day))
}

/**
 * Counts only what is stored, never what a recipe proposes. is_water is 1 as long as nothing has
 * been drunk. The share of the water target has one decimal and stops at 100, however much was
 * drunk.
 */
export function summaryOf(c: Call, person: Person, day: string): DaySummary {
  const portions = entriesOf(c, person, day)
  const rows = rowsOf(portions)
  const isSport = ({ type }: EnergyRow) => type === SPORT
  const energy = (chosen: EnergyRow[]) => sum(chosen.map(row => row.burn_calorie))
  const has = (...kinds: number[]) => Number(rows.some(({ type }) => kinds.includes(type)))
  const water = sum(drinksOf(c, person, day).map(({ water_value }) => water_value))
  const mood = ofDay(person, state(c, moods), day)[0]
  const recipe = recipeOf(c, person, day)
  return {
    inc_burn_calorie: energy(rows.filter(row => !isSport(row))),
    dec_burn_calorie: energy(rows.filter(isSport)),
    ...nutrientsOf(portions),
    ...recommendationFor(c, person, day),
    is_breakfast: has(BREAKFAST),
    is_lunch: has(LUNCH),
    is_dinner: has(DINNER),
    is_meal: has(...EXTRA_MEALS),
    is_motion: has(SPORT),
    is_history: weightOn(c, person, day),
    already_total_water: water,
    already_water_total_percentage: Math.min(100, Math.round((water / targetOn(c, person, day)) * 1000) / 10),
    is_water: Number(!water),
    is_mood: mood ? MOODS[mood.mood_type_id - 1]![0] : '',
    ...sleepOf(c, person, day),
    is_fat_plan: Number(Boolean(recipe)),
    is_food_sport_clock: Number(portions.length > 0),
    ...(recipe && { recipe_id: recipe.recipe_id }),
  }
}

export const checkIns = subject()

const FOR_RECORDING = '3'

checkIns.get('/api/scale/get/daily', c => {
  const person = user(c)
  const day = dayInQuery(c)
  // Taken before the proposal is looked up, so a day that shows only its recipe still has an
  // intake of 0.
  const data = summaryOf(c, person, day)
  const type = c.req.query('is_type')
  // The card speaks of the latest weight, the day's own pages of that day's.
  if (type === '1') return c.json(ok({ ...data, is_history: weightOf(c, person, startOfDay(day) + DAY) }))
  const stored = entriesOf(c, person, day)
  // A day of a plan begins with what its recipe proposes.
  const proposed = (type === FOR_RECORDING && !stored.length && recipeOf(c, person, day)?.proposed) || []
  const list: CheckInRow[] = rowsOf(stored.length ? stored : proposed)
  const drunk = drinksOf(c, person, day)
  // In this row burn_calorie holds the millilitres of the day, not energy.
  if (drunk.length) list.push({ type: WATER, type_name: '饮水', burn_calorie: data.already_total_water, list: drunk })
  return c.json({ ...ok(data), list })
})

checkIns.get('/api/scale/get/time', c => {
  // The order is what type means in the address: 1 for food and sport, 2 mood, 3 water, 4 sleep.
  // Another number, or none, finds nothing and is refused.
  const kinds = [state(c, storedEntries), state(c, moods), state(c, drinks), state(c, sleeps)]
  const records: { user_id: number; day: string }[] | undefined = kinds[Number(c.req.query('type')) - 1]
  if (!records) throw new Refusal('没有这种打卡')
  const days = new Set(mine(c, records).map(({ day }) => day))
  return c.json(ok({ list_date: [...days].sort().map(day => day.replaceAll('-', '/')) }))
})

// What is sent is the whole day: the stored entries of that day go, and an empty list clears it.
checkIns.post('/api/scale/diet/motion/record', async c => {
  const person = user(c)
  const { cen, day_time } = await body<DietAndSport>(c)
  const day = dayAskedFor(day_time)
  if (!Array.isArray(cen)) throw new Refusal('请先打卡')
  const all = state(c, storedEntries)
  // A list of its own, so that the loop below can take entries out of all while going through it.
  const before = ofDay(person, all, day)
  const sports = sportsAt(weightOf(c, person, startOfDay(day) + DAY))
  const sent = entries<DietAndSport['cen'][number]>(cen)
    .filter(({ type }) => Number(type) !== WATER)
    .map(({ type, cen_id, quantity, is_revise }) => {
      // Numbers may arrive as text; a missing one becomes NaN and finds no food or sport.
      const [kind, what, amount] = [Number(type), Number(cen_id), Number(quantity)]
      const known = kind === SPORT ? sports.find(({ id }) => id === what) : foodList.find(({ id }) => id === what)
      if (!known || !KINDS.some(([type]) => type === kind)) throw new Refusal('没有找到这种食物或运动')
      if (!(amount > 0 && amount < 1e6)) throw new Refusal(`${known.name}的数量有误`)
      // What was already recorded keeps the energy it had then, so saving a day again doesn't
      // recalculate an old run for a changed weight.
      const same = before.find(entry => entry.type === kind && entry.cen_id === what)
      const energy = 'calory' in known ? known.calory : known.burn_calorie
      return {
        type: kind,
        cen_id: what,
        quantity: amount,
        is_revise: flag(is_revise) ? 1 : 0,
        old_burn_calorie: same?.old_burn_calorie ?? energy,
      }
    })
  // Nothing of the day is lost when one of them is refused.
  for (const entry of before) all.splice(all.indexOf(entry), 1)
  // Added one at a time, so each nextId already sees the entry before it.
  for (const portion of sent) all.push({ id: nextId(all), user_id: person.id, day, ...portion })
  return c.json(ok())
})

checkIns.post('/api/scale/diet/motion/del', async c => {
  const { id } = await body<{ id: number }>(c)
  // Looks only among the caller's own entries, so somebody else's id is answered like one that
  // doesn't exist.
  const entry = mine(c, state(c, storedEntries)).find(one => one.id === Number(id))
  if (!entry) throw new Refusal('没有找到这条记录')
  const all = state(c, storedEntries)
  all.splice(all.indexOf(entry), 1)
  return c.json(ok())
})

checkIns.get('/api/scale/get/clock/analyse/v2', c => {
  const person = user(c)
  const day = dayInQuery(c, 'time')
  const foods = rowsOf(entriesOf(c, person, day).filter(({ type }) => type !== SPORT)).flatMap(({ list }) => list)
  // Days compare as text in order of time, since the year comes first. Today and later days are
  // still open.
  const isOver = day < dayOf(Date.now())
  const goods = state(c, storedGoods)
  // Until a weight is known, too much food is judged as for anybody who may lose some.
  const mayLose = weightAdvice(c, person, startOfDay(day) + DAY)?.mayLose ?? true
  return c.json(
    okList(
      analysisOf(summaryOf(c, person, day), foods, { waterTarget: targetOn(c, person, day), isOver, mayLose, goods }),
    ),
  )
})

const choices = (names: readonly string[], chosen?: number): Choice[] =>
  names.map((name, place) => ({ id: place + 1, name, is_select: Number(place + 1 === chosen) }))

/**
 * Ids count from 1. For 0, a fraction or no number the list has no such place, so each ends in the
 * caller's message.
 */
function chosenOf(names: readonly unknown[], id: unknown, message: string) {
  if (!names[Number(id) - 1]) throw new Refusal(message)
  return Number(id)
}

checkIns.get('/api/scale/mood/status/list', c => {
  const chosen = ofDay(user(c), state(c, moods), dayInQuery(c))[0]?.mood_type_id
  const names = MOODS.map(([name]) => name)
  return c.json(
    okList(
      choices(names, chosen).map((mood): Mood => {
        const emoji = MOODS[mood.id - 1]![1]
        return { ...mood, picture: avatar(emoji, 'white'), select_picture: avatar(emoji, 'lemon') }
      }),
    ),
  )
})

checkIns.post('/api/scale/mood/status/preserve', async c => {
  const { id: user_id } = user(c)
  const { mood_type_id, day_time } = await body<{ mood_type_id: number; day_time: number }>(c)
  const mood = { user_id, day: dayAskedFor(day_time), mood_type_id: chosenOf(MOODS, mood_type_id, '请选择心情状态') }
  // Person and day together name the record, so a second mood on the same day takes the place of
  // the first.
  replaceOrAdd(state(c, moods), mood, 'user_id', 'day')
  return c.json(ok())
})

/**
 * Records store the place in these lists, counted from 1. A new name belongs at the end, or older
 * records change their meaning.
 */
const AWAKENINGS = ['精力充沛', '比较清醒', '有点疲惫', '昏昏沉沉']
const FALLING_ASLEEP = ['15分钟内', '15~30分钟', '30~60分钟', '超过1小时']

checkIns.get('/api/scale/sleep/type/list', c => {
  const sleep = ofDay(user(c), state(c, sleeps), dayInQuery(c))[0]
  const answer: SleepRecord = {
    data: { sleep_time: sleep?.sleep_time ?? '', wake_time: sleep?.wake_time ?? '' },
    list: {
      sleep_awakening: choices(AWAKENINGS, sleep?.sleep_awakening_id),
      sleep_time: choices(FALLING_ASLEEP, sleep?.sleep_time_id),
    },
  }
  return c.json({ ...ok(answer.data), list: answer.list })
})

checkIns.post('/api/scale/sleep/record/preserve', async c => {
  const { id: user_id } = user(c)
  const form = await body<SleepForm>(c)
  const [sleep_time, wake_time] = [Number(form.sleep_time), Number(form.wake_time)]
  // Checked first, since the comparisons below are false for NaN and would let it through.
  if (!(sleep_time > 0 && wake_time > 0)) throw new Refusal('请选择入睡和起床时间')
  if (wake_time < sleep_time) throw new Refusal('醒来时间不能早于入睡时间')
  if (wake_time - sleep_time > 2 * DAY) throw new Refusal('睡眠时间有误')
  const sleep = {
    user_id,
    day: dayAskedFor(form.day_time),
    sleep_time,
    wake_time,
    sleep_awakening_id: chosenOf(AWAKENINGS, form.sleep_awakening_id, '请选择睡眠状态'),
    sleep_time_id: chosenOf(FALLING_ASLEEP, form.sleep_time_id, '请选择入睡用时'),
  }
  replaceOrAdd(state(c, sleeps), sleep, 'user_id', 'day')
  return c.json(ok())
})

checkIns.get('/api/scale/water/record/list', c => c.json(okList({ data: drinksOf(c, user(c), dayInQuery(c)) })))

checkIns.get('/api/scale/water/record/show', c => c.json(ok({ day_value: targetOn(c, user(c), dayInQuery(c)) })))

function millilitres(value: unknown, most: number) {
  const amount = Number(value)
  if (!(amount > 0 && amount <= most)) throw new Refusal('饮水量有误')
  return amount
}

checkIns.post('/api/scale/water/record/store', async c => {
  const { id: user_id } = user(c)
  const { day_time, water_value } = await body<Record<'day_time' | 'water_value', number>>(c)
  const day = dayAskedFor(day_time)
  const now = Date.now()
  const all = state(c, drinks)
  // The amount is checked while the new record is being built, so a refusal comes before anything
  // is added.
  all.push({
    id: nextId(all),
    user_id,
    day,
    water_value: millilitres(water_value, 5000),
    // What is added to an earlier day gets this time of that day.
    created_at: startOfDay(day) + now - startOfDay(dayOf(now)),
  })
  return c.json(ok())
})

checkIns.post('/api/scale/water/record/edit', async c => {
  const { id: user_id } = user(c)
  const { day_time, day_value } = await body<Record<'day_time' | 'day_value', number>>(c)
  // A target for an earlier day also changes the days after it, up to the next one that has its
  // own.
  const target = { user_id, day: dayAskedFor(day_time), day_value: millilitres(day_value, 10_000) }
  replaceOrAdd(state(c, targets), target, 'user_id', 'day')
  return c.json(ok())
})

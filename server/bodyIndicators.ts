/**
 * Body composition from one reading of a scale with two foot electrodes: the fat-free mass comes from a published
 * formula, everything else follows from it by published shares. Where nothing has been published, it says so.
 */

export interface Body {
  /** Kilograms, centimetres, years, ohm. */
  weight: number
  height: number
  age: number
  isMale: boolean
  impedance: number
}

export interface Indicator {
  value: number
  /** How it is to be taken, for this sex and age. */
  grade: string
}

/** An indicator with three of its grades as a bar shows them, the person's own among them. */
export interface Graded extends Indicator {
  level_desc: string[]
  /** Which of the three it is. */
  level_num: number
  /** The lower end, the two bounds between the grades, the upper end. */
  arr_range: number[]
}

const clamp = (value: number, least: number, most: number) => Math.max(least, Math.min(most, value))

/** Formulas for children pass into those for adults over these years: nobody's body changes on a birthday. */
const GROWING = { from: 13, to: 18 }

function whileGrowing(age: number, child: number, adult: number) {
  const grown = clamp((age - GROWING.from) / (GROWING.to - GROWING.from), 0, 1)
  return child + (adult - child) * grown
}

/** Deurenberg et al., Int J Obes 1991; 15: 17–25. */
function fatFreeMass({ weight, height, age, isMale, impedance }: Body) {
  const metres = height / 100
  const conductance = height ** 2 / impedance
  const child = 0.406 * conductance + 0.36 * weight + 5.58 * metres + (isMale ? 0.56 : 0) - 6.48
  const adult = 0.34 * conductance + 0.273 * weight + 15.34 * metres - 0.127 * age + (isMale ? 4.56 : 0) - 12.44
  // Nobody lives without some fat, and the formulas were not made for people who are mostly fat.
  return clamp(whileGrowing(age, child, adult), weight * 0.4, weight * (isMale ? 0.96 : 0.9))
}

/** Shares of the fat-free mass, Brožek et al., Ann N Y Acad Sci 1963; 110: 113–140. */
const WATER = 0.738
const PROTEIN = 0.194
const BONE = 0.056
const MUSCLE = 1 - BONE

/** Skeletal muscle in the fat-free mass, after the reference people of ICRP publication 89 (2002). */
const skeletalShare = ({ age, isMale }: Body) => whileGrowing(age, 0.42, isMale ? 0.5 : 0.42)

/** Children by weight, WHO Technical Report 724 (1985); adults by lean mass, Cunningham, Am J Clin Nutr 1991; 54: 963. */
function restingEnergy({ age, isMale }: Body, weight: number, lean: number) {
  const child = isMale
    ? Math.min(22.7 * weight + 495, 17.5 * weight + 651)
    : Math.min(22.5 * weight + 499, 12.2 * weight + 746)
  return whileGrowing(age, child, 370 + 21.6 * lean)
}

/** Where overweight and obesity begin from 7 to 18 years: Working Group on Obesity in China, 2004. */
const OVERWEIGHT = {
  boys: [17.4, 18.1, 18.9, 19.6, 20.3, 21, 21.9, 22.6, 23.1, 23.5, 23.8, 24],
  girls: [17.2, 18.1, 19, 20, 21.1, 21.9, 22.6, 23, 23.4, 23.7, 23.8, 24],
}
const OBESE = {
  boys: [19.2, 20.3, 21.4, 22.5, 23.6, 24.7, 25.7, 26.4, 26.9, 27.4, 27.8, 28],
  girls: [18.9, 19.9, 21, 22.1, 23.3, 24.5, 25.6, 26.3, 26.9, 27.4, 27.7, 28],
}

type Grown = Pick<Body, 'height' | 'age' | 'isMale'>

function bmiLimits({ age, isMale }: Omit<Grown, 'height'>) {
  const row = isMale ? 'boys' : 'girls'
  const year = clamp(Math.floor(age), 7, 18) - 7
  const overweight = OVERWEIGHT[row][year]!
  return { thin: overweight * (18.5 / 24), overweight, obese: OBESE[row][year]! }
}

/** The lightest weight whose BMI, as people read it, reaches a limit. */
function weightAt(limit: number, height: number) {
  const squared = (height / 100) ** 2
  const step = round(limit, 1)
  const weight = round((step - 0.05) * squared, 1)
  return round(weight / squared, 1) < step ? round(weight + 0.1, 1) : weight
}

/** From which weight to which somebody is neither thin nor heavy, in kg. */
export function healthyWeights(body: Grown) {
  const { thin, overweight } = bmiLimits(body)
  return { least: weightAt(thin, body.height), most: round(weightAt(overweight, body.height) - 0.1, 1) }
}

/** Nobody below this age is to lose weight. */
export const OF_AGE = 18

/** Healthy body fat: children after McCarthy et al., Int J Obes 2006; adults Gallagher et al., Am J Clin Nutr 2000. */
export function fatLimits({ age, isMale }: Omit<Grown, 'height'>) {
  const child = isMale ? [11, 21, 26] : [15, 27, 32]
  const byAge = isMale
    ? { young: [8, 20, 25], middle: [11, 22, 28], old: [13, 25, 30] }
    : { young: [21, 33, 39], middle: [23, 34, 40], old: [24, 36, 42] }
  const adult = byAge[age < 40 ? 'young' : age < 60 ? 'middle' : 'old']
  const [low, high, obese] = adult.map((limit, place) => whileGrowing(age, child[place]!, limit))
  return { low: low!, middle: (low! + high!) / 2, high: high!, obese: obese! }
}

const round = (value: number, digits: number) => Number(value.toFixed(digits))

/** The grade belongs to the value as people read it, so all is taken from the same digits. */
function graded(
  value: number,
  words: string[],
  limits: number[],
  digits = 1,
  least = 2 * limits[0]! - limits[1]!,
): Graded {
  const shown = round(value, digits)
  const steps = limits.map(limit => round(limit, digits))
  const place = steps.filter(step => shown >= step).length
  // The outermost grades have no end of their own: they are as wide as their neighbours, or reach to the value.
  const lowest = Math.max(0, Math.min(shown, least))
  const highest = Math.max(shown, 2 * steps.at(-1)! - steps.at(-2)!)
  const first = Math.max(0, place - 2)
  return {
    value: shown,
    grade: words[place]!,
    level_desc: words.slice(first, first + 3),
    level_num: place - first,
    arr_range: [round(lowest, digits), ...steps, round(highest, digits)].slice(first, first + 4),
  }
}

const ungraded = (value: number): Indicator => ({ value: round(value, 1), grade: '' })

/** The same finding in another measure. */
const alike = ({ grade }: Indicator, value: number): Indicator => ({ value: round(value, 1), grade })

/** All indicators, by the names under which records keep them. */
export function bodyIndicators(measured: Body) {
  // All grades belong to the weight as people read it.
  const body = { ...measured, weight: round(measured.weight, 1) }
  const { weight, height, age, isMale } = body
  const squared = (height / 100) ** 2
  const bmiAt = bmiLimits(body)
  const bmiSteps = [bmiAt.thin, bmiAt.overweight, bmiAt.obese]
  const bmi = graded(weight / squared, ['偏低', '标准', '偏高', '超高'], bmiSteps)

  const fatAt = fatLimits(body)
  const lean = fatFreeMass(body)
  const fatMass = weight - lean
  const fat = graded((fatMass / weight) * 100, ['偏低', '标准', '偏高', '超高'], [fatAt.low, fatAt.high, fatAt.obese])

  const isThin = bmi.grade === '偏低'
  const isStarved = isThin || fat.grade === '偏低'

  // Where fat takes up the body, everything else is short. Where it is missing, the rest has the larger share without
  // being more: that is no merit.
  const leanSteps = [100 - fatAt.obese, 100 - (fatAt.low + fatAt.middle) / 2]
  const partOfLean = (share: number, [enough, plenty] = leanSteps.map(limit => limit * share)) => {
    const value = (lean / weight) * 100 * share
    return graded(value, ['不足', '标准', '优秀'], [enough!, isStarved ? Math.max(plenty!, value + 1) : plenty!])
  }
  const muscle = partOfLean(MUSCLE)

  // No formula for this index has been published. It grows with the fat and the years, in men faster than in women.
  const fatIndex = fatMass / squared
  const visceral = clamp(isMale ? 1.05 * fatIndex + 0.08 * age - 1 : 0.65 * fatIndex + 0.05 * age - 0.5, 1, 30)

  // The nearest healthy body: it keeps the muscles that are there, and nobody gets thin on the way to it.
  const thinnest = bmiAt.thin * squared
  const heaviest = bmiAt.overweight * squared
  const usual = ((bmiAt.thin + bmiAt.overweight) / 2) * squared
  const bestShare = clamp(fat.value, fatAt.low, fatAt.middle) / 100
  const best = Math.max(lean / (1 - bestShare), thinnest, Math.min(weight, usual))
  const fatToChange = best * bestShare - fatMass
  const muscleToGain = best * (1 - bestShare) - lean

  // A house rule: what is to be lost or gained costs points, more muscle than is usual for the height brings some.
  const strength = lean / (usual * (1 - fatAt.middle / 100))
  const toChange = ((Math.abs(fatToChange) + muscleToGain) / weight) * 100
  const most = isThin ? 76 - 11 * (bmiAt.thin - bmi.value) : isStarved ? 89 : 100
  const score = clamp(
    81 + clamp(80 * (strength - 1), 0, 16) * clamp(1 - toChange / 10, 0, 1) - 1.4 * toChange,
    20,
    Math.max(20, most),
  )

  // Who is thin only gains; who is well, or still grows, stays as he is.
  const isWell = age < OF_AGE || (bmi.grade === '标准' && fat.grade === '标准')
  // The more fat there is to lose, the less of it may stay: else the best weight of many would still be too heavy. But
  // nobody's best weight rises while he gets lighter.
  const leastShare = clamp(fatAt.middle - 0.6 * (fat.value - fatAt.high), fatAt.low, fatAt.middle) / 100
  const tooMuch = Math.max(0, best - Math.max(healthyWeights(body).most, lean / (1 - leastShare)))
  const fatControl = isThin ? Math.max(0, fatToChange) : isWell ? 0 : fatToChange - tooMuch
  const muscleControl = isThin || !isWell ? muscleToGain : 0

  const bodyAge = clamp(age + (fat.value - fatAt.middle) / 2 - 1, isStarved ? age : age - 10, age + 15)

  return {
    weight: graded(
      weight,
      ['偏低', '标准', '偏重', '超高'],
      bmiSteps.map(step => weightAt(step, height)),
    ),
    bmi,
    fat,
    fatamount: alike(fat, fatMass),
    subcutis_fat_rate: alike(fat, fat.value * (0.92 - visceral * 0.008)),
    visceralfat: graded(visceral, ['标准', '偏高', '超高'], [10, 15], 0, 1),
    totalmuscle: muscle,
    totalmuscleamount: alike(muscle, lean * MUSCLE),
    muscle: partOfLean(skeletalShare(body)),
    moisture: partOfLean(WATER, isMale ? [50, 65] : [45, 60]),
    protein: partOfLean(PROTEIN),
    boneamount: alike(partOfLean(BONE), lean * BONE),
    mbr: graded(
      restingEnergy(body, weight, lean),
      ['偏低', '正常', '偏高'],
      [
        restingEnergy(body, thinnest, thinnest * (1 - fatAt.high / 100)),
        restingEnergy(body, heaviest, heaviest * (1 - fatAt.low / 100)),
      ],
      0,
    ),
    bodyage: graded(whileGrowing(age, age, bodyAge), ['年轻', '标准', '偏大'], [age, age + 2], 0),
    score: graded(score, ['偏低', '标准', '优秀'], [60, 90], 0),
    body_grade: graded(score, ['亚健康', '健康', '优秀'], [60, 90], 0),
    fat_grade: obesity(bmi.value, [...bmiSteps, bmiAt.obese * (32.5 / 28), bmiAt.obese * (37.5 / 28)]),
    body_type: bodyType(bmi.grade, fat.grade, strength),
    body_standard_weight: ungraded(weight + fatControl + muscleControl),
    control_weight: ungraded(fatControl + muscleControl),
    fat_control: ungraded(fatControl),
    body_muscle_control: ungraded(muscleControl),
    fat_weight: ungraded(lean),
  }
}

const OBESITY = ['偏瘦', '正常', '偏胖', '肥胖I级', '肥胖II级', '肥胖III级']

function obesity(shown: number, steps: number[]): Indicator {
  const value = steps.filter(step => shown >= round(step, 1)).length
  return { value, grade: OBESITY[value]! }
}

/** The same six grades, by body fat. Nobody has divided obesity by it: each of its grades is as wide as overweight. */
export function obesityByFat(body: Body, fat: number) {
  const { low, high, obese } = fatLimits(body)
  const width = obese - high
  return obesity(fat, [low, high, obese, obese + width, obese + 2 * width])
}

const BODY_TYPES = [
  '低体重/虚弱型',
  '低体重/肌肉型',
  '标准体重/肥胖型',
  '标准体重/虚弱型',
  '标准体重/健康型',
  '标准体重/肌肉型',
  '高体重/虚弱型',
  '高体重/肥胖型',
  '高体重/肌肉型',
]

/** Strength is the lean mass beside what is usual for the height. */
function bodyType(bmi: string, fat: string, strength: number): Indicator {
  const isFat = fat === '偏高' || fat === '超高'
  const isWeak = strength < 0.9
  const isStrong = strength > 1.07
  let value
  if (bmi === '偏低') value = isStrong ? 1 : 0
  else if (bmi === '标准') value = isFat ? 2 : isWeak ? 3 : isStrong ? 5 : 4
  else if (fat === '超高' || (isFat && !isStrong)) value = isWeak ? 6 : 7
  else value = 8
  return { value, grade: BODY_TYPES[value]! }
}

/** What is wrong with a reading, in the service's own words. */
export function bodyError({ weight, height, age, impedance }: Body) {
  const within = (value: number, least: number, most: number) => value >= least && value <= most
  if (!within(height, 90, 220)) return 'PP_ERROR_TYPE_HEIGHT'
  if (!within(age, 6, 99)) return 'PP_ERROR_TYPE_AGE'
  if (!within(weight, 10, 200)) return 'PP_ERROR_TYPE_WEIGHT'
  if (!within(impedance, 200, 1200)) return 'PP_ERROR_TYPE_IMPEDANCE_TWO_LEGS'
  return 'PP_ERROR_TYPE_NONE'
}

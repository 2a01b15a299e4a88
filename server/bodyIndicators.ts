/**
 * Body composition from one reading of a scale with two foot electrodes. Where no formula has been published, the
 * value follows from those that have.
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

const clamp = (value: number, least: number, most: number) => Math.max(least, Math.min(most, value))
const round = (value: number, digits = 1) => Number(value.toFixed(digits))

/** Fat-free mass, Deurenberg et al., Int J Obes 1991; 15: 17–25: one formula for children, one from 16 on. */
function leanMass({ weight, height, age, isMale, impedance }: Body) {
  const metres = height / 100
  const conductance = (1e4 * metres ** 2) / impedance
  const lean =
    age < 16
      ? 0.406 * conductance + 0.36 * weight + 5.58 * metres + (isMale ? 0.56 : 0) - 6.48
      : 0.34 * conductance + 15.34 * metres + 0.273 * weight - 0.127 * age + (isMale ? 4.56 : 0) - 12.44
  // Nobody lives with less than 4 % of fat, and the formula was not made for more than 60 %.
  return clamp(lean, weight * 0.4, weight * 0.96)
}

/** Parts of the fat-free mass, Brožek et al., Ann N Y Acad Sci 1963; 110: 113–140. */
const WATER = 0.738
const PROTEIN = 0.194
const BONE = 0.056

/** Skeletal muscle, Janssen et al., J Appl Physiol 2000; 89: 465–471; children have a smaller share than it says. */
const skeletalMuscle = ({ height, impedance, isMale, age }: Body, muscle: number) =>
  Math.min((0.401 * height ** 2) / impedance + (isMale ? 3.825 : 0) - 0.071 * age + 5.102, muscle * 0.58)

/** Resting energy, Mifflin et al., Am J Clin Nutr 1990; 51: 241–247. */
const restingEnergy = ({ height, age, isMale }: Body, weight: number) =>
  10 * weight + 6.25 * height - 5 * age + (isMale ? 5 : -161)

/** Where overweight and obesity begin by BMI: Working Group on Obesity in China 2004, from 7 to 18 years. */
const BMI_BOYS = [17.4, 18.1, 18.9, 19.6, 20.3, 21, 21.9, 22.6, 23.1, 23.5, 23.8, 24]
const BMI_GIRLS = [17.2, 18.1, 19, 20, 21.1, 21.9, 22.6, 23, 23.4, 23.7, 23.8, 24]

function bmiLimits({ age, isMale }: Body) {
  const overweight = (isMale ? BMI_BOYS : BMI_GIRLS)[clamp(Math.floor(age), 7, 18) - 7]!
  return { thin: overweight * (18.5 / 24), overweight, obese: overweight * (28 / 24) }
}

/** Healthy body fat: Gallagher et al., Am J Clin Nutr 2000; 72: 694–701; children after McCarthy et al. 2006. */
function fatLimits({ age, isMale }: Body) {
  const [low, high, obese] = isMale
    ? age < 18
      ? [11, 21, 26]
      : age < 40
        ? [8, 20, 25]
        : age < 60
          ? [11, 22, 28]
          : [13, 25, 30]
    : age < 18
      ? [15, 27, 32]
      : age < 40
        ? [21, 33, 39]
        : age < 60
          ? [23, 34, 40]
          : [24, 36, 42]
  return { low: low!, high: high!, obese: obese! }
}

const grade = (value: number, steps: [below: number, word: string][], last: string) =>
  steps.find(([below]) => value < below)?.[1] ?? last

/** All indicators by the names that the service's answers use. */
export function bodyIndicators(body: Body): Record<string, Indicator> {
  const { weight, height, age, isMale } = body
  const squared = (height / 100) ** 2
  const bmi = weight / squared
  const bmiAt = bmiLimits(body)
  const fatAt = fatLimits(body)

  const lean = leanMass(body)
  const fatMass = weight - lean
  const bone = lean * BONE
  const muscle = lean - bone
  const skeletal = skeletalMuscle(body, muscle)
  const percent = (mass: number) => (mass / weight) * 100
  const fat = percent(fatMass)

  // Grows with the BMI and the years, in men faster than in women.
  const visceral = clamp(Math.round(isMale ? 0.53 * bmi + 0.12 * age - 9 : 0.42 * bmi + 0.07 * age - 6.3), 1, 30)

  const standardWeight = ((bmiAt.thin + bmiAt.overweight) / 2) * squared
  const healthyFat = (fatAt.low + fatAt.high) / 2
  // What the same person would carry in the middle of the healthy range.
  const fatToLose = Math.max(0, fatMass - (lean * healthyFat) / (100 - healthyFat))
  const leanWanted = standardWeight * (1 - healthyFat / 100)
  const muscleToGain = Math.max(0, leanWanted - lean)

  const beyond = (value: number, low: number, high: number) => Math.max(low - value, value - high, 0)
  const score = clamp(
    96 -
      0.9 * Math.abs(fat - healthyFat) -
      0.9 * beyond(fat, fatAt.low, fatAt.high) -
      1.2 * beyond(bmi, bmiAt.thin, bmiAt.overweight) -
      0.8 * Math.max(0, visceral - 9) -
      (0.35 * muscleToGain * 100) / weight,
    20,
    100,
  )
  const bodyAge = age < 18 ? age : clamp(age + (fat - healthyFat) * 0.45 - 1, Math.max(18, age - 10), age + 15)

  const energy = restingEnergy(body, weight)
  // Water, protein and muscle are short where fat takes their place.
  const fromLean = (share: number) => (value: number) =>
    grade(
      value,
      [
        [(100 - fatAt.obese) * share, '不足'],
        [(100 - healthyFat) * share, '标准'],
      ],
      '优秀',
    )
  const fatGrade = grade(
    fat,
    [
      [fatAt.low, '偏低'],
      [fatAt.high, '标准'],
      [fatAt.obese, '偏高'],
    ],
    '超高',
  )
  const figure = grade(
    bmi,
    [
      [bmiAt.thin, '偏瘦'],
      [bmiAt.overweight, '标准'],
      [bmiAt.obese, '超重'],
    ],
    '肥胖',
  )

  const of = (value: number, word: string, digits = 1): Indicator => ({ value: round(value, digits), grade: word })
  return {
    ppWeightKg: of(
      weight,
      grade(
        bmi,
        [
          [bmiAt.thin, '偏低'],
          [bmiAt.overweight, '标准'],
          [bmiAt.obese, '偏重'],
        ],
        '超高',
      ),
      2,
    ),
    ppBMI: of(
      bmi,
      grade(
        bmi,
        [
          [bmiAt.thin, '偏低'],
          [bmiAt.overweight, '标准'],
          [bmiAt.obese, '偏高'],
        ],
        '超高',
      ),
    ),
    ppFat: of(fat, fatGrade),
    ppBodyfatKg: of(fatMass, fatGrade),
    ppMusclePercentage: of(percent(muscle), fromLean(1 - BONE)(percent(muscle))),
    ppMuscleKg: of(muscle, fromLean(1 - BONE)(percent(muscle))),
    ppBodySkeletal: of(percent(skeletal), fromLean(0.5)(percent(skeletal))),
    ppWaterPercentage: of(percent(lean * WATER), fromLean(WATER)(percent(lean * WATER))),
    ppProteinPercentage: of(percent(lean * PROTEIN), fromLean(PROTEIN)(percent(lean * PROTEIN))),
    ppBoneKg: of(bone, fromLean(BONE)(percent(bone))),
    ppVisceralFat: of(
      visceral,
      grade(
        visceral,
        [
          [10, '标准'],
          [15, '偏高'],
        ],
        '超高',
      ),
      0,
    ),
    ppBodyFatSubCutPercentage: of(fat * (0.92 - visceral * 0.008), fatGrade),
    ppBMR: of(energy, energy < restingEnergy(body, bmiAt.thin * squared) ? '偏低' : '标准', 0),
    ppBodyAge: of(
      bodyAge,
      grade(
        Math.round(bodyAge),
        [
          [age, '年轻'],
          [age + 2, '标准'],
        ],
        '偏大',
      ),
      0,
    ),
    ppBodyScore: of(
      score,
      grade(
        score,
        [
          [60, '偏低'],
          [90, '标准'],
        ],
        '优秀',
      ),
      0,
    ),
    ppFatGrade: of(['偏瘦', '标准', '超重', '肥胖'].indexOf(figure), figure, 0),
    ppBodyHealth: of(
      score >= 90 ? 3 : score >= 75 ? 2 : 1,
      grade(
        score,
        [
          [75, '亚健康'],
          [90, '健康'],
        ],
        '非常健康',
      ),
      0,
    ),
    ppBodyType: of(...bodyType(bmi, fat, bmiAt, fatAt), 0),
    ppBodyStandardWeightKg: of(standardWeight, ''),
    ppControlWeightKg: of(standardWeight - weight, ''),
    ppLoseFatWeightKg: of(lean, ''),
    ppFatControlKg: of(-fatToLose, ''),
    ppBodyMuscleControl: of(muscleToGain, ''),
  }
}

function bodyType(
  bmi: number,
  fat: number,
  bmiAt: ReturnType<typeof bmiLimits>,
  fatAt: ReturnType<typeof fatLimits>,
): [number, string] {
  const column = bmi < bmiAt.thin ? 0 : bmi < bmiAt.overweight ? 1 : 2
  const row = fat < fatAt.low ? 0 : fat < fatAt.high ? 1 : 2
  const names = [
    ['偏瘦型', '偏瘦肌肉型', '肌肉发达型'],
    ['缺乏运动型', '标准型', '偏胖肌肉型'],
    ['隐性肥胖型', '偏胖型', '肥胖型'],
  ]
  return [row * 3 + column, names[row]![column]!]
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

import { expect, test } from 'vitest'
import { bodyError, bodyIndicators, healthyWeights, type Body, type Indicator } from './bodyIndicators'

const person = (weight: number, height: number, age: number, isMale: boolean, impedance: number): Body => ({
  weight,
  height,
  age,
  isMale,
  impedance,
})

test.each([
  ['a child of 8', person(26, 128, 8, true, 610), [14, 20], '标准', '标准体重/健康型', [70, 90]],
  ['a heavy child', person(40, 130, 8, true, 560), [26, 34], '超高', '高体重/肥胖型', [40, 65]],
  ['a woman of 28', person(60.5, 165, 28, false, 480), [23, 28], '标准', '标准体重/健康型', [80, 90]],
  ['a thin woman', person(43, 163, 24, false, 620), [14, 20], '偏低', '低体重/虚弱型', [50, 70]],
  ['an athlete', person(78, 182, 25, true, 370), [8, 14], '标准', '标准体重/肌肉型', [88, 100]],
  ['a heavy man', person(125, 175, 45, true, 420), [35, 46], '超高', '高体重/肥胖型', [20, 50]],
  ['an old woman', person(58, 155, 72, false, 520), [34, 42], '偏高', '高体重/肥胖型', [45, 70]],
])('%s is described as people would', (_, somebody, [leanest, fattest], grade, type, [least, most]) => {
  const { fat, body_type, score } = bodyIndicators(somebody)
  expect(fat.value).toBeGreaterThan(leanest!)
  expect(fat.value).toBeLessThan(fattest!)
  expect([fat.grade, body_type.grade]).toEqual([grade, type])
  expect(score.value).toBeGreaterThan(least!)
  expect(score.value).toBeLessThan(most!)
})

/** Everybody whom the service accepts, from thin to heavy. */
const everybody = [6, 8, 11, 14, 17, 18, 30, 50, 70, 99].flatMap(age =>
  [true, false].flatMap(isMale =>
    [110, 140, 165, 190, 220].flatMap(height =>
      [13, 17, 22, 28, 45].flatMap(bmi =>
        [200, 450, 600, 1200].map(impedance => ({ age, isMale, height, impedance, weight: bmi * (height / 100) ** 2 })),
      ),
    ),
  ),
)

test('the parts of every body make up the whole', () => {
  for (const body of everybody) {
    const all: Record<string, Indicator> = bodyIndicators(body)
    const of = (key: string) => all[key]!.value
    const what = JSON.stringify(body)
    expect(of('fat_weight') + of('fatamount'), what).toBeCloseTo(body.weight, 0)
    expect(of('totalmuscleamount') + of('boneamount') + of('fatamount'), what).toBeCloseTo(body.weight, 0)
    expect(of('moisture') + of('protein'), what).toBeLessThan(of('totalmuscle') + 0.2)
    expect(of('muscle'), what).toBeLessThan(of('totalmuscle'))
    expect(of('subcutis_fat_rate'), what).toBeLessThan(of('fat'))
    expect(of('fat_control') + of('body_muscle_control'), what).toBeCloseTo(of('control_weight'), 0)
    expect(of('body_muscle_control'), what).toBeGreaterThanOrEqual(0)
    const incomplete = Object.entries(all).filter(([, { value, grade }]) => isNaN(value) || typeof grade !== 'string')
    expect(incomplete, what).toEqual([])
  }
})

test('every grade stands on its bar, between its own bounds', () => {
  const astray = everybody.flatMap(body => {
    const { weight, bmi, fat, visceralfat, totalmuscle, muscle, moisture, protein, mbr } = bodyIndicators(body)
    const bars = { weight, bmi, fat, visceralfat, totalmuscle, muscle, moisture, protein, mbr }
    return Object.entries(bars).filter(([, { value, grade, level_desc, level_num, arr_range }]) => {
      const rises = arr_range.every((bound, place) => !place || bound > arr_range[place - 1]!)
      const isWithin = value >= arr_range[level_num]! && value <= arr_range[level_num + 1]!
      return !(
        rises &&
        isWithin &&
        level_desc[level_num] === grade &&
        level_desc.length === 3 &&
        arr_range.length === 4
      )
    })
  })
  expect(astray).toEqual([])
})

test('nobody is praised for being thin, or told to lose what is right or still grows', () => {
  const wrong = everybody.flatMap(body => {
    const found = bodyIndicators(body)
    const { weight, bmi, fat, bodyage, fat_control, control_weight, ...more } = found
    const isStarved = [bmi.grade, fat.grade].includes('偏低')
    const mayLose = body.age >= 18 && (bmi.grade !== '标准' || fat.grade !== '标准') && bmi.grade !== '偏低'
    const { least, most } = healthyWeights(body)
    return [
      isStarved && Object.values(more).some(({ grade }) => grade === '优秀') && 'praised',
      isStarved && bodyage.grade === '年轻' && 'young',
      !mayLose && Math.min(fat_control.value, control_weight.value) < 0 && 'to lose',
      (weight.grade === '偏低') !== (bmi.grade === '偏低') && 'on two sides',
      (weight.grade === '标准') !== (weight.value >= least && weight.value <= most) && 'other limits',
    ]
      .filter(Boolean)
      .map(fault => `${fault}: ${JSON.stringify(body)}`)
  })
  expect(wrong).toEqual([])
})

test('who gets lighter on the way to his best weight isn’t led to a heavier one', () => {
  const heavy = everybody.filter(({ age, height, weight }) => age >= 18 && weight > 44 * (height / 100) ** 2)
  const risen = heavy.flatMap(body => {
    const onTheWay = Array.from({ length: 40 }, (_, place) =>
      bodyIndicators({ ...body, weight: body.weight * 0.985 ** place }),
    ).filter(({ bmi, fat }) => bmi.grade !== '标准' && ['偏高', '超高'].includes(fat.grade))
    const best = onTheWay.map(({ body_standard_weight }) => body_standard_weight.value)
    return best.some((weight, place) => weight > best[Math.max(0, place - 1)]! + 0.11) ? [JSON.stringify(body)] : []
  })
  expect(risen).toEqual([])
})

test('a weight at its limit is on the same side as its BMI', () => {
  for (let height = 140; height <= 200; height++) {
    const { least } = healthyWeights({ height, age: 30, isMale: false })
    const grades = [least - 0.1, least].map(weight => {
      const found = bodyIndicators({ weight, height, age: 30, isMale: false, impedance: 500 })
      return [found.weight.grade, found.bmi.grade]
    })
    expect(grades, String(height)).toEqual([
      ['偏低', '偏低'],
      ['标准', '标准'],
    ])
  }
})

test('more weight and more impedance mean more fat, and a birthday changes little', () => {
  const fat = (body: Body) => bodyIndicators(body).fat.value
  for (const body of everybody) {
    const what = JSON.stringify(body)
    expect(fat({ ...body, weight: body.weight * 1.05 }), what).toBeGreaterThanOrEqual(fat(body))
    expect(fat({ ...body, impedance: body.impedance * 1.05 }), what).toBeGreaterThanOrEqual(fat(body))
  }
  const boy = { weight: 58, height: 170, isMale: true, impedance: 500 }
  for (let age = 6; age < 99; age++)
    expect(Math.abs(fat({ ...boy, age }) - fat({ ...boy, age: age + 1 }))).toBeLessThan(2)
})

test.each([
  [{ height: 89 }, 'HEIGHT'],
  [{ age: 5 }, 'AGE'],
  [{ weight: 200.1 }, 'WEIGHT'],
  [{ impedance: 199 }, 'IMPEDANCE_TWO_LEGS'],
  [{ impedance: NaN }, 'IMPEDANCE_TWO_LEGS'],
  [{ height: 90, age: 99, weight: 10, impedance: 1200 }, 'NONE'],
])('a reading with %j: %s', (wrong, error) => {
  expect(bodyError({ weight: 60, height: 165, age: 28, isMale: false, impedance: 480, ...wrong })).toBe(
    `PP_ERROR_TYPE_${error}`,
  )
})

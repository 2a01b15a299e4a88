import { expect, test } from 'vitest'
import { bodyError, bodyIndicators, type Body } from './bodyIndicators'

type Band = [least: number, most: number]

const people: [name: string, body: Body, fat: Band, grade: string, type: string, score: Band][] = [
  [
    'a child of 8',
    { weight: 26, height: 128, age: 8, isMale: true, impedance: 610 },
    [14, 20],
    '标准',
    '标准体重/健康型',
    [70, 90],
  ],
  [
    'a heavy child',
    { weight: 40, height: 130, age: 8, isMale: true, impedance: 560 },
    [26, 34],
    '超高',
    '高体重/肥胖型',
    [40, 65],
  ],
  [
    'a woman of 28',
    { weight: 60.5, height: 165, age: 28, isMale: false, impedance: 480 },
    [23, 28],
    '标准',
    '标准体重/健康型',
    [80, 90],
  ],
  [
    'a thin woman',
    { weight: 43, height: 163, age: 24, isMale: false, impedance: 620 },
    [14, 20],
    '偏低',
    '低体重/虚弱型',
    [50, 70],
  ],
  [
    'an athlete',
    { weight: 78, height: 182, age: 25, isMale: true, impedance: 370 },
    [8, 14],
    '标准',
    '标准体重/肌肉型',
    [88, 100],
  ],
  [
    'a heavy man',
    { weight: 125, height: 175, age: 45, isMale: true, impedance: 420 },
    [35, 46],
    '超高',
    '高体重/肥胖型',
    [20, 50],
  ],
  [
    'an old woman',
    { weight: 58, height: 155, age: 72, isMale: false, impedance: 520 },
    [34, 42],
    '偏高',
    '高体重/肥胖型',
    [45, 70],
  ],
]

test.each(people)('%s is described as people would', (_, body, fat, grade, type, score) => {
  const { ppFat, ppBodyType, ppBodyScore } = bodyIndicators(body)
  expect(ppFat!.value).toBeGreaterThan(fat[0])
  expect(ppFat!.value).toBeLessThan(fat[1])
  expect(ppFat!.grade).toBe(grade)
  expect(ppBodyType!.grade).toBe(type)
  expect(ppBodyScore!.value).toBeGreaterThan(score[0])
  expect(ppBodyScore!.value).toBeLessThan(score[1])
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
    const all = bodyIndicators(body)
    const of = (key: string) => all[key]!.value
    const what = JSON.stringify(body)
    expect(of('ppLoseFatWeightKg') + of('ppBodyfatKg'), what).toBeCloseTo(body.weight, 0)
    expect(of('ppMuscleKg') + of('ppBoneKg') + of('ppBodyfatKg'), what).toBeCloseTo(body.weight, 0)
    expect(of('ppWaterPercentage') + of('ppProteinPercentage'), what).toBeLessThan(of('ppMusclePercentage') + 0.2)
    expect(of('ppBodySkeletal'), what).toBeLessThan(of('ppMusclePercentage'))
    expect(of('ppBodyFatSubCutPercentage'), what).toBeLessThan(of('ppFat'))
    expect(of('ppFatControlKg') + of('ppBodyMuscleControl'), what).toBeCloseTo(of('ppControlWeightKg'), 0)
    expect(of('ppBodyMuscleControl'), what).toBeGreaterThanOrEqual(0)
    for (const [key, { value, grade }] of Object.entries(all)) {
      expect(value, `${key} of ${what}`).not.toBeNaN()
      expect(grade, `${key} of ${what}`).toBeTypeOf('string')
    }
  }
})

test('more weight and more impedance mean more fat, and a birthday changes little', () => {
  const fat = (body: Body) => bodyIndicators(body).ppFat!.value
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

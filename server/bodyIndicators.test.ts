import { expect, test } from 'vitest'
import { bodyIndicators, type Body } from './bodyIndicators'

const people: [name: string, body: Body, fat: [number, number], grade: string, score: [number, number]][] = [
  ['a woman of 28', { weight: 60.5, height: 165, age: 28, isMale: false, impedance: 460 }, [22, 28], '标准', [82, 96]],
  ['an athlete', { weight: 75, height: 182, age: 25, isMale: true, impedance: 400 }, [8, 17], '标准', [85, 100]],
  ['a heavy man', { weight: 125, height: 175, age: 45, isMale: true, impedance: 420 }, [35, 46], '超高', [20, 55]],
  ['a child of 8', { weight: 26, height: 128, age: 8, isMale: true, impedance: 610 }, [12, 21], '标准', [75, 100]],
  ['an old woman', { weight: 58, height: 155, age: 72, isMale: false, impedance: 520 }, [30, 42], '偏高', [60, 92]],
]

test.each(people)('%s gets believable values that agree with each other', (_, body, [low, high], word, score) => {
  const all = bodyIndicators(body)
  const value = (key: string) => all[key]!.value
  expect(value('ppFat')).toBeGreaterThan(low)
  expect(value('ppFat')).toBeLessThan(high)
  expect(all.ppFat!.grade).toBe(word)
  expect(value('ppBodyScore')).toBeGreaterThanOrEqual(score[0])
  expect(value('ppBodyScore')).toBeLessThanOrEqual(score[1])
  expect(value('ppBodyfatKg') + value('ppMuscleKg') + value('ppBoneKg')).toBeCloseTo(body.weight, 0)
  expect(value('ppWaterPercentage') + value('ppProteinPercentage')).toBeLessThan(value('ppMusclePercentage') + 1)
  expect(value('ppBodySkeletal')).toBeLessThan(value('ppMusclePercentage'))
  expect(value('ppVisceralFat')).toBeGreaterThanOrEqual(1)
})

test('a higher impedance and a higher weight both mean more fat', () => {
  const fat = (more: Partial<Body>) =>
    bodyIndicators({ weight: 70, height: 170, age: 35, isMale: false, impedance: 500, ...more }).ppFat!.value
  expect(fat({ impedance: 600 })).toBeGreaterThan(fat({}))
  expect(fat({ weight: 80 })).toBeGreaterThan(fat({}))
})

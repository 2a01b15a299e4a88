/*
 * Puts readings with chosen weight and impedance into the server's state and checks the report
 * computed from them, from underweight to very heavy, and then the cases with one reading or none.
 */
import { expect, test } from 'vitest'
import type { MeasurementReport } from '../src/api/scaleReport'
import { zbList } from '../src/rules/scaleReport'
import { records } from './scale'
import { phoneOf } from './testing'

/** The report after somebody of 165 cm weighed in. */
async function reportOf(weight: number, impedance: number) {
  const phone = await phoneOf().as(10087)
  const person = { user_id: 10087, created_at: Date.parse('2026-12-23T07:32:00+08:00'), sex: 2, age: 28, height: 165 }
  // Goes past the upload route, so the record holds no indicators; the report has to work them out
  // from weight, impedance, sex, age and height.
  phone.server.world.get(records).push({ ...person, id: 99, weight: String(weight), impedance: String(impedance) })
  return (await phone.get('/api/scale/measure/reports')).body.data as MeasurementReport
}

test.each([
  [45, 520, 0, 0],
  [60, 480, 1, 1],
  [72, 480, 2, 2],
  [85, 480, 3, 3],
  [120, 480, 5, 4],
])(
  'a woman of %d kg and %d ohm: grade %d by BMI, %d by fat, and a word about every indicator',
  async (weight, impedance, bmi, fat) => {
    const report = await reportOf(weight, impedance)
    // Catches a grade that has no advice in the tips, and a failure lists the indicators
    // concerned.
    expect(zbList.filter(name => !report[name]?.text)).toEqual([])
    expect(report).toMatchObject({ bmi_grade: bmi, pbf_grade: fat, record_date: '2026-12-23 07:32' })
    const { fatamount, ffm } = report
    // With 0 digits the sum may be off by less than half a kilogram.
    expect(fatamount! + ffm!).toBeCloseTo(weight, 0)
  },
)

test('the latest reading is compared with the one before; without a reading there is no report', async () => {
  const phone = await phoneOf().as(10086)
  expect((await phone.get('/api/scale/measure/reports')).body.data.weight_diff).toEqual(expect.any(Number))
  expect((await reportOf(60, 480)).weight_diff).toBeUndefined()
  // reportOf uses a phone and state of its own, so the reading pushed there doesn't exist here.
  await phone.as(10087)
  expect((await phone.get('/api/scale/measure/reports')).body).toEqual({ error_msg: 'ok' })
})

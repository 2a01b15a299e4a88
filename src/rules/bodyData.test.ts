/*
 * Follows one weigh-in from the scale's reading to the service's input, then from the service's
 * indicators to the stored record and the rows shown. Error words are checked apart from that.
 */
import { expect, test } from 'vitest'
import { scaleRecord, serviceError, serviceInput } from './bodyData'
import { resultRows } from './scale'

test('a reading becomes what the service wants, and its answer what is stored', () => {
  // 6537 is rounded to 654 tenths, hence '65.4'; sex 2 becomes 0.
  const reading = { weight: 6537, resistance: 460, isEnd: true, dateStr: '07:32' }
  expect(serviceInput(reading, { sex: 2, age: 28, height: 165 })).toMatchObject({
    weightKg: '65.4',
    impedance: 460,
    sex: 0,
    dateStr: '07:32',
  })
  // `ppNewThing` has no entry in `AllKeysMap`, so it must leave no trace in the record.
  const record = scaleRecord(460, [
    { bodyParamKey: 'ppFat', currentValue: 22.5, standardTitle: '标准' },
    { bodyParamKey: 'ppNewThing', currentValue: 1, standardTitle: '' },
    { bodyParamKey: 'ppBodyfatKg', currentValue: 12.3, standardTitle: '标准' },
    { bodyParamKey: 'ppFatGrade', currentValue: 1, standardTitle: '标准' },
  ])
  expect(Object.keys(record)).toEqual([
    'impedance',
    'fat',
    'fat_type',
    'fatamount',
    'fatamount_type',
    'fat_grade',
    'fat_grade_type',
  ])
  expect(resultRows(record).map(({ name, value, unit, label }) => [name, value, unit, label])).toEqual([
    ['肥胖等级', '标准', '', ''],
    ['体脂', '24.60', '斤', '标准'],
    ['体脂率', '22.5', '%', '标准'],
  ])
})

test('every error of the service has words', () => {
  expect(serviceError('PP_ERROR_TYPE_AGE')).toContain('6-99岁')
  // Not listed by itself, it gets its words through the shared prefix; the type below falls
  // through to the general sentence.
  expect(serviceError('PP_ERROR_TYPE_IMPEDANCE_TRUNK')).toBe('阻抗有误')
  expect(serviceError('PP_ERROR_TYPE_OF_TOMORROW')).not.toBe('')
})

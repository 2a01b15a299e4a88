import { expect, test } from 'vitest'
import { date } from './time'

const moment = new Date(2024, 2, 5, 7, 8, 9)

test.each([
  ['Y-m-d H:i:s', moment.getTime(), '2024-03-05 07:08:09'],
  ['Y-m-d H:i:s', moment.getTime() / 1000, '2024-03-05 07:08:09'],
  ['Y.m.d', String(moment.getTime() / 1000), '2024.03.05'],
  ['m-d H:i', '2024-03-05', '03-05 00:00'],
  ['H:i', '2024-03-05 07:08:09', '07:08'],
  ['\\Y Y', moment, 'Y 2024'],
  ['Y-m-d', 0, ''],
  ['Y-m-d', '--', ''],
])('%s of %s', (format, value, text) => expect(date(format, value)).toBe(text))

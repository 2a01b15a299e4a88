/*
 * Checks why a measurement is of no use, and that its end is told only once.
 */
import { expect, test } from 'vitest'
import { endsOnce, readingTrouble } from './scale'

test.each([
  [{ weight: 0, resistance: 500 }, '未接收到数据'],
  [{ weight: 6050, resistance: 0 }, '未获取阻抗值'],
  [{ weight: 6050, resistance: 500 }, ''],
])('a measurement that ends with %j: "%s"', (reading, reason) => {
  expect(readingTrouble(reading)).toBe(reason)
})

test('each measurement ends once, however long the scale goes on sending', () => {
  const isEnd = endsOnce()
  const running = { weight: 6050 }
  const barefoot = { weight: 6050, resistance: 480, isEnd: true }
  const inSocks = { weight: 6050, resistance: 0, isEnd: true }
  const empty = { weight: 0, isEnd: true }
  // The order matters, since `isEnd` remembers the last end. A weight of 0 keeps it, so the
  // barefoot reading after it is still an echo; a running weight forgets it, so the same reading
  // in socks counts again.
  const sent = [running, barefoot, barefoot, { weight: 0 }, barefoot, inSocks, running, inSocks, running, empty, empty]
  expect(sent.map(isEnd)).toEqual([false, true, false, false, false, true, false, true, false, true, false])
})

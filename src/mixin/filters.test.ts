/*
 * Pins the exact output of the display filters, mostly in tables of input and expected text, with
 * the clock frozen so that relative times come out the same on each run. The members of `unused`
 * are checked beside them, since their names are fixed too.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { orderStatus as cardStatus } from '@/rules/orders'
import * as filters from './filters'
import { allPayMethods } from './payMethods'
import * as unused from './unused'
import { color2rgba, formatScene } from './values'

/**
 * Months count from 0, so this is 15 March at ten in the morning, local time.
 */
const NOW = new Date(2024, 2, 15, 10, 0, 0)
beforeEach(() => void vi.useFakeTimers({ now: NOW }))
afterEach(() => void vi.useRealTimers())

const { toPrice, decimal, decimalFilter, toFixedPrice } = filters
const { priceFormat, fixedPriceFormat, isObjectChanged } = unused

test.each([
  // fen, whole yuan, fraction, fraction unless round, two decimals, short, with separators
  [0, 0, '.00', '', '0', '0', '0'],
  ['0', 0, '.00', '', '0.00', '0', '0'],
  [5, 0, '.05', '.05', '0.05', '0.05', '0.05'],
  [1250, 12, '.50', '.50', '12.50', '12.5', '12.50'],
  [99999, 999, '.99', '.99', '999.99', '999.99', '999.99'],
  [100000, 1000, '.00', '', '1000.00', '1,000', '1,000.00'],
  [9999999, 99999, '.99', '.99', '99999.99', '99,999', '99,999.99'],
])('%s fen', (fen, ...texts) => {
  // Number 0 is empty to `toFixedPrice` but the text "0" is not, hence '0' against '0.00'.
  // Separators start at six digits of fen: 99999 goes through the short form, while 100000 is cut
  // into 1000 and 00 and becomes 1,000.00.
  expect([
    toPrice(fen),
    decimal(fen),
    decimalFilter(fen),
    toFixedPrice(fen),
    priceFormat(fen),
    fixedPriceFormat(fen),
  ]).toEqual(texts)
})

// `setPhone` needs seven digits in a row: six come back unchanged, seven match with nothing
// between the groups. `payMethods2txt` looks up numbers only, so the text "3" finds nothing.
test.each([
  [filters.kg2Jin, 50, '100'],
  [filters.kg2Jin, 50.25, '100.50'],
  [filters.convertWeight, 50.5, '101.00'],
  [filters.formatSaleNum, 9999, 9999],
  [filters.formatSaleNum, 123456, '12.3w'],
  [filters.formatNumber, 12.345, '12.35'],
  [filters.discountDecimal3, '9.95', '.95'],
  [filters.discountDecimal3, 8, '.0'],
  [filters.setPhone, '13800138000', '138****8000'],
  [filters.setPhone, '123456', '123456'],
  [filters.setPhone, '1234567', '123****4567'],
  [filters.formatUsername, '小雨天', '小雨*****'],
  [filters.formatUsername, '小雨', '小*****'],
  [filters.formatUsername, '雨', '雨*****'],
  [filters.formatUsername, '', ''],
  [filters.formatUsername2, '😀小雨🌧', '😀***🌧'],
  [filters.formatUsername2, null, '***'],
  [filters.hidePhone, '13800138000', '138 **** 8000'],
  [filters.videoDurationFilter, 65.3, '1′5″'],
  [filters.levelName, '3', '区域经销商'],
  [filters.payMethods2txt, '3', undefined],
  [unused.orderStatus, 11, undefined],
  [cardStatus, 11, '待自提'],
  [unused.orderStatus, 12, '待确认'],
  [unused.adrerStatus, 3, '售后被驳回'],
] as [(value: any) => unknown, unknown, unknown][])('%o of %s is %s', (filter, value, shown) => {
  // `toBe` also compares types: 9999 must come back as the number it was, not as text.
  expect(filter(value)).toBe(shown)
})

const ago = (seconds: number) => NOW.getTime() - seconds * 1000

test.each([
  [59, '刚刚', '1分钟前'],
  [60, '1分钟前', '1分钟前'],
  [3600, '60分钟前', '60分钟前'],
  [3601, '2024-03-15 08:59:59', '1小时前'],
  [86400, '2024-03-14 10:00:00', '24小时前'],
  [30 * 86400, '2024-02-14 10:00:00', '30天前'],
  [31 * 86400, '2024-02-13 10:00:00', '2024-2-13'],
  [-120, '刚刚', '1分钟前'],
])('%s seconds ago', (seconds, dayTime, timestamp) => {
  // The hour itself still counts in minutes; one second more switches to the full date. A time
  // ahead of the clock has a negative age and reads as just now.
  expect(filters.dayTimeTran(ago(seconds))).toBe(dayTime)
  // Here 30 days are the last age shown in days, and `Math.max` lifts ages under a minute,
  // negative ones too, to 1.
  expect(filters.formatTimestamp(ago(seconds))).toBe(timestamp)
})

test.each([
  [new Date(2024, 2, 15, 0, 5), '上午0:05'],
  [new Date(2024, 2, 14, 23, 59), '昨天 下午11:59'],
  [new Date(2024, 2, 13, 9, 5), '星期三 上午9:05'],
  [new Date(2024, 2, 12, 12, 30), '星期二 下午12:30'],
  [new Date(2024, 2, 5, 15, 7), '2024年3月5日 下午3:07'],
])('a message of %s', (moment, shown) => {
  // Days are counted from today's midnight, not from now: 23:59 on the 14th lies one minute before
  // it and is already yesterday.
  expect(filters.msgChatTime(moment.getTime())).toBe(shown)
})

test('a pay page that fills its methods leaves those of others alone', () => {
  // Each call builds its table anew, so the pushed 3 stays in a list that nobody else holds.
  allPayMethods().alipay_hbfq!.list!.push(3)
  expect(allPayMethods().alipay_hbfq!.list).toEqual([])
})

test.each([
  ['#abc', 0.2, 'rgba(170,187,204,0.2)'],
  ['#aabbcc', 0.2, 'rgba(170,187,204,0.2)'],
  ['rgb(1, 2, 3)', 1, 'rgba(1,2,3,1)'],
  ['', 1, ''],
  ['red', 1, undefined],
])('%s at %s', (color, alpha, shown) => {
  expect(color2rgba(color, alpha)).toBe(shown)
})

test('forms and scanned codes', () => {
  expect(isObjectChanged({ a: 1, b: [{ c: 2 }] }, { b: [{ c: 2 }], a: 1 })).toBe(false)
  // The key counts differ, 1 against 2, so an added key is a change even when its value is
  // undefined.
  expect(isObjectChanged({ a: 1 }, { a: 1, b: undefined })).toBe(true)
  // The scene is encoded twice here, and the later of two equal keys wins.
  expect(formatScene(encodeURIComponent(encodeURIComponent('a=1&b=2&a=3')))).toEqual({ a: '3', b: '2' })
  // A bare percent sign is no valid escape and must survive as it stands.
  expect(formatScene('a=100%&b')).toEqual({ a: '100%', b: '' })
})

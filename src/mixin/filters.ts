import { serverNow } from '@/kit/serverClock'
import { date, DAY, HOUR, toDate, twoDigits } from '@/rules/time'

// What templates show in place of raw values. Amounts are whole fen, weights kilograms.

type Value = number | string | null | undefined

/** "0" counts as a value, 0 does not. */
const isEmptyValue = (value: Value): value is null | undefined | '' | 0 =>
  value === null || value === undefined || value === '' || value === 0 || Number.isNaN(value)

const whole = (fen: Value) => parseInt(String(fen), 10)

/** Whole yuan. */
export const toPrice = (fen?: Value) => (isEmptyValue(fen) ? 0 : Math.trunc(Number(fen) / 100))

/** The part of a yuan behind the point, with the point. */
export const decimal = (fen?: Value) => (isEmptyValue(fen) ? '.00' : (whole(fen) / 100).toFixed(2).slice(-3))

export const decimalFilter = (fen?: Value) => decimal(fen).replace('.00', '')

export const toFixedPrice = (fen?: Value) => (isEmptyValue(fen) ? '0' : (whole(fen) / 100).toFixed(2))

/** What stands behind the point of a discount rate such as 8.5. */
export function discountDecimal3(rate?: Value) {
  if (isEmptyValue(rate)) return ''
  const [, digits = '0'] = String(rate).split('.')
  return `.${digits}`
}

export function formatNumber(value?: Value) {
  if (isEmptyValue(value)) return '0'
  return Number.isInteger(Number(value)) ? String(Number(value)) : Number(value).toFixed(2)
}

/** Ten thousand and more in ten-thousands. */
export function formatSaleNum(count?: Value) {
  if (isEmptyValue(count)) return 0
  return Number(count) < 10_000 ? count : `${(Number(count) / 10_000).toFixed(1)}w`
}

/** Kilograms in jin. */
export const kg2Jin = (kg?: Value) => (isEmptyValue(kg) ? 0 : (Number(kg) * 2).toFixed(2).replace('.00', ''))

/** Kilograms in jin, always with two decimals. */
export const convertWeight = (kg?: Value) => (isEmptyValue(kg) ? '0.00' : (Number(kg) * 2).toFixed(2))

/** 138 **** 8000 */
export const hidePhone = (phone?: Value) => (phone ? `${String(phone).slice(0, 3)} **** ${String(phone).slice(7)}` : '')

/** 138****8000 */
export const setPhone = (phone?: Value) =>
  isEmptyValue(phone) ? '-' : String(phone).replace(/(\d{3})\d*(\d{4})/, '$1****$2')

/** As people count them: an emoji is one character. */
const characters = (name?: string | null) => [...(name ?? '')]

/** A short name keeps its first character alone, so that nothing of it is given away whole. */
export function formatUsername(name?: string | null) {
  const [first = '', second, third] = characters(name)
  return first && `${first}${third ? second : ''}*****`
}

export const formatUsername2 = (name?: string | null) =>
  `${characters(name).at(0) ?? ''}***${characters(name).at(-1) ?? ''}`

const PAY_TYPES = [
  '余额',
  '支付宝',
  '银联',
  '微信',
  '易宝',
  'paypal',
  '易宝微信支付',
  '易宝微信二维码',
  '易宝支付宝二维码',
  '易联支付',
  '花呗分期',
  '银盛微信支付',
  '银盛支付宝支付',
  '银盛银行卡快捷支付',
]

export const payMethods2txt = (type?: unknown) => (typeof type === 'number' ? PAY_TYPES[type] : undefined)

const LEVELS = ['会员', 'VIP', '区域经销商', '代理', '特约经销商']

export const levelName = (level?: Value) => LEVELS[Number(level) - 1]

type Time = number | string | null | undefined

export const setTimeTran = (time: Time, format: string) =>
  isEmptyValue(time) || !parseInt(String(time), 10) ? '-' : date(format, time)

export const timeTran = (time?: Time) => setTimeTran(time, 'Y-m-d H:i:s')

const MINUTE = 60_000

export function dayTimeTran(time?: Time) {
  if (isEmptyValue(time)) return '-'
  const age = Math.floor((serverNow() - toDate(time).getTime()) / 1000)
  if (age < 60) return '刚刚'
  return age <= 3600 ? `${Math.floor(age / 60)}分钟前` : timeTran(time)
}

export function formatTimestamp(time?: Time) {
  if (isEmptyValue(time)) return '-'
  const age = serverNow() - Number(time)
  // The server's clock may be a little ahead of the phone's.
  if (age <= HOUR) return `${Math.max(1, Math.floor(age / MINUTE))}分钟前`
  if (age <= DAY) return `${Math.floor(age / HOUR)}小时前`
  if (age <= 30 * DAY) return `${Math.floor(age / DAY)}天前`
  const moment = toDate(time)
  return `${moment.getFullYear()}-${moment.getMonth() + 1}-${moment.getDate()}`
}

const WEEKDAYS = ['星期日', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六']

/** The time of a message in a list of chats. */
export function msgChatTime(time?: Time) {
  if (isEmptyValue(time)) return ''
  const moment = toDate(time)
  const hour = moment.getHours()
  const minutes = twoDigits(moment.getMinutes())
  const clock = `${hour < 12 ? '上午' : '下午'}${hour > 12 ? hour - 12 : hour}:${minutes}`
  const before = new Date(serverNow()).setHours(0, 0, 0, 0) - moment.getTime()
  if (before <= 0 && before > -DAY) return clock
  if (before > 0 && before <= DAY) return `昨天 ${clock}`
  if (before > DAY && before <= 6 * DAY) return `${WEEKDAYS[moment.getDay()]} ${clock}`
  return `${moment.getFullYear()}年${moment.getMonth() + 1}月${moment.getDate()}日 ${clock}`
}

/** A length in seconds. */
export function videoDurationFilter(seconds?: Value) {
  const length = Number(seconds) || 0
  return length < 60 ? `${length}″` : `${Math.floor(length / 60)}′${Math.floor(length % 60)}″`
}

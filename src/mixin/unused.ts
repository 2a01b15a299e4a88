import { orderStatus as cardStatus } from '@/rules/orders'
import { date } from '@/rules/time'
import { decimal, toPrice as wholeYuan } from './filters'

// Members whose names are fixed though no screen of ours needs them. Nothing imports them but `index.ts`: where two have
// a like name, the one to use lies elsewhere.

type Value = number | string | null | undefined

/** Screens use `toPrice` of `filters.ts`, which gives a number. */
export const toPrice = (fen?: Value) => wholeYuan(fen) || '0'

export const decimalNum = decimal

const LONGEST_PLAIN = 5

function grouped(fen: Value, short: (yuan: number) => string, fraction: (digits: string) => string) {
  if (fen === undefined) return undefined
  if (!fen || fen === '0') return '0'
  const whole = parseInt(String(fen), 10)
  const digits = String(whole)
  if (digits.length <= LONGEST_PLAIN) return short(whole / 100)
  return digits.slice(0, -2).replace(/\B(?=(\d{3})+$)/g, ',') + fraction(digits.slice(-2))
}

/** Yuan without needless zeros; from a thousand on whole yuan with separators. */
export const priceFormat = (fen?: Value) => grouped(fen, String, () => '')

/** Yuan with two decimals and separators. */
export const fixedPriceFormat = (fen?: Value) =>
  grouped(
    fen,
    yuan => yuan.toFixed(2),
    digits => `.${digits}`,
  )

/** Screens use `timeTran`, which also gives "-" for the text "0". */
export const timeTrans = (time?: Value) => (time ? date('Y-m-d H:i:s', time) : '-')

/** Screens use `orderStatus` of `rules/orders.ts`, which also knows the orders that are picked up (11, 13). */
export const orderStatus = (status?: unknown) => (status === 11 || status === 13 ? undefined : cardStatus(status))

const AFTER_SALE_STATES = ['处理中', '售后成功', '审核成功,等待用户填写运单号;', '售后被驳回', '已取消', '等待商品寄回']

export const adrerStatus = (status?: unknown) => (typeof status === 'number' ? AFTER_SALE_STATES[status] : undefined)

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null

/** Whether a form was edited: compares all the way down; the order of keys does not matter. */
export function isObjectChanged(before: unknown, after: unknown): boolean {
  if (!isRecord(before) || !isRecord(after)) return before !== after
  const keys = Object.keys(before)
  if (keys.length !== Object.keys(after).length) return true
  return keys.some(key => !(key in after) || isObjectChanged(before[key], after[key]))
}

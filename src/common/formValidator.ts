import { MOBILE } from '@/rules/account'
import { ID_CARD } from '@/rules/identity'
import { isEmpty, trim } from './records'

const OLD_ID_CARD = /^[1-9]\d{7}(0\d|1[0-2])([012]\d|3[01])\d{3}$/

const matches = (pattern: RegExp) => (value: unknown) => pattern.test(String(value ?? ''))

const USER = "[0-9a-z_!~*'().&=+$%-]+"
const HOST = `((\\d{1,3}\\.){3}\\d{1,3}|([0-9a-z_!~*'()-]+\\.)*([0-9a-z][0-9a-z-]{0,61})?[0-9a-z]\\.[a-z]{2,6})`
const PATH = "(/?|(/[0-9a-z_!~*'().;?:@&=+$,%#-]+)+/?)"

const test = {
  reg: (value: unknown, pattern: RegExp) => matches(pattern)(value),
  /** "1" and ten digits, whether or not a carrier uses the number. */
  mobile: matches(MOBILE),
  mobiles: matches(MOBILE),
  email: matches(/^[\w.-]+@(\[(\d{1,3}\.){3}|([\w-]+\.)+)([a-zA-Z]{2,4}|\d{1,3})\]?$/),
  idCart: (value: unknown) => [ID_CARD, OLD_ID_CARD].some(form => matches(form)(value)),
  positiveInteger: matches(/^\+?\d+$/),
  zipCode: matches(/^[1-9]\d{5}$/),
  link: matches(new RegExp(`^((https|http|ftp|rtsp|mms)?://)?((${USER}: )?${USER}@)?${HOST}(:\\d{1,4})?${PATH}$`)),
}

export interface FormRule {
  /** The field's label. */
  name: string
  value: unknown
  /** "notEmpty" asks for no more than a value. */
  type: 'notEmpty' | keyof typeof test
  /** For the type "reg". */
  reg?: RegExp
  errorMsg?: string
  /** false also refuses values that are empty without being blank text. */
  canEmpty?: boolean
}

/** Checks a form's fields before anything is sent. */
export const formValidator = {
  test,
  /** True, or what to tell the user about the first field that fails. */
  run(rules: FormRule[]): true | { result: false; msg: string } {
    for (const { name, value, type, reg, errorMsg = '', canEmpty } of rules) {
      if (!trim(value) || (canEmpty === false && isEmpty(value))) return { result: false, msg: `${name}不能为空` }
      if (type === 'notEmpty') continue
      const passes = type === 'reg' ? test.reg(value, reg!) : test[type](value)
      if (!passes) return { result: false, msg: errorMsg }
    }
    return true
  },
}

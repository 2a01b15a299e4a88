import { expect, test } from 'vitest'
import { phoneTrouble } from './account'

test.each([
  ['', '请输入手机号码'],
  ['23800138000', '请输入正确的手机号码'],
  ['138001380001', '请输入正确的手机号码'],
  ['19912345678', undefined],
])('phone "%s": %s', (phone, trouble) => {
  expect(phoneTrouble(phone)).toBe(trouble)
})

/*
 * Checks the form for completing a profile, namely which trouble is told first and when the form
 * may be skipped, and the pattern for identity-card numbers. Rows give only the fields that differ
 * from an empty form.
 */
import { expect, test } from 'vitest'
import { canSkip, completionTrouble, ID_CARD } from './identity'

const EMPTY = { phone: '', verification_code: '', password: '', invite_code: '' }

// The order of the checks shows where two things are missing: the invite code is told before the
// password. Codes and passwords made of blanks count as empty.
test.each([
  [{}, {}, undefined],
  [{ phone_require: 1 }, {}, '请输入手机号码'],
  // A phone that nobody asked for is checked all the same.
  [{}, { phone: '23800138000' }, '请输入正确的手机号码'],
  [{}, { phone: '13800138000', verification_code: ' ' }, '请填写手机校验码'],
  [{ invite_code_require: 1, password_require: 1 }, {}, '请填写推荐码'],
  [{ password_require: 1 }, { password: ' ' }, '登录密码不能为空'],
])('with %o asked for and %o given: %s', (fields, given, trouble) => {
  expect(completionTrouble(fields, { ...EMPTY, ...given })).toBe(trouble)
})

// A verification code alone doesn't count as something given, while an invite code does, even if
// nobody asked for it.
test.each([
  [{ phone_show: 1 }, {}, true],
  [{}, { verification_code: '123456' }, true],
  [{}, { invite_code: 'M1' }, false],
  [{ password_require: 1 }, {}, false],
])('with %o asked for and %o given it can be skipped: %s', (fields, given, expected) => {
  expect(canSkip(fields, { ...EMPTY, ...given })).toBe(expected)
})

// The numbers fail for their length, for a month 13 and for a last letter other than X. The
// pattern doesn't calculate the check digit.
test.each([
  ['33010619920315002x', true],
  ['3301061992031500', false],
  ['330106199213150021', false],
  ['33010619920315002A', false],
])('%s is an identity-card number: %s', (number, expected) => {
  expect(ID_CARD.test(number)).toBe(expected)
})

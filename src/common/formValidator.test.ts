/*
 * Tries the form checker in two ways: `run` over whole lists of rules, for the message the user
 * gets, and the entries of `test` one by one over single values.
 */
import { expect, test } from 'vitest'
import { formValidator } from './formValidator'

test('the first field that fails is named', () => {
  const phone = { name: '手机号', type: 'mobile' as const, errorMsg: '手机号码格式错误' }
  // Two spaces trim to nothing, so this field fails in all three runs, but its message shows only
  // once the phone before it passes.
  const password = { name: '密码', value: '  ', type: 'notEmpty' as const }
  expect(formValidator.run([{ ...phone, value: '' }, password])).toMatchObject({ msg: '手机号不能为空' })
  expect(formValidator.run([{ ...phone, value: '23800138000' }, password])).toMatchObject({ msg: '手机号码格式错误' })
  expect(formValidator.run([{ ...phone, value: '13800138000' }, password])).toMatchObject({ msg: '密码不能为空' })
  expect(formValidator.run([{ name: '单号', value: 'a1', type: 'reg', reg: /^\w+$/, canEmpty: false }])).toBe(true)
})

test.each([
  ['idCart', '11010519491231002X', true],
  ['idCart', '110105194913310020', false],
  ['idCart', '110105491231002', true],
  ['email', 'a.b-c@mail.example.com', true],
  ['email', 'a@b', false],
  ['zipCode', '010000', false],
  ['positiveInteger', '+007', true],
  ['link', 'https://www.example.com:80/a/b.html?x=1', true],
  ['link', 'https://www.Example.com', false],
  ['link', 'example', false],
] as const)('%s of %s: %s', (type, value, passes) => {
  expect(formValidator.test[type](value)).toBe(passes)
})

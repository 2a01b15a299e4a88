import { expect, test } from 'vitest'
import { callbackRoute, phoneTrouble, webAddress } from './account'

test.each([
  ['%2Fshop%2Fgoods%3Fid%3D12', '/shop/goods?id=12'],
  // As the refusal of a call writes it: a slash before the encoded route, a question mark without a query.
  ['/pages%2Findex%2Findex%3F', '/pages/index/index?'],
  [undefined, '/pages/index/index'],
  ['https%3A%2F%2Felsewhere.example', '/pages/index/index'],
  ['%E0%A4%A', '/pages/index/index'],
])('the callback %s leads to %s', (callback, route) => {
  const pages = ['/shop/goods', '/pages/index/index']
  expect(callbackRoute(callback, address => pages.includes(address.split('?')[0]!))).toBe(route)
})

test.each([
  ['', '请输入手机号码'],
  ['23800138000', '请输入正确的手机号码'],
  ['138001380001', '请输入正确的手机号码'],
  ['19912345678', undefined],
])('phone "%s": %s', (phone, trouble) => {
  expect(phoneTrouble(phone)).toBe(trouble)
})

test.each([
  ['https://a.example.com:8080/x?y=1', 'https://a.example.com:8080/x?y=1'],
  ['a.example.com/x', 'https://a.example.com/x'],
  ['javascript:alert(1)', undefined],
  ['data:text/html,x', undefined],
])('the web view shows %s as %s', (address, shown) => {
  expect(webAddress(address)?.href).toBe(shown)
})

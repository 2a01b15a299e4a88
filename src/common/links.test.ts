import { expect, test, vi } from 'vitest'
import { linkedPage, webAddress } from './links'

vi.mock('@/kit/pages', () => ({
  canLinkOpen: (address: string) => ['/shop/goods', '/pages/index/index'].includes(address.split('?')[0]!),
}))

test.each([
  ['%2Fshop%2Fgoods%3Fid%3D12', '/shop/goods?id=12'],
  // As the refusal of a call writes it: a slash before the encoded route, a question mark without a query.
  ['/pages%2Findex%2Findex%3F', '/pages/index/index?'],
  [undefined, undefined],
  ['https%3A%2F%2Felsewhere.example', undefined],
  ['%E0%A4%A', undefined],
])('the link %s names the page %s', (link, page) => {
  expect(linkedPage(link)).toBe(page)
})

test.each([
  ['https://a.example.com:8080/x?y=1', 'https://a.example.com:8080/x?y=1'],
  ['a.example.com/x', 'https://a.example.com/x'],
  ['javascript:alert(1)', undefined],
  ['data:text/html,x', undefined],
])('the web view shows %s as %s', (address, shown) => {
  expect(webAddress(address)?.href).toBe(shown)
})

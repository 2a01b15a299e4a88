/*
 * Checks which entries of the personal centre somebody sees, where they lead, and how the ways to
 * his orders are sorted and counted.
 */
import { expect, test } from 'vitest'
import type { CentreItem, OrderCounts } from '@/api/personalCentre'
import { itemRoute, itemsFor, orderEntries } from './personalCentre'

const items = [
  [1, 0, '/a'],
  [3, 2, '成为分销商'],
  [3, 4, '我的分销'],
  [2, 2, '开通小店'],
  [2, 3, '我的小店'],
  [4, 5, '自提订单'],
  [1, 0, 'jingxiaoshang'],
].map(([type, role, link]) => ({ type, role, link }) as CentreItem)

// Level 3 is just too low for the distributors' entry and 4 is enough. Its role is 0, so only its
// link decides.
test.each([
  [{}, ['/a', '成为分销商', '开通小店']],
  [{ level_id: 3, shop_status: 1 }, ['/a', '成为分销商', '我的小店']],
  [
    { level_id: 4, distribution_level_id: 1, is_provider_admin: 1 },
    ['/a', '我的分销', '开通小店', '自提订单', 'jingxiaoshang'],
  ],
])('%j sees what is for him', (user, links) => {
  expect(itemsFor(items, user).map(({ link }) => link)).toEqual(links)
})

// For type 2 the link comes back before skip_type is looked at, so neither 4 nor 16 changes it.
test('an entry leads to a page, a web page, or nowhere', () => {
  const link = 'https://www.example.com/?a=1&b=2'
  expect(itemRoute({ link, skip_type: 4 })).toBe(`/pages/webview/webview?url=${encodeURIComponent(link)}`)
  expect([itemRoute({ link: '/a', skip_type: 16 }), itemRoute({})]).toEqual(['', ''])
  for (const skip_type of [4, 16]) expect(itemRoute({ type: 2, link: '/shop', skip_type })).toBe('/shop')
})

// A count of 0 stays 0; undefined is left to the entry that has no count at all.
test('orders stand in the order of their states, with how many there are', () => {
  const list = [6, 1, 3].map(type => ({ type, cover: '' }))
  const counts = { waiting_for_payment: 2, waiting_for_receive: 0 } as OrderCounts
  expect(orderEntries(list, counts).map(({ text, count }) => [text, count])).toEqual([
    ['待付款', 2],
    ['待收货', 0],
    ['全部订单', undefined],
  ])
})

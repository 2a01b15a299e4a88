/*
 * Holds the lines of the shopping cart and answers the requests that count, list, add, change and
 * delete them. A line stores ids and a number only; names, prices and limits are looked up in the
 * goods each time the cart is shown. Adding and changing both pass through the same check of
 * number, limit and stock before anything is written, so a refused request leaves the cart as it
 * was.
 */
import type { CartEntry, CartItem } from '../src/api/cart'
import type { Sku } from '../src/api/goods'
import { body, ids, mine, nextId, ok, okList, own, Refusal, state, subject, user, whole, type Call } from './frame'
import { canBuy, findGoods } from './goods'
import { XIAOMAN } from './people'
import { part } from './world'

/**
 * Adding goods that agree with a line in user, goods, SKU and model raises its number instead of
 * making a second line.
 */
export interface CartLine {
  id: number
  user_id: number
  goods_id: number
  goods_sku_id: number
  /** 0 without one. */
  goods_model_id: number
  num: number
}

export const cartLines = part(
  'cart',
  (): CartLine[] =>
    [
      { goods_id: 1, goods_sku_id: 101, goods_model_id: 11, num: 1 },
      { goods_id: 19, goods_sku_id: 1901, goods_model_id: 0, num: 2 },
      { goods_id: 29, goods_sku_id: 2901, goods_model_id: 0, num: 1 },
      { goods_id: 97, goods_sku_id: 9701, goods_model_id: 0, num: 1 },
    ].map((line, place) => ({ id: place + 1, user_id: XIAOMAN, ...line })),
  2,
)

/** The goods of a line with the SKU that was chosen; the first one where none was. */
export function chosen(c: Call, { goods_id, goods_sku_id }: Pick<CartLine, 'goods_id' | 'goods_sku_id'>) {
  const goods = findGoods(c, goods_id)
  // An id of 0 means that none was chosen. The first SKU then serves for goods without a choice,
  // while goods marked is_sku are refused on the next line, since there the buyer has to choose.
  const sku = goods_sku_id ? goods.sku.find(({ id }) => id === goods_sku_id) : goods.sku[0]
  if (!sku || (goods.is_sku && !goods_sku_id)) throw new Refusal('请将规格选择完整')
  return { goods, sku }
}

/** Goods of type 1 are made or told, and never run out. */
const piecesLeft = (type: number | undefined, sku: Sku) => (type === 1 ? Infinity : sku.stock)

/** Refuses what can't be bought in that number. */
export function checkNumber(c: Call, line: Pick<CartLine, 'goods_id' | 'goods_sku_id' | 'num'>) {
  const { goods, sku } = chosen(c, line)
  // Below 0 there is no limit, 0 means that nothing more may be bought, and any other number is
  // what is still allowed; hence the two messages further down.
  const limit = canBuy(c, goods)
  whole(line.num, 1, Infinity, '请选择商品数量')
  if (line.num < goods.minimum_purchase) throw new Refusal(`该商品${goods.minimum_purchase}件起购`)
  if (limit >= 0 && line.num > limit) throw new Refusal(limit ? `商品限购，当前还可购买${limit}件` : '已达到购买上限')
  // Goods on presale can't be bought this way at all, and are refused with the same words as goods
  // that ran out.
  if (goods.is_presell || line.num > piecesLeft(goods.type, sku)) throw new Refusal('商品库存不足')
}

/**
 * Joins a line with the goods as they are now, so a changed price or limit shows at once. A line
 * without a model simply has no model in its name.
 */
function cartItem(c: Call, line: CartLine): CartItem {
  const { goods, sku } = chosen(c, line)
  const model = goods.goods_models.find(({ id }) => id === line.goods_model_id)
  const can_buy_num = canBuy(c, goods)
  return {
    id: line.id,
    goods_id: goods.id,
    goods_name: goods.name,
    cover: sku.image,
    goods_model_name: [...sku.value_name_array, model?.name].filter(Boolean).join(' '),
    sale_price: sku.sale_price,
    integral_deduction: goods.integral_deduction ?? 0,
    num: line.num,
    type: goods.type!,
    sku: [sku],
    can_buy_num,
    minimum_purchase: goods.minimum_purchase,
    is_over: can_buy_num === 0,
  }
}

/**
 * One piece in stock is enough here; whether the line's whole number can be had is for checkNumber
 * to say.
 */
const canBeBought = ({ type, sku: [sku], is_over }: CartItem) => !is_over && piecesLeft(type, sku!) > 0

/**
 * Counts pieces, not lines: the four lines that the cart starts with make 1 + 2 + 1 + 1 = 5.
 */
const count = (c: Call) => ({
  shopcart_count: mine(c, state(c, cartLines)).reduce((sum, { num }) => sum + num, 0),
})

export const cart = subject()

cart.get('/api/shop/cart/num', c => c.json(ok(count(c))))

cart.get('/api/shop/carts', c => {
  // New lines are added at the end, so reversing puts the newest on top. Both groups are sent even
  // when one is empty.
  const items = mine(c, state(c, cartLines))
    .map(line => cartItem(c, line))
    .reverse()
  return c.json(
    okList([
      { is_bracket: 1, item: items.filter(canBeBought) },
      { is_bracket: 0, item: items.filter(item => !canBeBought(item)) },
    ]),
  )
})

cart.post('/api/shop/carts', async c => {
  const { id: user_id } = user(c)
  const wanted = await body<CartEntry>(c)
  const all = state(c, cartLines)
  // The SKU is settled here, so leaving it out and naming the first one lead to the same line. All
  // values are made numbers, because the comparison with stored lines below is strict.
  const entry = {
    user_id,
    goods_id: Number(wanted.goods_id),
    goods_sku_id: chosen(c, { goods_id: Number(wanted.goods_id), goods_sku_id: Number(wanted.goods_sku_id) || 0 }).sku
      .id,
    goods_model_id: Number(wanted.goods_model_id) || 0,
  }
  const { goods_models } = findGoods(c, entry.goods_id)
  if (entry.goods_model_id && !goods_models.some(({ id }) => id === entry.goods_model_id)) {
    throw new Refusal('请先选择规格')
  }
  const isSame = (line: CartLine) =>
    Object.entries(entry).every(([key, value]) => line[key as keyof CartLine] === value)
  const known = all.find(isSame)
  const more = Number(wanted.num)
  const num = (known?.num ?? 0) + more
  // The total is what must keep to limits and stock: 2 in the cart and 1 more are checked as 3. An
  // addition below 1 is checked by itself, or -1 on top of 3 would pass as a fine 2.
  checkNumber(c, { ...entry, num: more < 1 ? more : num })
  if (known) known.num = num
  else all.push({ id: nextId(all), ...entry, num })
  return c.json(ok(count(c)))
})

/**
 * A field that isn't given keeps the line's value, and fields other than these two are ignored.
 * The check runs on a copy, so the stored line changes only after it has passed. Here the number
 * replaces the old one, whereas adding sums them up.
 */
function change(c: Call, { num, goods_sku_id }: { num?: unknown; goods_sku_id?: unknown }) {
  const line = own(c, state(c, cartLines))
  const changed = { ...line, num: Number(num ?? line.num), goods_sku_id: Number(goods_sku_id ?? line.goods_sku_id) }
  checkNumber(c, changed)
  Object.assign(line, changed)
  return c.json(ok())
}

cart.put('/api/shop/carts/:id', async c => change(c, await body<CartLine>(c)))
// Older apps change a line so.
cart.get('/api/shop/edit/carts/:id', c => change(c, c.req.query()))

cart.delete('/api/shop/batch/carts', async c => {
  const wanted = ids((await body<{ ids: string }>(c)).ids)
  const all = state(c, cartLines)
  // Goes through the person's own lines, so ids of other people's lines have no effect. Each is
  // taken out of the stored list itself, which has to be changed in place.
  for (const line of mine(c, all)) if (wanted.includes(line.id)) all.splice(all.indexOf(line), 1)
  return c.json(ok())
})

import type { LinkedGoods } from '../src/api/assistant'
import type { Goods, GoodsCard, GoodsPage, GoodsProperty, Sku } from '../src/api/goods'
import {
  DAY,
  dayOf,
  mine,
  ok,
  okList,
  own,
  paged,
  Refusal,
  startOfDay,
  state,
  subject,
  visitor,
  type Call,
} from './frame'
import { SHELVES, type GoodsRow } from './content/goodsTable'
import { still } from './pictureAddress'
import { XIAOMAN } from './people'
import { part } from './world'

// Categories

interface Category {
  id: number
  name: string
  /** 0 for one of the first level. */
  parent: number
}

export const categories: Category[] = []

/** The ids of the three levels of a shelf; new ones come into being on the way. */
const categoryIds = (path: readonly string[]) =>
  path.reduce<number[]>((ids, name) => {
    const parent = ids.at(-1) ?? 0
    const known = categories.find(one => one.name === name && one.parent === parent)
    if (!known) categories.push({ id: categories.length + 1, name, parent })
    return [...ids, known?.id ?? categories.length]
  }, [])

const shelves = SHELVES.map(({ path, ...shelf }) => ({ ...shelf, cats: categoryIds(path) }))

// Goods

export interface StoredGoods extends Goods {
  /** Its categories, from the first level to the third. */
  cats: number[]
  /** How many one person may buy in all; 0 any number. */
  most: number
}

/** Properties with the names of their values. Ids are unique among all goods. */
export const properties = (goods: number, choices: NonNullable<GoodsRow['choices']>): GoodsProperty[] =>
  Object.entries(choices).map(([sku_property_name, values], place) => {
    const sku_property_id = goods * 10 + place + 1
    return {
      sku_property_id,
      sku_property_name,
      sku_property_value: Object.keys(values).map((sku_property_value_name, place) => ({
        sku_property_value_id: sku_property_id * 10 + place + 1,
        sku_property_id,
        sku_property_value_name,
      })),
    }
  })

/** One for every combination of values, with what these do to its price. */
export function combinations(goods_id: number, choices: NonNullable<GoodsRow['choices']>) {
  const factors = Object.values(choices)
  return properties(goods_id, choices)
    .reduce<GoodsProperty['sku_property_value'][]>(
      (all, { sku_property_value }) => all.flatMap(chosen => sku_property_value.map(value => [...chosen, value])),
      [[]],
    )
    .map((values, place) => ({
      factor: values.reduce((all, value, at) => all * factors[at]![value.sku_property_value_name]!, 1),
      sku: {
        id: goods_id * 100 + place + 1,
        goods_id,
        value_id_array: values.map(value => value.sku_property_value_id),
        value_name_array: values.map(value => value.sku_property_value_name),
        is_default: place ? 0 : 1,
        type: 0,
      },
    }))
}

const ELSEWHERE = 1.2

function toGoods(row: GoodsRow, cats: number[], beside: string): StoredGoods {
  const { id, name, intro, yuan, emoji, ground, choices = {}, stocks = [200], grams = 500 } = row
  const main_image = still(emoji, ground, beside, [688, 688])
  const property = properties(id, choices)
  const sku = combinations(id, choices).map(({ sku, factor }, place): Sku => {
    const stock = stocks[place] ?? stocks.at(-1)!
    // As shops write prices: to a tenth of a yuan.
    const price = Math.round(yuan * factor * 10) * 10
    return {
      ...sku,
      stock,
      real_stock: stock,
      sale_price: price,
      cost_price: price,
      market_price: Math.round(price * ELSEWHERE),
      weight: grams,
      image: main_image,
    }
  })
  const price = sku[0]!.sale_price
  const facts = Object.entries(row.facts).map(([what, says]) => `<p><strong>${what}</strong>：${says}</p>`)
  return {
    id,
    cats,
    most: row.most ?? 0,
    name,
    intro,
    main_image,
    cover: [{ path: main_image }, { path: still(emoji, 'white', '', [750, 750]) }],
    desc: `<p>${row.about}</p><p><img src="${still(emoji, ground, beside, [750, 480])}" alt="" width="750" height="480"></p>${facts.join('')}`,
    type: row.type ?? 2,
    source: row.type === 1 ? 1 : 2,
    sale_price: price,
    cost_price: price,
    market_price: Math.round(price * ELSEWHERE),
    goods_sale_num: row.sold,
    integral_deduction: (row.points ?? 0) * 100,
    is_preferential: row.isPreferential ? 1 : 0,
    is_sku: property.length ? 1 : 0,
    property,
    sku,
    default_sku: sku[0]!,
    goods_models: (row.models ?? []).map((name, place) => ({ id: id * 10 + place + 1, name })),
    minimum_purchase: row.least ?? 1,
    is_over: false,
    can_buy_num: -1,
    is_presell: row.isSoon,
    goods_video: row.film,
    tag_name: row.tags?.map((tag_name, place) => ({ tag_cloud_id: place + 1, tag_name: { tag_name } })),
  }
}

export const storedGoods = part(
  'goods',
  () =>
    shelves
      .flatMap(({ cats, beside, goods }) => goods.map(row => toGoods(row, cats, beside)))
      .sort((one, other) => one.id - other.id),
  3,
)

/** What a list shows of goods. */
export const goodsCard = (goods: Goods): GoodsCard => ({
  id: goods.id,
  name: goods.name,
  main_image: goods.main_image,
  type: goods.type,
  is_preferential: goods.is_preferential,
  sale_price: goods.sale_price,
  cost_price: goods.cost_price,
  integral_deduction: goods.integral_deduction,
  goods_sale_num: goods.goods_sale_num,
  sale_nums: goods.goods_sale_num,
  tag_name: goods.tag_name,
})

/** Goods as the assistant's answers and plans name them. */
export const linkedGoods = (c: Call, ids: (number | undefined)[] = []): LinkedGoods[] =>
  ids.flatMap(id => {
    const found = state(c, storedGoods).find(one => one.id === id)
    const sku = found?.sku[0]
    return sku
      ? [{ goods_id: found.id, goods_image: sku.image, goods_name: found.name, goods_price: sku.sale_price }]
      : []
  })

// Limits

/** What people have bought, as far as a limit counts it. */
export const purchases = part('purchases', (): { user_id: number; goods_id: number; num: number }[] => [
  { user_id: XIAOMAN, goods_id: 97, num: 1 },
])

/** How many the person who asks may still buy; -1 any number. */
export function canBuy(c: Call, { id, most }: StoredGoods) {
  if (!most) return -1
  const person = visitor(c)
  const bought = state(c, purchases).filter(one => one.user_id === person?.id && one.goods_id === id)
  return Math.max(0, most - bought.reduce((sum, { num }) => sum + num, 0))
}

/** A part of a price, in per cent, as shops write prices: to a tenth of a yuan. */
export const atRate = ({ sale_price }: Pick<Sku, 'sale_price'>, rate: number) =>
  Math.round((sale_price * rate) / 1000) * 10

export function changeStock(goods: StoredGoods, sku_id: number, by: number) {
  // Read from a file, the default SKU is a record of its own.
  for (const sku of new Set([...goods.sku, goods.default_sku])) {
    if (sku.id !== sku_id) continue
    if (by < 0 && sku.stock + by < 0) throw new Refusal('商品库存不足')
    sku.stock += by
    sku.real_stock = sku.stock
  }
}

export function findGoods(c: Call, id: unknown) {
  const goods = state(c, storedGoods).find(one => one.id === Number(id))
  if (!goods) throw new Refusal('商品不存在或已下架')
  return goods
}

// Flash sales take turns, a day each: one was yesterday, one runs today, the next begins tomorrow.

const SALES: {
  name: string
  limit_num: number
  prices: Record<number, number>
  look: [string, string]
}[] = [
  {
    name: '健康早餐专场',
    limit_num: 2,
    prices: { 5: 2990, 13: 2590, 38: 2880 },
    look: ['pancakes', 'b45309-f0a54a'],
  },
  {
    name: '居家运动专场',
    limit_num: 0,
    prices: { 50: 2590, 53: 23900 },
    look: ['running-shoe', '2f6fb0-5ba4e0'],
  },
  {
    name: '轻食零嘴专场',
    limit_num: 3,
    prices: { 19: 990, 30: 1290, 32: 1590 },
    look: ['cookie', '5b4bb5-9486e8'],
  },
]

const RUNNING = 1
const TO_COME = 2
const OVER = 3

/** The day on which the first of them ran. It is kept, so that no start of the server begins them anew. */
const firstSale = part('firstFlashSale', (): { day?: string } => ({}))

export function flashSales(c: Call) {
  const today = startOfDay(dayOf(Date.now()))
  const first = (state(c, firstSale).day ??= dayOf(today))
  const daysSince = Math.round((today - startOfDay(first)) / DAY)
  return SALES.map(({ look: [emoji, colors], ...sale }, place) => {
    const turn = (place - daysSince) % SALES.length
    const day = [0, 1, -1].find(day => (turn - day) % SALES.length === 0)!
    const start_time = today + day * DAY
    const status = day > 0 ? TO_COME : day < 0 ? OVER : RUNNING
    return { ...sale, id: place + 1, status, start_time, end_time: start_time + DAY, emoji, colors }
  })
}

/** The flash sale that some goods are in, or soon will be. */
export function flashSaleOf(c: Call, id: number): Goods['seckill'] {
  const sale = flashSales(c).find(({ prices, status }) => id in prices && status !== OVER)
  if (!sale) return undefined
  const { prices, emoji: _emoji, colors: _colors, ...seckill } = sale
  return { seckill, seckill_sku: [{ price: { member_price: prices[id]! } }] }
}

/** What speaks for some goods, in a word each. */
export const tagsOf = ({ tag_name, type, integral_deduction, is_preferential }: Goods) => [
  ...(tag_name ?? []).map(({ tag_name }) => tag_name.tag_name),
  ...(type === 3 ? ['跨境直邮'] : ['七天无理由']),
  ...(integral_deduction ? ['积分抵现'] : []),
  ...(is_preferential ? ['优惠'] : []),
]

/** What costs less for whoever hasn't bought anything yet: the price of one piece of the pack. */
export const FIRST_ORDER = { goods_id: 64, price: 990 }

// What the app asks for

export const goods = subject()

type Filter = (goods: StoredGoods) => boolean
type Order = (one: StoredGoods, other: StoredGoods) => number

const bySale: Order = (one, other) => other.goods_sale_num! - one.goods_sale_num!
const byPrice: Order = (one, other) => other.sale_price! - one.sale_price!
const upwards =
  (order: Order): Order =>
  (one, other) =>
    order(other, one)

const ORDERS: Record<string, Order | undefined> = {
  new: (one, other) => other.id - one.id,
  sale_desc: bySale,
  sale_asc: upwards(bySale),
  price_desc: byPrice,
  price_asc: upwards(byPrice),
}

/** The search page names an order, the category page sends a field with 1 for downwards and 0 for upwards. */
function orderOf(query: Record<string, string>) {
  const { order = '', is_new, sale_num, sale_price = '' } = query
  if (is_new) return ORDERS.new
  if (sale_num) return sale_num === '1' ? bySale : upwards(bySale)
  if (sale_price.length === 1) return sale_price === '1' ? byPrice : upwards(byPrice)
  return ORDERS[order]
}

const MANY = 4000

function filtersOf(query: Record<string, string>): Filter[] {
  const numbers = (text = '') => text.split(',').filter(Boolean).map(Number)
  const { ids, name, type, flag, sale_price = '', min_price, max_price } = query
  if (ids) return [({ id }) => numbers(ids).includes(id)]
  // The shop's first tab holds what sells best, the second the rest.
  if (flag === 'index') return [goods => goods.goods_sale_num! >= MANY === (type !== '2')]
  const [low, high] = sale_price.includes(',') ? numbers(sale_price) : [min_price, max_price].map(Number)
  const wanted = numbers(query.goods_cat_ids)
  const below = [query.goods_cat_id_first, query.goods_cat_id_second, query.goods_cat_id_third]
  return [
    goods => !name || [goods.name, goods.intro].some(text => text.toLowerCase().includes(name.toLowerCase())),
    goods => !type || goods.type === Number(type),
    goods => !low || goods.sale_price! >= low,
    goods => !high || goods.sale_price! <= high,
    goods => !wanted.length || goods.cats.some(id => wanted.includes(id)),
    goods => below.every((id, level) => !id || goods.cats[level] === Number(id)),
  ]
}

/** Who has something to show ahead of the goods of the shop's home says so here, under a name of its own. */
export const homeOffers = new Map<string, (c: Call) => GoodsCard[]>()

const offersFor = (c: Call): GoodsPage['data'] =>
  Object.fromEntries([...homeOffers].map(([name, cards]) => [name, cards(c)]))

goods.get('/api/shop/goodses', c => {
  const query = c.req.query()
  const filters = filtersOf(query)
  const list = state(c, storedGoods).filter(one => filters.every(passes => passes(one)))
  const order = orderOf(query)
  const isHome = query.flag === 'index' && query.type !== '2' && (Number(query.page) || 1) === 1
  return c.json({
    ...okList(paged(c, (order ? list.sort(order) : list).map(goodsCard), 8)),
    ...(isHome && { data: offersFor(c) }),
  })
})

/** Who knows more of some goods for the person who asks says so here, under a name of its own. */
export const personalFacts = new Map<string, (c: Call, goods: StoredGoods) => Partial<Goods>>()

goods.get('/api/shop/goodses/:id', c => {
  const stored = findGoods(c, c.req.param('id'))
  const { cats: _cats, most: _most, ...found } = stored
  const can_buy_num = canBuy(c, stored)
  const facts = [...personalFacts.values()].map(tell => tell(c, stored))
  const seckill = flashSaleOf(c, found.id)
  return c.json(ok<Goods>(Object.assign({ ...found, can_buy_num, is_over: can_buy_num === 0, seckill }, ...facts)))
})

goods.get('/api/shop/good/categories', c => {
  const id = Number(c.req.query('now_cat_id')) || 0
  const below = categories.filter(({ parent }) => parent === id)
  const beside = categories.filter(({ parent }) => parent === categories.find(one => one.id === id)?.parent)
  return c.json(okList((below.length ? below : beside).map(({ id, name }) => ({ id, name }))))
})

const HOT_WORDS = ['燕麦', '鸡胸肉', '体脂秤', '无糖', '餐盒', '瑜伽']

goods.get('/api/shop/goods/search/word', c => c.json(ok(HOT_WORDS.map(title => ({ title })))))

const follows = part('followedGoods', (): { id: number; user_id: number; goods_id: number }[] =>
  [1, 4, 19, 46, 55].map((goods_id, place) => ({ id: place + 1, user_id: XIAOMAN, goods_id })),
)

export const followedGoods = (c: Call) => mine(c, state(c, follows))

goods.get('/api/shop/good/collects', c => {
  const list = followedGoods(c).map(({ id, goods_id }) => ({
    ...goodsCard(findGoods(c, goods_id)),
    id,
    goods_id,
  }))
  return c.json(okList(paged(c, list)))
})

goods.delete('/api/shop/good/collects/:id', c => {
  const all = state(c, follows)
  all.splice(all.indexOf(own(c, all)), 1)
  return c.json(ok())
})

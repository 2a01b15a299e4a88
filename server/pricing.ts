import type { ConfirmLine, FullGift, Gift, OrderRequest, PricedOrder, UsableCoupon } from '../src/api/orders'
import type { Sku } from '../src/api/goods'
import { storedAddresses, troubleWith } from './addresses'
import { cartLines, checkNumber, chosen } from './cart'
import { reductionBy, usableCoupons } from './coupons'
import { canName } from './distribution'
import { codeFor } from './exchangeCodes'
import { entries, flag, mine, Refusal, state, text, user, visitor, whole, type Call, type Sent } from './frame'
import { canBuy, FIRST_ORDER, flashSaleOf, personalFacts, type StoredGoods } from './goods'
import { priceInTeam } from './groupBuying'
import { balanceOf } from './ledger'
import { currentOrders, FOR_POINTS, isOver, UNPAID } from './orders'
import { still } from './pictureAddress'

// What an order costs. The page that confirms it and the order itself are priced by the same sums; of what the app
// sends, only what is bought, where it goes and which coupon is wanted counts.

const FROM_ABROAD = 3

export interface Line {
  goods: StoredGoods
  /** As its offer calls it; mostly by the name of the goods. */
  goods_name: string
  sku: Sku
  num: number
  /** 0 without one. */
  goods_model_id: number
  /** Which size, colour … was chosen, in words. */
  goods_model_name: string
  /** For one piece, in fen. */
  price: number
  cart_id?: number
}

/** A first order's pack; of what a code pays for there is only one piece. */
const isPack = ({ is_first_order_discount_goods, exchange_code }: Sent<OrderRequest>) =>
  flag(is_first_order_discount_goods) && !exchange_code

interface Wanted {
  goods_id: number
  goods_sku_id: number
  goods_model_id: number
  num: number
  cart_id?: number
}

function wantedLines(c: Call, form: Sent<OrderRequest>): Wanted[] {
  const cart = entries<{ id: number; cart_id: number; num: number }>(form.cart)
  // A code pays for one piece, and a first order's pack has its own number.
  if (cart.length && !isPack(form) && !form.exchange_code) {
    // Some pages say with each line how many it shall be, others have saved that in the cart before.
    const wanted = new Map(cart.map(({ id, cart_id, num }) => [Number(cart_id ?? id), Number(num)]))
    const lines = mine(c, state(c, cartLines)).filter(({ id }) => wanted.has(id))
    if (lines.length < wanted.size) throw new Refusal('购物车里的商品有变化，请重新选择')
    return lines.map(({ id, user_id: _user, ...line }) => {
      // Lines of the same goods are looked at together later: none may make up for another.
      const num = whole(wanted.get(id) || line.num, 1, Infinity, '请选择商品数量')
      return { ...line, num, cart_id: id }
    })
  }
  return [
    {
      goods_id: Number(form.goods_id),
      goods_sku_id: Number(form.goods_sku_id) || 0,
      goods_model_id: Number(form.goods_model_id) || 0,
      num: isPack(form) ? FIRST_PACK : form.exchange_code ? 1 : Number(form.num) || 1,
    },
  ]
}

/** Whether somebody has bought nothing yet. */
export const isFirst = (c: Call) => !purchasesOf(c).length

const purchasesOf = (c: Call) => mine(c, currentOrders(c)).filter(order => !isOver(order) && order.type !== FOR_POINTS)

/** The largest of the sets with which one opens a shop: nobody begins with it. */
const LARGEST_SET = 101

const isTooEarly = (c: Call, { id }: StoredGoods) => id === LARGEST_SET && (!visitor(c) || isFirst(c))

/** What comes with a first order. As long as that isn't paid, another one would come without it. */
const FIRST_GIFT = { gift_code: 'take_of_special_user', gift_name: '软尺' }

function firstGift(c: Call, { type }: StoredGoods) {
  if (type !== 2) return undefined
  const { gift_name } = FIRST_GIFT
  const before = visitor(c) ? purchasesOf(c) : []
  if (!before.length) return [{ can_join: true, gift_name, min_num: 1 }]
  const holder = before.find(({ goods }) => goods.some(line => line.gift_code === FIRST_GIFT.gift_code))
  if (!holder || before.some(({ status }) => status !== UNPAID)) return undefined
  return [{ can_join: false, gift_name, min_num: 1, has_padding_order: holder.id }]
}

personalFacts.set('firstOrder', (c, goods) => ({
  gift: firstGift(c, goods),
  no_first_order_msg: isTooEarly(c, goods),
}))

const FIRST_PACK = 3

const modelsOf = ({ goods_models }: Sent<OrderRequest>) =>
  entries<{ id: number; num: number }>(goods_models)
    .map(({ id, num }) => ({ id: Number(id), num: Number(num) }))
    .filter(({ num }) => Number.isInteger(num) && num > 0)

/** While it is put together it may hold less. */
export const isWholePack = (form: Sent<OrderRequest>) =>
  !isPack(form) || modelsOf(form).reduce((sum, { num }) => sum + num, 0) === FIRST_PACK

/** A first order's pack holds three pieces, in any mix of its models, at a price of its own. */
function firstPack(c: Call, form: Sent<OrderRequest>, goods: StoredGoods) {
  if (!isPack(form)) return undefined
  if (goods.id !== FIRST_ORDER.goods_id || !isFirst(c)) throw new Refusal('首单特惠只限第一次下单')
  const models = modelsOf(form).map(({ id, num }) => {
    const model = goods.goods_models.find(one => one.id === id)
    if (!model) throw new Refusal('请将规格选择完整')
    return `${model.name}×${num}`
  })
  return { models: models.join(' '), price: FIRST_ORDER.price }
}

/** The price of a flash sale holds for whoever comes from it, while it lasts and until he has his share. */
function flashPrice(c: Call, form: Sent<OrderRequest>, { id }: StoredGoods, num: number) {
  if (!form.seckill_id || form.exchange_code) return undefined
  const sale = flashSaleOf(c, id)
  if (sale?.seckill.id !== Number(form.seckill_id)) throw new Refusal('秒杀活动已结束')
  if (sale.seckill.status !== 1) throw new Refusal('秒杀活动未开始')
  const { limit_num, start_time } = sale.seckill
  const orders = mine(c, currentOrders(c)).filter(
    order => order.seckill_id === sale.seckill.id && order.created_at >= start_time && !isOver(order),
  )
  const bought = orders
    .flatMap(({ goods }) => goods)
    .reduce((sum, line) => sum + (line.goods_id === id ? line.num : 0), 0)
  if (limit_num && num + bought > limit_num) {
    throw new Refusal(`秒杀商品每人限购${limit_num}件${bought ? `，你已经买了${bought}件` : ''}`)
  }
  return sale.seckill_sku[0]!.price.member_price
}

function readLines(c: Call, form: Sent<OrderRequest>): Line[] {
  const all = wantedLines(c, form)
  return all.map(wanted => {
    // Other lines may take of the same stock, and count for the same limit.
    const together = (field: 'goods_id' | 'goods_sku_id') =>
      all.filter(line => line[field] === wanted[field]).reduce((sum, { num }) => sum + num, 0)
    checkNumber(c, { ...wanted, num: together('goods_sku_id') })
    const limit = canBuy(c, chosen(c, wanted).goods)
    if (limit >= 0 && together('goods_id') > limit) throw new Refusal(`商品限购，当前还可购买${limit}件`)
    const { goods, sku } = chosen(c, wanted)
    if (isTooEarly(c, goods)) throw new Refusal('下过第一单以后才能购买')
    if (goods.type === FROM_ABROAD && wanted.num > 1) throw new Refusal('每单仅限一件，如需购买更多请再次下单')
    const model = goods.goods_models.find(({ id }) => id === wanted.goods_model_id)?.name
    const { num, goods_model_id, cart_id } = wanted
    const pack = firstPack(c, form, goods)
    return {
      goods,
      goods_name: goods.name,
      sku,
      num,
      goods_model_id,
      goods_model_name: [...sku.value_name_array, pack?.models ?? model].filter(Boolean).join(' '),
      price:
        pack?.price ?? flashPrice(c, form, goods, together('goods_id')) ?? priceInTeam(c, form, sku) ?? sku.sale_price,
      ...(cart_id && { cart_id }),
    }
  })
}

export function costOf(lines: Line[]) {
  const cost = lines.reduce((sum, { price, num }) => sum + price * num, 0)
  // Beyond that fen get lost.
  if (!Number.isSafeInteger(cost)) throw new Refusal('商品数量太多了，请重新选择')
  return cost
}

const FREE_FROM = 9900
const FREIGHT = 800
const FAR = ['新疆维吾尔自治区', '西藏自治区']
const FAR_MORE = 1200

/** Whether anything has to be brought: advice weighs nothing. */
export const isParcel = (lines: Line[]) => lines.some(({ goods }) => goods.type !== 1 || goods.sku[0]!.weight)

/** What the way costs more where parcels go for days. */
export const farFreight = (province: string) => (FAR.includes(province) ? FAR_MORE : 0)

/** What comes from abroad costs nothing on the way. */
function freightOf(lines: Line[], province?: string) {
  if (!province || !isParcel(lines) || lines[0]!.goods.type === FROM_ABROAD) return 0
  return (costOf(lines) >= FREE_FROM ? 0 : FREIGHT) + farFreight(province)
}

const TAX = 0.091
const taxOf = (lines: Line[]) => (lines[0]!.goods.type === FROM_ABROAD ? Math.round(costOf(lines) * TAX) : 0)

const REDUCED_FROM = 30_000
const REDUCTION = 2000

/** Splits an amount by the weight of each part, to the fen. */
export function share(amount: number, weights: number[]) {
  const total = weights.reduce((sum, weight) => sum + weight, 0)
  let rest = amount
  return weights.map((weight, place) => {
    const part = place === weights.length - 1 ? rest : total ? Math.floor((amount * weight) / total) : 0
    rest -= part
    return part
  })
}

/** What one seller sends, with what it costs. */
export interface PricedGroup {
  provider_template_id: number
  lines: Line[]
  goods_price: number
  express_price: number
  tax_price: number
  full_reduction_price: number
  coupon_price: number
  /** Points, and what of the price they pay. */
  integral_deduction: number
  use_integral_reduce_price: number
  actual_price: number
}

/** The calls name it in different ways. */
export function addressOf(c: Call, { user_address_id, adderss_id, address_id }: Sent<OrderRequest>) {
  const wanted = Number(user_address_id ?? adderss_id ?? address_id)
  return mine(c, state(c, storedAddresses)).find(({ id }) => id === wanted)
}

/** What an order is priced by beside its form. */
export interface Terms {
  /** The best coupon is taken, as long as the buyer hasn't chosen; or that of the same order, which may have none. */
  choosesCoupon?: boolean
  usualCoupon?: number
  /** What is bought where the form names neither goods nor cart: a package, which costs what it costs. */
  lines?: Line[]
  /** Whose price it has, where that depends on the level. */
  price_level?: number
  /** For the way, wherever it leads. */
  express_price?: number
  /** Points can pay a part of it, and it can be fetched; then there are no reductions from a sum on. */
  takesPoints?: boolean
  /** A package of which all that holds is what holds in the shop: reductions, coupons, gifts. */
  isOrdinary?: boolean
  takesCoupons?: boolean
  /** It is kept for the buyer: nothing is sent. */
  intoStock?: {
    /** The level that it raises him to. */
    level?: number
    /** Come along for nothing, off the shelf like everything else. */
    gifts?: Line[]
  }
}

/** A point pays a fen, and all of them at most a tenth. */
const PAID_BY_POINTS = 0.1

export function price(c: Call, form: Sent<OrderRequest>, terms: Terms = {}) {
  const person = user(c)
  const lines = terms.lines ?? readLines(c, form)
  // Packages and what resellers buy take no code.
  const code = form.exchange_code && !terms.lines ? codeFor(c, form.exchange_code, lines[0]!.goods.id) : undefined
  // Such a price is the last one.
  const isFixed = Boolean(
    (terms.lines && !terms.isOrdinary) || form.seckill_id || form.group_buy_info_id || isPack(form),
  )
  const isFetched = Boolean(terms.takesPoints) && Number(form.express) === 1
  const address = isParcel(lines) && !isFetched && !terms.intoStock ? addressOf(c, form) : undefined

  const kinds = [...new Set(lines.map(({ goods }) => goods.type!))].sort()
  const parts = kinds.map(kind => lines.filter(({ goods }) => goods.type === kind))

  const ofOurs = costOf(lines.filter(({ goods }) => goods.type === 2))
  const isReduced = ofOurs >= REDUCED_FROM && !isFixed && !terms.takesPoints
  const reductions = share(
    isReduced ? REDUCTION : 0,
    parts.map(part => (part[0]!.goods.type === 2 ? costOf(part) : 0)),
  )

  // A small shop, which the app names with every call, takes none.
  const takesCoupons = (!isFixed || terms.takesCoupons) && !code && !c.req.header('X-ISSHOP')
  const coupons: UsableCoupon[] = takesCoupons ? usableCoupons(c, lines) : []
  const wantedId = form.coupon_id ?? form.user_coupon_id
  const hasChosen = wantedId !== undefined && wantedId !== ''
  const coupon = hasChosen
    ? coupons.find(({ id }) => id === Number(wantedId))
    : terms.choosesCoupon
      ? coupons.find(({ id }) => id === (terms.usualCoupon ?? id))
      : undefined
  // The price that the buyer has seen holds only with it.
  if (hasChosen && Number(wantedId) && !coupon) throw new Refusal('优惠券不能用于这笔订单，请重新选择')
  const taken = share(
    coupon?.reduce_price ?? 0,
    parts.map(part => (coupon ? reductionBy(c, coupon.id, part).eligible : 0)),
  )

  const left = parts.map((part, place) => Math.max(0, costOf(part) - reductions[place]! - taken[place]!))
  const self_integral = Math.floor(balanceOf(c, person.id, 'points') / 100)
  const most = Math.floor(left.reduce((sum, one) => sum + one, 0) * PAID_BY_POINTS)
  const points = { self_integral, allow_integral: terms.takesPoints ? Math.min(self_integral, most) : 0 }
  const byPoints = share(flag(form.is_integral_deduct) ? points.allow_integral : 0, left)

  const groups = parts.map((part, place): PricedGroup => {
    const express_price = isFetched ? 0 : (terms.express_price ?? freightOf(part, address?.province))
    const [goods_price, tax_price] = [costOf(part), taxOf(part)]
    const use_integral_reduce_price = byPoints[place]!
    return {
      provider_template_id: part[0]!.goods.type!,
      lines: part,
      goods_price,
      express_price,
      tax_price,
      full_reduction_price: reductions[place]!,
      coupon_price: taken[place]!,
      integral_deduction:
        part.reduce((sum, { goods, num }) => sum + (goods.integral_deduction ?? 0) * num, 0) +
        use_integral_reduce_price * 100,
      use_integral_reduce_price,
      actual_price: left[place]! - use_integral_reduce_price + express_price + tax_price,
    }
  })
  if (code) for (const group of groups) Object.assign(group, { actual_price: 0, integral_deduction: 0 })
  return { person, address, isFixed, isFetched, lines, groups, coupons, coupon, code, points }
}

export const sumOf = (groups: PricedGroup[], field: Exclude<keyof PricedGroup, 'lines'>) =>
  groups.reduce((sum, group) => sum + group[field], 0)

const GIFT_FROM = 19_900

/** What is put into the parcel for nothing. What is cheap already brings nothing along. */
export const giftsFor = (
  c: Call,
  { lines, isFixed }: Pick<ReturnType<typeof price>, 'lines' | 'isFixed'>,
): { gifts: Gift[]; more: FullGift[] } => {
  const isParcel = lines.some(({ goods }) => goods.type === 2) && !isFixed
  return {
    gifts:
      isParcel && isFirst(c)
        ? [
            {
              ...FIRST_GIFT,
              gift_title: '',
              gift_cover: still('body-tape', 'mint', 'red-apple potted-plant', [400, 400]),
              gift_num: 1,
            },
          ]
        : [],
    more:
      isParcel && costOf(lines) >= GIFT_FROM
        ? [
            {
              goods_id: 0,
              goods_name: '刻度水杯',
              goods_image: still('measuring-cup', 'sky', 'droplet potted-plant', [400, 400]),
              num: 1,
            },
          ]
        : [],
  }
}

const confirmLine = (c: Call, { goods, sku, num, price, cart_id, goods_model_name }: Line): ConfirmLine => ({
  goods_id: goods.id,
  goods_name: goods.name,
  goods_type: goods.type!,
  num,
  can_buy_num: canBuy(c, goods),
  ...(cart_id && { cart_id }),
  goods_model_name,
  goods_cover: sku.image,
  goods_price: price,
  total_actual_price: price * num,
  integral_deduction: goods.integral_deduction ?? 0,
  minimum_purchase: goods.minimum_purchase,
})

/** As the page shows it that confirms the order. */
export function confirmed(
  c: Call,
  form: Sent<OrderRequest>,
  usualCoupon?: number,
  real_name?: PricedOrder['real_name'],
): PricedOrder {
  const priced = price(c, form, { choosesCoupon: true, usualCoupon })
  const { person, address, lines, groups, coupons, coupon } = priced
  const { gifts, more } = giftsFor(c, priced)
  const total = (field: Parameters<typeof sumOf>[1]) => sumOf(groups, field)
  return {
    order_list: groups.map(({ provider_template_id, lines }) => ({
      provider_template_id,
      order_goods: lines.map(line => confirmLine(c, line)),
    })),
    total_data: {
      total_goods_sale_price: total('goods_price'),
      total_express_price: total('express_price'),
      total_tax_price: total('tax_price'),
      total_actual_price: total('actual_price'),
      total_integral_deduction: total('integral_deduction'),
    },
    full_reduction_amount: total('full_reduction_price'),
    ...(form.exchange_code
      ? {
          total_price: total('goods_price') - total('full_reduction_price'),
          user_express_price: total('express_price'),
        }
      : {}),
    coupon_list: coupons,
    ...(coupon && { coupon_selected: coupon }),
    gift_info: gifts,
    full_gift_activity_info: more,
    is_first_order: Number(isFirst(c)),
    is_parent: Number(!canName(c, person)),
    is_bind_phone: person.phone ? 1 : 0,
    is_verify_address: troubleWith(address),
    is_need_integral: Number(total('integral_deduction') > 0),
    ...(!isParcel(lines) && { sence: 9 }),
    ...(real_name && { real_name }),
  }
}

export const noteFor = (form: Sent<OrderRequest>, template: number) => {
  const notes = entries<{ desc: string; provider_template_id: number }>(form.provider)
  return text(notes.find(note => Number(note.provider_template_id) === template)?.desc, 120).trim()
}

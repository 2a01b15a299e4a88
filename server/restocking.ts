/*
 * Serves the pages where people buy at the price of their level: packages that raise the level, a
 * mix for the lower levels, goods for resellers' stock and offers for everybody. Requests build
 * their offers anew from the goods and the level; chosenOf turns the entries of a form into lines
 * of these offers, and the lines go as Terms to price for a preview or to create for an order.
 * intoStock in the terms makes the goods lie in the buyer's stock instead of being sent. Amounts
 * are in fen, levels count from 1.
 */
import type { FullGift, OrderRequest } from '../src/api/orders'
import type { GoodsGroup, OrderOrAddress } from '../src/api/packages'
import type {
  OfferRequest,
  PricedRestock,
  PricedRetail,
  RestockedOrder,
  RestockRequest,
  RetailMix,
  RetailRequest,
  StockGoods,
  StudyTour,
  UpgradePackage,
  UpgradeRequest,
} from '../src/api/stock'
import { troubleWith } from './addresses'
import { RATES } from './benefits'
import { body, entries, mine, ok, okList, paged, Refusal, subject, user, visitor, type Call, type Sent } from './frame'
import { atRate, findGoods } from './goods'
import { create, quote, supervisorFor } from './orderConfirm'
import { currentOrders, INTO_STOCK } from './orders'
import { chosenOf, offered, shortGroups, shownGroup, type Offer, type OfferGroup } from './packages'
import { RESELLER } from './people'
import { still } from './pictureAddress'
import { addressOf, costOf, giftsFor, price, sumOf, type Line, type Terms } from './pricing'
import { awaited } from './supplies'

// Where resellers buy: each level at a price of its own.

const PRICES = ['会员价', 'VIP价', '区域代理价', '代理价', '特约价']

/**
 * [30, 0, 20] is goods 30 with a least number of 0 and a most of 20; [43] sets neither.
 */
type Row = [goods_id: number, min_num?: number, max_num?: number]

/** Some goods at a level's price, each under the id of its first SKU. */
const groupFor = (c: Call, level: number, rows: Row[], { id, least }: Omit<OfferGroup, 'offers'>): OfferGroup => ({
  id,
  least,
  offers: rows.map(([goods_id, min_num, max_num]) => {
    // The first SKU alone gives the id and the price, so the goods need at least one.
    const sku = findGoods(c, goods_id).sku[0]!
    return { id: sku.id, goods_id, price: atRate(sku, RATES[level - 1]!), min_num, max_num }
  }),
})

/** Some goods at a level's price, each flavour, size … as an offer of its own, under the id of its SKU. */
const eachKind = (c: Call, level: number, rows: Row[], share = 1) =>
  rows.flatMap(([goods_id, min_num, max_num]) =>
    findGoods(c, goods_id).sku.map((sku): Offer => {
      // share cuts the level's rate before atRate is applied: a rate of 0.6 and a share of 0.9
      // give 0.54.
      const price = atRate(sku, RATES[level - 1]! * share)
      return { id: sku.id, goods_id, sku_id: sku.id, price, min_num, max_num }
    }),
  )

/** The person who asks, where the offer is for his level. */
function levelOf(c: Call, isReseller: boolean) {
  const { level_id } = user(c)
  // The comparison with RESELLER is made first, then its result is compared with isReseller. So it
  // refuses both ways: a reseller on the page of the lower levels, and somebody below on the
  // resellers' page.
  if (level_id >= RESELLER !== isReseller) throw new Refusal('您的级别已变化，请重新打开进货页面')
  return level_id
}

export const restocking = subject()

// Packages that raise one's level

interface Upgrade {
  id: number
  title: string
  level: number
  /** The least amount in all. */
  least: number
  cover: string
  groups: { least: number; rows: Row[] }[]
}

/**
 * Half of the amount has to come from the first group and a fifth from the second; the rest is
 * free. For 500,000 that is 250,000 and 100,000, with 150,000 from either. sets is the least
 * number for goods 98, boxes the one for goods 59 and 10.
 */
const upgrade = (level: number, title: string, least: number, cover: string, sets: number, boxes: number): Upgrade => ({
  id: level - 1,
  level,
  title,
  least,
  cover,
  groups: [
    { least: least * 0.5, rows: [[98, sets], [43], [45]] },
    { least: least * 0.2, rows: [[59, boxes], [10, boxes], [19], [30]] },
  ],
})

const UPGRADES = [
  upgrade(2, 'VIP直升装', 120_000, still('wrapped-gift', 'mint', 'bubble-tea', [400, 400]), 1, 1),
  upgrade(3, '区域经销商直升装', 500_000, still('package', 'sky', 'bubble-tea jar', [400, 400]), 5, 5),
  upgrade(4, '代理直升装', 1_200_000, still('delivery-truck', 'peach', 'package', [400, 400]), 16, 20),
  upgrade(5, '特约经销商直升装', 2_000_000, still('convenience-store', 'lilac', 'package', [400, 400]), 32, 40),
]

/**
 * The id comes as text from a path or as anything from a form. Number accepts "2" like 2; what
 * isn't a number becomes NaN, equals no id and is refused.
 */
function upgradeNamed(id: unknown) {
  const found = UPGRADES.find(one => one.id === Number(id))
  if (!found) throw new Refusal('没有找到这个套餐')
  return found
}

/**
 * Prices follow the level that the package leads to, not the buyer's: somebody on level 1 who
 * takes the package for level 3 already pays the rate of level 3.
 */
const groupsOf = (c: Call, { groups, level }: Upgrade) =>
  groups.map(({ least, rows }, place) => groupFor(c, level, rows, { id: place + 1, least }))

/** As these offers call the least amount. */
const shown = (c: Call, group: OfferGroup): GoodsGroup => {
  const { min_buy_price: subtotal_price, ...rest } = shownGroup(c, group)
  return { ...rest, subtotal_price }
}

restocking.get('/api/agency/goods/mixs', c => {
  // Somebody who isn't signed in has level 0 here, so each package is shown to him.
  const own = visitor(c)?.level_id ?? 0
  return c.json(
    okList(
      UPGRADES.map(({ id, title, cover, least, level }): UpgradePackage => {
        return { id, title, cover, total_price: least, is_show: Number(level > own) }
      }),
    ),
  )
})

restocking.get('/api/agency/goods/mixs/:id', c => {
  const found = upgradeNamed(c.req.param('id'))
  const groups = groupsOf(c, found).map(group => shown(c, group))
  return c.json(ok({ id: found.id, total_price: found.least, groups }))
})

restocking.post('/api/agency/order/mixs', async c => {
  const form = await body<UpgradeRequest>(c)
  const found = upgradeNamed(form.mix_id)
  // Equal levels are refused too, since the package would raise nothing.
  if (user(c).level_id >= found.level) throw new Refusal('您已经达到这个级别，不需要再购买')
  const termsOf = (): Terms => {
    const groups = groupsOf(c, found)
    const lines = chosenOf(c, groups, form.goods)
    // Both checks are needed. Groups at 250,000 and 100,000 are full but miss 500,000 in all, and
    // 502,320 from the first group alone leaves the second one short.
    if (costOf(lines) < found.least || shortGroups(groups, lines).length) throw new Refusal('还没有满足最低选购金额')
    // The level that the person reaches by paying; ordering alone doesn't change it.
    return { lines, intoStock: { level: found.level } }
  }
  return c.json(ok(create(c, form, termsOf)))
})

// What the lower levels buy for themselves

const retailGroups = (c: Call, level: number) => [
  groupFor(c, level, [[64], [60], [59]], { id: 1, least: 12_000 }),
  groupFor(c, level, [[13], [10], [30, 0, 20]], { id: 2, least: 8000 }),
]

restocking.get('/api/agency/goods/retail/mixs', c => {
  const groups = retailGroups(c, levelOf(c, false)).map(group => shown(c, group))
  return c.json(ok<RetailMix>({ id: 1, groups }))
})

/**
 * Shared by the preview and the order. The least amounts aren't checked here, so the preview can
 * price a mix that isn't complete yet; the order checks them in its own termsOf.
 */
const retailTerms = (c: Call, form: Sent<RetailRequest>): Terms => ({
  lines: chosenOf(c, retailGroups(c, levelOf(c, false)), form.goods),
  price_level: user(c).level_id,
  isOrdinary: true,
})

restocking.post('/api/agency/order/retail/mix/confirm', async c => {
  const form = await body<RetailRequest>(c)
  const ask = (usualCoupon?: number): PricedRetail => {
    const priced = price(c, form, { ...retailTerms(c, form), choosesCoupon: true, usualCoupon })
    const { groups, coupons, coupon } = priced
    // price splits the goods into groups, so each amount is a sum over them. coupon_selected is
    // left out when there is no coupon.
    return {
      total_price: sumOf(groups, 'actual_price'),
      express_price: sumOf(groups, 'express_price'),
      full_reduction_amount: sumOf(groups, 'full_reduction_price'),
      full_gift_activity_info: giftsFor(c, priced).more,
      coupon_list: coupons,
      ...(coupon && { coupon_selected: coupon }),
    }
  }
  return c.json(ok(quote(c, form, ask)))
})

/** Creates an order that is sent, unless nothing would arrive there. */
function createSent(c: Call, form: Sent<OrderRequest>, termsOf: () => Terms): OrderOrAddress {
  // The address is looked at before create runs, so trouble with it leaves no order behind; the
  // reply then carries the reason instead.
  const verify_address_msg = troubleWith(addressOf(c, form))
  return verify_address_msg ? { is_verify_address: 1, verify_address_msg } : create(c, form, termsOf)
}

restocking.post('/api/agency/order/retail/mixs', async c => {
  const form = await body<RetailRequest>(c)
  const termsOf = () => {
    // retailTerms goes first because it refuses resellers; the groups can then take the level as
    // it is. Unlike a package, which fails when a single group is short, 12,000 in the first group
    // here allow a second one below 8000.
    const terms = retailTerms(c, form)
    const groups = retailGroups(c, user(c).level_id)
    // One whole group is enough.
    if (shortGroups(groups, terms.lines!).length === groups.length) throw new Refusal('还没有满足最低选购金额')
    return terms
  }
  return c.json(ok(createSent(c, form, termsOf)))
})

// What resellers buy to sell it on, and what everybody finds there for a while

const REPLENISHED: Row[] = [[98], [60], [59], [19], [10], [30], [5], [43], [45]]
const ON_OFFER: Row[] = [
  [25, 0, 30],
  [35, 0, 20],
  [31, 0, 20],
  [51, 0, 10],
]
/**
 * A tenth off what the buyer's own level would pay.
 */
const OFFER = 0.9

/** What customers wait for comes first, in the very kind that they have ordered. */
function replenished(c: Call) {
  // levelOf refuses whoever isn't a reseller, and thereby guards the shelf, the preview and the
  // order, which all come through here.
  const level = levelOf(c, true)
  // eachKind lists every SKU of the awaited goods at the level's price; the filter keeps the one
  // that was ordered. Such goods needn't be among REPLENISHED.
  const asked = awaited(c).flatMap(({ goods_id, goods_sku_id }) =>
    eachKind(c, level, [[goods_id]]).filter(({ id }) => id === goods_sku_id),
  )
  // What already stands in front is left out here; otherwise the page would get two rows with the
  // same id.
  const usual = eachKind(c, level, REPLENISHED)
  return [...asked, ...usual.filter(({ id }) => !asked.some(one => one.id === id))]
}

const onOffer = (c: Call) => eachKind(c, user(c).level_id, ON_OFFER, OFFER)

/** The shelf as the page lists it; what has run out isn't on it. */
const shelf = (c: Call, offers: Offer[]) =>
  offers.flatMap((offer): StockGoods[] => {
    const { id, price: sale_price, max_num = Infinity } = offer
    const { goods, sku, goods_name: name } = offered(c, offer)
    // With a most of 20 and 7 in stock it is 7. Without a most number Infinity lets the stock
    // alone decide.
    const most = Math.min(max_num, sku.stock)
    // The page tells its rows by this id: each flavour counts as goods of its own.
    return most > 0 ? [{ id, name, main_image: goods.main_image, sale_price, max_num: most, sku: [{ id }] }] : []
  })

/** The page asks for no second page. */
const WHOLE_SHELF = 500

restocking.get('/api/agency/replenish/goodses', c => c.json(okList(paged(c, shelf(c, replenished(c)), WHOLE_SHELF))))
restocking.get('/api/agency/replenish/other/goodses', c => c.json(okList(paged(c, shelf(c, onOffer(c)), WHOLE_SHELF))))

/**
 * chosenOf expects groups and item_id, so the offers become a single group without a least amount.
 * A sku_id can pass as item_id because eachKind gives each offer the id of its SKU.
 */
const linesOf = (c: Call, offers: Offer[], { goods }: Sent<OfferRequest | RestockRequest>) => {
  const wanted = entries<{ sku_id: unknown; num: unknown }>(goods)
  return chosenOf(
    c,
    [{ offers }],
    wanted.map(({ sku_id, num }) => ({ item_id: sku_id, num })),
  )
}

restocking.post('/api/agency/replenish/other/goods/calculate/post/fee', async c => {
  const form = await body<OfferRequest>(c)
  const { groups } = quote(c, form, () => price(c, form, { lines: linesOf(c, onOffer(c), form) }))
  return c.json(ok({ express_price: sumOf(groups, 'express_price') }))
})

restocking.post('/api/agency/replenish/other/goodses', async c => {
  const form = await body<OfferRequest>(c)
  const termsOf = () => ({ lines: linesOf(c, onOffer(c), form), price_level: user(c).level_id })
  // Lower levels get a parcel and need a usable address; resellers skip that check, as their goods
  // go into the stock. The empty intoStock below names neither gifts nor a level.
  if (user(c).level_id < RESELLER) return c.json(ok(createSent(c, form, termsOf)))
  return c.json(ok<OrderOrAddress>(create(c, form, () => ({ ...termsOf(), intoStock: {} }))))
})

/** A yuan is a point, and so many points are a place on the study tour. */
const STUDY_TOUR = 20_000

restocking.get('/api/agency/get/lack/integral', c => {
  // An order that waits for its money has no pay_time and doesn't count.
  const bought = mine(c, currentOrders(c)).filter(({ type, pay_time }) => type === INTO_STOCK && pay_time)
  const paid = bought.reduce((sum, { actual_price }) => sum + actual_price, 0)
  // In fen, despite the name. Missing, unreadable or negative input counts as 0.
  const chosen = Math.max(0, Number(c.req.query('integral')) || 0)
  // With 123,450 paid and 30,000 chosen, 1,846,550 fen are lacking: 18465.50 as an amount and,
  // rounded up, 18,466 points. The 1,234.5 yuan paid are rounded down to 1,234, so neither number
  // makes the place look nearer than it is.
  const lack = Math.max(0, STUDY_TOUR * 100 - paid - chosen)
  return c.json(
    ok<StudyTour>({
      current_integral: Math.floor(paid / 100),
      lack_integral: Math.ceil(lack / 100),
      lack_amount: (lack / 100).toFixed(2),
    }),
  )
})

const GIFT = 11
/**
 * One gift for each full 1,000 yuan of goods, before a coupon is taken off.
 */
const GIFT_FOR_EACH = 100_000

/** As many as are there. */
function giftsWith(c: Call, lines: Line[]): Line[] {
  const gift = offered(c, { goods_id: GIFT })
  const { sku } = gift
  // If the order also buys the gift's own SKU, those pieces come off the stock first, and the
  // gifts take from what they leave.
  const left = lines.reduce((rest, line) => rest - (line.sku.id === sku.id ? line.num : 0), sku.stock)
  // 215,280 fen give two; with a single one left there is one. At zero or below the order simply
  // has no gift.
  const num = Math.min(left, Math.floor(costOf(lines) / GIFT_FOR_EACH))
  return num > 0 ? [{ ...gift, num, goods_model_id: 0, goods_model_name: '', price: 0 }] : []
}

/**
 * Preview and order both call this, and each call reads the stock anew, so fewer gifts can come
 * out if the shelf has emptied in between.
 */
export function restockTerms(c: Call, form: Sent<RestockRequest>) {
  const lines = linesOf(c, replenished(c), form)
  return { lines, price_level: user(c).level_id, takesCoupons: true, intoStock: { gifts: giftsWith(c, lines) } }
}

restocking.post('/api/agency/replenish/order/confirms', async c => {
  const form = await body<RestockRequest>(c)
  // The reply needs the lines and gifts as well as the coupons, so the callback returns both.
  // supervisorFor below is called just for its refusal; its result isn't used.
  const { terms, coupons } = quote(c, form, () => {
    const terms = restockTerms(c, form)
    return { terms, coupons: price(c, form, terms).coupons }
  })
  // Where the number is typed it can still be corrected.
  supervisorFor(c, form.bind_phone)
  // PRICES and RATES hold level 1 at place 0. total_price is the goods alone, with no coupon taken
  // off.
  const { level_id } = user(c)
  return c.json(
    ok<PricedRestock>({
      sku: terms.lines.map(({ goods, goods_name: name, sku, num, price }) => ({
        id: sku.id,
        goods: { id: sku.id, name, cover: goods.main_image },
        sale_price: price,
        buy_num: num,
        member_prices: RATES.map((rate, place) => ({ member_id: place + 1, member_price: atRate(sku, rate) })),
      })),
      total_price: costOf(terms.lines),
      coupon_list: coupons,
      replenish_gift_list: terms.intoStock.gifts.map(({ goods, goods_name, num }): FullGift => ({
        goods_id: goods.id,
        goods_name,
        goods_image: goods.main_image,
        num,
      })),
      user_price_text: PRICES[level_id - 1]!,
      user_price_string: String(level_id),
    }),
  )
})

restocking.post('/api/agency/replenish/orders', async c => {
  const form = await body<RestockRequest>(c)
  // need_pay becomes is_pay in the reply, so 1 means that the money is still to come.
  const { order_id, need_pay } = create(c, form, () => restockTerms(c, form))
  return c.json(ok<RestockedOrder>({ order_id, is_pay: Number(need_pay) }))
})

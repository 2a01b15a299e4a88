/*
 * Keeps the shop where goods and coupons are had for points, sometimes with money on top. Short
 * rows are built into full goods once for a world's state, and from then on stock and the number
 * exchanged change there. Prices are not stored as they fall: findPointsGoods works them out for
 * each request from the flash sale and the price steps, and the lists and the detail page go
 * through it. Coupons come from their own store and share the list under shifted numbers.
 */
import type { PointsCard, PointsGoods, PointsSku } from '../src/api/points'
import type { GoodsRow } from './content/goodsTable'
import { storedAddresses } from './addresses'
import { claimable, findCoupon, storedCoupons } from './coupons'
import { mine, ok, okList, paged, Refusal, state, subject, visitor, type Call } from './frame'
import { combinations, flashSales, properties } from './goods'
import { currentOrders, FOR_POINTS, isOver, RETURNED } from './orders'
import { picture, still, type Ground } from './pictureAddress'
import { part } from './world'

// What one can have for points, and perhaps a little money.

/** Codes, which come as a text message. */
export const CODES = 6
/**
 * The type of goods whose row has no days; those with days are CODES. The type on a card is
 * another numbering, 1 for goods and 2 for coupons.
 */
const DELIVERED = 2

/**
 * The omitted fields depend on who asks and when, so the detail route adds them to its answer
 * instead of keeping them here.
 */
export interface StoredPointsGoods extends Omit<PointsGoods, 'is_limit' | 'seckill_info' | 'default_address'> {
  category: string
  /** How many have been exchanged; the price may fall with them. */
  sold: number
  /** How many one person may have in all; 0 any number. */
  most: number
  /** The flash sale that it is in, and its price in money there. */
  sale?: { id: number; price: number }
}

/**
 * What a row leaves out is filled in by toSkus and toGoods: no money price, stock of 60, no
 * limits, no choices.
 */
interface Row extends Partial<Pick<StoredPointsGoods, 'most' | 'sold' | 'sale' | 'ladder_price' | 'tag_text'>> {
  id: number
  category: string
  name: string
  subtitle: string
  points: number
  /** In fen. */
  price?: number
  drawing: [emoji: string, ground: Ground, beside: string]
  about: string
  /** Values cost a multiple of the points. */
  choices?: GoodsRow['choices']
  /**
   * One pair for each combination of choices, in the order that combinations() gives them; the
   * last pair serves for those beyond the list.
   */
  stocks?: [allow_stock: number, stock: number][]
  /**
   * For a single purchase, unlike most, which counts over all of somebody's orders. [0, 0] when
   * left out.
   */
  limits?: [least: number, most: number]
  grams?: number
  /** For codes: how many days they last. */
  days?: number
  film?: string
  /**
   * A share of the sku's price once num have been exchanged: 900 fen at 0.9 is 810, at 0.7 it is
   * 630.
   */
  stepsBySku?: { num: number; share: number }[]
}

/**
 * Two things hang on this table. Ids must not go above COUPONS_FROM, or the detail route would
 * look for a coupon; and the order in which categories first appear gives them their numbers, so
 * moving rows can change what a goods_category_id means.
 */
const ROWS: Row[] = [
  {
    id: 2001,
    category: '厨房好物',
    name: '316不锈钢保温杯 保温保冷12小时',
    subtitle: '一杯热水，从早上喝到下班',
    points: 980,
    price: 1900,
    drawing: ['thermos', 'sky', 'lemon kiwi-fruit'],
    about: '内胆是316不锈钢，泡茶、泡柠檬都不留味道。杯盖单手能开，倒过来也不漏。',
    choices: { 颜色: { 薄荷绿: 1, 奶油白: 1, 晨雾蓝: 1 }, 容量: { '350ml': 1, '500ml': 1.2 } },
    stocks: [
      [12, 12],
      [8, 8],
      [0, 5],
      [20, 3],
      [6, 6],
      [0, 0],
    ],
    tag_text: ['包邮', '新品'],
    grams: 320,
  },
  {
    id: 2002,
    category: '运动装备',
    name: '加厚防滑瑜伽垫 10mm',
    subtitle: '膝盖跪着也不疼',
    points: 1200,
    price: 2900,
    drawing: ['yoga-mat', 'lilac', 'potted-plant'],
    about: '两面都有纹路，出汗也不打滑。附一根绑带，卷起来可以背着走。',
    tag_text: ['包邮'],
    ladder_price: [
      { num: 50, price: 2500 },
      { num: 100, price: 1900 },
    ],
    sold: 63,
    sale: { id: 2, price: 1500 },
    grams: 1150,
  },
  {
    id: 2003,
    category: '轻食代餐',
    name: '每日坚果 30包',
    subtitle: '六种果仁和果干，一天一小包',
    points: 680,
    drawing: ['peanuts', 'sand', 'chestnut'],
    about: '核桃、腰果、巴旦木配蔓越莓干，没有另外加糖和盐。',
    limits: [0, 5],
    grams: 750,
  },
  {
    id: 2004,
    category: '生活服务',
    name: '健身房单次体验券',
    subtitle: '全国两千多家门店，凭券码入场',
    points: 520,
    price: 990,
    drawing: ['admission-tickets', 'rose', 'running-shoe'],
    about: '兑换成功后，券码会以短信发到你填写的手机号。到店出示即可，每个券码只能用一次。',
    tag_text: ['电子券码'],
    days: 90,
  },
  {
    id: 2005,
    category: '轻食代餐',
    name: '即食燕麦片 无糖 1kg',
    subtitle: '早餐专场里，积分之外只要几块钱',
    points: 200,
    price: 1290,
    drawing: ['bowl-with-spoon', 'lemon', 'blueberries'],
    about: '澳洲整粒燕麦压片，开水一冲就能吃，没有添加糖。',
    film: '/files/film/oats.webm',
    sale: { id: 1, price: 590 },
    grams: 1000,
  },
  {
    id: 2006,
    category: '运动装备',
    name: '计数跳绳 钢丝绳芯',
    subtitle: '手柄上看得到跳了多少下',
    points: 360,
    drawing: ['skipping-rope', 'mint', 'stopwatch'],
    about: '绳长可以调，适合一米五到一米九的身高。',
    most: 1,
    grams: 260,
  },
  {
    id: 2007,
    category: '厨房好物',
    name: '分格饭盒 三格',
    subtitle: '主食、蔬菜、蛋白质各有各的位置',
    points: 450,
    price: 900,
    drawing: ['bento-box', 'peach', 'carrot'],
    about: '可以进微波炉，盖子上有透气孔。',
    choices: { 容量: { '800ml': 1, '1000ml': 1.1 } },
    limits: [2, 5],
    stepsBySku: [
      { num: 20, share: 0.9 },
      { num: 60, share: 0.7 },
    ],
    sold: 27,
    grams: 420,
  },
  {
    id: 2008,
    category: '运动装备',
    name: '可折叠走步机 静音款',
    subtitle: '收起来只有十二厘米厚',
    points: 2000,
    price: 129_900,
    drawing: ['walking-pad', 'mist', 'running-shoe'],
    about: '最高时速六公里，在家看剧也能走满一万步。',
    tag_text: ['包邮', '大件'],
    grams: 21_000,
  },
  {
    id: 2009,
    category: '厨房好物',
    name: '硅油喷瓶 200ml',
    subtitle: '一喷只有一克油',
    points: 180,
    drawing: ['oil-spray', 'lemon', 'olive'],
    about: '按一下出一克油，煎蛋两下就够。',
    stocks: [[0, 30]],
    grams: 180,
  },
]

function toSkus({ id, points, price = 0, stocks = [[60, 60]], choices = {}, grams = 0 }: Row, image: string) {
  // The factor raises the points but not the money: the 500ml cup costs 980 * 1.2 = 1176 points
  // and still 1900 fen.
  return combinations(id, choices).map(({ sku, factor }, place): PointsSku => {
    // A stocks list that is given must have at least one pair, since the last one is the fallback.
    const [allow_stock, stock] = stocks[place] ?? stocks.at(-1)!
    return {
      ...sku,
      stock,
      allow_stock,
      real_stock: stock,
      unit_integral: Math.round(points * factor),
      unit_price: price,
      sale_price: price,
      cost_price: price,
      market_price: price,
      weight: grams,
      image,
    }
  })
}

function toGoods(row: Row): StoredPointsGoods {
  const { id, category, name, subtitle, points, price = 0, choices = {}, limits = [0, 0], days } = row
  const [emoji, ground, beside] = row.drawing
  const cover = still(emoji, ground, beside, [688, 688])
  const property = properties(id, choices)
  const skus = toSkus(row, cover)
  // sku_str is the sku's values joined by a space. priceNow joins them in the same way to find its
  // price, so both must change together.
  const steps = row.stepsBySku?.map(({ num, share }) => ({
    num,
    skus: skus.map(sku => ({ sku_str: sku.value_name_array.join(' '), price: Math.round(sku.unit_price * share) })),
  }))
  return {
    id,
    category,
    name,
    subtitle,
    cover,
    images: [cover, still(emoji, 'white', '', [750, 750])].map(path => ({ path })),
    ...(row.film && { goods_video: row.film }),
    unit_integral: points,
    unit_price: price,
    tag_text: row.tag_text ?? [],
    purchase_limit_min: limits[0],
    purchase_limit_max: limits[1],
    ladder_price: row.ladder_price ?? [],
    ...(steps && { ladder_price_str: JSON.stringify(steps) }),
    is_sku: property.length ? 1 : 0,
    property,
    skus,
    type: days ? CODES : DELIVERED,
    weight: row.grams ?? 0,
    ...(days && { validity_type: 2, period_of_validity_day: days }),
    desc: `<p>${row.about}</p><p><img src="${still(emoji, ground, beside, [750, 480])}" alt="" width="750" height="480"></p>`,
    is_bracket: 1,
    sold: row.sold ?? 0,
    most: row.most ?? 0,
    ...(row.sale && { sale: row.sale }),
  }
}

/**
 * toGoods makes new skus on each run, so stock that is changed in the state never reaches ROWS.
 */
export const pointsGoods = part('pointsGoods', () => ROWS.map(toGoods))

/**
 * Statuses of a flash sale. One that is neither running nor over is still to come: it is shown,
 * but doesn't touch the price.
 */
const RUNS = 1
const OVER = 3

/** The flash sale that it is in, or soon will be. */
const saleOf = (c: Call, { sale }: StoredPointsGoods) =>
  flashSales(c).find(({ id, status }) => id === sale?.id && status !== OVER)

/** What one piece costs in money now: less in a flash sale, and less after many have been exchanged. */
function priceNow(c: Call, goods: StoredPointsGoods, { unit_price, value_name_array }: PointsSku) {
  // A running sale wins without being compared with the steps, and its one price holds for each
  // sku. Goods 2002 cost 1500 then, and 2500 otherwise, with 63 exchanged.
  if (saleOf(c, goods)?.status === RUNS) return goods.sale!.price
  // Steps with a price for each sku are kept as JSON text and go before the plain ones.
  const steps: { num: number; skus?: { sku_str: string; price: number }[]; price?: number }[] = goods.ladder_price_str
    ? JSON.parse(goods.ladder_price_str)
    : goods.ladder_price
  // Needs the steps in rising order of num: with 63 exchanged, the steps at 50 and 100 give the
  // one at 50.
  const reached = steps.findLast(({ num }) => goods.sold >= num)
  const own = reached?.skus?.find(({ sku_str }) => sku_str === value_name_array.join(' '))
  // From the most particular to the most general: the sku's own price in the step, the step's
  // price, the usual price.
  return own?.price ?? reached?.price ?? unit_price
}

/** How many of it the person who asks has had. */
const hadOf = (c: Call, id: number, since = 0) =>
  (visitor(c) ? mine(c, currentOrders(c)) : [])
    .filter(order => order.type === FOR_POINTS && order.created_at >= since)
    .filter(order => !isOver(order) && order.status !== RETURNED)
    .flatMap(({ goods }) => goods)
    .reduce((sum, { goods_id, num }) => sum + (goods_id === id ? num : 0), 0)

/** How many more he may have. */
export const leftFor = (c: Call, { id, most }: StoredPointsGoods) =>
  most ? Math.max(0, most - hadOf(c, id)) : Infinity

/** The flash sale that runs now, and how many more he may have while it does. */
export function runningSale(c: Call, goods: StoredPointsGoods) {
  const sale = saleOf(c, goods)
  // Stricter than saleOf: a sale that is still to come gives nothing here.
  if (sale?.status !== RUNS) return undefined
  const { id, limit_num, start_time } = sale
  // Only orders since the sale began count against its limit; earlier ones don't. A limit of 0
  // means no limit.
  return { id, limit_num, left: limit_num ? limit_num - hadOf(c, goods.id, start_time) : Infinity }
}

/** At the prices that hold now. */
export function findPointsGoods(c: Call, id: unknown) {
  const goods = state(c, pointsGoods).find(one => one.id === Number(id))
  if (!goods) throw new Refusal('商品不存在或已下架')
  // Copies, so that today's price isn't written into the state, where the steps start from the
  // usual one. market_price keeps that usual price for comparison.
  const skus = goods.skus.map(sku => {
    const unit_price = priceNow(c, goods, sku)
    return { ...sku, unit_price, sale_price: unit_price, cost_price: unit_price }
  })
  // The goods show the price of their default sku, or of the first if none is marked.
  const usual = skus.find(({ is_default }) => is_default) ?? skus[0]!
  return { ...goods, skus, unit_price: usual.unit_price }
}

/** Some leave the shelf, or come back to it. */
export function changePointsStock(c: Call, goods_id: number, sku_id: number, by: number) {
  const goods = state(c, pointsGoods).find(({ id }) => id === goods_id)
  const sku = goods?.skus.find(({ id }) => id === sku_id)
  // Unknown goods or skus are passed over in silence, unlike in sendPointsGoods, which refuses.
  if (!goods || !sku) return
  sku.stock += by
  sku.allow_stock += by
  // by is negative when something is taken: -2 lowers the stock by 2 and raises sold by 2. As sold
  // decides the price step, going from 99 to 100 brings goods 2002 down to 1900, and a return
  // takes that back.
  goods.sold -= by
}

/** What was missing in a parcel is sent once more: it leaves the shelf, but nobody exchanges it. */
export function sendPointsGoods(c: Call, sku_id: number, num: number) {
  const sku = state(c, pointsGoods)
    .flatMap(({ skus }) => skus)
    .find(({ id }) => id === sku_id)
  // Taking exactly the last ones is allowed. sold stays as it is, so a replacement doesn't move
  // the price.
  if (!sku || sku.stock < num) throw new Refusal('商品库存不足')
  sku.stock -= num
}

/** The flash sale as its goods show it. */
function shownSale(c: Call, goods: StoredPointsGoods): PointsGoods['seckill_info'] {
  const sale = saleOf(c, goods)
  if (!sale) return undefined
  const { id, name, status, start_time, end_time, limit_num } = sale
  const seckill = { id, name, status, start_time, end_time, limit_num, is_limit_num: Number(limit_num > 0) }
  // goods.sale is there whenever saleOf found something, because it looks for that very id. The
  // price is the one in the sale, even before it starts.
  return [{ seckill_id: id, cost_price: goods.sale!.price, is_sku: goods.is_sku, seckills: [seckill] }]
}

// Coupons are sold under numbers of their own.
const COUPONS_FROM = 3000

/**
 * Coupons without a price in points, or with 0, aren't for sale here.
 */
const soldCoupons = (c: Call) => state(c, storedCoupons).filter(({ unit_integral }) => unit_integral)

export function findPointsCoupon(c: Call, product_id: unknown) {
  const coupon = soldCoupons(c).find(({ id }) => id + COUPONS_FROM === Number(product_id))
  if (!coupon) throw new Refusal('优惠券不存在')
  return coupon
}

const couponCard = ({ id, name, unit_integral = 0, is_all_goods }: ReturnType<typeof findCoupon>): PointsCard => ({
  id: id + COUPONS_FROM,
  type: 2,
  cover: picture('ticket', 'rose'),
  name,
  tag_text: [is_all_goods ? '全场可用' : '指定商品'],
  unit_integral,
  unit_price: 0,
})

const goodsCard = ({ id, cover, name, tag_text, unit_integral, unit_price }: StoredPointsGoods): PointsCard => ({
  id,
  type: 1,
  cover,
  name,
  tag_text,
  unit_integral,
  unit_price,
})

// What the app asks for

export const pointsShop = subject()

/**
 * A category's number is its place here plus one, which the products route turns back into an
 * index.
 */
const categoryNames = [...new Set(ROWS.map(({ category }) => category))]

pointsShop.get('/api/integral/shop/categorys', c =>
  c.json(
    okList([{ name: '全部' }, { name: '优惠券' }, ...categoryNames.map((name, place) => ({ id: place + 1, name }))]),
  ),
)

pointsShop.get('/api/integral/shop/products', c => {
  const { goods_category_id, is_only_coupon } = c.req.query()
  // '2' is index 1. A number that doesn't exist gives undefined, which no goods match, so the list
  // is empty.
  const category = categoryNames[Number(goods_category_id) - 1]
  const goods = state(c, pointsGoods)
    .filter(one => !goods_category_id || one.category === category)
    .map(({ id }) => goodsCard(findPointsGoods(c, id)))
  // Coupons belong to no category, so choosing one leaves them out.
  const coupons = goods_category_id ? [] : soldCoupons(c).map(couponCard)
  if (is_only_coupon) return c.json(okList(paged(c, coupons, 8)))
  // Among everything else there is a coupon now and then.
  coupons.forEach((card, place) => goods.splice(place * 4 + 1, 0, card))
  // Paged only after mixing, so the coupons count towards the 8. They stand at places 1, 5, 9 and
  // so on, counted from 0, as long as there are goods enough between them.
  return c.json(okList(paged(c, goods, 8)))
})

pointsShop.get('/api/integral/shop/products/:id', c => {
  const id = c.req.param('id')
  if (Number(id) > COUPONS_FROM) {
    const coupon = findPointsCoupon(c, id)
    const { unit_integral, receive_start_time: start_time } = coupon
    // The id comes after the spread, so that the app gets back the number it asked with and not
    // the coupon's own.
    return c.json(ok({ ...claimable(c, coupon), id: Number(id), unit_integral, start_time }))
  }
  const found = findPointsGoods(c, id)
  // Takes the shop's own bookkeeping out of the answer; sale is replaced by seckill_info.
  const { category: _category, sold: _sold, most: _most, sale, ...goods } = found
  const home = visitor(c) && mine(c, state(c, storedAddresses)).find(({ is_default }) => is_default)
  // is_limit is 1 while he may still have some: for goods 2006, with most 1, it turns 0 after one
  // exchange. Without a default address the field is an empty string.
  return c.json(
    ok<PointsGoods>({
      ...goods,
      is_limit: Number(leftFor(c, found) > 0),
      ...(sale && { seckill_info: shownSale(c, found) }),
      default_address: home ?? '',
    }),
  )
})

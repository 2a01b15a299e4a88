/*
 * Sells goods in sets at prices of their own: packages put together from groups, gift bags with
 * fixed contents, and the offer for a first order. For packages and bags the request is turned
 * into lines here, which go through quote for a preview or through create for an order, so that
 * prices come from the tables below and not from the request. A package's preview checks the
 * choice and the stock; ordering it also checks its time and the least amount of each group.
 * Packages are kept in the world's state, bags in a constant. Loading the module also enters two
 * lists in homeOffers.
 */
import type {
  CombinationPackage,
  FirstOrderOffer,
  GiftBagGroup,
  GiftBagOrder,
  GiftBagRequest,
  GoodsGroup,
  OrderOrAddress,
  PackageRequest,
} from '../src/api/packages'
import { troubleWith } from './addresses'
import { body, DAY, entries, ok, okList, Refusal, state, subject, visitor, whole, type Call, type Sent } from './frame'
import { FIRST_ORDER, findGoods, homeOffers } from './goods'
import { create, quote } from './orderConfirm'
import { pointsOffer, sellerName } from './pickUpConfirm'
import { still } from './pictureAddress'
import { addressOf, costOf, isFirst, price, sumOf, type Line, type Terms } from './pricing'
import { part } from './world'

// Goods that are sold together, at prices of their own. All of a package comes from one seller.

/** A price for one piece, and between which numbers of each model one can choose. */
export interface Offer {
  /**
   * Has to be unique over all groups of a package, not just in its own: chosenOf looks for item_id
   * in the joined groups, and a repeated id would find the first offer.
   */
  id: number
  goods_id: number
  /** In place of the goods' first SKU, in whichever of its models. */
  sku_id?: number
  /**
   * In fen, like the least amounts.
   */
  price: number
  /**
   * Without it one piece is the least; without max_num there is no upper limit. Both hold for each
   * line, so two models of one offer are counted apart.
   */
  min_num?: number
  max_num?: number
}

export interface OfferGroup {
  id: number
  /** The least amount that is chosen in it. */
  least: number
  offers: Offer[]
}

interface StoredPackage {
  id: number
  name: string
  content: string
  cover: string
  /**
   * Both times are in ms, because they are compared with Date.now().
   */
  opening_start_time: number
  opening_end_time: number
  groups: OfferGroup[]
}

const COVER = still('wrapped-gift', 'lemon', 'green-salad bread', [750, 600])

/**
 * The text names the least amounts of the groups, 60 and 80 yuan. They are written out here, so
 * whoever changes 6000 or 8000 below has to change them too.
 */
const CONTENT = `<p><img src="${COVER}" alt="" width="750" height="600"></p><h2>一周轻食，自己搭</h2><p>主食挑一点，蛋白挑一点，冰箱里就有一周的早餐和午餐。</p><ul><li><strong>主食和代餐</strong>选满60元</li><li><strong>高蛋白</strong>选满80元</li></ul><p>两组都选够就能下单，同一个包裹寄出，比单买便宜一成多。</p><h3>怎么吃</h3><p>早餐一瓶奶昔或一碗燕麦，配一颗鸡蛋；午餐一盒魔芋米饭、一份虾仁、一大把蔬菜。</p>`

const packages = part('packages', (began): StoredPackage[] => {
  // The packages below share this one array: a change to a group or an offer in it shows in all of
  // them.
  const groups: OfferGroup[] = [
    {
      id: 1,
      least: 6000,
      offers: [
        { id: 1, goods_id: 64, price: 1380, min_num: 1, max_num: 6 },
        { id: 2, goods_id: 5, price: 2990, max_num: 3 },
        { id: 3, goods_id: 19, price: 4290 },
      ],
    },
    {
      id: 2,
      least: 8000,
      offers: [
        { id: 4, goods_id: 22, price: 3390, max_num: 4 },
        { id: 5, goods_id: 25, price: 5190 },
        { id: 6, goods_id: 27, price: 2890 },
      ],
    },
  ]
  // Days from the start of the world, which give one package in each phase: the first is open, the
  // second opens after two days, the third ended six days before.
  return [
    [-2, 12],
    [2, 9],
    [-20, -6],
  ].map(([from, until], place) => ({
    id: place + 1,
    name: '一周轻食礼包 自己搭',
    content: CONTENT,
    cover: COVER,
    opening_start_time: began + from! * DAY,
    opening_end_time: began + until! * DAY,
    groups,
  }))
})

function packageNamed(c: Call, id: unknown) {
  // The id may come from an address or a form. What isn't a number becomes NaN, which equals no
  // id, and so ends in the refusal.
  const found = state(c, packages).find(one => one.id === Number(id))
  if (!found) throw new Refusal('没有找到这个礼包')
  return found
}

/** What an offer sells. Its name says which flavour, size … that is: nobody can choose another one here. */
export function offered(c: Call, { goods_id, sku_id }: Pick<Offer, 'goods_id' | 'sku_id'>) {
  const goods = findGoods(c, goods_id)
  // An offer without sku_id, or with one that the goods don't have, sells the first SKU. The goods
  // therefore need at least one.
  const sku = goods.sku.find(({ id }) => id === sku_id) ?? goods.sku[0]!
  return { goods, sku, goods_name: [goods.name, ...sku.value_name_array].join(' ') }
}

export const shownGroup = (c: Call, { id, least, offers }: OfferGroup): GoodsGroup => ({
  id,
  min_buy_price: least,
  item: offers.map(offer => {
    // The price goes out as sale_price and the goods' id is left out. The offer's own id stays in
    // the rest: the app sends it back as item_id.
    const { goods_id: _goods, price, ...rest } = offer
    const { goods, goods_name } = offered(c, offer)
    const { main_image, goods_models } = goods
    return { ...rest, goods_name, goods_cover: main_image, sale_price: price, goods_models }
  }),
})

/** What was chosen of some groups. Whether it is enough of each is looked at when it is ordered. */
export function chosenOf(c: Call, groups: Pick<OfferGroup, 'offers'>[], wanted: unknown): Line[] {
  const offers = groups.flatMap(group => group.offers)
  const lines = entries<Record<'item_id' | 'model_id' | 'num', unknown>>(wanted).map(
    ({ item_id, model_id, num }): Line => {
      // Offers of other packages aren't found either, since only the groups that were handed in
      // are searched.
      const offer = offers.find(({ id }) => id === Number(item_id))
      if (!offer) throw new Refusal('商品已下架，请重新选择')
      const { goods, sku, goods_name } = offered(c, offer)
      const model = goods.goods_models.find(({ id }) => id === Number(model_id))
      // A model has to be named where the goods have some. An offer with a fixed SKU passes
      // without one, and the line then has model 0 and an empty name.
      if (goods.goods_models.length && !model && !offer.sku_id) throw new Refusal('请将规格选择完整')
      const { min_num = 0, max_num = Infinity, price } = offer
      // The upper limit is looked at separately, so that it gets a message of its own. Offer 1
      // takes 1 to 6 pieces: 7 pass here and are refused on the next line.
      const count = whole(num, Math.max(1, min_num), Infinity, `${goods_name}最低${min_num || 1}件`)
      if (count > max_num) throw new Refusal(`${goods_name}最多购买${max_num}件`)
      const [goods_model_id, goods_model_name] = [model?.id ?? 0, model?.name ?? '']
      return { goods, goods_name, sku, num: count, goods_model_id, goods_model_name, price }
    },
  )
  // The same SKU in the same model may stand in one line only. Otherwise somebody could split 12
  // pieces into two lines of 6 and get round a max_num of 6. An empty choice gets the same
  // refusal.
  const keys = lines.map(({ sku, goods_model_id }) => `${sku.id} ${goods_model_id}`)
  if (!lines.length || new Set(keys).size < lines.length) throw new Refusal('请选择商品')
  return inStock(lines)
}

function inStock(lines: Line[]) {
  for (const { goods_name, sku } of lines) {
    // Models of one SKU draw on the same stock, so their lines are added up. With 5 in stock, 3 of
    // one model and 3 of another are refused, though each alone would fit.
    const together = lines.reduce((sum, line) => sum + (line.sku.id === sku.id ? line.num : 0), 0)
    if (together > sku.stock) throw new Refusal(`${goods_name}库存不足，还剩${sku.stock}件`)
  }
  return lines
}

/** The groups of which less was chosen than their least amount. */
export const shortGroups = (groups: OfferGroup[], lines: Line[]) =>
  groups.filter(({ least, offers }) => {
    // Lines don't remember their group, so they are matched by goods. Goods that stood in two
    // groups would count towards both. Reaching the least amount exactly is enough, and a group
    // without lines is short as soon as its least is above 0.
    const own = lines.filter(({ goods }) => offers.some(({ goods_id }) => goods_id === goods.id))
    return costOf(own) < least
  })

export const packageSubject = subject()

packageSubject.get('/api/agency/goods/combination/packages/:id', c => {
  const { groups, name: _name, ...found } = packageNamed(c, c.req.param('id'))
  return c.json(ok<CombinationPackage>({ ...found, groups: groups.map(group => shownGroup(c, group)) }))
})

packageSubject.post('/api/agency/order/combination/packages/confirm', async c => {
  const form = await body<PackageRequest>(c)
  // Neither the time nor the least amounts are looked at here, so a choice can be priced while it
  // is still being made.
  const { groups } = quote(c, form, () =>
    price(c, form, { lines: chosenOf(c, packageNamed(c, form.package_id).groups, form.goods) }),
  )
  return c.json(ok({ total_price: sumOf(groups, 'actual_price'), express_price: sumOf(groups, 'express_price') }))
})

// Only packages that are open now are listed. The price shown is the sum of the least amounts,
// 6000 + 8000 = 14000, which is the least one can spend on the package.
homeOffers.set('combination_package', c =>
  state(c, packages)
    .filter(
      ({ opening_start_time, opening_end_time }) => opening_start_time < Date.now() && Date.now() < opening_end_time,
    )
    .map(({ id, name, cover, groups }) => ({
      id,
      name,
      cover,
      cost_price: groups.reduce((sum, { least }) => sum + least, 0),
      is_combination_package: 1,
    })),
)

/** As it can be ordered: in its time, and enough of each group. */
function orderedLines(c: Call, form: Sent<PackageRequest>) {
  const { groups, opening_start_time, opening_end_time } = packageNamed(c, form.package_id)
  // The time comes first, so that outside of it nobody is told about stock or amounts.
  if (Date.now() < opening_start_time) throw new Refusal('活动未开始')
  if (Date.now() > opening_end_time) throw new Refusal('活动已结束')
  const lines = chosenOf(c, groups, form.goods)
  if (shortGroups(groups, lines).length) throw new Refusal('还没有满足最低选购金额')
  return lines
}

packageSubject.post('/api/agency/order/combination/packages', async c => {
  const form = await body<PackageRequest>(c)
  // Trouble with the address is a regular answer, not a refusal, and it comes before create, so
  // nothing has been ordered by then.
  const verify_address_msg = troubleWith(addressOf(c, form))
  if (verify_address_msg) return c.json(ok<OrderOrAddress>({ is_verify_address: 1, verify_address_msg }))
  return c.json(ok<OrderOrAddress>(create(c, form, () => ({ lines: orderedLines(c, form) }))))
})

// First orders

packageSubject.get('/api/coupon/goods/detail', c => {
  // The first model is the one suggested, so these goods need at least one.
  const { id, type, main_image, default_sku, goods_models, intro } = findGoods(c, FIRST_ORDER.goods_id)
  return c.json(
    ok<FirstOrderOffer>({
      id,
      type: type!,
      goods_sku_id: default_sku.id,
      goods_model_id: goods_models[0]!.id,
      is_first_order_discount_goods: true,
      goods_models,
      cover: main_image,
      text: `<p><img src="${main_image}" alt="" width="688" height="688"></p><h2>首单三瓶，每瓶9.9元</h2><p>${intro}。草莓、可可、抹茶，三瓶随意搭。</p><ul><li>只限第一次下单</li><li>每人一份，一份三瓶</li></ul><p>一瓶二百二十千卡，代替早餐或晚餐中的一餐，另外两餐好好吃饭。</p>`,
    }),
  )
})

homeOffers.set('first_order_goods', c => {
  // Without a visitor isFirst isn't asked, and the offer is shown.
  if (visitor(c) && !isFirst(c)) return []
  const { id, name, main_image, type } = findGoods(c, FIRST_ORDER.goods_id)
  const price = { cost_price: FIRST_ORDER.price, is_first_order_discount_goods: 1 }
  return [{ id, name: `首单特惠 ${name}`, cover: main_image, type, ...price }]
})

// Gift bags

const BAGS: Record<number, { name: string; express_price: number; items: Omit<Offer, 'id'>[] } | undefined> = {
  1: {
    name: '新手减脂礼盒',
    express_price: 600,
    items: [
      { goods_id: 46, price: 4900 },
      { goods_id: 45, price: 3900 },
      { goods_id: 5, price: 2990 },
    ],
  },
}

function bagTerms(c: Call, { comb_id, num }: Sent<GiftBagRequest>) {
  const bag = BAGS[Number(comb_id)]
  if (!bag) throw new Refusal('没有找到这个礼盒')
  // A missing num, 0 or what isn't a number counts as one bag. A negative number is kept and has
  // to pass the lower limit of 1.
  const count = whole(Number(num) || 1, 1, Infinity, '请选择商品数量')
  const lines = bag.items.map(({ goods_id, price }): Line => {
    const goods = findGoods(c, goods_id)
    // Bags leave nothing to choose: the first SKU is taken, and its values stand where a model's
    // name would, with model 0.
    const sku = goods.sku[0]!
    const goods_model_name = sku.value_name_array.join(' ')
    return { goods, goods_name: goods.name, sku, num: count, goods_model_id: 0, goods_model_name, price }
  })
  // Each line holds as many pieces as there are bags, so two bags need two of each of the goods,
  // and one that is short refuses the whole.
  const terms: Terms = { lines: inStock(lines), express_price: bag.express_price, takesPoints: true }
  return { bag, count, terms }
}

packageSubject.post('/api/goods_joint/order/pre', async c => {
  const form = await body<GiftBagRequest>(c)
  // quote gives back what the function returns, so the bag and the count come out together with
  // the prices. The form handed to it gets the same default of one bag that bagTerms uses.
  const { bag, count, priced } = quote(c, { ...form, num: form.num || 1 }, () => {
    const { terms, ...more } = bagTerms(c, form)
    return { ...more, priced: price(c, form, terms) }
  })
  const { lines, groups, isFetched } = priced
  const comb_total_price = sumOf(groups, 'goods_price')
  // The app sees the bag as one article with its contents inside. Its stock is the smallest among
  // the contents: with 9, 4 and 7 pieces, 4 bags can be made.
  const list: GiftBagGroup[] = groups.map(({ provider_template_id }) => ({
    provider_name: sellerName(provider_template_id),
    provider_template_id,
    goods_list: [
      {
        goods_id: Number(form.comb_id),
        goods_name: bag.name,
        goods_cover: COVER,
        comb_num: count,
        num: count,
        stock: Math.min(...lines.map(({ sku }) => sku.stock)),
        total_actual_price: comb_total_price,
        items: lines.map(({ goods, sku, num, price, goods_model_name }) => ({
          goods_name: goods.name,
          goods_sku_name: goods_model_name,
          total_actual_price: price,
          num,
          image: sku.image,
        })),
      },
    ],
  }))
  // The list and the order's figures share one answer. ok is spread last, so its value stays where
  // both have the same key.
  return c.json({
    ...okList(list),
    ...ok<GiftBagOrder>({
      comb_total_price,
      user_express_price: sumOf(groups, 'express_price'),
      ...(isFetched && { group_booking: { express_type: 1 } }),
      ...pointsOffer(priced),
    }),
  })
})

packageSubject.post('/api/goods_joint/order', async c => {
  const form = await body<GiftBagRequest>(c)
  // The terms are worked out anew from the form, so the stock is checked again and nothing is
  // taken over from the preview.
  return c.json(ok(create(c, form, () => bagTerms(c, form).terms)))
})

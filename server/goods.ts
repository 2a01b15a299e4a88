import type { Goods, GoodsCard, GoodsProperty, Sku } from '../src/api/goods'
import { okList, paged, state, subject } from './frame'
import { picture, type Ground } from './pictureAddress'
import { part } from './world'

/** Properties with the names of their values. Ids are unique among all goods. */
const properties = (goods: number, names: Record<string, string[]>): GoodsProperty[] =>
  Object.entries(names).map(([sku_property_name, values], place) => {
    const sku_property_id = goods * 10 + place + 1
    return {
      sku_property_id,
      sku_property_name,
      sku_property_value: values.map((sku_property_value_name, place) => ({
        sku_property_value_id: sku_property_id * 10 + place + 1,
        sku_property_id,
        sku_property_value_name,
      })),
    }
  })

/** Every combination of one value a property. */
const combinations = (property: GoodsProperty[]) =>
  property.reduce<GoodsProperty['sku_property_value'][]>(
    (all, { sku_property_value }) => all.flatMap(chosen => sku_property_value.map(value => [...chosen, value])),
    [[]],
  )

interface Offer extends Partial<Goods> {
  /** The names of the properties, each with those of its values. */
  choices?: Record<string, string[]>
  /** The pieces of each combination; the last number holds for all further ones. */
  stocks?: number[]
  grams?: number
}

function offer(
  id: number,
  name: string,
  intro: string,
  yuan: number,
  sold: number,
  emoji: string,
  ground: Ground,
  { choices = {}, stocks = [200], grams = 500, ...more }: Offer = {},
): Goods {
  const price = Math.round(yuan * 100)
  const main_image = picture(emoji, ground, [688, 688])
  const property = properties(id, choices)
  const sku = combinations(property).map((values, place): Sku => {
    const stock = stocks[place] ?? stocks.at(-1)!
    return {
      id: id * 100 + place + 1,
      goods_id: id,
      value_id_array: values.map(value => value.sku_property_value_id),
      value_name_array: values.map(value => value.sku_property_value_name),
      stock,
      real_stock: stock,
      sale_price: price,
      cost_price: price,
      market_price: Math.round(yuan * 120),
      weight: grams,
      is_default: place ? 0 : 1,
      image: main_image,
      type: 0,
    }
  })
  return {
    id,
    name,
    intro,
    main_image,
    cover: [{ path: main_image }, { path: picture(emoji, 'white', [750, 750]) }],
    desc: `<p>${intro}</p>`,
    type: 2,
    source: 2,
    sale_price: price,
    cost_price: price,
    market_price: Math.round(yuan * 120),
    goods_sale_num: sold,
    is_sku: property.length ? 1 : 0,
    property,
    sku,
    default_sku: sku[0]!,
    goods_models: [],
    minimum_purchase: 1,
    is_over: false,
    can_buy_num: -1,
    ...more,
  }
}

export const storedGoods = part('goods', () => [
  offer(1, '智能体脂秤 八电极款', '八个电极，分段看体脂', 199, 12834, 'body-fat-scale', 'sky', {
    is_preferential: 1,
    grams: 2100,
    goods_models: [
      { id: 11, name: '家庭款' },
      { id: 12, name: '旅行款' },
    ],
  }),
  offer(2, '全麦欧包 0蔗糖 500g', '全麦粉占一半，越嚼越香', 29.9, 8231, 'bread', 'sand', {
    choices: { 口味: ['原味', '核桃', '蔓越莓'], 数量: ['1袋', '3袋'] },
    stocks: [120, 60, 0, 18, 35],
  }),
  offer(3, '冷榨果蔬汁 6瓶装', '不加糖，不加水', 59, 3120, 'cup-with-straw', 'rose', { grams: 1800 }),
  offer(4, '高蛋白鸡胸肉 原味10袋', '一袋二十四克蛋白质', 69.9, 15600, 'poultry-leg', 'peach', {
    is_preferential: 1,
    grams: 1000,
  }),
  offer(5, '即食燕麦片 无糖 1kg', '热水一冲，三分钟早餐', 36.5, 6402, 'bowl-with-spoon', 'lemon', { grams: 1000 }),
  offer(6, '牛油果 6个装 顺丰冷链', '到家放两天，软了就吃', 45, 2210, 'avocado', 'mint', { stocks: [5], grams: 900 }),
  offer(7, '瑜伽垫 加宽防滑', '八毫米厚，膝盖不疼', 88, 1873, 'person-in-lotus-position', 'lilac', {
    integral_deduction: 300,
    choices: { 颜色: ['雾紫', '松绿', '石墨'] },
    stocks: [40, 0, 12],
    grams: 1200,
  }),
  offer(8, '进口蓝莓干 独立小包', '原产地直发，一天一小包', 39.9, 960, 'blueberries', 'lilac', { type: 3 }),
  offer(9, '无糖酸奶 12杯', '只有生牛乳和菌种', 54, 4388, 'glass-of-milk', 'mist', { grams: 1600 }),
  offer(10, '每日坚果 30包', '六种坚果，一天一把', 79, 7750, 'peanuts', 'sand', { grams: 750 }),
  offer(11, '保温水杯 带刻度 800ml', '喝了多少，一眼看见', 49, 1402, 'teacup-without-handle', 'mint', {
    choices: { 颜色: ['薄荷', '奶白'] },
    grams: 380,
  }),
  offer(12, '跳绳 计数款', '轴承顺滑，自动计数', 32, 2666, 'running-shoe', 'sky', { grams: 250 }),
])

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

export const goods = subject()

goods.get('/api/shop/goodses', c => {
  const ids = c.req.query('ids')?.split(',').map(Number)
  // The shop's second tab shows what the first doesn't.
  const isSecondTab = c.req.query('type') === '2'
  const list = state(c, storedGoods).filter(({ id }) =>
    ids ? ids.includes(id) : c.req.query('flag') !== 'index' || id > 8 === isSecondTab,
  )
  return c.json(okList(paged(c, list.map(goodsCard), 8)))
})

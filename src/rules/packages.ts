import type { CombinationPackage, FirstOrderOffer, GoodsGroup, GroupGoods } from '@/api/packages'

/** How many of each goods and model were chosen from some groups. */
export type Numbers = Record<string, number>

const WITHOUT_MODEL = 0

export const numberKey = ({ id }: Pick<GroupGoods, 'id'>, model_id = WITHOUT_MODEL) => `${id} ${model_id}`

/** Goods without models count as one. */
const modelsOf = ({ goods_models }: GroupGoods) =>
  goods_models?.length ? goods_models.map(({ id }) => id) : [WITHOUT_MODEL]

/** Everything begins with its least number. */
export const firstNumbers = (groups: GoodsGroup[]): Numbers =>
  Object.fromEntries(
    groups
      .flatMap(({ item }) => item)
      .flatMap(goods => modelsOf(goods).map(model => [numberKey(goods, model), goods.min_num ?? 0])),
  )

export const numberOf = (goods: GroupGoods, numbers: Numbers) =>
  modelsOf(goods).reduce((sum, model) => sum + (numbers[numberKey(goods, model)] ?? 0), 0)

export const leastOf = ({ min_buy_price, subtotal_price }: GoodsGroup) => min_buy_price ?? subtotal_price ?? 0

export const amountOf = ({ item }: GoodsGroup, numbers: Numbers) =>
  item.reduce((sum, goods) => sum + numberOf(goods, numbers) * (goods.sale_price ?? 0), 0)

/** What a group lacks to its least amount. */
export const shortfall = (group: GoodsGroup, numbers: Numbers) => Math.max(0, leastOf(group) - amountOf(group, numbers))

/** What was chosen, as its buyer reads it. */
export const chosenGoods = (groups: GoodsGroup[], numbers: Numbers) =>
  groups.flatMap(({ item }) => item).map(goods => ({ goods_name: goods.goods_name, num: numberOf(goods, numbers) }))

/** What was chosen, as an order names it: first the goods with models, then those without. */
export function chosenLines(groups: GoodsGroup[], numbers: Numbers) {
  const lines = groups
    .flatMap(({ item }) => item)
    .flatMap(goods =>
      modelsOf(goods).map(model_id => ({
        item_id: goods.id,
        model_id,
        num: numbers[numberKey(goods, model_id)] ?? 0,
      })),
    )
    .filter(({ num }) => num > 0)
  return [...lines.filter(({ model_id }) => model_id), ...lines.filter(({ model_id }) => !model_id)]
}

/** Whether a package can be bought now, or why not. */
export function saleState(offer: Pick<CombinationPackage, 'opening_start_time' | 'opening_end_time'>, now: number) {
  if (now < offer.opening_start_time) return '活动未开始'
  return now > offer.opening_end_time ? '活动已结束' : ''
}

/** So many pieces make a first order's pack. */
export const PACK = 3

/** What a first order's pack begins with: all its pieces of the first model. */
export const firstPackOf = ({ id, text: _text, cover: _cover, goods_models, ...goods }: FirstOrderOffer) => ({
  ...goods,
  goods_id: id,
  num: PACK,
  ismain: true,
  goods_models: goods_models.map((model, place) => ({
    ...model,
    num: place ? 0 : PACK,
    max_num: place ? 0 : PACK,
  })),
})

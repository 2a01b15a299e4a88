/*
 * Puts the open teams on a desk of the simulator with two actions: a friend joins, or the team's
 * time is up. A friend goes the way of a shopper: his order is added and then moved to PAID, and
 * it is that move which makes groupBuying list him as a member and see whether the team is full.
 */
import { AUTHORS } from './content/authors'
import { desk } from './desks'
import { Refusal, state } from './frame'
import { atRate, changeStock, findGoods } from './goods'
import { canJoin, isOpen, offerOf, seatIn, teams } from './groupBuying'
import { addOrder, moveOrder, PAID } from './orders'
import { goodsOf } from './orderConfirm'

// The others who buy together, as the panel beside the phone plays them.

desk('groupBuying', {
  title: '拼团',
  jobs: c =>
    state(c, teams)
      .filter(isOpen)
      .map(team => ({
        id: team.id,
        name: findGoods(c, offerOf(team).goods_id).name,
        state: `${offerOf(team).num}人团，还差${offerOf(team).num - team.members.length}人`,
        actions: [
          ['好友参团', 'join'],
          ['时间到', 'end'],
        ],
      })),
  act(c, id, action) {
    const team = state(c, teams).find(one => one.id === id)
    if (!team || !isOpen(team)) throw new Refusal('这个团已经结束')
    // An end at the present already counts as past, so the team has failed from this moment.
    if (action === 'end') return void (team.ends_at = Date.now())
    if (action !== 'join') return
    // Takes the first author whose verdict is 0, which passes over members and those whose order
    // for this team still waits.
    const friend = AUTHORS.find(({ id }) => canJoin(c, team, id))
    if (!friend) throw new Refusal('没有可以参团的好友了')
    const offer = offerOf(team)
    const goods = findGoods(c, offer.goods_id)
    const sku = goods.default_sku
    const line = { goods, goods_name: goods.name, sku, num: 1, goods_model_id: 0, price: atRate(sku, offer.rate) }
    changeStock(goods, sku.id, -1)
    const order = addOrder(c, {
      user_id: friend.id,
      goods: goodsOf([{ ...line, goods_model_name: sku.value_name_array.join(' ') }]),
      ...seatIn(team),
    })
    moveOrder(c, order, PAID, { pay_method: 0, pay_time: Date.now() })
  },
})

import type { CanDo, Decision, Supply, SupplyDetail, SupplyLine } from '../src/api/supplies'
import { incomeOf } from './benefits'
import { DAY, minuteOf, nextId, ok, okList, pagedRows, Refusal, state, subject, user, type Call } from './frame'
import { changeStock, storedGoods } from './goods'
import { balanceOf, KINDS, move, nameOf } from './ledger'
import {
  AT_POINT,
  bought,
  CANCELLED,
  CLOSED,
  currentOrders,
  DONE,
  EXAMINED,
  isOver,
  PAID,
  RETURNED,
  REVIEWED,
  SENT,
  shownOrder,
  TO_POINT,
  UNPAID,
  whenOrderMoves,
  whenTimePasses,
  type OrderLine,
  type StoredOrder,
} from './orders'
import { seededOrders } from './content/orderSeeds'
import { promotedOrders } from './promotedOrders'
import { people, peopleAbove, RESELLER, type Person } from './people'
import { tell } from './shopMessages'
import { moveStock, stockOf } from './stock'
import { part } from './world'

// What somebody buys is served by the reseller who brought him, out of that one's stock, if he has it and wants to.

const WAITING = 0
const SUPPLIED = 1
const LAPSED = 2

interface StoredSupply {
  id: number
  order_id: number
  /** Who may serve it now. */
  supplier_id: number
  status: number
  /** Since when it has waited for him. */
  created_at: number
  /** What its supplier got for it and still has: of what the buyer gives back he keeps nothing. */
  gain?: number
  /** What he should have given back of it, but had spent. */
  owes?: number
  /** When its order came to nothing. */
  closed_at?: number
}

/** The next reseller above somebody. */
const supplierAbove = (all: Person[], person: Person) =>
  peopleAbove(all, person).find(({ level_id }) => level_id >= RESELLER)

const supplies = part('supplies', (began): StoredSupply[] => {
  const all = people.seed(began)
  return seededOrders(began)
    .filter(({ type, status, pay_time }) => !type && pay_time && status === PAID)
    .flatMap(({ id: order_id, user_id, created_at }) => {
      const supplier = supplierAbove(
        all,
        all.find(({ id }) => id === user_id)!,
      )
      return supplier ? [{ order_id, supplier_id: supplier.id, status: WAITING, created_at }] : []
    })
    .map((supply, place) => ({ id: place + 1, ...supply }))
})

const orderOf = (c: Call, { order_id }: StoredSupply) => currentOrders(c).find(({ id }) => id === order_id)!

/** What the supplier gets: what was paid for the goods, less the share of the one who brought the buyer. */
const gainOf = (order: StoredOrder) =>
  Math.max(0, order.actual_price - order.express_price - order.tax_price - incomeOf(order))

type Pieces = Pick<OrderLine, 'goods_id' | 'goods_sku_id' | 'num'>[]

/** The buyer's pieces came off the shelf: those that the supplier gives for them lie there from then on. */
function exchange(c: Call, { supplier_id: user_id }: StoredSupply, pieces: Pieces, way: 1 | -1) {
  for (const { goods_id, goods_sku_id, num } of pieces) {
    moveStock(c, { user_id, goods_id, goods_sku_id, num: -way * num })
    const goods = state(c, storedGoods).find(({ id }) => id === goods_id)
    if (goods && goods.type !== 1) changeStock(goods, goods_sku_id, way * num)
  }
}

/** Takes what a supplier owes, as far as he has it. */
function settle(c: Call, supply: StoredSupply) {
  const { supplier_id, owes = 0 } = supply
  const returned = Math.min(owes, balanceOf(c, supplier_id, 'balance'))
  move(c, supplier_id, 'balance', -returned, `${KINDS.income}退回`, orderOf(c, supply))
  supply.owes = owes - returned
}

/** The supplier has some pieces again, and of what he got he keeps `kept`. */
function takeBackFrom(c: Call, supply: StoredSupply, pieces: Pieces, kept: number) {
  exchange(c, supply, pieces, -1)
  const { gain = 0, owes = 0 } = supply
  Object.assign(supply, { gain: kept, owes: owes + gain - kept })
  settle(c, supply)
}

/** The buyer has given some pieces back, and their money has been returned to him. */
export function returnSupplied(c: Call, order: StoredOrder, pieces: Pieces) {
  const supply = state(c, supplies).find(({ order_id, status }) => order_id === order.id && status === SUPPLIED)
  if (!supply) return
  const paid = order.actual_price - order.express_price
  const kept = Math.round((gainOf({ ...order, refunded: 0 }) * (paid - (order.refunded ?? 0))) / (paid || 1))
  takeBackFrom(c, supply, pieces, kept)
}

const PATIENCE = 7 * DAY

const isOverdue = ({ created_at }: StoredSupply) => Date.now() - created_at > PATIENCE

/** Puts an order before the next reseller above somebody; where there is none, the house serves it. */
function offer(c: Call, order: StoredOrder, below: number, created_at = Date.now()) {
  const everybody = state(c, people)
  const person = everybody.find(({ id }) => id === below)
  const supplier = person && supplierAbove(everybody, person)
  if (!supplier) return
  const all = state(c, supplies)
  const supply = { id: nextId(all), order_id: order.id, supplier_id: supplier.id, status: WAITING, created_at }
  all.push(supply)
  if (!isOverdue(supply)) tellOf(c, order, supply)
}

function tellOf(c: Call, order: StoredOrder, { supplier_id, created_at }: StoredSupply) {
  const until = minuteOf(created_at + PATIENCE)
  tell(
    c,
    supplier_id,
    '客户的订单等您供货',
    `${nameOf({ goods: bought(order) })}，请在${until}前打开“我的”里的“分销订单”，在“分销订单”一栏确认供货`,
  )
}

whenOrderMoves('supplies', (c, order, from) => {
  if (order.type) return
  // What a code has paid for brings nobody anything, nor what was ordered before anybody had brought its buyer.
  if (order.status === PAID && gainOf(order) && order.promoter_id !== 0) offer(c, order, order.user_id)
  if (!isOver(order) && order.status !== RETURNED) return
  for (const supply of state(c, supplies).filter(({ order_id }) => order_id === order.id)) {
    // What had been sent came back piece by piece before.
    if (supply.status === SUPPLIED && from === PAID) takeBackFrom(c, supply, bought(order), 0)
    Object.assign(supply, { status: LAPSED, closed_at: Date.now() })
  }
})

// Who doesn't decide in time leaves it to the next above, who has as long.
whenTimePasses('supplies', (c, all) => {
  for (const supply of state(c, supplies)) {
    if (supply.status !== WAITING || !isOverdue(supply)) continue
    supply.status = LAPSED
    const order = all.find(({ id }) => id === supply.order_id)
    // What the buyer has given back is between him and the house.
    if (order && !order.refunded) offer(c, order, supply.supplier_id, supply.created_at + PATIENCE)
  }
})

function ownSupplies(c: Call) {
  const { id } = user(c)
  currentOrders(c)
  return state(c, supplies).filter(({ supplier_id }) => supplier_id === id)
}

/** The lines of its order for which there is too little in the supplier's stock. */
function lackedIn(c: Call, supply: StoredSupply) {
  const lines = bought(orderOf(c, supply))
  // Several lines may take of the same stock.
  const wanted = (sku: number) => lines.reduce((sum, line) => sum + (line.goods_sku_id === sku ? line.num : 0), 0)
  return lines.filter(({ goods_sku_id: sku }) => stockOf(c, supply.supplier_id, sku) < wanted(sku))
}

/** What one's customers wait for and one doesn't have. */
export const awaited = (c: Call) => {
  const lines = ownSupplies(c).flatMap(supply => (canDo(c, supply).need_replenish ? lackedIn(c, supply) : []))
  return [...new Map(lines.map(line => [line.goods_sku_id, line])).values()]
}

function canDo(c: Call, supply: StoredSupply): CanDo {
  if (supply.status !== WAITING) return {}
  const order = orderOf(c, supply)
  // What the buyer gives back, or may, is between him and the house.
  if (order.is_aftersales || order.refunded) return {}
  const all = state(c, people)
  const [supplier, buyer] = [supply.supplier_id, order.user_id].map(id => all.find(one => one.id === id)!)
  // Nobody serves somebody who stands above him.
  const need_up = supplier!.level_id < buyer!.level_id
  const lacks = lackedIn(c, supply).length > 0
  const hasAbove = Boolean(supplierAbove(all, supplier!))
  return {
    can_profit: !need_up && !lacks,
    can_waive: hasAbove,
    need_replenish: !need_up && lacks,
    can_unup: !hasAbove && (need_up || lacks),
    need_up,
  }
}

/** The lines of its order. Each flavour is goods of its own there, so that just what is lacking can be restocked. */
function shownLines(c: Call, supply: StoredSupply) {
  const lines = bought(orderOf(c, supply))
  return lines.map(
    ({ id, goods_sku_id, goods_name, goods_cover, goods_model_name, sale_price, num }, place): SupplyLine => {
      // Of what several lines take, the first ones have their share.
      const taken = lines
        .slice(0, place)
        .reduce((sum, line) => sum + (line.goods_sku_id === goods_sku_id ? line.num : 0), 0)
      const now_stock_num = Math.max(0, stockOf(c, supply.supplier_id, goods_sku_id) - taken)
      return {
        id,
        goods_id: goods_sku_id,
        // As the shelf names it.
        goods_name: [goods_name, goods_model_name].filter(Boolean).join(' '),
        goods_cover,
        goods_model_name: '',
        sale_price,
        num,
        now_stock_num,
      }
    },
  )
}

function shownSupply(c: Call, supply: StoredSupply): Supply {
  const order = orderOf(c, supply)
  const buyer = state(c, people).find(({ id }) => id === order.user_id)
  return {
    id: supply.id,
    status: supply.status,
    user: buyer && { username: buyer.username },
    can_do: canDo(c, supply),
    order: {
      order_sn: order.order_sn,
      // With a group its lines have the price that held in the end.
      goods_price: order.group_booking_price ?? order.goods_price,
      goods: shownLines(c, supply),
    },
  }
}

export const supplySubject = subject()

supplySubject.get('/api/agency/distributor/orders', c => {
  const { status } = c.req.query()
  const list = ownSupplies(c)
    .filter(supply => status === undefined || supply.status === Number(status))
    .sort((one, other) => other.created_at - one.created_at)
  return c.json(okList(pagedRows(c, list, supply => shownSupply(c, supply))))
})

const ownSupply = (c: Call) => {
  const found = ownSupplies(c).find(({ id }) => id === Number(c.req.param('id')))
  if (!found) throw new Refusal('没有找到这条记录')
  return found
}

supplySubject.get('/api/agency/distributor/orders/:id', c => {
  const supply = ownSupply(c)
  const order = orderOf(c, supply)
  const { order: shown, ...detail } = shownSupply(c, supply)
  const { express_price, actual_price, out_trade_no, pay_time, created_at, deliver_time, express_time } = order
  return c.json(
    ok<SupplyDetail>({
      detail,
      order: {
        ...shown,
        express_price,
        actual_price,
        out_trade_no,
        pay_time,
        created_at,
        deliver_time,
        confirm_time: express_time,
        ...(isOver(order) && { cancel_time: supply.closed_at, repeal_reason: order.fail_reason }),
      },
    }),
  )
})

const FLAGS: Record<Decision, keyof CanDo> = { profit: 'can_profit', waive: 'can_waive', unup: 'can_unup' }

supplySubject.post('/api/agency/supplier/:id/:decision', c => {
  const supply = ownSupply(c)
  const decision = c.req.param('decision') as Decision
  if (!canDo(c, supply)[FLAGS[decision]]) throw new Refusal('订单状态已变化，请刷新后再试')
  if (decision === 'unup') supply.status = LAPSED
  if (decision === 'waive') {
    const all = state(c, people)
    // Whoever gets it has as long to decide as the one before.
    Object.assign(supply, { supplier_id: supplierAbove(all, user(c))!.id, created_at: Date.now() })
    tellOf(c, orderOf(c, supply), supply)
  }
  if (decision === 'profit') {
    const order = orderOf(c, supply)
    exchange(c, supply, bought(order), 1)
    const gain = gainOf(order)
    move(c, supply.supplier_id, 'balance', gain, KINDS.income, order)
    Object.assign(supply, { status: SUPPLIED, gain })
    // What he had spent before it was due comes out of what he earns now.
    for (const earlier of ownSupplies(c)) if (earlier.owes) settle(c, earlier)
  }
  return c.json(ok())
})

/** Resellers read six states. */
const RETAIL: Record<number, number | undefined> = {
  [EXAMINED]: UNPAID,
  [TO_POINT]: SENT,
  [AT_POINT]: SENT,
  [REVIEWED]: DONE,
  [RETURNED]: CLOSED,
  [CANCELLED]: CLOSED,
}
const IN_AFTER_SALE = 4

/** What those have bought in the shop whom one has brought. */
supplySubject.get('/api/agency/orders', c => {
  const { status } = c.req.query()
  const list = promotedOrders(c)
    .map(order => ({ ...order, status: RETAIL[order.status] ?? order.status }))
    .filter(order => status === undefined || order.status === Number(status))
  return c.json(
    okList(
      pagedRows(c, list, order => {
        const shown = shownOrder(c, order)
        return { ...shown, type: 1, status: order.is_aftersales ? IN_AFTER_SALE : shown.status }
      }),
    ),
  )
})

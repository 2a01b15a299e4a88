import { mine, ok, state, subject } from './frame'
import { part } from './world'

interface CartLine {
  user_id: number
  goods_id: number
  num: number
}

const cartLines = part('cart', (): CartLine[] => [{ user_id: 10086, goods_id: 1, num: 2 }])

export const cart = subject()

cart.get('/api/shop/cart/num', c => {
  const lines = mine(c, state(c, cartLines))
  return c.json(ok({ shopcart_count: lines.reduce((sum, line) => sum + line.num, 0) }))
})

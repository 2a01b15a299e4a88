import { addToCart, type CartEntry } from '@/api/cart'
import type { Goods } from '@/api/goods'
import { alert } from '@/common/alert'
import type { Selection } from '@/rules/skus'
import { useStore } from '@/store'

/** It may lie in the cart though no answer came: then the cart's number says so. */
export async function putIntoCart(entry: CartEntry) {
  let count: number | undefined
  try {
    count = await addToCart(entry)
  } finally {
    useStore().setCartNum(count)
  }
}

/** Puts what was chosen into the cart, once however quickly one taps. `done` runs whatever the server says to it. */
export function useAddToCart(done: () => void) {
  let isAdding = false

  return async ({ id }: Pick<Goods, 'id'>, { num, skuId, modelId }: Selection) => {
    if (isAdding) return
    isAdding = true
    try {
      await putIntoCart({ goods_id: id, num, goods_sku_id: skuId, goods_model_id: modelId })
      alert.message('已加入购物车')
    } catch {
      // The server has said why.
    }
    isAdding = false
    done()
  }
}

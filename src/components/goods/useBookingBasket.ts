import { computed, ref } from 'vue'
import { changeBasket, getBasket, type BasketChange, type BasketLine } from '@/api/groupBookings'
import { ofPerson, useLoad } from '@/composables/useLoad'
import { useNumberSaver } from './useNumberSaver'

/** What the user has put down for a booking. The server keeps it; a guest has none. */
export function useBookingBasket(group_booking_id: string) {
  /** Each with the number that the server has. */
  const lines = ref<(BasketLine & { default_num: number })[]>([])
  const lineWith = (id: number) => lines.value.find(line => line.id === id)

  const saver = useNumberSaver(
    async (id, num) => {
      const { goods_id, goods_sku_id, goods_model_id, default_num } = lineWith(id)!
      const action = Number(num > default_num)
      await changeBasket({ group_booking_id, goods_id, goods_sku_id, goods_model_id, num, action })
      void reload()
    },
    (id, num) => {
      const line = lineWith(id)
      if (line) line.num = num
      // Without an answer the server may have the new number all the same.
      void reload()
    },
  )

  const { data, reload } = useLoad(
    ofPerson(async () => {
      const basket = await saver.read(() => getBasket(group_booking_id))
      lines.value = basket.list.map(line => ({ ...line, default_num: line.num }))
      for (const { id, num } of basket.list) saver.know(id, num)
      return basket
    }),
    { everyShow: true },
  )

  return {
    lines,
    total: computed(() => data.value?.data.total_deposit ?? 0),
    count: computed(() => lines.value.reduce((sum, { num = 0 }) => sum + num, 0)),
    flush: saver.flush,
    /** Some goods, in the number that is wanted of them from now on. */
    async put(wanted: Omit<BasketChange, 'group_booking_id' | 'action'>) {
      // Also without an answer it may have got there.
      await changeBasket({ group_booking_id, action: 1, ...wanted }, true).finally(reload)
    },
    setNumber(line: BasketLine, num: number) {
      line.num = num
      saver.change(line.id, num)
    },
  }
}

import type { AmountBatch } from '@/api/foods'
import { url } from '@/common/jumps'
import { packRecord } from '@/common/records'
import { backPage, liesBelow, type Channel } from '@/kit/pages'
import { globalData } from '@/store/globalData'

const DAY_PAGE = '/health/clock/gorecord'

/** Hands what was chosen to the page of its day. Where that lies below, it may hold more that isn't saved yet. */
export function handToDay(batch: AmountBatch, channel: Channel, event: 'changeDK' | 'submitYD') {
  if (!liesBelow(DAY_PAGE)) return url.toReplace(DAY_PAGE, { list: packRecord(batch) })
  // After a restart it doesn't listen any more, and finds the batch when it shows.
  if (!channel.emit(event, batch)) globalData.chosenBatch = batch
  void backPage()
}

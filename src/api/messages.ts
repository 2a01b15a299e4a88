import { call } from '@/common/call'
import type { PagedList } from '@/store/services'

/** One line of a ticker. */
export interface TickerMessage {
  id?: number
  text: string
}

const titles = (path: string) =>
  call<{ list: PagedList<{ id: number; title: string }> }>('GET', path, { page: 1 }).then(({ list }) =>
    list.data.map(({ id, title }) => ({ id, text: title })),
  )

/** The newest messages of a ticker's source: 1 what others just did, 2 the shop's messages, 3 the system's notices. */
export function getTickerMessages(source: unknown): Promise<TickerMessage[]> {
  if (source === 2) return titles('/api/shop/log/messages')
  if (source === 3) return titles('/api/system/notices')
  if (source !== 1) return Promise.resolve([])
  return call<{ list?: { context: string }[] }>('GET', '/api/query-message-swiper', { page: 1 }).then(({ list = [] }) =>
    list.map(({ context }) => ({ text: context })),
  )
}

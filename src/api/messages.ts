import { call } from '@/common/call'
import { noPage, type PagedList } from '@/store/services'

/** One line of a ticker. */
export interface TickerMessage {
  id?: number
  text: string
}

const titles = (path: string) =>
  call<{ list: PagedList<{ id: number; title: string }> }>('GET', path, { page: 1 }).then(({ list = noPage() }) =>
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

/** One entry of the message tab: a person, or one of the house's own services. */
export interface Conversation {
  /** 1 notices, 2 shop messages, 3 companion assistant, 6 business experience; any other is a person. */
  type: number
  /** The other one. */
  user_id: number
  username: string
  headimg: string
  /** The last one; missing where nothing was said yet. */
  new_chat_message?: {
    not_read_message_count: number
    /** As the row shows it. */
    send_at: string
    chat_message: string
  }
}

export interface Conversations {
  /** Services and coaches. */
  top_mixed_message_list: Conversation[]
  message_list: Conversation[]
}

export const getConversations = () =>
  call<{ data?: Partial<Conversations> }>('GET', '/api/chat/user/address/book').then(
    ({ data = {} }): Conversations => ({ top_mixed_message_list: [], message_list: [], ...data }),
  )

/** What has changed; an empty list stands for a service without anything new. */
export interface NewMessages {
  new_shop_message: Conversation | []
  new_companion_assistant_message: Conversation | []
  new_business_experience_message: Conversation | []
  new_coach_chat_message: Conversation[]
  new_address_book_message: Conversation[]
}

export const getNewMessages = () =>
  call<{ data?: Partial<NewMessages> }>('GET', '/api/chat/user/query-new-message').then(({ data = {} }) => data)

export const clearUnread = () => call('POST', '/api/chat/user/clear-not-read-message', {}, { isLoading: true })

/** What the shop tells somebody about his orders and camps. */
export interface ShopMessage {
  title: string
  content: string
  created_at: number
  order_id?: number
  /** 1: a tap leads to what it is about. */
  is_jump: number
  /** 1 an order, 2 a camp. */
  jump_type?: number
  jump_param?: { id: number }
}

export const getShopMessages = (page: number) =>
  call<{ list: PagedList<ShopMessage> }>('GET', '/api/messages', { page }).then(({ list = noPage() }) => list)

export interface SystemNotice {
  id: number
  title: string
  created_at: number
  is_read: number
}

export const getNotices = (page: number) =>
  call<{ list: PagedList<SystemNotice> }>('GET', '/api/system/notices', { page }).then(({ list = noPage() }) => list)

/** With its text as HTML. Who gets it has read it. */
export const getNotice = (id: string) =>
  call<{ data: SystemNotice & { content: string } }>('GET', `/api/system/notices/${id}`).then(({ data }) =>
    data?.title || data?.content ? data : undefined,
  )

/** What the companion assistant and the business experience say. */
export interface AssistantMessage {
  id: number
  /** 1 text, 2 picture, 5 film. */
  type: number
  text?: string
  img_path?: string
  video_path?: string
  /** In ms. */
  send_at: number
  from_user_headimg: string
  /** 1: a tap leads into the distributors' program. */
  is_jump?: number
  /** 1 a contract, 2 an invoice. */
  jump_type?: number
  jump_param?: { id: number }
  /** Set for what stands out. */
  is_scale_activity?: number
}

const HISTORIES = [
  '/api/query-companion-assistant-history-message',
  '/api/query-business-experience-history-message',
] as const

/** The newest, or those before the one with an id, newest first; none when there are no older ones. */
export const getHistory = (type: number, last_id?: number) =>
  call<{ list: AssistantMessage[] }>(
    'GET',
    HISTORIES[type === 1 ? 0 : 1],
    last_id === undefined ? {} : { last_id },
  ).then(({ list = [] }) => list)

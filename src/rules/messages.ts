import type { Conversation, Conversations, NewMessages } from '@/api/messages'

export const NOTICES = 1
export const SHOP = 2
export const COMPANION = 3
export const BUSINESS = 6

const unread = ({ new_chat_message }: Conversation) => new_chat_message?.not_read_message_count ?? 0

/** Where a conversation's count has changed, or where it is new, it moves to its place; others stay as they are. */
function moved(list: Conversation[], entry: Conversation, place: (list: Conversation[]) => number) {
  const known = list.find(({ user_id }) => user_id === entry.user_id)
  if (known && unread(known) === unread(entry)) return list
  const others = list.filter(one => one !== known)
  others.splice(place(others), 0, entry)
  return others
}

const behindCompanion = (list: Conversation[]) => list.findIndex(({ type }) => type === COMPANION) + 1

/** The lists of the message tab with what has changed since. */
export function withNews(
  { top_mixed_message_list, message_list }: Conversations,
  news: Partial<NewMessages>,
): Conversations {
  const services: Record<number, Conversation | [] | undefined> = {
    [SHOP]: news.new_shop_message,
    [COMPANION]: news.new_companion_assistant_message,
    [BUSINESS]: news.new_business_experience_message,
  }
  const top = top_mixed_message_list.map(entry => {
    const newer = services[entry.type]
    if (!newer || Array.isArray(newer)) return entry
    const { username, headimg, new_chat_message } = newer
    return { ...entry, username, headimg, new_chat_message }
  })
  return {
    top_mixed_message_list: (news.new_coach_chat_message ?? []).reduce(
      (list, entry) => moved(list, entry, behindCompanion),
      top,
    ),
    message_list: (news.new_address_book_message ?? []).reduceRight(
      (list, entry) => moved(list, entry, () => 0),
      message_list,
    ),
  }
}

/** Whether a message stands so long after the one before it that its time is told. */
export const isLater = (at: number, before?: number) => before === undefined || at - before > 60_000

/** Messages that came newest first, as they are read; those of one moment keep their order. */
export const oldestFirst = <Message extends { send_at: number }>(messages: Message[]) =>
  messages.toReversed().sort((one, other) => one.send_at - other.send_at)

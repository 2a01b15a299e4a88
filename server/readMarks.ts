import { HOUR, state, type Call } from './frame'
import type { Person } from './people'
import { part } from './world'

/** One message of the house to somebody, as the message tab tells it. */
export interface News {
  at: number
  text: string
  isRead: boolean
}

type Message = Omit<News, 'isRead'> & {
  /** Its name among its sender's messages. */
  key: string | number
}

const HALF_A_DAY = 12 * HOUR

/** What somebody has read of a sender; before the first time only half a day is unread. */
const readMarks = part('readMarks', began => ({
  first: began - HALF_A_DAY,
  keys: {} as Record<string, Message['key'][] | undefined>,
}))

/** A sender's messages, the newest first, and how all of them are read. */
export const newsOf = (sender: string, messages: (c: Call, person: Person) => Message[]) => ({
  of(c: Call, person: Person): News[] {
    const { first, keys } = state(c, readMarks)
    const read = keys[`${sender} ${person.id}`]
    const isOld = ({ at }: Message) => at <= Math.max(first, person.created_at)
    return messages(c, person).map(one => ({ ...one, isRead: read ? read.includes(one.key) : isOld(one) }))
  },
  read(c: Call, person: Person) {
    state(c, readMarks).keys[`${sender} ${person.id}`] = messages(c, person).map(({ key }) => key)
  },
})

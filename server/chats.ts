/*
 * Keeps the chat messages of everybody in one list, which starts with the example talks below.
 * Reading narrows that list, first to one person and then to two, and hands out the stored
 * messages themselves, so markHeard can mark them in place. say adds at the end, which keeps the
 * list in order of time.
 */
import { HOUR, nextId, state, type Call } from './frame'
import { CHEN, COACH, XIAOMAN, ZHOU, type Person } from './people'
import { part } from './world'

export interface ChatMessage {
  id: number
  from: number
  to: number
  text: string
  at: number
  isRead: boolean
  /** Names it before it has an id. */
  key?: string
}

/** Who said what so many hours ago; what stands behind "unread" the other one hasn't seen yet. */
type Talk = {
  between: [one: number, other: number]
  said: [hoursAgo: number, who: number, text: string][]
  /**
   * Counts from the end of said, so a talk has to list its oldest message first and end with what
   * one side has sent unanswered.
   */
  unread?: number
}

const [DEER, TOMATO, EVENING, MOTHER] = [10061, 10063, 10067, 10070]

const TALKS: Talk[] = [
  {
    between: [XIAOMAN, COACH],
    unread: 3,
    said: [
      [75, XIAOMAN, '林教练，今天比昨天重了半斤，是不是白饿了？'],
      [74.6, COACH, '没有白饿，也不用饿。昨天的火锅盐多，身体留了水，两三天就走了'],
      [74.5, COACH, '看一周的趋势：你这周是往下走的'],
      [74.2, XIAOMAN, '懂了，那我今天正常吃'],
      [27, XIAOMAN, '晚上总想吃零食怎么办呀'],
      [26.7, COACH, '先看看晚餐有没有蛋白质。没有的话，加一个鸡蛋或者一块豆腐，多半就不想了'],
      [26.5, XIAOMAN, '试试！'],
      [1.4, COACH, '早呀！昨天的晚餐记录我看了，蛋白质很够'],
      [1.35, COACH, '零食也没有记，是没吃吧？'],
      [1.2, COACH, '早餐拍得很好，中午记得先吃菜再吃饭'],
    ],
  },
  {
    between: [XIAOMAN, DEER],
    unread: 1,
    said: [
      [51, XIAOMAN, '鹿鹿，你那个鸡胸沙拉怎么做的？看着一点都不柴'],
      [50.8, DEER, '水开了关火，焖十五分钟，别一直煮'],
      [50.7, DEER, '酱汁用酸奶加一点黄芥末'],
      [0.8, DEER, '今天的沙拉是你教我的那一份，加了牛油果，好吃'],
    ],
  },
  {
    between: [XIAOMAN, TOMATO],
    said: [
      [122, TOMATO, '姐姐，你第一周掉了多少？'],
      [121, XIAOMAN, '两斤多，后面就慢了，慢才稳'],
    ],
  },
  {
    between: [COACH, EVENING],
    unread: 1,
    said: [
      [30, COACH, '这周腰围量了吗？体重没动的时候看它'],
      [5, EVENING, '量了，少了两厘米！原来真的在变'],
    ],
  },
  {
    between: [COACH, MOTHER],
    said: [
      [52, MOTHER, '孩子放假，三餐都乱了，周一重新开始行吗'],
      [51, COACH, '行，不过不用等周一，下一顿就可以'],
    ],
  },
  {
    between: [ZHOU, CHEN],
    said: [
      [29, ZHOU, '陈老师，方案第六天能喝咖啡吗？'],
      [28, CHEN, '可以，不加糖，上午喝'],
    ],
  },
]

/**
 * Ids are given only after the messages of all talks are sorted by time, so a higher id is a later
 * message; the 0 before is a placeholder. The message of 122 hours ago gets id 1. With 10 messages
 * and unread 3, places 0 to 6 are read, 7 to 9 are not.
 */
const chatMessages = part(
  'chatMessages',
  (began): ChatMessage[] =>
    TALKS.flatMap(({ between: [one, other], said, unread = 0 }) =>
      said.map(([hoursAgo, from, text], place) => ({
        id: 0,
        from,
        to: from === one ? other : one,
        text,
        at: began - hoursAgo * HOUR,
        isRead: place < said.length - unread,
      })),
    )
      .sort((one, other) => one.at - other.at)
      .map((message, place) => ({ ...message, id: place + 1 })),
  2,
)

/** A message that comes again under its key, since its answer was lost, is there already. */
export function say(c: Call, from: Person, to: Person, text: string, key = '') {
  const all = state(c, chatMessages)
  // The key counts only together with sender and receiver, so two people may happen to use the
  // same one. Messages without a key are added each time.
  if (key && all.some(one => one.from === from.id && one.to === to.id && one.key === key)) return
  all.push({ id: nextId(all), from: from.id, to: to.id, text, at: Date.now(), isRead: false, ...(key && { key }) })
}

/** What somebody has said and heard, in its order. */
export const heardBy = (c: Call, { id }: Person) =>
  state(c, chatMessages).filter(({ from, to }) => from === id || to === id)

/** What two have said to each other. */
export const between = (c: Call, one: Person, other: Person) =>
  heardBy(c, one).filter(({ from, to }) => from === other.id || to === other.id)

/**
 * Takes the reader first, so that the result fits into filter. What he sent himself is never
 * unread by him.
 */
export const isUnreadBy =
  ({ id }: Person) =>
  ({ to, isRead }: ChatMessage) =>
    to === id && !isRead

export function markHeard(messages: ChatMessage[], reader: Person) {
  for (const message of messages.filter(isUnreadBy(reader))) message.isRead = true
}

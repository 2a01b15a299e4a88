import type { ContentKind, Liked, LikedKind, Topic } from '../src/api/posts'
import { AUTHORS } from './content/authors'
import { isBlocked } from './blocks'
import {
  body,
  DAY,
  fingerprint,
  ids,
  mine,
  ok,
  okList,
  Refusal,
  replaceOrAdd,
  state,
  subject,
  user,
  visitor,
  whole,
  type Call,
} from './frame'
import { people } from './people'
import { storeOnce } from './storeOnce'
import { POST_TOPICS } from './content/postSeeds'
import { STORY_TOPICS } from './content/storySeeds'
import { part } from './world'

// What posts and stories have in common.

/** Somebody's like; those of people whom nobody knows are only counted. */
const likes = part('contentLikes', (): { user_id: number; kind: LikedKind; id: number }[] => [
  { user_id: 10086, kind: 'post', id: 1 },
  { user_id: 10086, kind: 'story', id: 1 },
])

export interface StoredContent {
  id: number
  user_id: number
  title: string
  created_at: number
  is_draft: boolean
  topics: number[]
  /** Likes of people who have no account here. */
  likes: number
  shares: number
}

type Counted = Pick<StoredContent, 'id' | 'likes' | 'shares'>

export function countsOf(c: Call, kind: LikedKind, { id, likes: others, shares }: Counted): Required<Liked> {
  const all = state(c, likes).filter(like => like.kind === kind && like.id === id)
  const is_my_like = Number(all.some(({ user_id }) => user_id === visitor(c)?.id))
  return { id, is_my_like, like_num: others + all.length, share_num: shares }
}

export function toggle(c: Call, kind: LikedKind, id: number) {
  const { id: user_id } = user(c)
  const all = state(c, likes)
  const place = all.findIndex(like => like.user_id === user_id && like.kind === kind && like.id === id)
  if (place < 0) all.push({ user_id, kind, id })
  else all.splice(place, 1)
}

export const likedContent = (c: Call) => mine(c, state(c, likes))

export function writerOf(c: Call, user_id: number) {
  const { username = '', headimg = '' } = state(c, people).find(({ id }) => id === user_id) ?? {}
  return { user_id, username, headimg, is_user: Number(visitor(c)?.id === user_id) }
}

export const labelsOf = (user_id: number) => AUTHORS.find(({ id }) => id === user_id)?.labels ?? []

/** In this order by a figure that takes long to work out: once for each. */
export const byMost = <Item>(items: Item[], figure: (item: Item) => number) =>
  items
    .map(item => ({ item, figure: figure(item) }))
    .sort((one, other) => other.figure - one.figure)
    .map(({ item }) => item)

const NEW_FOR = 14 * DAY

/** What somebody asks to see of all that was published, without what he has blocked. */
export function chosenContent<Content extends StoredContent>(c: Call, kind: ContentKind, all: Content[]) {
  const { title = '', scene, conversation_id = '', user_id } = c.req.query()
  const topics = conversation_id.split(',').filter(Boolean).map(Number)
  const writer = user_id === '0' ? user(c).id : Number(user_id)
  const found = all
    .filter(one => !one.is_draft && !isBlocked(c, kind, one))
    .filter(one => !writer || one.user_id === writer)
    .filter(one => one.title.includes(title.trim()))
    .filter(one => !topics.length || one.topics.some(topic => topics.includes(topic)))
    .sort((one, other) => other.created_at - one.created_at)
  if (scene !== '1') return found
  // What was loved long ago doesn't stay on top for ever.
  const heat = (one: Content) => countsOf(c, kind, one).like_num * (Date.now() - one.created_at < NEW_FOR ? 2 : 1)
  return byMost(found, heat)
}

/** Those that a form names and that there are. */
export const chosenTopics = (sent: unknown, kind: ContentKind) =>
  [...new Set(ids(sent))].filter(id => topicsOf(kind).some(topic => topic.id === id))

export function published<Content extends StoredContent>(all: Content[], id: unknown): Content {
  const found = all.find(one => one.id === Number(id) && !one.is_draft)
  if (!found) throw new Refusal('内容不存在或已删除')
  return found
}

/**
 * A draft takes the place of the earlier one. So does what is published, since forms begin with the draft, unless that is
 * known to be another one's.
 */
export async function keep<Content extends StoredContent>(
  c: Call,
  kind: ContentKind,
  all: Content[],
  content: Content,
  photosOf: (content: Content) => unknown[],
  isOther: (draft: Content) => boolean = () => false,
) {
  // With the same photos it is the same content, whose words he has corrected since; but not under what others liked.
  const correct = (stored: Content) => {
    const { like_num, share_num } = countsOf(c, kind, stored)
    if (like_num || share_num || fingerprint(photosOf(stored)) !== fingerprint(photosOf(content))) return false
    Object.assign(stored, content, { id: stored.id })
    return true
  }
  if (!content.is_draft) await storeOnce(c, all, () => content, correct)
  const draft = mine(c, all).find(({ is_draft }) => is_draft)
  if (content.is_draft) replaceOrAdd(all, { ...content, id: draft?.id ?? content.id }, 'id')
  else if (draft && !isOther(draft)) all.splice(all.indexOf(draft), 1)
}

export async function removeOwn<Content extends StoredContent>(c: Call, all: Content[]) {
  const id = Number((await body<{ id: number }>(c)).id)
  const own = mine(c, all).find(one => one.id === id)
  if (!own) throw new Refusal('只能删除自己的内容')
  all.splice(all.indexOf(own), 1)
  return c.json(ok())
}

/** Stories' topics have ids of their own. */
const STORY_IDS = 100

export const topicsOf = (kind: ContentKind): Topic[] =>
  (kind === 'post' ? POST_TOPICS : STORY_TOPICS).map((conversation_name, place) => ({
    id: place + 1 + (kind === 'post' ? 0 : STORY_IDS),
    conversation_name,
  }))

export const namesOf = (kind: ContentKind, ids: number[]) => topicsOf(kind).filter(({ id }) => ids.includes(id))

export const community = subject()

community.get('/api/circle/conversation/list', c =>
  c.json(okList(topicsOf(c.req.query('type') === '2' ? 'story' : 'post'))),
)

const reports = part('contentReports', (): { user_id: number; type: number; id: number; at: number }[] => [])

community.post('/api/customer-report', async c => {
  const { id: user_id } = user(c)
  const form = await body<{ id: number; type: number }>(c)
  const [id, type] = [whole(form.id, 1, Infinity, '参数有误'), whole(form.type, 1, 2, '参数有误')]
  state(c, reports).push({ user_id, type, id, at: Date.now() })
  return c.json(ok())
})

/*
 * Keeps the posts of the community and answers the calls that list, show, draft, store, like,
 * share and delete them. The posts lie in one part of the state, filled from seeds at first; the
 * handlers pick from it and bring posts into the form of the app through one shared function. A
 * post whose `entry` isn't 0 stands for an entry of the photo vote: its votes are merged into what
 * is shown, a like goes to the vote, and deleting the post removes the entry as well.
 */
import type { FeedItem, Post, PostDraft, PostForm } from '../src/api/posts'
import { articleCard, storedArticles } from './articles'
import {
  chosenContent,
  chosenTopics,
  countsOf,
  keep,
  namesOf,
  published,
  removeOwn,
  toggle,
  writerOf,
  type StoredContent,
} from './community'
import {
  body,
  flag,
  HOUR,
  mine,
  nextId,
  ok,
  okList,
  paged,
  pagedRows,
  Refusal,
  state,
  subject,
  text,
  user,
  type Call,
} from './frame'
import { XIAOMAN } from './people'
import { drawing } from './pictureAddress'
import { POST_SEEDS } from './content/postSeeds'
import { uploadedAddress, uploadIds } from './uploads'
import { removeEntry, toggleVote, voteStateOf, votesOf } from './votes'
import { part } from './world'

export interface StoredPost extends StoredContent {
  content: string
  /**
   * Seeded pictures are drawings and have `upload_id` 0. The path is kept beside the id, so that a
   * draft's pictures can be stored again from it.
   */
  image: { upload_id: number; path: string }[]
  /** The entry of the photo vote that it stands for; 0 none. */
  entry: number
}

/**
 * Ages are counted back from `began`, so the seeds keep their distance to it whenever that was.
 */
export const storedPosts = part('posts', (began): StoredPost[] => {
  // Seeds count their topics from 0, ids start at 1. Entries are numbered by their order among the
  // seeds: if only the first and the fourth are entries, the fourth gets 2. Moving one therefore
  // changes the numbers.
  const posts = POST_SEEDS.map(({ author, hoursAgo, pictures, isEntry, ...post }, place) => ({
    ...post,
    id: place + 1,
    user_id: author,
    created_at: began - hoursAgo * HOUR,
    is_draft: false,
    topics: post.topics.map(topic => topic + 1),
    image: pictures.map(path => ({ upload_id: 0, path })),
    entry: isEntry ? POST_SEEDS.slice(0, place + 1).filter(one => one.isEntry).length : 0,
  }))
  // The id is only filled in below. The topic is already an id here and isn't raised by one.
  const own = (hoursAgo: number, title: string, content: string, scene: string): StoredPost => ({
    id: 0,
    user_id: XIAOMAN,
    title,
    content,
    image: [{ upload_id: 0, path: drawing(scene) }],
    topics: [2],
    created_at: began - hoursAgo * HOUR,
    is_draft: false,
    likes: 12,
    shares: 0,
    entry: 0,
  })
  // Numbers both groups in one row. The seeds stand first and so keep the ids they had.
  return [
    ...posts,
    own(120, '第一个月，少了六斤', '没有节食，只是把晚饭提前到六点半。', 'post-first-month'),
    own(31, '今天的沙拉有点好看', '牛油果只放了四分之一。', 'post-salad'),
  ].map((post, place) => ({ ...post, id: place + 1 }))
})

/**
 * `votesOf` comes after `countsOf`, so where both give a field the vote wins. With `entry` 0 the
 * spread adds nothing. Topics aren't passed on; the page of a single post adds them itself.
 */
function shown(c: Call, post: StoredPost): Post {
  const { id, title, content, image, created_at, entry } = post
  return {
    ...writerOf(c, post.user_id),
    ...countsOf(c, 'post', post),
    ...(entry && votesOf(c, entry)),
    id,
    title,
    content,
    image,
    created_at,
    is_rir_activity: Number(entry > 0),
    rir_activity_id: entry,
  }
}

/**
 * A draft may have no picture yet, hence the empty string.
 */
const covers = ({ image }: StoredPost) => image[0]?.path ?? ''

/**
 * Takes its numbers from `shown`, so that the feed and the post's own page agree. Type 3 is an
 * entry of the vote, 2 another post; 1 is left for articles.
 */
function feedItem(c: Call, post: StoredPost): FeedItem {
  const { username, headimg, is_my_like, like_num, rir_activity_id } = shown(c, post)
  return {
    type: post.entry ? 3 : 2,
    title: post.title,
    cover: covers(post),
    username,
    headimg,
    is_my_like,
    like_num,
    circle_article_id: post.id,
    circle_article: { id: post.id, user_id: post.user_id },
    ...(post.entry && { rir_activity_id }),
  }
}

/** After so many posts stands an article. Even, or all of them would come to stand in one column and leave it short. */
const BETWEEN = 6

/**
 * The sixth post is followed by article 0, the twelfth by article 1. Each article comes once at
 * most; when they run out, the posts go on alone.
 */
function withArticles(c: Call, items: FeedItem[]): FeedItem[] {
  const articles = state(c, storedArticles)
  return items.flatMap((item, place) => {
    const article = (place + 1) % BETWEEN === 0 ? articles[(place + 1) / BETWEEN - 1] : undefined
    if (!article) return [item]
    const { id, title, cover = '', click_num } = articleCard(c, article)
    return [item, { type: 1, title, cover, click_num, article_id: id, is_my_like: 0, like_num: 0 }]
  })
}

export const postSubject = subject()

postSubject.get('/api/circle/article', c => {
  const items = chosenContent(c, 'post', state(c, storedPosts)).map(post => feedItem(c, post))
  // Articles are mixed in before paging, so they count towards a page. A search by title or topic
  // gets posts only.
  const isWhole = !c.req.query('title') && !c.req.query('conversation_id')
  return c.json({ ...okList(paged(c, isWhole ? withArticles(c, items) : items)), data: voteStateOf(c) })
})

postSubject.get('/api/circle/article/list', c => {
  // Without a usable `user_id`, 0 included, one's own posts are listed.
  const writer = Number(c.req.query('user_id')) || user(c).id
  const posts = chosenContent(c, 'post', state(c, storedPosts)).filter(({ user_id }) => user_id === writer)
  return c.json({
    ...okList(pagedRows(c, posts, post => shown(c, post))),
    data: voteStateOf(c),
  })
})

const RELATED = 6

postSubject.get('/api/circle/article/show', c => {
  const all = state(c, storedPosts)
  const post = published(all, c.req.query('id'))
  // Needs at least one topic in common, so a post without topics has no related ones. `one !==
  // post` compares objects, not ids, and works only while both come unchanged from `all`.
  const related = chosenContent(c, 'post', all)
    .filter(one => one !== post && !one.entry && one.topics.some(topic => post.topics.includes(topic)))
    .slice(0, RELATED)
  return c.json({
    ...okList(related.map(one => shown(c, one))),
    data: {
      ...shown(c, post),
      conversation: namesOf('post', post.topics),
      is_open_customer_report: 1,
      is_open_content_block: 1,
    },
  })
})

postSubject.get('/api/circle/article/draft', c => {
  const draft = mine(c, state(c, storedPosts)).find(({ is_draft }) => is_draft)
  // Having no draft is an ordinary answer, not a refusal.
  if (!draft) return c.json(ok({ is_draft: 0 }))
  const { id, title, content, image, topics } = draft
  return c.json(ok<PostDraft>({ is_draft: 1, id, title, content, image, conversation_ids: topics.map(id => ({ id })) }))
})

const MOST_PICTURES = 9

postSubject.post('/api/circle/article/store', async c => {
  const { id: user_id } = user(c)
  const form = await body<PostForm>(c)
  const all = state(c, storedPosts)
  // Read before `keep` is called with the new post, while the earlier draft is still at hand.
  const earlier = mine(c, all).find(({ is_draft }) => is_draft)?.image ?? []
  const title = text(form.title, 30).trim()
  const content = text(form.content, 300).trim()
  const image = uploadIds(form.image)
    .slice(0, MOST_PICTURES)
    .map(id => {
      // A picture sent back from the draft may no longer be found as an upload; then the draft's
      // own path serves. If neither has it, nothing is stored, not even a draft.
      const path = uploadedAddress(c, id, 'feedback_img') ?? earlier.find(({ upload_id }) => upload_id === id)?.path
      if (!path) throw new Refusal('图片已失效，请重新上传')
      return { upload_id: id, path }
    })
  const is_draft = flag(form.draft)
  // A draft may be incomplete. Title and content are trimmed before, so spaces alone count as
  // missing.
  if (!is_draft && !(title && content && image.length)) throw new Refusal('请填写标题、正文，并至少上传一张图片')
  const post: StoredPost = {
    id: nextId(all),
    user_id,
    title,
    content,
    image,
    topics: chosenTopics(form.conversation_id, 'post'),
    created_at: Date.now(),
    is_draft,
    likes: 0,
    shares: 0,
    entry: 0,
  }
  await keep(c, 'post', all, post, ({ image }) => image)
  return c.json(ok())
})

postSubject.post('/api/circle/article/like', async c => {
  const { id, entry } = published(state(c, storedPosts), (await body<{ id: number }>(c)).id)
  // What `shown` gives for an entry comes from the vote, so the like must go there too.
  if (entry) toggleVote(c, entry)
  else toggle(c, 'post', id)
  return c.json(ok())
})

postSubject.post('/api/circle/article/share', async c => {
  // Each call counts, also repeated ones by the same person.
  published(state(c, storedPosts), (await body<{ id: number }>(c)).id).shares++
  return c.json(ok())
})

postSubject.post('/api/circle/article/del', async c => {
  const { id } = await body<{ id: number }>(c)
  // Looked up before the removal, since afterwards the post can't tell its entry any more.
  const entry = state(c, storedPosts).find(post => post.id === Number(id))?.entry
  const answer = await removeOwn(c, state(c, storedPosts))
  // Comes after `removeOwn`: if that throws, the entry stays. Nothing is done for 0 or for a post
  // that wasn't found.
  if (entry) removeEntry(c, entry)
  return answer
})

/*
 * Answers the routes of the photo vote: its ranking, one entry in detail, who may join, and
 * releasing or editing an entry. Nothing here stores a ranking: `ranked` builds it anew from the
 * posts that carry an `entry` id, joined with the counts from `votesOf`. The reads, the ownership
 * checks and the writes search that result, and the writes then change the stored post that its
 * row came with. A release creates two records, the entry in the vote and the post that points to
 * it, so its checks have to come before either.
 */
import type { EntryForm, JoinPosition, RankingEntry, RankingInfo, VoteEntry } from '../src/api/votes'
import { AUTHORS } from './content/authors'
import { ageOf, profileOf } from './bodyProfile'
import { labelsOf, writerOf } from './community'
import {
  body,
  minuteOf,
  nextId,
  ok,
  paged,
  Refusal,
  state,
  subject,
  text,
  user,
  visitor,
  type Call,
  type Sent,
} from './frame'
import { ordersWith } from './orders'
import { people } from './people'
import { storedPosts, type StoredPost } from './posts'
import { uploadedAt } from './uploads'
import { addEntry, RUNNING, voteActivity, votesOf, voteStateOf, voteStatus } from './votes'

// Who takes part in the photo vote, and how he stands. Every entry is a post of its author: first the photo after, then
// the one before.

/** The scale that the photos are about. */
const PRODUCT = 1
/**
 * Compared with `level_id` in `positionOf`: this level and the ones above it count as sellers.
 */
const SELLER = 4

const INTRODUCE = `<p>发一张使用前、一张使用后的照片，说说体脂秤陪你走过的日子。</p>
  <ul><li>每人一票，可以改投，也可以收回。</li><li>买过体脂秤的人都能参加，每人一份作品。</li></ul>`

/**
 * The age comes from the authors' list where one is given there, otherwise from the body profile.
 * Someone without labels gets an empty occupation.
 */
function personOf(c: Call, user_id: number) {
  const { username, headimg } = writerOf(c, user_id)
  const person = state(c, people).find(({ id }) => id === user_id)
  const age = AUTHORS.find(({ id }) => id === user_id)?.age ?? ageOf(person && profileOf(c, person))
  return { user_id, username, headimg, occupation_name: labelsOf(user_id)[0] ?? '', age }
}

/** Everybody, the most loved first. */
function ranked(c: Call) {
  // Equal votes are ordered by the older post, and places are not shared: two entries with 5 votes
  // each at the top rank 1 and 2. An `entry` of 0 or undefined marks a post outside the vote. The
  // covers are read crosswise, because `image` holds the photo after at 0 and the one before at 1,
  // while `first_cover` is the one before.
  return state(c, storedPosts)
    .filter(({ entry, is_draft }) => entry && !is_draft)
    .map(post => ({ post, ...votesOf(c, post.entry) }))
    .sort((one, other) => other.like_num - one.like_num || one.post.created_at - other.post.created_at)
    .map(({ post, is_my_like, like_num }, place) => ({
      post,
      row: {
        ...personOf(c, post.user_id),
        id: post.entry,
        ranking: place + 1,
        like_count: like_num,
        is_like: is_my_like,
        first_cover: post.image[1]?.path ?? '',
        last_cover: post.image[0]?.path ?? '',
      } satisfies RankingEntry,
    }))
}

export const voteRanking = subject()

const PAGE_SIZE = 15
const MOST_AT_ONCE = 300

voteRanking.get('/api/rir/activity/ranking/list', c => {
  const { username = '', page_size } = c.req.query()
  const rows = ranked(c).map(({ row }) => row)
  const { is_like_other_user, like_name, user_id } = voteStateOf(c)
  const { start_time, end_time } = state(c, voteActivity)
  const data: RankingInfo = {
    id: 1,
    activity_title: '晒出改变，为喜欢的投一票',
    activity_time: `${minuteOf(start_time)} 至 ${minuteOf(end_time)}`,
    activity_introduce: INTRODUCE,
    status: voteStatus(c),
    is_like_other_user,
    like_other_user_name: like_name,
    user_id,
  }
  // A missing, unreadable or zero size falls back to 15, because NaN and 0 are both falsy. So
  // "abc" gives 15, "-3" gives 1 and "1000" gives 300.
  const size = Math.min(MOST_AT_ONCE, Math.max(1, Math.floor(Number(page_size)) || PAGE_SIZE))
  // The search comes after the ranking, so someone found by name keeps his place among everybody.
  // An empty name matches all rows.
  const wanted = rows.filter(row => row.username.includes(username.trim()))
  return c.json({ ...ok(data), list: paged(c, wanted, size) })
})

/**
 * Without an account the id is undefined, which equals no row's `user_id`, so there is no own
 * entry.
 */
const ownEntry = (c: Call) => ranked(c).find(({ row }) => row.user_id === visitor(c)?.id)

/** Who hasn't bought the scale is led to where he can; who sells buys elsewhere. */
function positionOf(c: Call): JoinPosition {
  // The purchase is looked at before the level, so a seller who has an order for the scale gets 1
  // as well. Only 1 lets the release through.
  const { id, level_id } = user(c)
  const is_join_activity = Number(Boolean(ownEntry(c)))
  if (ordersWith(c, id, PRODUCT).length) return { jump_type: 1, jump_link: '', is_join_activity }
  if (level_id >= SELLER) return { jump_type: 3, jump_link: '', is_join_activity }
  return { jump_type: 2, jump_link: `/shop/goods?id=${PRODUCT}`, is_join_activity }
}

voteRanking.get('/api/rir/activity/get/join/position', c => c.json(ok(positionOf(c))))

voteRanking.get('/api/rir/activity/detail/:id', c => {
  // An id that is no number becomes NaN, equals no row, and is refused like an unknown one.
  const found = ranked(c).find(({ row }) => row.id === Number(c.req.param('id')))
  if (!found) throw new Refusal('没有找到这位参赛者')
  // This `user_id` belongs to the entry that the visitor voted for, not to the one shown. It goes
  // out as `like_other_user_id`, so that it can't overwrite the author's `user_id` spread from the
  // row.
  const { is_like_other_user, like_name, user_id } = voteStateOf(c)
  const { title, content } = found.post
  return c.json(
    ok<VoteEntry>({
      ...found.row,
      title,
      content,
      status: voteStatus(c),
      is_like_other_user,
      like_other_user_id: user_id,
      like_other_user_name: like_name,
    }),
  )
})

/** Photos only of the person himself, by the path that their upload was answered with. */
function photo(c: Call, path: unknown, missing: string) {
  // Where the lookup finds nothing, the caller's own message names the photo concerned.
  const address = uploadedAt(c, `/files/${text(path)}`, 'rir_activity')
  if (!address) throw new Refusal(missing)
  return { upload_id: 0, path: address }
}

const BEFORE = '请上传使用前图片'
const AFTER = '请上传使用后图片'
const words = ({ title, content }: Sent<EntryForm>) => ({
  title: text(title, 30).trim(),
  content: text(content, 5000).trim(),
})

voteRanking.post('/api/rir/activity/release/photo', async c => {
  const { id: user_id } = user(c)
  const form = await body<EntryForm>(c)
  // Looked up before the dates and the purchase are checked, so a repeated release is still
  // answered after the vote has closed. From here to the push nothing is awaited, so two releases
  // of one person can't both find that he has no entry.
  const own = ownEntry(c)
  if (own) {
    // The same photos again are the same entry: an answer got lost. He may have mended his words since.
    const isPhoto = (path: string, sent: unknown) => path === `/files/${text(sent)}`
    const { first_cover, last_cover } = own.row
    if (!isPhoto(first_cover, form.first_cover) || !isPhoto(last_cover, form.last_cover))
      throw new Refusal('您已经参加过了')
    Object.assign(own.post, words(form))
    return c.json(ok())
  }
  if (voteStatus(c) !== RUNNING) throw new Refusal('现在不在活动时间内')
  const { jump_type } = positionOf(c)
  if (jump_type !== 1) throw new Refusal('买过体脂秤才能参加')
  // Both photos are checked before the post is built, because `addEntry` stores its entry while
  // the literal is evaluated. A refusal after that would leave an entry that no post points to.
  const [before, after] = [photo(c, form.first_cover, BEFORE), photo(c, form.last_cover, AFTER)]
  const all = state(c, storedPosts)
  const post: StoredPost = {
    ...words(form),
    id: nextId(all),
    user_id,
    image: [after, before],
    topics: [2],
    created_at: Date.now(),
    is_draft: false,
    likes: 0,
    shares: 0,
    entry: addEntry(c, user_id),
  }
  all.push(post)
  return c.json(ok())
})

voteRanking.put('/api/rir/activity/edit/:id', async c => {
  const { id: user_id } = user(c)
  const own = ranked(c).find(({ row }) => row.id === Number(c.req.param('id')))
  // An unknown entry and somebody else's get the same refusal, since a missing `own` yields
  // undefined.
  if (own?.row.user_id !== user_id) throw new Refusal('只能修改自己的作品')
  const form = await body<EntryForm>(c)
  // A cover that isn't sent keeps the stored photo, and a sent one is checked like a new one. The
  // title and content are replaced in either case. The order stays after, then before, as `ranked`
  // reads it.
  const [after, before] = own.post.image
  const image = [
    form.last_cover ? photo(c, form.last_cover, AFTER) : after!,
    form.first_cover ? photo(c, form.first_cover, BEFORE) : before!,
  ]
  Object.assign(own.post, words(form), { image })
  return c.json(ok())
})

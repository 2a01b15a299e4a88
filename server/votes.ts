/*
 * Keeps the photo vote itself: its dates, its entries, and who voted for which. A count is never
 * stored as a total; it is an entry's starting votes plus the rows in `votes` that name it. One
 * vote a person holds because the code that adds a row first looks for the person's own. The three
 * routes pass through `entryIn` first and await nothing between that look and the change.
 */
import type { VoteState } from '../src/api/posts'
import { body, DAY, dayOf, nextId, ok, Refusal, startOfDay, state, subject, user, visitor, type Call } from './frame'
import { people } from './people'
import { POST_SEEDS } from './content/postSeeds'
import { part } from './world'

interface Entry {
  id: number
  user_id: number
  /** Votes of people who have no account here. */
  votes: number
}

/**
 * Ids count only the seeds that are entries, so the first of them gets 1 wherever it stands in the
 * list. Its seeded likes become its starting votes.
 */
const entries = part('voteEntries', (): Entry[] =>
  POST_SEEDS.filter(({ isEntry }) => isEntry).map(({ author, likes }, place) => ({
    id: place + 1,
    user_id: author,
    votes: likes,
  })),
)

/**
 * The end lies a minute before midnight. A world begun on 21 June has a vote from 1 June 00:00 to
 * 30 July 23:59.
 */
export const voteActivity = part('voteActivity', began => ({
  start_time: startOfDay(dayOf(began)) - 20 * DAY,
  end_time: startOfDay(dayOf(began)) + 40 * DAY - 60_000,
}))

const [TO_COME, ENDED] = [1, 3]
export const RUNNING = 2

/**
 * Both limits belong to the running time: at exactly `start_time` or `end_time` the vote is open.
 */
export function voteStatus(c: Call) {
  const { start_time, end_time } = state(c, voteActivity)
  if (Date.now() < start_time) return TO_COME
  return Date.now() > end_time ? ENDED : RUNNING
}

function checkOpen(c: Call) {
  if (voteStatus(c) !== RUNNING) throw new Refusal('投票已经结束')
}

/** Somebody joins; gives the entry's id. */
export function addEntry(c: Call, user_id: number) {
  const all = state(c, entries)
  const id = nextId(all)
  all.push({ id, user_id, votes: 0 })
  return id
}

/** Everybody has one vote. */
const votes = part('votes', (): { user_id: number; entry: number }[] => [])

/**
 * Undefined for a visitor without an account as well as for one who hasn't voted.
 */
const ownVote = (c: Call) => state(c, votes).find(({ user_id }) => user_id === visitor(c)?.id)

/**
 * An entry that starts with 12 votes and is named by 2 rows has 14. Where the entry is unknown,
 * only the rows count.
 */
export function votesOf(c: Call, id: number) {
  const given = state(c, votes).filter(({ entry }) => entry === id).length
  const entry = state(c, entries).find(one => one.id === id)
  return { is_my_like: Number(ownVote(c)?.entry === id), like_num: (entry?.votes ?? 0) + given }
}

/**
 * `user_id` is the person whose entry got the vote, not the voter; without a vote it is an empty
 * string.
 */
export function voteStateOf(c: Call): VoteState {
  const entry = state(c, entries).find(({ id }) => id === ownVote(c)?.entry)
  if (!entry) return { is_like_other_user: 0, like_name: '', user_id: '' }
  const holder = state(c, people).find(({ id }) => id === entry.user_id)
  return { is_like_other_user: 1, like_name: holder?.username ?? '', user_id: entry.user_id }
}

/** An entry whose post is gone sets its votes free. */
export function removeEntry(c: Call, id: number) {
  // Both arrays are changed in place, since they are the ones the state holds. The filter runs
  // before the splice empties `given`, because arguments are evaluated first. The check on `place`
  // matters: `splice(-1, 1)` would remove the last entry.
  const [all, given] = [state(c, entries), state(c, votes)]
  const place = all.findIndex(entry => entry.id === id)
  if (place >= 0) all.splice(place, 1)
  given.splice(0, given.length, ...given.filter(({ entry }) => entry !== id))
}

/** A like for an entry is a vote: it is given, or taken back. */
export function toggleVote(c: Call, entry: number) {
  // Unlike the route for adding a like, asking twice here gives the vote and takes it back. A vote
  // for another entry has to be cancelled or moved first.
  const { id: user_id } = user(c)
  checkOpen(c)
  const all = state(c, votes)
  const own = ownVote(c)
  if (!own) all.push({ user_id, entry })
  else if (own.entry === entry) all.splice(all.indexOf(own), 1)
  else throw new Refusal('您已经投过票了')
}

/**
 * The checks that the three vote routes share. The body is awaited here, so a caller must look up
 * the own vote after this and not before, or another request could change it in between.
 */
async function entryIn(c: Call) {
  user(c)
  checkOpen(c)
  const id = Number((await body<{ activity_new_rir_ranking_id: number }>(c)).activity_new_rir_ranking_id)
  if (!state(c, entries).some(one => one.id === id)) throw new Refusal('没有找到这位参赛者')
  return id
}

export const voteSubject = subject()

voteSubject.post('/api/rir/activity/add/like', async c => {
  const entry = await entryIn(c)
  const own = ownVote(c)
  // Whoever votes for the same one again, or takes back what is gone, didn't hear the first answer.
  if (own && own.entry !== entry) throw new Refusal('您已经投过票了')
  if (!own) state(c, votes).push({ user_id: user(c).id, entry })
  return c.json(ok())
})

voteSubject.post('/api/rir/activity/cancel/like', async c => {
  const entry = await entryIn(c)
  const all = state(c, votes)
  const own = ownVote(c)
  if (own && own.entry !== entry) throw new Refusal('您还没有为他投票')
  if (own) all.splice(all.indexOf(own), 1)
  return c.json(ok())
})

/** Moves the vote; whoever has none gives it. */
voteSubject.post('/api/rir/activity/add/other/user/like', async c => {
  const entry = await entryIn(c)
  const own = ownVote(c)
  // Changing the row keeps it one vote: the old entry loses it and the new one gains it. Moving to
  // the same entry changes nothing.
  if (own) own.entry = entry
  else state(c, votes).push({ user_id: user(c).id, entry })
  return c.json(ok())
})

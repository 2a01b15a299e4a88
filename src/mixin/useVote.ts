import { shallowRef } from 'vue'
import type { VoteState } from '@/api/posts'
import { addVote, cancelVote, moveVote, type RankingEntry } from '@/api/votes'
import { alert } from '@/common/alert'
import { cache } from '@/common/cache'
import { events } from '@/common/events'
import { replaceParamVals } from '@/common/jumps'
import { $config } from '@/config'
import { showModal } from '@/kit/feedback'
import { getCurrentPageTitle, handleAppShare } from './methods'

/** Something that people can vote for. */
export interface Candidate {
  rir_activity_id: number
  /** Its author. */
  user_id: number | string
  username: string
  is_my_like: number
  like_num: number
}

/** An entry as one votes for it. */
export const asCandidate = ({ id, user_id, username, is_like, like_count }: RankingEntry): Candidate => ({
  rir_activity_id: id,
  user_id,
  username,
  is_my_like: is_like,
  like_num: like_count,
})

const NOBODY: VoteState = { is_like_other_user: 0, like_name: '', user_id: '' }

/** What a vote changes, as other screens hear it. */
export interface VoteChange {
  is_like: number
  like_count: number
  is_like_other_user: number
  like_other_user_name: string
  /** Who held the vote before. */
  user_id: number | string
  new_user_id: number | string
  rir_activity_id: number
}

/** Shares a page of the photo vote. */
export function shareVote(route: string, query: Record<string, unknown> = {}, title = '活动详情') {
  const user_id = cache.get('user_id')
  const from = user_id && { iv_code: user_id, user_id, share_from_link: getCurrentPageTitle(route.slice(1)) }
  handleAppShare({ title, imageUrl: $config.votePicture, path: replaceParamVals({ ...query, ...from }, route) })
}

/** The one vote that everybody has in the photo ranking: it is given, taken back, or moved to somebody else. */
export function useVote(words: [voted: string, undone: string]) {
  const listData = shallowRef(NOBODY)
  const know = (answer?: Partial<VoteState>) => (listData.value = { ...NOBODY, ...answer })
  let isRunning = false

  async function vote(candidate: Candidate, tellsOthers = true): Promise<VoteChange | undefined> {
    if (isRunning) return
    const before = listData.value
    const moves = Boolean(before.is_like_other_user) && Number(before.user_id) !== Number(candidate.user_id)
    isRunning = true
    try {
      if (moves) {
        const content = `是否取消用户${before.like_name}的投票，为当前用户投票？`
        if (!(await showModal({ title: '', content }))) return
      }
      const isTakenBack = !moves && Boolean(candidate.is_my_like)
      await (moves ? moveVote : isTakenBack ? cancelVote : addVote)(candidate.rir_activity_id)
      const is_like = isTakenBack ? 0 : 1
      know(
        is_like ? { is_like_other_user: 1, like_name: candidate.username, user_id: candidate.user_id as number } : {},
      )
      const change: VoteChange = {
        is_like,
        like_count: Math.max(0, candidate.like_num + (is_like ? 1 : -1)),
        is_like_other_user: is_like,
        like_other_user_name: is_like ? candidate.username : '',
        user_id: moves ? before.user_id : '',
        new_user_id: is_like ? candidate.user_id : '',
        rir_activity_id: candidate.rir_activity_id,
      }
      alert.message(words[is_like ? 0 : 1], 1500)
      if (tellsOthers) events.emit('aLike', change)
      return change
    } catch {
      // He has been told why not.
      return undefined
    } finally {
      isRunning = false
    }
  }
  return { listData, know, vote }
}

import { shallowRef } from 'vue'
import type { VoteState } from '@/api/posts'
import { addVote, cancelVote, getEntry, moveVote, type RankingEntry, type VoteEntry } from '@/api/votes'
import { alert } from '@/common/alert'
import { cache } from '@/common/cache'
import { events } from '@/common/events'
import { replaceParamVals } from '@/common/jumps'
import { $config } from '@/config'
import { showModal } from '@/kit/feedback'
import { getCurrentPageTitle, handleAppShare } from '@/mixin/methods'
import { useStore } from '@/store'

/** Something that people can vote for. */
export interface Candidate {
  rir_activity_id: number
  /** Its author. */
  user_id: number | ''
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

/** Where one's vote stands, as an entry's own record says. */
export const holderOf = ({ is_like_other_user, like_other_user_name, like_other_user_id }: VoteEntry): VoteState => ({
  is_like_other_user,
  like_name: like_other_user_name,
  user_id: like_other_user_id,
})

/** What a vote changes, as other screens hear it. */
export interface VoteChange {
  /** 0: it was taken back, and nobody has it now. */
  is_like: number
  like_count: number
  /** 1 after every vote, also when it was taken back. */
  is_like_other_user: number
  /** The author of the entry that was voted for, or no longer is. */
  like_other_user_name: string
  new_user_id: number | ''
  /** Who held the vote before. */
  user_id: number | ''
  rir_activity_id: number
}

/** Shares a page of the photo vote. */
export function shareVote(route: string, query: Record<string, unknown> = {}, title = '活动详情') {
  const user_id = cache.get('user_id')
  const from = user_id && { iv_code: user_id, user_id, share_from_link: getCurrentPageTitle(route.slice(1)) }
  handleAppShare({ title, imageUrl: $config.votePicture, path: replaceParamVals({ ...query, ...from }, route) })
}

/** The last vote failed. It may have arrived, or there is one from another phone: nobody here knows where it stands. */
let isDoubtful = false

/** The one vote that everybody has in the photo ranking: it is given, taken back, or moved to somebody else. */
export function useVote(words: [voted: string, undone: string]) {
  const listData = shallowRef(NOBODY)
  /** The login for which that is known: a guest has no vote. */
  let knownFor = 0
  function know(answer?: Partial<VoteState>) {
    knownFor = useStore().login
    listData.value = { ...NOBODY, ...answer }
  }
  /** Learns where the vote stands after somebody has voted, here or on another page. */
  const follow = ({ is_like, like_other_user_name, new_user_id }: VoteChange) =>
    know(is_like ? { is_like_other_user: 1, like_name: like_other_user_name, user_id: new_user_id } : {})
  let isRunning = false

  async function vote(candidate: Candidate, tellsOthers = true): Promise<VoteChange | undefined> {
    if (isRunning) return
    isRunning = true
    const { rir_activity_id, user_id, username } = candidate
    const seen = listData.value
    try {
      const entry = isDoubtful || knownFor !== useStore().login ? await getEntry(String(rir_activity_id)) : undefined
      isDoubtful = false
      if (entry) know(holderOf(entry))
      const before = listData.value
      const moves = Boolean(before.is_like_other_user) && before.user_id !== user_id
      const is_like = !moves && candidate.is_my_like ? 0 : 1
      const hasArrived = entry?.is_like === is_like
      if (!hasArrived) {
        const content = `是否取消用户${before.like_name ?? ''}的投票，为当前用户投票？`
        if (moves && !(await showModal({ title: '', content }))) return
        isDoubtful = true
        await (moves ? moveVote : is_like ? addVote : cancelVote)(rir_activity_id)
        isDoubtful = false
      }
      const count = entry?.like_count ?? candidate.like_num ?? 0
      const change: VoteChange = {
        is_like,
        like_count: hasArrived ? count : Math.max(0, count + (is_like ? 1 : -1)),
        is_like_other_user: 1,
        like_other_user_name: username,
        user_id: seen.user_id,
        new_user_id: user_id,
        rir_activity_id,
      }
      follow(change)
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
  return { listData, know, follow, vote }
}

import { call } from '@/common/call'

const send = (what: string) => (activity_new_rir_ranking_id: number) =>
  call('POST', `/api/rir/activity/${what}`, { activity_new_rir_ranking_id }, { isLoading: true })

export const addVote = send('add/like')
export const cancelVote = send('cancel/like')
/** Takes the vote away from whoever has it. */
export const moveVote = send('add/other/user/like')

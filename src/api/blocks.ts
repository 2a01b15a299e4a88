import { call } from '@/common/call'

export interface BlockedUser {
  /** The entry's own id. */
  id: number
  user_id: number
  headimg: string
  username: string
  phone: string
}

export interface BlockForm {
  /** 0 for recommendations. */
  id: number
  /** 1 post, 2 story, 3 user, 4 recommendations. */
  type: 1 | 2 | 3 | 4
  /** 1 blocks, 0 lifts the block. */
  method: 0 | 1
}

export const getBlockedUsers = () =>
  call<{ list?: BlockedUser[] }>('GET', '/api/query-content-block-list').then(answer => answer.list ?? [])

/** Hides something from the user, or shows it again. */
export const setBlock = (form: BlockForm) => call('POST', '/api/set-content-block', form, { isLoading: true })

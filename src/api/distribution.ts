import { call } from '@/common/call'
import { deleteObj } from '@/common/records'
import type { PagedList } from '@/store/services'

/** Somebody who came by one's own code, or by that of somebody who did. */
export interface Junior {
  id: number
  username: string
  headimg: string
  phone: string
  level_id: number
  apply_time: number
  last_login_time: number
  /** He came by one's own. */
  is_immediate: boolean
  is_buy_new_user_welfare: number
}

export interface Supervisor {
  id: number
  headimg: string
  username: string
  phone: string
}

/** Whom one has brought, and who has brought oneself. */
export const getTeam = (query: { page: number; child_name?: string; level_id?: number }) =>
  call<{ list: PagedList<Junior>; data?: Supervisor }>('GET', '/api/agency/juniors', deleteObj(query))

export const getJuniors = (page: number, child_name = '') => getTeam({ page, child_name }).then(({ list }) => list)

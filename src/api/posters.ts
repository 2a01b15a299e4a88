import { call } from '@/common/call'
import type { User } from '@/store'
import type { ScaleHistory } from './scale'

/** Who made a poster. */
export type PosterUser = Pick<User, 'id' | 'username' | 'headimg'>

/** A weigh-in as others may see it: what was measured, without the person's sex, age and height. */
export type ShownRecord = Omit<ScaleHistory, 'impedance' | 'sex' | 'age' | 'height' | 'weight_diff'>

interface Compared<Half> {
  user_info: PosterUser
  first_data: Half
  last_data: Half
}

/** What somebody shows of himself on a poster: two weigh-ins, or two photos. */
const compared =
  <Half>(type: number) =>
  (user_id: string, first_id: string, last_id: string) =>
    call<{ data: Compared<Half> }>('GET', '/api/scale/get/scale/info', { type, first_id, last_id, user_id }).then(
      ({ data }) => data,
    )

export const getSharedRecords = compared<ShownRecord>(1)
export const getSharedPhotos = compared<{ path: string }>(2)

/** The latest weigh-in, or a certain one; somebody else's where he shares it. */
export const getPosterRecord = (choice: { user_id?: string; id?: string }) =>
  call<{ data?: { scale_last?: ShownRecord; user_info?: PosterUser } }>('GET', '/api/scale/compare/data', choice).then(
    ({ data }) => data ?? {},
  )

export interface Analysis {
  id: number
  /** Names the indicator. */
  type: number
  name: string
  analyse_content: string
  suggestion: string
}

export const getAnalyses = () =>
  call<{ list: Analysis[] }>('GET', '/api/scale/get/analyse').then(({ list = [] }) => list ?? [])

/** What brings a friend to the app. */
export interface Invitation {
  /** The picture of one's own code. */
  qrcode: string
  base_setting_share_logo: string[]
  base_setting_share_text: string
}

export const getInvitation = () =>
  call<{ data?: Partial<Invitation> }>('GET', '/api/user/qrcode').then(({ data }) => data ?? {})

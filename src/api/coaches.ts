import { call } from '@/common/call'

/** A body-fat coach, called supervisor in some places. */
export interface Coach {
  id: number
  username: string
  headimg?: string
  /** By which he is named as somebody's supervisor. */
  phone?: string
  province?: string
  city?: string
  /** Pictures of his badges. */
  badge?: { style: string }[]
  less_weight_name?: string
  help_user_num?: number
  /** Fat and weight that his students have lost, in kg. */
  help_less_fat?: number
  help_less_weight?: number
  /** Stars for his service. */
  coach_star?: number
  /** His grade, 1 to 5. */
  star_num?: number
}

/** The user's own coach; nothing when he has none. */
export const getMyCoach = () =>
  call<{ data?: Coach }>('GET', '/api/scale/coach/one/coach/1', { my_coach: 1 }).then(answer => answer.data)

export interface CoachRecommendation {
  list?: Coach[]
  data?: { is_open_recommend_coach_list?: number }
}

export const getRecommendedCoaches = () => call<CoachRecommendation>('GET', '/api/scale/coach/coach')

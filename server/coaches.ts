import type { Coach } from '../src/api/coaches'
import { ok, Refusal, state, subject, visitor } from './frame'
import { COACH, people } from './people'
import { picture } from './pictureAddress'
import { part } from './world'

/** Beside what a coach is as a person. */
type CoachRecord = Omit<Coach, 'username' | 'headimg'>

const coachRecords = part('coaches', (): CoachRecord[] => [
  {
    id: COACH,
    province: '浙江省',
    city: '杭州市',
    badge: [{ style: picture('trophy', 'lemon') }, { style: picture('star', 'lemon') }],
    less_weight_name: '金牌减重督导',
    help_user_num: 128,
    help_less_fat: 386.4,
    help_less_weight: 512.6,
    coach_star: 5,
    star_num: 5,
  },
])

export const coaches = subject()

coaches.get('/api/scale/coach/one/coach/:id', c => {
  const isOwn = c.req.query('my_coach') === '1'
  const id = isOwn ? visitor(c)?.coach_id : Number(c.req.param('id'))
  const record = state(c, coachRecords).find(coach => coach.id === id)
  const person = state(c, people).find(one => one.id === id)
  if (record && person) return c.json(ok<Coach>({ ...record, username: person.username, headimg: person.headimg }))
  if (isOwn) return c.json(ok())
  throw new Refusal('没有找到这位督导')
})

coaches.get('/api/scale/coach/coach', c => {
  const all = state(c, people)
  const list = state(c, coachRecords).map((coach): Coach => {
    const { username, headimg, phone } = all.find(({ id }) => id === coach.id)!
    return { ...coach, username, headimg, ...(visitor(c) && { phone }) }
  })
  // 1 when he wants none.
  const is_open_recommend_coach_list = visitor(c)?.is_open_user_recommend_coach_list ?? 0
  return c.json({ error_msg: 'ok', list, data: { is_open_recommend_coach_list } })
})

/*
 * Answers requests about a person's badges, coach certificate, occupation, teaching films and
 * sign-up for one activity. What people enter is kept in two shared tables, occupations and
 * enrolments, with the person's id in the row. The handlers for reading and writing share the same
 * lookups, so the occupation on the badge page and the state of the sign-up button follow from
 * what was posted before.
 */
import type { Certificate, DirectorActivity, HonourBadge, Honoured, TeachingFilm } from '../src/api/honours'
import { allBadges } from './badges'
import { ageOf, profileOf } from './bodyProfile'
import { coachNamed } from './coaches'
import { body, mine, ok, okList, paged, Refusal, replaceOrAdd, state, subject, text, user, type Call } from './frame'
import { saying } from './pictureAddress'
import { invitationCode } from './posters'
import { part } from './world'

const OCCUPATIONS: [name: string, emoji: string][] = [
  ['上班族', 'woman-office-worker-light'],
  ['老师', 'man-teacher-light'],
  ['医护', 'woman-health-worker-light'],
  ['学生', 'woman-student-light'],
  ['厨师', 'man-cook-light'],
  ['自由职业', 'woman-technologist-light'],
]

const occupations = part('occupations', (): { user_id: number; occupation: number }[] => [])

/**
 * Stored occupations count from 1. A stored 2 reads index 1, 老师; no row counts as 0, reads index
 * -1 and ends as an empty string.
 */
const occupationOf = (c: Call) => OCCUPATIONS[(mine(c, state(c, occupations))[0]?.occupation ?? 0) - 1]?.[0] ?? ''

export const honours = subject()

honours.get('/api/badge/badge', c => {
  const person = user(c)
  const list: HonourBadge[] = allBadges(c, person)
  const age = ageOf(profileOf(c, person))
  const data: Honoured = {
    headimg: person.headimg,
    username: person.username,
    age: age ? `${age}岁` : '',
    occupation_name: occupationOf(c),
    miniapp_invite_qrcode: invitationCode(c, person),
  }
  return c.json({ ...ok(data), list: paged(c, list, 20) })
})

honours.get('/api/badge/honor/book', c => {
  const { id, is_coach, created_at } = user(c)
  // Somebody whom coachNamed doesn't find gets no stars and the day of his account; that day is
  // sent only if is_coach is set.
  const { star_num = 0, since = created_at } = coachNamed(c, id) ?? {}
  return c.json(ok<Certificate>({ star_num, apply_coach_time: is_coach ? since : 0 }))
})

honours.get('/api/scale/occupation', c =>
  c.json(
    okList(
      OCCUPATIONS.map(([name, emoji], place) => ({ id: place + 1, cover: saying(name, emoji, 'mint', [320, 320]) })),
    ),
  ),
)

honours.post('/api/scale/occupation', async c => {
  const { id: user_id } = user(c)
  const occupation = Number((await body<{ occupation_ids: number }>(c)).occupation_ids)
  // The lookup is the range check: 0, 7 and NaN lead to no entry and are refused, 1 to 6 pass.
  if (!OCCUPATIONS[occupation - 1]) throw new Refusal('请选择你的职业')
  // Keyed by user_id, so a new choice replaces the old one and occupationOf can take the first
  // row.
  replaceOrAdd(state(c, occupations), { user_id, occupation }, 'user_id')
  return c.json(ok())
})

const film = (name: string, file: string): TeachingFilm => {
  const video_url = `/files/film/${file}.webm`
  return { name, cover_url: `${video_url}?x-oss-process=video/snapshot`, video_url }
}

const FILMS: Record<string, TeachingFilm[] | undefined> = {
  learn: [film('第一课：晚饭这样摆，不容易饿', 'meal'), film('第二课：隔夜燕麦，前一晚就做好', 'oats')],
  course: [film('上秤以后，等数字停下来', 'goods')],
}

honours.get('/api/scale/video/:kind', c => c.json(okList(paged(c, FILMS[c.req.param('kind')] ?? []))))

const MOST = 200
const enrolments = part('directorEnrolments', (): { user_id: number; place: string }[] => [])

const INTRODUCTION = `<h2>城市减脂分享会·招募领队</h2>
<p>每个城市每月一次，十来个人，一起走路、做一顿减脂餐、聊聊这个月。</p>
<h3>领队做什么</h3><p>定好路线和时间，把大家带到，再带回来。路线和菜谱我们准备好。</p>
<h3>怎么参加</h3><p>选好您所在的城市报名，三天内会有督导打电话给您。</p>`

/** How the person who asks stands to the activity that a path names. */
function standing(c: Call) {
  if (c.req.param('id') !== '1') throw new Refusal('没有找到这个活动')
  // Asked before the limit, so who is enrolled still gets 1 when the list is full.
  if (mine(c, state(c, enrolments)).length) return 1
  return state(c, enrolments).length >= MOST ? 5 : 4
}

honours.get('/api/director/activity/:id', c =>
  c.json(ok<DirectorActivity>({ id: 1, introduce: INTRODUCTION, button_status: standing(c), limit_content: '' })),
)

honours.post('/api/director/activity/enroll/:id', async c => {
  const { id: user_id } = user(c)
  const form = await body<Record<'province' | 'city' | 'area' | 'address', string>>(c)
  // Checked after the body is read: nothing is awaited from here to the push, so two calls can't
  // both take the last place. A repeated enrolment has standing 1 and is refused too.
  if (standing(c) !== 4) throw new Refusal('现在不能报名')
  if (!form.province || !form.city) throw new Refusal('请选择报名城市')
  // Area and address may be empty; they drop out before the join and leave no double space.
  const place = [form.province, form.city, form.area, form.address]
    .map(part => text(part, 100))
    .filter(Boolean)
    .join(' ')
  state(c, enrolments).push({ user_id, place })
  return c.json(ok())
})

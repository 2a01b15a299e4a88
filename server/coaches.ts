/*
 * Answers who the coaches are and how much their students have lost. A coach's record holds just
 * what his person doesn't; name, picture and phone are looked up among the people by the same id,
 * and students are found through their own coach_id. Losses aren't stored but worked out from the
 * weigh-ins at each request: one student's progress first, then the list of them, which is either
 * summed for a coach's page or sorted for the rankings.
 */
import type { Coach, CoachPage, Student } from '../src/api/coaches'
import { DAY, dayOf, ok, okList, paged, Refusal, startOfDay, state, subject, visitor, type Call } from './frame'
import { CHEN, COACH, people, type Person } from './people'
import { picture } from './pictureAddress'
import { lossBetween, recordsOf } from './scale'
import { tell } from './shopMessages'
import { part } from './world'

/** What a coach is beside his person; what his students have lost follows from their scales. */
type CoachRecord = Pick<
  CoachPage,
  'id' | 'province' | 'city' | 'badge' | 'less_weight_name' | 'coach_star' | 'star_num' | 'is_nutritionist' | 'synopsis'
> & {
  /** When he passed his examination; of the first ones nobody knows. */
  since?: number
}

/**
 * Each id must also be that of a person, since a page can't be put together without his name and
 * picture.
 */
const coachRecords = part(
  'coaches',
  (): CoachRecord[] => [
    {
      id: COACH,
      province: '浙江省',
      city: '杭州市',
      badge: [{ style: picture('trophy', 'lemon') }, { style: picture('star', 'lemon') }],
      less_weight_name: '金牌减重督导',
      coach_star: 5,
      star_num: 5,
      is_nutritionist: 1,
      synopsis: '带过三期体脂营。不让人饿肚子，只教人把三餐吃对。每天早上九点到晚上九点都在。',
    },
    {
      id: CHEN,
      province: '江苏省',
      city: '南京市',
      badge: [{ style: picture('star', 'lemon') }],
      less_weight_name: '',
      coach_star: 4,
      star_num: 3,
      is_nutritionist: 1,
      synopsis: '',
    },
  ],
  2,
)

/**
 * Takes ids as they come from a path, a query or a person: '12' finds 12, while undefined becomes
 * NaN, which equals no id.
 */
export const coachNamed = (c: Call, id: unknown) => state(c, coachRecords).find(coach => coach.id === Number(id))

/** Somebody may look after others from now on. */
export function appointCoach(c: Call, person: Person) {
  // A second appointment changes nothing and sends no second message.
  if (coachNamed(c, person.id)) return
  const { id, province, city } = person
  // Who looks after others doesn't leave them by himself.
  Object.assign(person, { is_coach: 1, is_app_log_off: 0 })
  state(c, coachRecords).push({
    id,
    province,
    city,
    badge: [{ style: picture('graduation-cap', 'lemon') }],
    less_weight_name: '',
    coach_star: 1,
    star_num: 1,
    is_nutritionist: 1,
    synopsis: '',
    since: Date.now(),
  })
  tell(c, id, '您已成为体脂督导', '恭喜通过营养师考试！证书在“我的”里，点名字旁的徽章就能看到')
}

/**
 * Counts those without a weigh-in too, so a coach can have more students than his rankings list.
 */
const studentsOf = (c: Call, coach: number) => state(c, people).filter(({ coach_id }) => coach_id === coach)

/**
 * Sums of decimals drift, as 0.1 + 0.2 does; two places hide that.
 */
const round = (kg: number) => Math.round(kg * 100) / 100

/** What somebody has lost since a moment; nothing without a weigh-in after it. */
function progressOf(c: Call, person: Person, since = 0): Student | undefined {
  // Must be in order of time, oldest first: the last one is taken for the latest.
  const all = recordsOf(c, person)
  const last = all.at(-1)
  if (!last || last.created_at < since) return undefined
  // The starting point is the latest weigh-in before the period, or else the very first. With 70
  // kg on day 1, 69 on day 5 and 68 on day 9, a period from day 6 compares 69 with 68; since 0
  // compares 70 with 68.
  const first = all.findLast(({ created_at }) => created_at < since) ?? all[0]!
  return {
    id: person.id,
    username: person.username,
    headimg: person.headimg,
    record_time: last.created_at,
    ...lossBetween(first, last),
  }
}

/**
 * An empty array in place of undefined makes flatMap drop those without progress.
 */
const progresses = (c: Call, coach: number, since?: number) =>
  studentsOf(c, coach).flatMap(student => progressOf(c, student, since) ?? [])

/**
 * Takes since out of the record, so that it isn't sent along.
 */
function shown(c: Call, { since: _since, ...record }: CoachRecord): CoachPage {
  const { username, headimg } = state(c, people).find(({ id }) => id === record.id)!
  const students = progresses(c, record.id)
  // Who has gained counts as 0 and takes nothing from the others' success: losses of 3 and -1 make
  // 3, not 2.
  const sum = (field: 'less_weight' | 'less_fat') =>
    round(students.reduce((total, student) => total + Math.max(0, student[field]), 0))
  return {
    ...record,
    username,
    headimg,
    help_user_num: studentsOf(c, record.id).length,
    help_less_weight: sum('less_weight'),
    help_less_fat: sum('less_fat'),
  }
}

export const coaches = subject()

coaches.get('/api/scale/coach/one/coach/:id', c => {
  const isOwn = c.req.query('my_coach') === '1'
  // For my_coach the id in the path doesn't count. Who has no coach gets an answer without data,
  // whereas an unknown id in the path is refused.
  const record = coachNamed(c, isOwn ? visitor(c)?.coach_id : c.req.param('id'))
  if (!record && !isOwn) throw new Refusal('没有找到这位督导')
  const coach = record && shown(c, record)
  // To his students he shows in this field how much weight he has helped to lose.
  return c.json(ok(coach && isOwn ? { ...coach, help_less_fat: coach.help_less_weight } : coach))
})

coaches.get('/api/scale/coach/coach', c => {
  const all = state(c, people)
  const person = visitor(c)
  // Nobody looks after himself.
  const others = state(c, coachRecords).filter(({ id }) => id !== person?.id)
  // Phone numbers are added just for visitors who are signed in.
  const list = others.map((coach): Coach => {
    const { phone } = all.find(({ id }) => id === coach.id)!
    return { ...shown(c, coach), ...(person && { phone }) }
  })
  // 1 when he wants none.
  const is_open_recommend_coach_list = person?.is_open_user_recommend_coach_list ?? 0
  return c.json({ error_msg: 'ok', list, data: { is_open_recommend_coach_list } })
})

function sorted(c: Call, students: Student[]) {
  const field = c.req.query('sort_type') === '2' ? 'record_time' : 'less_weight'
  // Largest or latest first unless is_desc is 0. Sorting changes the array itself, which is fine
  // for lists freshly made by progresses.
  const direction = c.req.query('is_desc') === '0' ? -1 : 1
  return paged(
    c,
    students.sort((one, other) => direction * (other[field] - one[field])),
  )
}

/** How many days each period covers, today included. */
const PERIODS: Record<string, number | undefined> = { 1: 1, 2: 5, 3: 15 }

coaches.get('/api/scale/student/ranks', c => {
  const days = PERIODS[c.req.query('type') ?? ''] ?? 5
  // Today is one of the days: 5 of them begin at the start of the day 4 days ago.
  const since = startOfDay(dayOf(Date.now())) - (days - 1) * DAY
  return c.json(okList(sorted(c, progresses(c, Number(c.req.query('user_id')), since))))
})

coaches.get('/api/scale/students', c => c.json(okList(sorted(c, progresses(c, Number(c.req.query('user_id')))))))

/*
 * Runs the weight-loss camps: their lists and pages, the ranking, the replays, and the way into a
 * camp. A sign-up is first stored unpaid, the payments module marks it paid through the hooks
 * registered here, and then the desk accepts or rejects it. Only paid sign-ups show on a camp's
 * page, and only accepted ones count as participants and enter the ranking. The phase of a camp
 * isn't stored but worked out from its four times at each request, with one numbering for lists
 * and another for the camp's own page.
 */
import type { Camp, CampRow, Ranked } from '../src/api/camps'
import type { PayRequest } from '../src/api/payments'
import { AUTHORS } from './content/authors'
import { ATTENTION, healthNotice, REGULATION, REPLAYS, WELCOME } from './content/campTable'
import { desk } from './desks'
import { examFee } from './exams'
import {
  body,
  DAY,
  dayOf,
  ok,
  okList,
  paged,
  pagedRows,
  pageCode,
  Refusal,
  startOfDay,
  state,
  subject,
  user,
  visitor,
  within,
  type Call,
} from './frame'
import { KINDS, move } from './ledger'
import { methodsFor, pay, payable, payableFor, payableId } from './payments'
import { people, XIAOMAN, ZHOU } from './people'
import { HEALTH_QUESTIONNAIRE } from './content/questionTable'
import { hasAnswered } from './questionnaires'
import { profileOf } from './bodyProfile'
import { lossBetween, records, refuseWhoMustNotLose } from './scale'
import { team } from './scenes'
import { tell, toCamp } from './shopMessages'
import { part } from './world'

interface StoredCamp {
  id: number
  title: string
  season: string
  /**
   * In fen, like the sums in the ledger.
   */
  fee: number
  apply_start_time: number
  apply_end_time: number
  start_time: number
  end_time: number
  /**
   * Makes the camp's page say 3 instead of 1 as its ranking status.
   */
  hidesRanking?: boolean
}

/** One for each phase; days count from today. */
const camps = part('camps', (began): StoredCamp[] => {
  // Counted from the day on which this world began, so the dates stay put while the days go by.
  const today = startOfDay(dayOf(began))
  // The days name midnights, and both ends lie one minute before theirs. Camp 1 with [-6, 9, 12]
  // takes sign-ups from six days ago until 23:59 on the eighth day from today, begins on the
  // twelfth and lasts 21 days.
  const camp = (
    id: number,
    title: string,
    season: string,
    yuan: number,
    [applyFrom, applyTo, from]: [number, number, number],
    more: Partial<StoredCamp> = {},
  ): StoredCamp => ({
    id,
    title,
    season,
    fee: yuan * 100,
    apply_start_time: today + applyFrom * DAY,
    apply_end_time: today + applyTo * DAY - 60_000,
    start_time: today + from * DAY,
    end_time: today + (from + 21) * DAY - 60_000,
    ...more,
  })
  return [
    camp(1, '新年21天体脂营', 'spring', 199, [-6, 9, 12]),
    camp(2, '冬日21天体脂营', 'winter', 199, [-22, -8, -8]),
    camp(3, '上班族午休营', 'spring', 99, [-14, -1, 3]),
    camp(4, '春天见·小基数营', 'spring', 299, [20, 34, 36], { hidesRanking: true }),
    camp(5, '秋日21天体脂营', 'autumn', 199, [-45, -28, -26]),
  ]
})

/**
 * These numbers go to the app as health_status. Both decisions are final for a sign-up; after a
 * rejection one needs a new one.
 */
const [WAITING, ACCEPTED, REJECTED] = [0, 1, 2]

interface SignUp {
  id: number
  camp_id: number
  user_id: number
  /** Which box of the treatment it is for. */
  interfere_num: number
  /**
   * Stays true after a rejection, though the fee has gone back, so that the page can still show
   * the outcome and its reason.
   */
  isPaid: boolean
  health_status: number
  reason?: string
}

export const signUps = part('campSignUps', (): SignUp[] => {
  // Ids follow the camp, 200, 201 and so on for camp 2 and 500 onwards for camp 5, which keeps the
  // two lists apart as long as each has at most a hundred places.
  const accepted = (camp_id: number, user_id: number, place: number): SignUp => ({
    id: camp_id * 100 + place,
    camp_id,
    user_id,
    interfere_num: 1,
    isPaid: true,
    health_status: ACCEPTED,
  })
  const members = AUTHORS.map(({ id }) => id)
  return [
    ...[ZHOU, ...members.slice(0, 9)].map((id, place) => accepted(2, id, place)),
    ...[XIAOMAN, ...members.slice(4)].map((id, place) => accepted(5, id, place)),
  ]
})

/**
 * Both ends belong to the time for signing up.
 */
const isOpen = ({ apply_start_time, apply_end_time }: StoredCamp, now = Date.now()) =>
  apply_start_time <= now && now <= apply_end_time

/** As lists count the phases. */
function phaseInList(camp: StoredCamp): number {
  const now = Date.now()
  // The latest moment is asked first, so each line may take for granted that the ones above didn't
  // apply. What is left for 3 is both the time before the sign-up and the gap between its end and
  // the camp's beginning.
  if (now > camp.end_time) return 2
  if (now >= camp.start_time) return 1
  return isOpen(camp) ? 4 : 3
}

/** As the camp's own page counts them: who has a place waits for its beginning, for others the sign-up is over. */
function phaseOf(camp: StoredCamp, isMember: boolean): number {
  const now = Date.now()
  // Here 0 is before the sign-up, 1 during it, 2 or 3 between its end and the beginning, 4 during
  // the camp and 5 after it. Membership matters in that gap alone.
  if (now > camp.end_time) return 5
  if (now >= camp.start_time) return 4
  if (now > camp.apply_end_time) return isMember ? 3 : 2
  return isOpen(camp) ? 1 : 0
}

const timesOf = ({ apply_start_time, apply_end_time, start_time, end_time }: StoredCamp) => ({
  apply_start_time,
  apply_end_time,
  start_time,
  end_time,
})

/**
 * The id may be text from the address or a number from a form or a sign-up, hence the conversion;
 * one that finds nothing is refused, so callers get a camp for certain.
 */
function campNamed(c: Call, id: unknown) {
  const camp = state(c, camps).find(one => one.id === Number(id))
  if (!camp) throw new Refusal('没有找到这个体脂营')
  return camp
}

/** The sign-ups that were paid, whatever became of them. */
const membersOf = (c: Call, camp: StoredCamp) =>
  state(c, signUps).filter(({ camp_id, isPaid }) => camp_id === camp.id && isPaid)

/** Who takes part, however many boxes he has paid for. */
const participants = (c: Call, camp: StoredCamp) => [
  ...new Set(
    membersOf(c, camp)
      .filter(({ health_status }) => health_status === ACCEPTED)
      .map(({ user_id }) => user_id),
  ),
]

export const campSubject = subject()

campSubject.get('/api/scale/activity/activitys', c => {
  // Without the parameter this is NaN, which counts as no filter below.
  const status = Number(c.req.query('status'))
  const all = state(c, camps)
  // Taken from all camps and not from the filtered list, so the totals stay the same whichever
  // phase is asked for.
  const running = all.filter(camp => phaseInList(camp) === 1)
  const list = all
    .map((camp): CampRow => ({
      id: camp.id,
      title: camp.title,
      cover: team(camp.season),
      status: phaseInList(camp),
      ...timesOf(camp),
    }))
    .filter(camp => !status || camp.status === status)
  // Somebody in two running camps counts twice, as participants are told apart within one camp
  // only.
  const people_num = running.reduce((sum, camp) => sum + participants(c, camp).length, 0)
  return c.json({ ...ok({ activity_num: running.length, people_num }), list: paged(c, list) })
})

campSubject.get('/api/scale/activity/activitys/:id', c => {
  const camp = campNamed(c, c.req.param('id'))
  // Guests may look at the page too; their missing id matches no sign-up.
  const signedUp = membersOf(c, camp).filter(({ user_id }) => user_id === visitor(c)?.id)
  // Who has a place keeps it, whatever becomes of another box.
  const own = signedUp.find(({ health_status }) => health_status === ACCEPTED) ?? signedUp.at(-1)
  // The status and reason of the review are left out altogether for those without a paid sign-up,
  // as spreading undefined adds nothing. An unpaid order therefore looks like none.
  const data: Camp = {
    id: camp.id,
    title: camp.title,
    background_cover: team(camp.season),
    ...timesOf(camp),
    status: phaseOf(camp, own?.health_status === ACCEPTED),
    fee: camp.fee,
    question_id: HEALTH_QUESTIONNAIRE,
    health_notice: healthNotice(camp.fee),
    regulation: REGULATION,
    attention_notice: ATTENTION,
    qr_code: pageCode(c, `/bodyFat/camp/activeDetail?id=${camp.id}`),
    enroll_success: WELCOME,
    is_ranking_status: camp.hidesRanking ? 3 : 1,
    ...(own && { health_status: own.health_status, reason: own.reason }),
  }
  return c.json(ok(data))
})

/** What somebody has lost between a camp's first and last day. */
function lossOf(c: Call, camp: StoredCamp, user_id: number): Ranked | undefined {
  const person = state(c, people).find(({ id }) => id === user_id)
  // The first and last of these are taken as the two ends of the loss, so the records must be
  // stored in order of time.
  const all = state(c, records).filter(
    record => record.user_id === user_id && record.created_at >= camp.start_time && record.created_at <= camp.end_time,
  )
  const [first, last] = [all[0], all.at(-1)]
  // Without a weighing during the camp there is nothing to compare; the ranking drops these people
  // rather than showing them with 0.
  if (!person || !first || !last) return undefined
  return { headimg: person.headimg, username: person.username, ...lossBetween(first, last) }
}

campSubject.get('/api/scale/activity/activity/rankings/:id', c => {
  const camp = campNamed(c, c.req.param('id'))
  // An empty list in place of undefined makes flatMap leave out those without a result.
  const list = participants(c, camp)
    .flatMap(id => lossOf(c, camp, id) ?? [])
    .sort((one, other) => other.less_weight - one.less_weight)
  // Who gained counts as 0 here but stays in the list with his own number: losses of 3, 2 and -1
  // make a total of 5. It is summed before paging and so covers all pages.
  const total_less_weight = list.reduce((sum, { less_weight }) => sum + Math.max(0, less_weight), 0)
  return c.json({ ...ok({ total_less_weight }), list: paged(c, list) })
})

// The list carries what a row shows; the rest of a replay comes with its own page.
campSubject.get('/api/scale/replay', c =>
  c.json(okList(pagedRows(c, REPLAYS, ({ id, title, cover }) => ({ id, title, cover })))),
)

campSubject.get('/api/scale/replay/:id', c => {
  const replay = REPLAYS.find(({ id }) => id === Number(c.req.param('id')))
  if (!replay) throw new Refusal('没有找到这篇回放')
  return c.json(ok(replay))
})

// Signing up

payable('camp', {
  // Tells the payments module what is owed for a sign-up. Once it is paid nothing is due, and
  // payment stays possible until the camp's sign-up ends.
  find(c, id) {
    const signUp = state(c, signUps).find(one => one.id === id)
    if (!signUp) return undefined
    const { fee, title, apply_end_time } = campNamed(c, signUp.camp_id)
    return { id, user_id: signUp.user_id, due: signUp.isPaid ? 0 : fee, valid_time: apply_end_time, subject: title }
  },
  // Changes nothing but the payment: the sign-up is still waiting, and the two together put it on
  // the desk below.
  paid(c, id) {
    state(c, signUps).find(one => one.id === id)!.isPaid = true
  },
})

campSubject.get('/api/scale/activity/activity/paymethods', c => {
  user(c)
  const { activity_id } = c.req.query()
  // Who names no camp pays for an examination.
  if (!activity_id) return c.json(ok({ pay_methods: methodsFor(examFee(c)) }))
  const { id, fee, title, apply_end_time } = campNamed(c, activity_id)
  // No sign-up exists at this point, so a passing payable with the camp's own id and no user
  // stands in for it. It is never stored.
  const pay_methods = methodsFor({ id, user_id: 0, due: fee, valid_time: apply_end_time, subject: title })
  return c.json(ok({ pay_methods }))
})

// Orders a place and starts its payment. Everything that could rule the person out is asked before
// a sign-up is made: the camp, the box, the time, the health and the questionnaire.
campSubject.post('/api/scale/activity/scale/activity/pays', async c => {
  const person = user(c)
  const form = await body<PayRequest & { activity_id: number; interfere_num: number }>(c)
  const camp = campNamed(c, form.activity_id)
  // Rounded down before it is compared, so 1.7 means box 1 and can't get past the check for a box
  // that was already paid.
  const interfere_num = Math.floor(within(form.interfere_num, 0, 1000, '请填写第几盒'))
  if (!isOpen(camp)) throw new Refusal('当前不在报名时间内')
  refuseWhoMustNotLose(c, person)
  if (!profileOf(c, person) || !hasAnswered(c, person)) throw new Refusal('请先填写基础信息和健康问卷')
  const all = state(c, signUps)
  // Rejected sign-ups are passed over, which lets somebody try again for the same box. One that is
  // still unpaid is found and used again, so a second attempt at paying doesn't add another.
  const own = all.find(
    one =>
      one.camp_id === camp.id &&
      one.user_id === person.id &&
      one.interfere_num === interfere_num &&
      one.health_status !== REJECTED,
  )
  if (own?.isPaid) throw new Refusal(`第${interfere_num}盒已经报过名了`)
  const signUp = own ?? {
    id: payableId(c),
    camp_id: camp.id,
    user_id: person.id,
    interfere_num,
    isPaid: false,
    health_status: WAITING,
  }
  // Must come before the payment, because the hook above looks the sign-up up in this list by its
  // id.
  if (!own) all.push(signUp)
  return c.json(ok(await pay(c, 'camp', payableFor(c, 'camp', signUp.id), form)))
})

// What the camp's staff does

desk('camps', {
  title: '体脂营审核',
  // Shows the sign-ups of whoever is looking, so a person decides here on his own places. Those
  // unpaid or already decided don't appear.
  jobs(c) {
    const id = visitor(c)?.id
    return state(c, signUps)
      .filter(({ user_id, isPaid, health_status }) => user_id === id && isPaid && health_status === WAITING)
      .map(signUp => ({
        id: signUp.id,
        name: campNamed(c, signUp.camp_id).title,
        actions: [
          ['通过', 'accept'],
          ['驳回', 'reject'],
        ],
      }))
  },
  act(c, id, action) {
    const signUp = state(c, signUps).find(one => one.id === id)
    // An unpaid sign-up can't be decided on: a rejection would pay back a fee that never came in.
    if (!signUp?.isPaid) throw new Refusal('没有找到这个报名')
    // Lets each sign-up be decided once, so that its fee can't be refunded twice.
    if (signUp.health_status !== WAITING) throw new Refusal('这个报名已经审核过了')
    const { id: camp, fee, title } = campNamed(c, signUp.camp_id)
    if (action === 'accept') {
      signUp.health_status = ACCEPTED
      tell(c, signUp.user_id, '报名已通过', `你已加入${title}，开营那天见`, toCamp(camp))
    }
    if (action === 'reject') {
      const reason = '健康问卷里有不适合减脂的情况'
      Object.assign(signUp, { health_status: REJECTED, reason })
      // The refund goes to the balance whichever way the fee was paid; for camp 1 that is 19,900
      // fen.
      move(c, signUp.user_id, 'balance', fee, KINDS.refund, title)
      tell(c, signUp.user_id, '报名未通过', `${reason}，报名费已退回余额`, toCamp(camp))
    }
  },
})

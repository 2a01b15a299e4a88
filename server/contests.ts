/*
 * Runs a fat-loss contest from sign-up to ranking. A sign-up ties a person to a starting weigh-in,
 * three uploads and a status; it waits until the review desk accepts or rejects it, and a rejected
 * person may send another. Contests, sign-ups, weigh-ins and people are read from shared state on
 * each request. Status and ranking are worked out from the clock and the scale's records and never
 * stored, so a new weigh-in counts at once.
 */
import type { Contest, ContestMedia, ContestRank, ContestRecord, RejectedSignUp, SignUpForm } from '../src/api/contests'
import { AUTHORS } from './content/authors'
import { desk } from './desks'
import {
  body,
  DAY,
  dayOf,
  entries,
  mine,
  minuteOf,
  nextId,
  ok,
  okList,
  paged,
  Refusal,
  startOfDay,
  state,
  subject,
  text,
  user,
  visitor,
  type Call,
} from './frame'
import { people } from './people'
import { lossBetween, records, recordsOf, refuseWhoMustNotLose, type StoredRecord } from './scale'
import { tell } from './shopMessages'
import { uploadedAddress } from './uploads'
import { part } from './world'

// A contest that the scale decides.

type Times = Pick<Contest, 'enroll_start_time' | 'enroll_end_time' | 'start_time' | 'end_time'>
/**
 * Only what stays fixed is stored. Whether a contest is open and how the visitor stands in it
 * depend on the moment and the caller, and are added when the detail is asked for.
 */
type StoredContest = Pick<Contest, 'id' | 'name' | 'introduce'> & Times

/**
 * HTML for the app to show. The image's size and the sums in its alt text repeat what the prize
 * picture draws.
 */
const INTRODUCE = `<h3>前三名奖金</h3>
  <p><img src="/files/contest/prizes.svg" alt="第一名5000元，第二名3000元，第三名1000元" width="638" height="168"></p>
  <h3>三步参赛</h3><p><b>1&emsp;报名</b>&emsp;传正侧面照和上秤视频</p><p><b>2&emsp;上秤</b>&emsp;每周至少上秤一次</p><p><b>3&emsp;排名</b>&emsp;减脂率越高，名次越靠前</p>
  <h3>怎么算减脂率</h3><p>报名时的脂肪重量，减去最近一次的，再除以报名时的。数字都来自体脂秤，不能手填。</p>`

const NOTICE = `<ul><li>怀孕、哺乳、未满18岁，或者正在治疗慢性病的，请不要参赛。</li>
  <li>早上如厕后、吃早饭前上秤，每次穿得差不多。</li><li>不要断食、脱水或者服用减肥药，发现后取消成绩。</li>
  <li>头晕、心慌时马上停下来，联系督导或去医院。</li></ul>`

/**
 * Places the contests around the day the data began, so that one is under way and one lies ahead.
 * Numbers are days from that day's start, and both ends stop a minute before midnight: sign-up for
 * the first contest, until 14, closes at 23:59 of the day 13 days later.
 */
function seed(began: number): StoredContest[] {
  const today = startOfDay(dayOf(began))
  const contest = (id: number, name: string, [from, until]: number[], [start, end]: number[]): StoredContest => ({
    id,
    name,
    introduce: INTRODUCE,
    enroll_start_time: today + from! * DAY,
    enroll_end_time: today + until! * DAY - 60_000,
    start_time: today + start! * DAY,
    end_time: today + end! * DAY - 60_000,
  })
  return [contest(1, '冬季全民减脂大赛', [-28, 14], [-21, 69]), contest(2, '春季全民减脂大赛', [75, 95], [85, 175])]
}

const contests = part('contests', seed)

function contestNamed(c: Call, id: unknown) {
  // The id comes as text from an address or as a number from a form, hence Number. Something that
  // isn't a number becomes NaN, which equals no id and ends in the refusal.
  const contest = state(c, contests).find(one => one.id === Number(id))
  if (!contest) throw new Refusal('没有找到这场大赛')
  return contest
}

const [TO_COME, OVER, OPEN, RUNNING] = [2, 3, 4, 5]

/**
 * The order of the tests matters, because sign-up and contest overlap. The first contest starts on
 * day -21 but takes sign-ups until day 14: in between it counts as OPEN, afterwards as RUNNING. A
 * gap between the close of sign-up and the start would count as TO_COME.
 */
function statusOf({ enroll_start_time, enroll_end_time, start_time, end_time }: Times, now = Date.now()) {
  if (now > end_time) return OVER
  if (now >= enroll_start_time && now <= enroll_end_time) return OPEN
  return now < start_time ? TO_COME : RUNNING
}

// Signing up

const [WAITING, ACCEPTED, REJECTED] = [1, 2, 3]

/**
 * One attempt to take part. A rejected one is kept as it is and the next try is added behind it,
 * so a person can have several for one contest, and the last one counts.
 */
interface SignUp {
  id: number
  user_id: number
  contest_id: number
  user_name: string
  phone: string
  /** The weigh-in that he began with. */
  record_id: number
  /**
   * Empty for those who were seeded, otherwise front, side and film in the order of MEDIA.
   */
  media: ContestMedia[]
  status: number
  /**
   * The reason for a rejection, empty in any other status.
   */
  remark: string
}

/** Those who were there before the shop moved to this server are in already. */
const signUps = part('contestSignUps', (began, hiddenId): SignUp[] => {
  const [{ start_time }] = seed(began) as [StoredContest]
  // Seeds the weigh-ins with the same arguments to learn their ids. Each author begins with his
  // first record since the contest's start; one without any gets 0, which matches no record and
  // leaves his result at zero.
  const all = records.seed(began, hiddenId)
  return AUTHORS.map(({ id: user_id, name }, place) => ({
    id: place + 1,
    user_id,
    contest_id: 1,
    user_name: name,
    phone: '',
    record_id: all.find(record => record.user_id === user_id && record.created_at >= start_time)?.id ?? 0,
    media: [],
    status: ACCEPTED,
    remark: '',
  }))
})

/**
 * Takes the last one, so a new try hides the rejected one before it. Without a visitor the result
 * is falsy, which callers meet with ?. and defaults.
 */
const ownSignUp = (c: Call, contest: StoredContest) =>
  visitor(c) && mine(c, state(c, signUps)).findLast(({ contest_id }) => contest_id === contest.id)

/** How old a weigh-in may be that somebody begins with: who was heavier long ago has no head start. */
const FRESH = 3

/**
 * Weigh-ins that may serve as a start: made since sign-up opened, and today or on the two days
 * before. On the 10th that reaches back to the start of the 8th. Filtering has already made a new
 * array, so reverse leaves the stored order alone.
 */
const countingRecords = (c: Call, contest: StoredContest) =>
  recordsOf(c, user(c))
    .filter(({ created_at }) => created_at >= contest.enroll_start_time)
    .filter(({ created_at }) => created_at >= startOfDay(dayOf(Date.now())) - (FRESH - 1) * DAY)
    .reverse()

export const contestSubject = subject()

const PATH = '/api/scale/fat/loss/competition'

contestSubject.get(`${PATH}/activity/detail/:id`, c => {
  const contest = contestNamed(c, c.req.param('id'))
  const own = ownSignUp(c, contest)
  return c.json(
    ok<Contest>({
      ...contest,
      cover: '/files/contest/podium.svg',
      activity_status: statusOf(contest),
      enroll_status: own?.status ?? 0,
      enroll_remark: own?.remark ?? '',
      attention_notice: NOTICE,
      health_status: 1,
      example_video: '/files/film/weigh-in.webm',
      front_example_image: '/files/contest/front.svg',
      side_example_image: '/files/contest/side.svg',
    }),
  )
})

contestSubject.get(`${PATH}/last/rejected/enroll/info`, c => {
  user(c)
  const own = ownSignUp(c, contestNamed(c, c.req.query('activity_id')))
  if (own?.status !== REJECTED) return c.json(ok({}))
  // Unpacking by place works because a sign-up can only be rejected after waiting, and those that
  // wait were stored with all three uploads in the order of MEDIA.
  const [front, side, film] = own.media as [ContestMedia, ContestMedia, ContestMedia]
  return c.json(
    ok<RejectedSignUp>({
      user_name: own.user_name,
      front_image: front.url,
      front_upload_id: front.upload_id,
      side_image: side.url,
      side_upload_id: side.upload_id,
      video: film.url,
      video_upload_id: film.upload_id,
    }),
  )
})

contestSubject.get(`${PATH}/activity/record`, c =>
  c.json(
    okList(
      countingRecords(c, contestNamed(c, c.req.query('activity_id'))).map(
        ({ id, weight, bmi, fat, created_at }): ContestRecord => ({ id, weight, bmi, fat, record_time: created_at }),
      ),
    ),
  ),
)

/**
 * The order counts twice: the first upload missing decides the message, and the rejected sign-up
 * is read back by place. The second column is the purpose a file must have been uploaded for, so a
 * photo can't stand in for the film.
 */
const MEDIA: [type: ContestMedia['type'], upload_type: string, missing: string][] = [
  [1, 'fat_loss_competition_image', '请上传正面照'],
  [2, 'fat_loss_competition_image', '请上传侧面照'],
  [3, 'fat_loss_competition_video', '请上传视频'],
]

contestSubject.post(`${PATH}/activity/enroll`, async c => {
  const person = user(c)
  const form = await body<SignUpForm>(c)
  const contest = contestNamed(c, form.activity_id)
  const sent = entries<ContestMedia>(form.media)
  // Gives NaN when the type wasn't sent. NaN equals nothing, so a missing upload never looks like
  // a repeated one.
  const uploadOf = (wanted: number) => Number(sent.find(one => Number(one.type) === wanted)?.upload_id)
  const user_name = text(form.user_name, 20).replace(/\s/g, '')
  // Searched only among the person's own recent weigh-ins, so an old record or somebody else's id
  // is treated as no weigh-in at all.
  const record = countingRecords(c, contest).find(({ id }) => id === Number(form.scale_user_id))
  // Nothing is awaited from here to the push, so two requests arriving together can't both find no
  // sign-up and both add one. This also comes before the check of the dates: a repeat still gets
  // its answer after sign-up has closed.
  const own = ownSignUp(c, contest)
  if (own && own.status !== REJECTED) {
    // The length has to be tested, because every is true for an empty list: without it, a seeded
    // participant's new form would pass as a repeat instead of being told that he is in already.
    const isSame = own.media.length && own.media.every(({ type, upload_id }) => uploadOf(type) === upload_id)
    if (!isSame) throw new Refusal(own.status === WAITING ? '报名正在审核，请耐心等待' : '您已经报过名了')
    // The same photos and film again are the same sign-up: an answer got lost. `storeOnce` would refuse one whose name or
    // weigh-in he has mended since.
    if (own.status === WAITING) {
      // A repeat may correct the name or the weigh-in while the sign-up waits. An empty name or an
      // unusable record keeps the old value.
      Object.assign(own, { user_name: user_name || own.user_name, record_id: record?.id ?? own.record_id })
    }
    return c.json(ok())
  }
  if (statusOf(contest) !== OPEN) throw new Refusal('现在不在报名时间内')
  refuseWhoMustNotLose(c, person)
  if (!user_name) throw new Refusal('请输入姓名')
  // The number is taken from the account, and the one in the form isn't read.
  if (!person.phone) throw new Refusal('请绑定手机号')
  if (!record) throw new Refusal('请选择当天体重')
  // Throws at the first upload without an address, and nothing has been stored by then, so a
  // refused form leaves no trace.
  const media = MEDIA.map(([type, upload_type, missing]): ContestMedia => {
    const upload_id = uploadOf(type)
    const url = uploadedAddress(c, upload_id, upload_type)
    if (!url) throw new Refusal(missing)
    return { type, url, upload_id }
  })
  const all = state(c, signUps)
  all.push({
    id: nextId(all),
    user_id: person.id,
    contest_id: contest.id,
    user_name,
    phone: person.phone,
    record_id: record.id,
    media,
    status: WAITING,
    remark: '',
  })
  return c.json(ok())
})

/**
 * Actions that reject, with what the person is told. 'accept' has no entry, and the empty remark
 * that follows is what makes act accept. A new reason therefore needs an entry here besides its
 * button in jobs.
 */
const REASONS: Record<string, string | undefined> = {
  photos: '照片没有拍到全身，请站远一点，重新拍正面和侧面',
  film: '视频最后没有拍清体脂秤上的数字',
}

desk('contest', {
  title: '减脂大赛审核',
  jobs: c =>
    state(c, signUps)
      .filter(({ user_id, status }) => user_id === visitor(c)?.id && status === WAITING)
      .map(({ id, contest_id, user_name }) => ({
        id,
        name: `${user_name}，${contestNamed(c, contest_id).name}`,
        actions: [
          ['通过', 'accept'],
          ['照片不合格', 'photos'],
          ['视频不合格', 'film'],
        ],
      })),
  act(c, id, action) {
    const signUp = state(c, signUps).find(one => one.id === id)
    // Covers an unknown id as well as a second click on a finished job, so a decision can't be
    // reversed or its message sent twice.
    if (signUp?.status !== WAITING) throw new Refusal('这个报名已经审核过了')
    const remark = REASONS[action] ?? ''
    Object.assign(signUp, { status: remark ? REJECTED : ACCEPTED, remark })
    const { name } = contestNamed(c, signUp.contest_id)
    if (remark) tell(c, signUp.user_id, '大赛报名未通过', `${name}：${remark}`)
    else tell(c, signUp.user_id, '大赛报名已通过', `你已加入${name}，记得每周上秤`)
  },
})

// The ranking

/** What somebody has lost since he began, as far as his scale says. */
function resultOf(c: Call, { end_time }: StoredContest, { user_id, record_id }: SignUp) {
  // Weigh-ins after the contest's end are left out, which freezes the ranking once it is over.
  const all = state(c, records).filter(record => record.user_id === user_id && record.created_at <= end_time)
  const first = all.find(({ id }) => id === record_id)
  // The last record in the list that is later than the start; this counts on records being stored
  // in order of time. With only the starting one there is no last, and the result is zero.
  const last = all.findLast(({ created_at }) => first && created_at > first.created_at)
  if (!first || !last) return { fat_loss_rate: 0, weight_diff: 0 }
  const { less_weight, less_fat } = lossBetween(first, last)
  const fat = Number(first.fatamount)
  // The share of the starting fat that is gone, to one decimal: 3 lost out of 20 gives 15. A start
  // without fat gives 0, since dividing by it would put NaN or Infinity into the sorting.
  return { fat_loss_rate: fat ? Number(((less_fat / fat) * 100).toFixed(1)) : 0, weight_diff: less_weight }
}

/**
 * Looks at each record instead of trusting their order, and gives 0 for an empty list.
 */
const latest = (all: StoredRecord[]) => all.reduce((last, { created_at }) => Math.max(last, created_at), 0)

contestSubject.get(`${PATH}/activity/rank`, c => {
  const contest = contestNamed(c, c.req.query('activity_id'))
  // Only accepted sign-ups are ranked, and one whose person is gone drops out because flatMap
  // flattens the empty list away. Equal rates are settled by the weight lost. Those equal in both
  // still get places one after the other.
  const ranks = state(c, signUps)
    .filter(({ contest_id, status }) => contest_id === contest.id && status === ACCEPTED)
    .flatMap(signUp => {
      const person = state(c, people).find(({ id }) => id === signUp.user_id)
      if (!person) return []
      return { user_id: person.id, headimg: person.headimg, username: person.username, ...resultOf(c, contest, signUp) }
    })
    .sort((one, other) => other.fat_loss_rate - one.fat_loss_rate || other.weight_diff - one.weight_diff)
    .map((rank, place): ContestRank => ({ ...rank, ranking: place + 1 }))
  const weighed = latest(state(c, records).filter(({ user_id }) => ranks.some(rank => rank.user_id === user_id)))
  // Looked up in the whole ranking before it is cut into pages, so a visitor far down sees his
  // place on the first page too.
  const user_ranking = ranks.find(({ user_id }) => user_id === visitor(c)?.id)
  // Spreading 0 or undefined adds nothing, so update_time is absent while nobody is ranked, and
  // user_ranking for a visitor who isn't in the ranking.
  const data = { ...(ranks.length && { update_time: minuteOf(weighed) }), ...(user_ranking && { user_ranking }) }
  return c.json({ ...ok(data), list: paged(c, ranks, 50) })
})

/*
 * Keeps one body profile for each user and serves the page that shows and edits it. Weights are
 * stored in kg but cross these routes in jin, so reading doubles them and saving halves them. A
 * save checks the fields one after the other, looks up the names of the regions, then holds the
 * goal against the least healthy weight, and stores only when nothing was refused. Other modules
 * get at the stored profile, with or without an age, through the helpers exported here.
 */
import type { BodyProfile } from '../src/api/scale'
import { healthyWeights } from './bodyIndicators'
import {
  body,
  dayOf,
  HOUR,
  ok,
  Refusal,
  replaceOrAdd,
  startOfDay,
  state,
  subject,
  user,
  within,
  type Call,
} from './frame'
import { XIAOMAN, ZHOU, type Person } from './people'
import { regionName } from './regions'
import { part } from './world'

/** Weights in kg, as everywhere but on the rulers of the profile page. */
export interface Profile {
  user_id: number
  /**
   * 1 is male and 2 female; the answers give 0 where there is no profile.
   */
  sex: number
  /** A day such as 1998-05-03. */
  birthday: string
  height: number
  initial_weight: number
  /**
   * 0 is accepted as well, and then isn't held against the least healthy weight.
   */
  goal_weight: number
  province_id: number
  city_id: number
  province: string
  city: string
}

const profiles = part('bodyProfiles', (): Profile[] => [
  {
    user_id: XIAOMAN,
    sex: 2,
    birthday: '1998-05-03',
    height: 165,
    initial_weight: 64.5,
    goal_weight: 55,
    province_id: 33,
    city_id: 3301,
    province: '浙江省',
    city: '杭州市',
  },
  {
    user_id: ZHOU,
    sex: 1,
    birthday: '1989-11-12',
    height: 174,
    initial_weight: 82,
    goal_weight: 72,
    province_id: 33,
    city_id: 3301,
    province: '浙江省',
    city: '杭州市',
  },
])

/**
 * Undefined for somebody who hasn't filled in a profile yet, so callers must allow for that.
 */
export const profileOf = (c: Call, { id }: Person) => state(c, profiles).find(profile => profile.user_id === id)

/** What the need of energy follows from, beside the weight. */
export function bodyOf(c: Call, person: Person) {
  const profile = profileOf(c, person)
  return profile && { ...profile, age: Number(ageOf(profile)) }
}

/**
 * Both days are written as year-month-day with leading zeros, so the month and day compare as
 * text. Born on 1998-05-03, one is 2024 - 1998 - 1 = 25 on 2024-05-02 and 26 a day later.
 */
function ageOn(birthday: string, today: string) {
  const years = Number(today.slice(0, 4)) - Number(birthday.slice(0, 4))
  return today.slice(5) < birthday.slice(5) ? years - 1 : years
}

/**
 * An empty string, not 0, stands for an unknown age, as in the other empty fields of the answers.
 */
export const ageOf = (profile?: Profile) => (profile?.birthday ? ageOn(profile.birthday, dayOf(Date.now())) : '')

export const bodyProfile = subject()

/**
 * Jin in a kilogram: a stored 64.5 kg goes out as 129, and 129 from the form is stored as 64.5.
 */
const JIN = 2

bodyProfile.get('/api/scale/users', c => {
  const person = user(c)
  const profile = profileOf(c, person)
  const answer: BodyProfile = {
    id: person.id,
    username: person.username,
    headimg: person.headimg,
    sex: profile?.sex ?? 0,
    birthday: profile?.birthday ?? '',
    age: ageOf(profile),
    height: profile?.height ?? '',
    initial_weight: profile ? profile.initial_weight * JIN : '',
    goal_weight: profile ? profile.goal_weight * JIN : '',
    province_id: profile?.province_id ?? '',
    city_id: profile?.city_id ?? '',
    province: profile?.province ?? '',
    city: profile?.city ?? '',
  }
  return c.json(ok(answer))
})

/**
 * The app sends the day's midnight where the phone is. Further east, and in the summers of 1986 to 1991 in China too,
 * that is still the evening before.
 */
const birthdayOf = (midnight: number) => dayOf(midnight + 4 * HOUR)

bodyProfile.post('/api/scale/refine/information', async c => {
  const { id: user_id } = user(c)
  const form =
    await body<
      Record<'sex' | 'birthday' | 'height' | 'initial_weight' | 'goal_weight' | 'province_id' | 'city_id', number>
    >(c)
  const sex = within(form.sex, 1, 2, '请设置性别')
  const birthday = birthdayOf(within(form.birthday, startOfDay('1900-01-01'), Date.now(), '请选择生日'))
  const [province_id, city_id] = [Number(form.province_id), Number(form.city_id)]
  const [province, city] = [await regionName(province_id), await regionName(city_id)]
  // The names come from the ids and not from the form, so an id without a region can't get into a
  // profile.
  if (!province || !city) throw new Refusal('请选择地址')
  const profile: Profile = {
    user_id,
    sex,
    birthday,
    height: within(form.height, 50, 250, '身高有误'),
    initial_weight: within(form.initial_weight, 10, 800, '初始体重有误') / JIN,
    goal_weight: within(form.goal_weight, 0, 800, '目标体重有误') / JIN,
    province_id,
    city_id,
    province,
    city,
  }
  // Reckoned from the new height, birthday and sex, not from the stored ones, and before anything
  // is stored, so a refusal leaves the old profile as it was.
  const { least } = healthyWeights({ height: profile.height, age: Number(ageOf(profile)), isMale: sex === 1 })
  if (profile.goal_weight && profile.goal_weight < least) {
    // Rounded up so that the number named would itself be accepted: a least weight of 50.3 kg is
    // 100.6 jin, the message says 101, and 101 / 2 = 50.5 passes.
    throw new Refusal(`目标体重最低${Math.ceil(least * JIN)}斤，再低就伤身体了`)
  }
  replaceOrAdd(state(c, profiles), profile, 'user_id')
  return c.json(ok())
})

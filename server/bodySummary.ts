/*
 * Answers one request with what the head of the scale's pages shows about a person: the profile,
 * the figures of the last weighing and the summary of the plan. Whatever lacks its source, be it a
 * profile or a record, goes out as an empty string, or 0 for the sex.
 */
import type { HealthData } from '../src/api/scale'
import type { IndicatorName } from '../src/rules/bodyData'
import { ageOf, profileOf } from './bodyProfile'
import { DAY, ok, subject } from './frame'
import { planSummary } from './planProgress'
import { personAskedFor, recordsOf } from './scale'

export const bodySummary = subject()

/** The body fat that each figure of the app depicts. */
const FIGURES = { male: [8, 12, 15, 20, 25, 30, 35], female: [15, 20, 25, 30, 35, 40, 45] }

/**
 * The place of the nearest figure, not its body fat: a man's 22 is nearest to 20, which gives 3.
 * Halfway between two, indexOf takes the first and so the leaner one.
 */
function figureFor(fat: number, sex: number) {
  const distances = FIGURES[sex === 1 ? 'male' : 'female'].map(depicted => Math.abs(depicted - fat))
  return distances.indexOf(Math.min(...distances))
}

bodySummary.get('/api/scale/top/information', c => {
  const person = personAskedFor(c)
  const profile = profileOf(c, person)
  // Counts on the records being in order of time, with the newest at the end.
  const last = recordsOf(c, person).at(-1)
  const latest = (field: IndicatorName) => (last ? Number(last[field]) : '')
  // The weights stay in kg here, unlike in the profile's own answer.
  const summary: HealthData = {
    sex: profile?.sex ?? 0,
    fat_level: last && profile ? figureFor(Number(last.fat), profile.sex) : '',
    fat: latest('fat'),
    fat_type: last?.fat_type ?? '',
    score: latest('score'),
    latest_weight: latest('weight'),
    initial_weight: profile?.initial_weight ?? '',
    goal_weight: profile?.goal_weight ?? '',
    height: profile?.height ?? '',
    bmi: latest('bmi'),
    moisture: latest('moisture'),
    age: ageOf(profile),
    birthday: profile?.birthday ?? '',
    username: person.username,
    headimg: person.headimg,
    join_time: Math.floor((Date.now() - person.created_at) / DAY),
    is_show: 1,
    scale_fat_reduction_plan_arr: planSummary(c, person),
  }
  return c.json(ok(summary))
})

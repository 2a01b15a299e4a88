/*
 * Plays the camps and questionnaires through simulated phones against the server, from the sign-up
 * with its payment and review to the rankings and the privacy of health answers. Within a test the
 * steps build on one another, because sheets, balance and sign-ups stay in that phone's server.
 * Where several people must see the same data, their phones are started on the same server.
 */
import { expect, test } from 'vitest'
import { signUps } from './camps'
import { md5 } from './people'
import { phoneOf } from './testing'

const CAMP = '/api/scale/activity'
const HEALTH = 2

/**
 * The first is a birthday in milliseconds, which a later test leaves out to see it named in the
 * refusal. Option 9 of question 207 doesn't exist and must be gone when the answers are read back.
 */
const answers = [
  { id: 201, content: '893952000000' },
  { id: 202, content: '165' },
  { id: 203, content: '60.5' },
  { id: 205, option: [2052] },
  { id: 207, option: [2070, 2073, 9] },
  { id: 208, option: [2081] },
  { id: 209, option: [2090] },
]

const sheet = (question: object[]) => ({ questionnaire_id: HEALTH, question, answer_text: '[]' })

test('a place in a camp needs answers and its fee, once for each box, and then its review', async () => {
  const phone = await phoneOf().as(10086)
  const order = { activity_id: 1, interfere_num: 1, pay_method: 1, device: 'app' }
  const fromBalance = { ...order, type: 'balancepay', pay_password: md5('123456') }
  // Pays from the balance with the right password for box 1 of camp 1, unless a field is given to
  // replace that.
  const join = async (more: object) =>
    (await phone.post(`${CAMP}/scale/activity/pays`, { ...fromBalance, ...more })).body
  expect((await join({})).error_msg).toMatch('健康问卷')
  await phone.post('/api/sheets', sheet(answers))

  expect((await join({ pay_password: md5('000000') })).error_code).toBeTruthy()
  // The sign-up for camp 2 ended days ago, so this is refused before any payment.
  expect((await join({ activity_id: 2 })).error_msg).toMatch('报名时间')
  // Read after the refused attempts, so the sums below count from the one payment that succeeds.
  const { balance } = (await phone.get('/api/user/paypasswords')).body.data
  expect((await join({})).error_msg).toBe('ok')
  // The fee of 199 yuan, in fen.
  expect((await phone.get('/api/user/paypasswords')).body.data.balance).toBe(balance - 19_900)
  expect((await join({})).error_msg).toMatch('已经报过名')

  const own = async () => (await phone.get(`${CAMP}/activitys/1`)).body.data
  expect(await own()).toMatchObject({ status: 1, health_status: 0 })
  const [job] = await phone.jobs('camps')
  await phone.decide('camps', job!.id, 'reject')
  // A rejection brings its reason to the camp's page and the whole fee back to the balance.
  expect(await own()).toMatchObject({ health_status: 2, reason: expect.stringMatching('不适合减脂') })
  expect((await phone.get('/api/user/paypasswords')).body.data.balance).toBe(balance)
  // A rejected sign-up no longer takes up its box, so the same number can be paid for again.
  expect((await join({})).error_msg).toBe('ok')
  expect(await own()).toMatchObject({ health_status: 0 })

  // A place that is only ordered has brought nothing that could go back.
  const { sign } = (await join({ interfere_num: 2, type: 'wechatpay' })).data
  const { id } = phone.server.world.get(signUps).at(-1)!
  expect((await phone.decide('camps', id, 'reject')).status).toBe(400)
  // Still only the second payment for box 1 is missing; a refund for the unpaid box would show
  // here.
  expect((await phone.get('/api/user/paypasswords')).body.data.balance).toBe(balance - 19_900)

  // Whatever becomes of another box, an accepted place stays.
  const [place] = await phone.jobs('camps')
  await phone.decide('camps', place!.id, 'accept')
  // Now box 2 is paid too and waits for its review, while the page must go on showing the accepted
  // box 1.
  await phone.post('/simulator/payment', { out_trade_no: sign.out_trade_no })
  expect(await own()).toMatchObject({ health_status: 1 })
  await phone.decide('camps', id, 'reject')
  expect(await own()).toMatchObject({ health_status: 1 })
})

test('camps stand in every phase, which lists and pages count apart; the ranking follows the scales', async () => {
  const phone = await phoneOf().as(10086)
  const rows = (await phone.get(`${CAMP}/activitys`)).body.list.data as { id: number; status: number }[]
  // Camps 3 and 4 share a 3, since the list doesn't tell a sign-up that is over from one that
  // hasn't begun; their own pages below say 2 and 0.
  expect(rows.map(({ status }) => status)).toEqual([4, 1, 3, 3, 2])
  const phases = rows.map(async ({ id }) => (await phone.get(`${CAMP}/activitys/${id}`)).body.data.status)
  expect(await Promise.all(phases)).toEqual([1, 4, 2, 0, 5])
  const { list, data } = (await phone.get(`${CAMP}/activity/rankings/5`)).body
  const lost = list.data.map(({ less_weight }: { less_weight: number }) => less_weight)
  // Sorts a copy, because sort would otherwise reorder the list that it is compared with.
  expect(lost).toEqual([...lost].sort((one, other) => other - one))
  expect(data.total_less_weight).toBeGreaterThan(lost[0])
})

test('a guest may answer a quiz, and only a quiz', async () => {
  const guest = await phoneOf().start()
  // An option's id is ten times that of its question plus its place, so this picks the first
  // option of each.
  const question = [104, 105, 107, 108].map(id => ({ id, option: [id * 10] }))
  const quiz = { questionnaire_id: 1, question: [...question, ...[101, 102, 103].map(id => ({ id, content: '1' }))] }
  expect((await guest.post('/api/sheets', quiz)).body).toMatchObject({ error_msg: 'ok', data: { id: 1 } })
  expect((await guest.post('/api/sheets', sheet(answers))).status).toBe(401)
})

test('health answers are for the person, his coach and whoever has his link; what is missing is named', async () => {
  const phone = await phoneOf().as(10086)
  // Without the first answer the refusal must name the date of birth.
  expect((await phone.post('/api/sheets', sheet(answers.slice(1)))).body.error_msg).toMatch('出生日期')
  await phone.post('/api/questions/draft', { question_id: HEALTH, value: '[1]' })
  expect((await phone.get(`/api/questions/draft/${HEALTH}`)).body.data.value).toBe('[1]')
  await phone.post('/api/sheets', sheet(answers))
  // Handing in the sheet clears the draft.
  expect((await phone.get(`/api/questions/draft/${HEALTH}`)).body.data.value).toBe('')

  const { data, list } = (await phone.get(`/api/answer/detail/${HEALTH}`)).body
  expect(list.find(({ id }: { id: number }) => id === 207).answer).toEqual([2070, 2073])
  const path = `/api/answer/detail/${HEALTH}?user_id=10086`
  const stranger = await phoneOf(phone.server).as(10020)
  expect((await stranger.get(path)).status).toBe(403)
  // The ticket from the owner's answer is what opens the sheet to a stranger.
  expect((await stranger.get(`${path}&ticket=${data.ticket}`)).status).toBe(200)
  const coach = await phoneOf(phone.server).as(10010)
  // The coach needs no ticket and sees the same, but may not answer in the person's place.
  expect((await coach.get(path)).body.data).toEqual({ ...data, is_can_answer: 0 })
})

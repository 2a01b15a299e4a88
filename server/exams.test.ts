/*
 * Plays the phone against a test server and checks the exam routes by their answers alone. A paper
 * is drawn by GET, answered through known(), which looks the solutions up in the topic tables, and
 * handed in by POST. The later tests add the clock, the fee with its education fund, and what
 * follows from passing. Steps build on each other within a test, because the server keeps papers,
 * fees and balances between requests.
 */
import { expect, test, vi } from 'vitest'
import type { ExamQuestion } from '../src/api/exams'
import { TOPICS } from './content/examTable'
import { OWNER, XIAOMAN, ZHOU } from './people'
import { phoneOf } from './testing'

/**
 * Questions of all topics in one list, so known() needs no topic. That works as long as no two
 * topics share a question id.
 */
const bank = TOPICS.flatMap(({ bank }) => bank)

/** The answers of somebody who knows them all. */
const known = (paper: ExamQuestion[]) =>
  paper.map(({ id, type }) => {
    const { options, words } = bank.find(question => question.id === id)!
    // Options are numbered from 1, as the server numbers them. If the second and third are right
    // this gives ['2', '3'], sent reversed below, so marking must not depend on order, nor on
    // numbers instead of text.
    const right = options.flatMap(({ isRight }, place) => (isRight ? String(place + 1) : []))
    return type === 3
      ? { id, answer: [0], content: `我想是${words.map(group => group.at(-1)).join('，')}。` }
      : { id, answer: right.reverse(), content: '' }
  })

test('a paper goes out without its answers, and is marked by them once', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const topic = '/api/agency/topics/1'
  // No paper has been drawn yet, so there is nothing to mark these answers against.
  expect((await phone.post(topic, { topics: [] })).status).toBe(400)

  const paper = (await phone.get('/api/agency/topics/questions/random/1')).body
  expect(paper.data.answer_time).toBe(600)
  expect(new Set(paper.list.map(({ type }: ExamQuestion) => type))).toEqual(new Set([1, 2, 3]))
  // Searching the serialized paper also catches a solution nested inside an option.
  expect(JSON.stringify(paper)).not.toMatch(/is_correct|desc/)

  const topics = known(paper.list)
  // Half of a multiple choice is wrong.
  const several = paper.list.findIndex(({ type }: ExamQuestion) => type === 2)
  // known() keeps the order of the paper, so one index serves both lists. A right option left out
  // makes the whole question wrong: nine right of ten is a score of 90.
  topics[several]!.answer.pop()
  const result = (await phone.post(topic, { topics })).body
  expect(result.data).toEqual({ score: 90, pass_mark: 60 })
  expect(result.list[several]).toMatchObject({ is_correct: 0, desc: expect.any(String) })
  // A second hand-in of the same paper changes nothing.
  expect((await phone.post(topic, { topics: [] })).body.data.score).toBe(90)
})

test('a paper has to arrive in its time, with a little more for its way', async () => {
  // The real clock is taken before the spy replaces it; otherwise the mock would call itself
  // without end.
  const { now } = Date
  const phone = await phoneOf().as(XIAOMAN)
  const handIn = async (seconds: number) => {
    await phone.get('/api/agency/topics/questions/random/1')
    // The paper is drawn by the real clock and only the hand-in sees the later time. The mock has
    // to go before the next draw, or that paper would start in the future as well.
    vi.spyOn(Date, 'now').mockImplementation(() => now() + seconds * 1000)
    const { status } = await phone.post('/api/agency/topics/1', { topics: [] })
    vi.restoreAllMocks()
    return status
  }
  // 630 seconds is past the paper's 600 but within the 120 added for the way; 900 is past both.
  // The second call draws afresh, else it would get the stored result of the first.
  expect(await handIn(630)).toBe(200)
  expect(await handIn(900)).toBe(400)
})

test('the nutritionist’s examination is for the highest level, once its fee is paid', async () => {
  const server = phoneOf().server
  const draw = '/api/agency/topics/questions/random/2'
  const pay = '/api/coach/nutritionist/pay/method'
  const agent = await phoneOf(server).as(ZHOU)
  expect((await agent.get(draw)).body.error_msg).toContain('您的等级无法参加考试')

  const dealer = await phoneOf(server).as(OWNER)
  expect((await dealer.get(draw)).body.error_msg).toBe('请先支付考试费')
  expect((await dealer.get(pay)).body.error_msg).toBe('教育基金不足')
  // The fund holds 300_000 of a fee of 398_000, which leaves 98_000 to pay.
  const form = { type: 'alipay', amount: 98_000 }
  expect((await dealer.post(pay, { ...form, amount: 1 })).body.error_msg).toContain('应付金额有变化')
  expect((await dealer.post(pay, form)).body.data.provider).toBe('alipay')

  // The fund grows until it covers the fee, and pays once.
  await dealer.decide('educationFund', OWNER, 'grant')
  // The payment begun above settled nothing, so the fund pays here: 300_000 + 100_000 - 398_000
  // leaves 2_000. The second request finds the fee paid.
  await dealer.get(pay)
  await dealer.get(pay)
  expect((await dealer.get('/api/coach/nutritionist/money')).body.data).toMatchObject({
    education: 2_000,
    is_pay_activity: 1,
  })
  expect((await dealer.get(draw)).status).toBe(200)
  const { list } = (await dealer.get('/api/user/log/educations?type=50')).body.list
  // An array in toMatchObject must match in length too, so a second charge in the log would fail
  // here.
  expect(list.data[0].list).toMatchObject([{ type_name: '营养师考试', amount: 398_000 }])
})

test('who passes the nutritionist’s examination looks after others from that moment', async () => {
  const phone = await phoneOf().as(OWNER)
  // The fee has to be paid first: without it the draws in sit() are refused and bring no list.
  await phone.decide('educationFund', OWNER, 'grant')
  await phone.get('/api/coach/nutritionist/pay/method')
  const certificate = async () => (await phone.get('/api/badge/honor/book')).body.data
  const sit = async (knows: boolean) => {
    const { list } = (await phone.get('/api/agency/topics/questions/random/2')).body
    await phone.post('/api/agency/topics/2', { topics: knows ? known(list) : [] })
  }
  await sit(false)
  expect(await certificate()).toEqual({ star_num: 0, apply_coach_time: 0 })

  const { badge } = (await phone.get('/api/users')).body.data
  const before = Date.now()
  await sit(true)
  // Every sitting draws a new paper and is marked anew. Passing again must add no second star,
  // badge or message.
  await sit(true)
  expect(await certificate()).toEqual({ star_num: 1, apply_coach_time: expect.any(Number) })
  expect((await certificate()).apply_coach_time).toBeGreaterThanOrEqual(before)
  expect((await phone.get('/api/users')).body.data.badge).toHaveLength(badge.length + 1)
  const told = (await phone.get('/api/messages')).body.list.data as { title: string }[]
  expect(told.filter(({ title }) => title === '您已成为体脂督导')).toHaveLength(1)

  const newcomer = await phoneOf(phone.server).as(10087)
  await newcomer.post('/api/user/binds', { phone: '13500135000' })
  expect((await newcomer.get('/api/scale/coach/one/coach/1?my_coach=1')).body.data).toMatchObject({
    id: OWNER,
    is_nutritionist: 1,
    help_user_num: 1,
  })
  expect((await phone.post('/api/log-off')).status).toBe(400)
})

/*
 * Checks, through the routes that phones call, that a form sent twice leaves one record and that a
 * corrected form changes that record in place. Each test begins with phoneOf(), and further phones
 * join through phone.server. What was stored is read back by a route or straight from the server's
 * world. The rules behind it are those of storeOnce: same sender and path, within SOON, and a
 * record still as it was stored.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { people, XIAOMAN, ZHOU } from './people'
import { storedPosts } from './posts'
import { phoneOf } from './testing'

afterEach(() => void vi.useRealTimers())

const ADDRESSES = '/api/user/addresses'
const PLAN = '/api/scale/fat/reduction/plan'
const home = { consignee: '小满', phone: '13800138000', area_id: 330106, address: '文三路 12 号', is_default: 1 }
const quiz = {
  questionnaire_id: 1,
  question: [
    ...[104, 105, 107, 108].map(id => ({ id, option: [id * 10] })),
    ...[101, 102, 103].map(id => ({ id, content: '1' })),
  ],
}

test('a form that is sent again stands for the first, while that is there as it was', async () => {
  // Date alone is faked, so timers that a request may wait for keep running.
  vi.useFakeTimers({ toFake: ['Date'] })
  const phone = await phoneOf().as(10086)
  const send = async (form = home) => (await phone.post(ADDRESSES, form)).body.data.address_id as number
  const first = await send()
  expect(await send()).toBe(first)

  // The record no longer matches the fingerprint kept with the form, so the old words count as a
  // new address and the edit stays.
  await phone.put(`${ADDRESSES}/${first}`, { ...home, address: '文三路 21 号' })
  const second = await send()
  expect(second).not.toBe(first)
  await phone.delete(`${ADDRESSES}/${second}`)
  const third = await send()
  expect(third).not.toBe(second)
  vi.setSystemTime(Date.now() + 15 * 60_000)
  expect(await send()).not.toBe(third)
  // Four were stored and the second was deleted, which leaves three beside the two that were there
  // at the start.
  expect((await phone.get(ADDRESSES)).body.list).toHaveLength(2 + 3)
})

test('what was written is there once, and guests are told apart', async () => {
  const phone = await phoneOf().as(10086)
  // The awaits in the array run in turn, so the second form leaves after the first was answered.
  const twice = async (path: string, form: object) => [await phone.post(path, form), await phone.post(path, form)]
  for (const [path, form] of [
    ['/api/body/circumference/measurement/record', { waist: 77, type: 1 }],
    ['/api/sheets', quiz],
  ] as const) {
    const [one, other] = await twice(path, form)
    expect(one!.body.data.id).toBeGreaterThan(0)
    expect(other!.body).toEqual(one!.body)
  }
  await twice(`${PLAN}/today/feel`, { content: '坚持下来了', fat_reduction_plan_id: 2 })
  const { list } = (await phone.get(`${PLAN}/detail/2`)).body
  // Splitting gives one piece more than there are matches, so 2 means the words stand there once.
  expect(JSON.stringify(list.scale_fat_reduction_plan_today_feel_list).split('坚持下来了')).toHaveLength(2)

  // Both guests send the same quiz to the same path; with no user id, storeOnce tells them apart
  // by token.
  const guests = [await phoneOf(phone.server).start(), await phoneOf(phone.server).start()]
  const sheets = await Promise.all(guests.map(guest => guest.post('/api/sheets', quiz)))
  expect(sheets[0]!.body.data.id).not.toBe(sheets[1]!.body.data.id)
})

type Phone = ReturnType<typeof phoneOf>

const bankCard = {
  name: '陈小满',
  card_num: '6222021202000123456',
  bank_code: 'ICBC',
  sub_branch: '杭州滨江支行',
  province_code: '33',
  city_code: '3301',
}

async function upload(phone: Phone, upload_type: string): Promise<number> {
  const form = new FormData()
  form.set('upload_type', upload_type)
  // These 8 bytes are the PNG signature with no picture behind it. latin1 keeps the first one a
  // single byte; UTF-8 would make two of it.
  form.set('file', new File([Buffer.from('\x89PNG\r\n\x1a\n', 'latin1')], 'a.png'))
  return (await phone.post('/api/wechat/miniapp/uploads', form)).body.data.upload_id
}

const POSTS = '/api/circle/article/store'
const post = (photo: number) => ({
  title: '晨跑',
  content: '第一天',
  image: [{ id: photo }],
  conversation_id: '1',
  draft: 0,
})
/**
 * Goes by the start of the title, so that a post with a corrected, longer title is still counted.
 */
const ownPosts = ({ server }: Phone) =>
  server.world.get(storedPosts).filter(({ user_id, title }) => user_id === XIAOMAN && title.startsWith('晨跑'))

test('what others have liked, or what has other photos, is no correction of a post', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const first = post(await upload(phone, 'feedback_img'))
  const second = post(await upload(phone, 'feedback_img'))
  for (const form of [first, second]) await phone.post(POSTS, form)
  expect(ownPosts(phone)).toHaveLength(2)
  const friend = await phoneOf(phone.server).as(ZHOU)
  // Index 1 is the newer post, the one a correction could be meant for; without the like, the next
  // form would overwrite it and the count would stay 2.
  await friend.post('/api/circle/article/like', { id: ownPosts(phone)[1]!.id })
  await phone.post(POSTS, { ...second, content: '第二天' })
  expect(ownPosts(phone)).toHaveLength(3)
})

test.each<{
  what: string
  path: string
  form: object | ((phone: Phone) => Promise<object>)
  /** One after the other, each after a lost answer. */
  corrections: object[]
  read: (phone: Phone) => Promise<unknown>
  expected: unknown
}>([
  {
    what: 'a bank card',
    path: '/api/user/bankcards',
    form: bankCard,
    corrections: [{ sub_branch: '杭州文三路支行' }, { card_num: '6222021202000123464' }],
    async read(phone) {
      const { id } = (await phone.get('/api/user/bankcards')).body.data
      return (await phone.get(`/api/user/bankcards/${id}`)).body.data
    },
    expected: { card_num: '6222021202000123464', sub_branch: '杭州文三路支行' },
  },
  {
    what: 'a salon',
    path: '/api/guoqing/activity/addplay',
    // The upload happens once, before the first send, so each correction carries the same photo
    // id.
    async form(phone) {
      const photo = await upload(phone, 'guoqing')
      return {
        join_num: '80',
        address: '文三路',
        selfie_path: photo,
        site_photos_one_path: photo,
        site_photos_tow_path: photo,
      }
    },
    corrections: [{ join_num: '8' }],
    // toMatchObject wants arrays of equal length, so a second salon would fail here.
    read: async phone => (await phone.get('/api/guoqing/activitys')).body.data.activit_user.play,
    expected: [{ join_num: 8, address: '文三路' }],
  },
  {
    what: 'a post',
    path: POSTS,
    form: async phone => post(await upload(phone, 'feedback_img')),
    corrections: [{ content: '第二天' }, { title: '晨跑两天' }],
    read: async phone => ownPosts(phone),
    expected: [{ title: '晨跑两天', content: '第二天' }],
  },
])('$what that is corrected after a lost answer is there once, as corrected', async one => {
  const phone = await phoneOf().as(XIAOMAN)
  const person = phone.server.world.get(people).find(({ id }) => id === XIAOMAN)!
  person.legal_name = { name: '陈小满', idcard: '330106199203154210', area_id: 330106 }
  let form = typeof one.form === 'function' ? await one.form(phone) : one.form
  // The empty correction sends the form as it is. Later ones add up, so the last post holds both
  // the new content and the new title.
  for (const correction of [{}, ...one.corrections]) {
    form = { ...form, ...correction }
    expect((await phone.post(one.path, form)).body.error_msg).toBe('ok')
  }
  expect(await one.read(phone)).toMatchObject(one.expected as object)
})

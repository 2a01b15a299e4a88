/*
 * Plays the photo vote through its routes, with phones signed in as different people. The first
 * test follows one vote as it is given, moved and taken back, and compares the whole ranking
 * before and after. The second follows one entry from its release through an edit to the deletion
 * of its post. Requests are repeated on purpose, since a lost answer must not count twice.
 */
import { expect, test } from 'vitest'
import type { RankingEntry } from '../src/api/votes'
import { XIAOMAN, ZHOU } from './people'
import { phoneOf } from './testing'

/**
 * The second test needs this account to have no order for the scale.
 */
const NEWCOMER = 10087

/**
 * `query` is appended as it is, so it has to begin with an ampersand.
 */
const ranking = async (phone: ReturnType<typeof phoneOf>, query = '') =>
  (await phone.get(`/api/rir/activity/ranking/list?period=0&page=1&page_size=15${query}`)).body

/**
 * Gives the path without the leading `/files/`, which is how the form sends it; the ranking shows
 * it with that prefix.
 */
async function upload(phone: ReturnType<typeof phoneOf>, upload_type = 'rir_activity') {
  const form = new FormData()
  form.append('upload_type', upload_type)
  form.append('file', new File([new Uint8Array([0xff, 0xd8, 0xff, 0xe0])], 'file'))
  return (await phone.post('/api/wechat/miniapp/uploads', form)).body.data.path as string
}

test('votes move people up, and only the moved vote counts', async () => {
  const phone = await phoneOf().as(ZHOU)
  const before: RankingEntry[] = (await ranking(phone)).list.data
  const [first, second] = before as [RankingEntry, RankingEntry]
  const vote = (how: string, { id }: RankingEntry) =>
    phone.post(`/api/rir/activity/${how}`, { activity_new_rir_ranking_id: id })
  await vote('add/like', second)
  // The answer got lost, and he taps again.
  expect((await vote('add/like', second)).status).toBe(200)
  // With a vote already given to `second`, a plain like for another entry is refused; only the
  // route below moves it.
  expect((await vote('add/like', first)).body.error_msg).toBe('您已经投过票了')
  await vote('add/other/user/like', first)
  const { data, list } = await ranking(phone)
  expect(data).toMatchObject({ is_like_other_user: 1, user_id: first.user_id })
  // `second` equals its row from before the vote, so the two taps on it have left nothing behind,
  // and `first` has gained exactly one.
  expect(list.data.slice(0, 2)).toEqual([{ ...first, is_like: 1, like_count: first.like_count + 1 }, second])
  // The second cancel finds no vote and still succeeds. The ranking must then be the one from the
  // start.
  for (const _time of [1, 2]) expect((await vote('cancel/like', first)).status).toBe(200)
  expect((await ranking(phone)).list.data).toEqual(before)
})

test('who has bought the scale takes part once, with photos of his own', async () => {
  const { server } = phoneOf()
  // Both phones share one server, so each sees what the other does.
  const other = await phoneOf(server).as(NEWCOMER)
  const release = '/api/rir/activity/release/photo'
  // The form is empty too, yet the refusal is about the purchase, which is checked before the
  // photos.
  expect((await other.post(release, {})).body.error_msg).toBe('买过体脂秤才能参加')

  const phone = await phoneOf(server).as(XIAOMAN)
  const foreign = await upload(other)
  const [first_cover, last_cover] = [await upload(phone), await upload(phone)]
  const form = { title: '轻了十五斤', content: '每天称一次', first_cover, last_cover }
  // The photo exists but another person uploaded it, so it counts as missing.
  expect((await phone.post(release, { ...form, last_cover: foreign })).body.error_msg).toBe('请上传使用后图片')
  expect((await phone.post(release, form)).status).toBe(200)
  // The answer got lost, and he sends it again; other photos are another entry.
  expect((await phone.post(release, form)).status).toBe(200)
  // One changed photo is enough to make it another entry; the first cover is still the same.
  const others = { ...form, last_cover: await upload(phone) }
  expect((await phone.post(release, others)).body.error_msg).toBe('您已经参加过了')

  const found: RankingEntry[] = (await ranking(phone, `&username=${encodeURIComponent('小满')}`)).list.data
  const own = found.find(({ user_id }) => user_id === XIAOMAN)!
  expect(own).toMatchObject({ like_count: 0, first_cover: `/files/${first_cover}` })
  // No covers are sent, so the photos must survive the edit, while the empty content replaces the
  // old one.
  const edit = { title: '轻了十六斤', content: '' }
  expect((await other.put(`/api/rir/activity/edit/${own.id}`, edit)).status).toBe(400)
  await phone.put(`/api/rir/activity/edit/${own.id}`, edit)
  expect((await phone.get(`/api/rir/activity/detail/${own.id}`)).body.data).toMatchObject({
    ...edit,
    last_cover: `/files/${last_cover}`,
  })

  // The post behind it is the same thing: when it goes, the vote for it is free again.
  await other.post('/api/rir/activity/add/like', { activity_new_rir_ranking_id: own.id })
  const posts = (await phone.get('/api/circle/article/list?page=1')).body.list.data
  const post = posts.find(({ rir_activity_id }: { rir_activity_id: number }) => rir_activity_id === own.id)
  // The vote given to the entry shows up as the like of its post.
  expect(post).toMatchObject({ title: '轻了十六斤', like_num: 1 })
  await phone.post('/api/circle/article/del', { id: post.id })
  // The voter did nothing himself: deleting the post has removed his vote, and he may give it
  // again.
  expect((await ranking(other)).data.is_like_other_user).toBe(0)
})

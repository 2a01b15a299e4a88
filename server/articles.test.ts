/*
 * Checks what different people see of comments, articles, materials and recipes. Before each test
 * a new phone is logged in as XIAOMAN; others join through phoneOf(phone.server), which puts them
 * on the same server, so that what one does can show up for the other.
 */
import { beforeEach, expect, test } from 'vitest'
import { AUTHORS } from './content/authors'
import { XIAOMAN, ZHOU } from './people'
import { ingredientsOf, recipes } from './recipes'
import { phoneOf } from './testing'

let phone: ReturnType<typeof phoneOf>
beforeEach(async () => {
  phone = await phoneOf().as(XIAOMAN)
})

/**
 * The cast promises TypeScript that there is a first author, whose id serves as the reader.
 */
const [{ id: READER }] = AUTHORS as [(typeof AUTHORS)[number]]
/**
 * Article 4 has no comments among the seeds, so the list holds just what a test has posted.
 */
const shownComments = async () => (await phone.get('/api/article/comments?article_id=4')).body.list.data

test('a comment is shown once it was approved, and never when it was refused', async () => {
  expect((await phone.post('/api/article/comments', { article_id: 4, content: ' \n ' })).status).toBe(400)
  // Sent again, since the answer got lost, it is still one comment.
  for (const content of ['很有用', '很有用', '加我微信'])
    await phone.post('/api/article/comments', { article_id: 4, content })
  expect(await shownComments()).toEqual([])
  // Three calls left two jobs, in the order of posting. The same phone has to ask, as the desk
  // shows waiting comments only to their author.
  const [useful, advert] = await phone.jobs('articleComments')
  await phone.decide('articleComments', useful!.id, 'pass')
  await phone.decide('articleComments', advert!.id, 'refuse')
  expect(await shownComments()).toMatchObject([{ content: '很有用', user: { username: '小满' } }])
})

test('who spreads an article sees each reading through his link, and no others', async () => {
  const spread = async () =>
    (await phone.get('/api/article/promotions')).body.list.data.find((one: { id: number }) => one.id === 4)
  // Takes the first entry of this category, which has to be article 4 for the sum below to come
  // out.
  const reads = async () => (await phone.get('/api/content/?content_cat_id=1&cat_id=12')).body.list.data[0].click_num
  const before = await reads()
  await phone.get(`/api/articles/4?from=${XIAOMAN}`)
  // Opening his own link does not make him a spreader, though the reading itself counts.
  expect(await spread()).toBeUndefined()
  const friend = await phoneOf(phone.server).as(READER)
  // Two readings come through XIAOMAN's link, one through another's and one through a link that
  // names nobody. His number is therefore 2, while the article gains 5: these four and his own.
  for (const from of [XIAOMAN, XIAOMAN, ZHOU, 'x']) await friend.get(`/api/articles/4?from=${from}`)
  expect(await spread()).toMatchObject({ num: 2 })
  expect(await reads()).toBe(before + 5)

  const guest = await phoneOf(phone.server).start()
  await guest.get(`/api/articles/4?from=${XIAOMAN}`)
  const readers = async (order: string) =>
    (await phone.get(`/api/article/promotion/details?article_id=4&order=${order}`)).body.list.data.map(
      (one: { id: number }) => one.id,
    )
  // The guest appears as 0. The friend read twice and the guest once, so the friend leads when
  // sorted down, although the guest came last.
  expect(await readers('read_desc')).toEqual([READER, 0])
  expect(await readers('read_asc')).toEqual([0, READER])
})

test('a guest gets nothing to read of an article that is only for users', async () => {
  const guest = await phoneOf(phone.server).start()
  const { data } = (await guest.get('/api/articles/40')).body
  // The article is still found and says that it needs a login; just its content is left out.
  expect(data).toMatchObject({ is_login_visible: 1 })
  expect(data.content).toBeUndefined()
  expect((await phone.get('/api/articles/40')).body.data.content).toContain('<h3>')
})

test('a material takes only pictures that its owner has uploaded, and only he deletes it', async () => {
  const upload = async (who: typeof phone) => {
    const form = new FormData()
    form.set('upload_type', 'material')
    form.set(
      'file',
      new File(
        ['\x89PNG\r\n\x1a\n'].map(text => Buffer.from(text, 'latin1')),
        'a.png',
      ),
    )
    return (await who.post('/api/wechat/miniapp/uploads', form)).body.data.upload_id
  }
  const other = await phoneOf(phone.server).as(ZHOU)
  // Without an id the list holds null instead of a picture, which must be refused like a picture
  // of somebody else.
  const add = async (id?: number) =>
    (await phone.post('/api/article/materials', { content: '早餐', img: [id ? { id } : null] })).status
  expect(await add()).toBe(400)
  expect(await add(await upload(other))).toBe(400)
  const picture = await upload(phone)
  // Sent again, since the answer got lost, it is still one material.
  for (const _time of [1, 2]) expect(await add(picture)).toBe(200)
  // The newest comes first. If the repeated call had stored a second material, next would be 早餐 as
  // well.
  const [newest, next] = (await phone.get('/api/article/materials')).body.list.data
  expect(next.content).not.toBe('早餐')
  expect(newest).toMatchObject({ content: '早餐', imgs: [{ path: expect.stringContaining('/files/uploads/') }] })
  expect((await other.delete(`/api/article/materials/${newest.id}`)).status).toBe(400)
  expect((await phone.delete(`/api/article/materials/${newest.id}`)).status).toBe(200)
})

test('the energy of a recipe counts everything in it that has an amount', () => {
  // Collects ingredients whose energy would be missing from the sum: no food is known for them,
  // yet they have grams or an amount other than 少许. A pinch without grams may stay unknown.
  const unknown = recipes
    .flatMap(ingredientsOf)
    .filter(({ food, grams, amount }) => !food && (grams || amount !== '少许'))
  expect(unknown).toEqual([])
})

test('a like of a recipe is taken back by the next one, and is nobody else’s', async () => {
  // The default is read at each call, so it is the phone of the running test.
  const likes = async (who = phone) => (await who.get('/api/scale/recipe/recipe/1')).body.data
  const before = await likes()
  await phone.post('/api/scale/recipe/like', { id: 1 })
  expect(await likes()).toMatchObject({ is_my_like: 1, like_num: before.like_num + 1 })
  expect(await likes(await phoneOf(phone.server).as(ZHOU))).toMatchObject({ is_my_like: 0 })
  await phone.post('/api/scale/recipe/like', { id: 1 })
  // Compares the whole recipe, so the second like has to restore the number as well as the mark.
  expect(await likes()).toEqual(before)
})

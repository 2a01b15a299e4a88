/*
 * Drives the weigh-in history through its routes as three people: 10086, whose readings are looked
 * at, 10010, the coach, and 10087, who is neither. One phone switches between them within a test,
 * so whatever a step deletes is missing in the steps after it.
 */
import { expect, test } from 'vitest'
import { phoneOf } from './testing'

const history = '/api/scale/history'

test('a deleted reading is gone from list, comparison and curve, and nobody deletes those of others', async () => {
  const phone = await phoneOf().as(10086)
  const get = async (path: string) => (await phone.get(`/api/scale/${path}`)).body
  const [latest] = (await get('history/data?page=1')).list.data
  // The seeded 34 readings, one a day, span 33 days from first to last; without the latest it is
  // 32.
  expect((await get('compare/data')).data).toMatchObject({ scale_last: { id: latest.id }, unavailable: 33 })
  expect((await get('history/trends?type=2&days=7')).data).toMatchObject({ count: 7, change: expect.any(Number) })

  await phone.as(10010)
  expect((await phone.delete(`${history}/delete/${latest.id}`)).status).not.toBe(200)
  await phone.as(10086)
  expect((await phone.delete(`${history}/delete/${latest.id}`)).status).toBe(200)
  expect((await get('history/data?page=1')).list).toMatchObject({ total: 33, data: { length: 10 } })
  expect((await get('compare/data')).data.unavailable).toBe(32)
  // Asking for 60 when 33 are left returns those 33.
  const { weight_trends } = (await get('history/trends?type=1&days=60')).data
  expect(weight_trends).toHaveLength(33)
})

test('readings are for the person and his coach, and a span holds its last second', async () => {
  const phone = await phoneOf().as(10010)
  const of = (query: string) => phone.get(`${history}/data?user_id=10086&${query}`)
  const [latest] = (await of('page=1')).body.list.data
  // Start and end are the same second; the reading is still found because the filter carries the
  // end on by 1000 ms.
  const second = Math.floor(latest.created_at / 1000) * 1000
  expect((await of(`start_time=${second}&end_time=${second}`)).body.list.total).toBe(1)
  await phone.as(10087)
  expect((await of('page=1')).status).toBe(403)
  expect((await phone.get('/api/scale/compare/data')).body.data).toBeUndefined()
  // Who was sent a weigh-in sees what was measured, and nothing else of the person.
  const sent = (await phone.get(`/api/scale/compare/data?user_id=10086&id=${latest.id}`)).body.data
  expect(sent.scale_last.weight).toBe(latest.weight)
  const stories = (await phone.get('/api/fat/article/list')).body.list.data
  expect(stories[0].fat_ago.weight).toBeTruthy()
  // Searches the serialised answers for the keys, so a personal field is found however deep it is
  // nested.
  expect(JSON.stringify([sent, stories])).not.toMatch(/"(height|age|sex|impedance|goal_weight)"/)
  const gone = await phoneOf(phone.server).start()
  expect((await gone.get('/api/scale/compare/data?user_id=10086&id=1')).body.error_msg).toMatch('已删除')
})

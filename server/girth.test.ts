/*
 * Drives the girth routes as a phone would, over the people and weekly records that the state
 * begins with. The tests follow a measurement from posting to its detail and the list of latest
 * values, then charts, the choice of parts and the binding of a tape. Several expected numbers,
 * such as 92.2 and 15.2, come from the seeded records and change with them.
 */
import { expect, test } from 'vitest'
import { phoneOf } from './testing'

const GIRTH = '/api/body/circumference/measurement'

/**
 * The helpers give only the body; the phone comes along for tests that need a status or go on as
 * another person, whom get and post then follow.
 */
const phoneAs = async (user_id: number) => {
  const phone = await phoneOf().as(user_id)
  return {
    get: async (path: string) => (await phone.get(GIRTH + path)).body,
    post: async (path: string, data: object) => (await phone.post(GIRTH + path, data)).body,
    phone,
  }
}

test('what was not measured is no value, and earlier ones stay', async () => {
  const { get, post, phone } = await phoneAs(10086)
  expect((await post('/record', { waist: '0', buttocks: '', type: 1 })).error_msg).toBe('请测量数据')
  expect((await post('/record', { waist: '900', type: 1 })).error_msg).toMatch('有误')

  // 77 / 93 is 0.828, kept as 0.83. The chest sent as "0" is not stored, so the list below still
  // shows the seeded 92.2.
  const { id } = (await post('/record', { waist: '77', buttocks: '93.0', chest: '0', type: 2 })).data
  const { data } = await get(`/record/${id}`)
  expect(data).toMatchObject({ waist: 77, waist_to_hip_ratio: 0.83, waist_max: 80, score: 100, type: 2 })
  expect(data).not.toHaveProperty('chest')

  const { list } = await get('/measure/part/list')
  const latest = (code: string) => list.find((part: { code: string }) => part.code === code).info
  expect([latest('waist'), latest('chest'), latest('shoulder')]).toEqual([77, 92.2, ''])

  await phone.as(10087)
  expect((await get(`/record/${id}`)).error_msg).toBe('没有找到这条记录')
})

test('a chart holds the wanted span, the newest first', async () => {
  const { get } = await phoneAs(10010)
  const chart = async (type: number, code: string) => (await get(`/chart?type=${type}&code=${code}`)).data
  expect((await chart(1, 'waist')).length).toBe(14)
  // Seeded records lie a week apart and the newest is from yesterday morning, so 30 days reach
  // those 0, 7, 14, 21 and 28 days before it.
  expect((await chart(2, 'waist')).length).toBe(5)
  const year = await chart(3, 'waist_to_hip_ratio')
  expect(year.length).toBeGreaterThan(50)
  expect(year[0].created_at).toBeGreaterThan(year[1].created_at)
  expect(await chart(3, 'head')).toEqual([])
})

test('people hide parts and name their own', async () => {
  const { get, post } = await phoneAs(10010)
  const names = async () => (await get('/measure/part/list')).list.map((part: { name: string }) => part.name)
  const [waist] = (await get('/customize/part/list')).list
  await post('/part/edit', { part: [{ id: waist.id, is_open: 0 }] })
  // The names sent are the whole list: the seeded one has to be repeated to stay.
  await post('/part/edit', { parameter: ['手腕', '脚踝'] })
  expect(await names()).not.toContain('腰围')
  expect((await names()).slice(-2)).toEqual(['手腕', '脚踝'])
  expect((await post('/part/edit', { parameter: ['手腕', '手腕'] })).error_msg).toBe('已经有这个部位了')

  await post('/record', { custom_parameters: [{ name: '脚踝', value: 21.5 }], type: 1 })
  expect((await get('/measure/part/list')).list.slice(-2)).toMatchObject([{ info: 15.2 }, { info: 21.5 }])
  await post('/part/edit', { parameter: [] })
  // The neck and the head come later but are closed until chosen, so the shoulder ends the list.
  expect((await names()).at(-1)).toBe('肩围')
})

test('a new tape takes the place of the one before, and only its owner names it or lets it go', async () => {
  const { get, post, phone } = await phoneAs(10087)
  const tape = async () => (await get('/current/device')).data
  expect(await tape()).toBeUndefined()
  for (const bluetooth_address of ['AA', 'BB'])
    await post('/device', { name: '体围尺', bluetooth_address, version: '21' })
  const bound = await tape()
  expect(bound).toMatchObject({ name: '体围尺', bluetooth_address: 'BB' })

  const path = `${GIRTH}/device/${bound.id}`
  await phone.as(10086)
  // The tape exists, so this status comes from the owner check; the same path works for 10087
  // below.
  expect((await phone.delete(path)).status).toBe(400)
  await phone.as(10087)
  await phone.put(path, { name: '我的尺' })
  expect((await tape()).name).toBe('我的尺')
  await phone.delete(path)
  expect(await tape()).toBeUndefined()
})

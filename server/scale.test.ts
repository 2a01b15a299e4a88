import { expect, test } from 'vitest'
import { phoneOf } from './testing'

const profile = {
  sex: 1,
  birthday: Date.parse('1990-05-03T00:00:00+08:00'),
  height: 176,
  initial_weight: 160,
  goal_weight: 140,
}

test('a new person gives his profile in jin, weighs in, and the summary speaks kilograms', async () => {
  const phone = await phoneOf().as(10087)
  const summary = async () => (await phone.get('/api/scale/top/information')).body.data
  expect(await summary()).toMatchObject({ latest_weight: '', scale_fat_reduction_plan_arr: { status: 'no_height' } })

  expect((await phone.post('/api/scale/refine/information', profile)).body.error_msg).toBe('请选择地址')
  await phone.post('/api/scale/refine/information', { ...profile, province_id: 33, city_id: 3301 })
  expect((await phone.get('/api/scale/users')).body.data).toMatchObject({
    initial_weight: 160,
    birthday: '1990-05-03',
    city: '杭州市',
  })

  const record = { impedance: '480', weight: '79.5', fat: '21.3', fat_type: '标准', score: '88', user_id: '10086' }
  const first = (await phone.post('/api/scale/historys', record)).body.data
  expect((await phone.post('/api/scale/historys', record)).body.data.id).toBe(first.id)
  expect(await summary()).toMatchObject({
    latest_weight: 79.5,
    initial_weight: 80,
    fat_level: 3,
    scale_fat_reduction_plan_arr: { status: 'no_goods' },
  })
  expect((await phone.get('/api/badge/get/new/badge')).body.list).toMatchObject([{ title: '初次上秤' }])
  expect((await phone.get('/api/badge/get/new/badge')).body.list).toEqual([])
})

test('body data are for the person and his coach', async () => {
  const phone = await phoneOf().as(10010)
  expect((await phone.get('/api/scale/top/information?user_id=10086')).body.data.latest_weight).toBe(60.5)
  await phone.as(10087)
  expect((await phone.get('/api/scale/top/information?user_id=10086')).status).toBe(403)
})

test('the body-data service wants a token of its own', async () => {
  const phone = await phoneOf().as(10086)
  const ask = async (token: string, reading: object) => {
    const answer = await phone.server.fetch(
      new Request('http://server/body-data/ac', { method: 'POST', headers: { token }, body: JSON.stringify(reading) }),
    )
    return answer.json()
  }
  const reading = { weightKg: '60.5', height: 165, age: 28, sex: 0, impedance: 460 }
  expect((await ask('made-up', reading)).code).toBe(401)
  const { token } = (await phone.get('/api/scale/body/token')).body.data
  expect((await ask(token, { ...reading, impedance: 90 })).data.errorType).toBe('PP_ERROR_TYPE_IMPEDANCE_TWO_LEGS')
  expect((await ask(token, reading)).data.bodyParams.length).toBeGreaterThan(15)
})

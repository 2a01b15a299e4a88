/*
 * Takes one phone from uploaded photos to a finished report on the simulated server. The panel
 * call sets what new photos show, single photos are read, and then three together make a report
 * whose findings must match the first reading. The steps build on each other, since a photo keeps
 * the result of its first reading.
 */
import { expect, test } from 'vitest'
import type { TongueReport } from '../src/api/tongue'
import { phoneOf } from './testing'

const REPORT = '/api/tongue/report'

test('the same photos say the same, use up a detection, and reach another account only by its ticket', async () => {
  const phone = await phoneOf().as(10086)
  const photo = async (byte: number) => {
    const form = new FormData()
    form.append('upload_type', 'tongue_photo')
    // Only the last byte differs, so photo(1) sent twice has two upload ids but the same content.
    form.append('file', new File([new Uint8Array([0xff, 0xd8, 0xff, byte])], 'a.jpg'))
    return (await phone.post('/api/wechat/miniapp/uploads', form)).body.data.upload_id as number
  }
  const seen = async (byte: number) =>
    (await phone.post(`${REPORT}/get/report`, { is_all: 0, tf_image_id: await photo(byte) })).body.list
  const { token } = phone
  await phone.post('/simulator/tongues', { token, shown: 1 })
  const told = await seen(1)
  await phone.post('/simulator/tongues', { token, shown: 2 })
  expect(await seen(1)).toEqual(told)
  expect(await seen(2)).not.toEqual(told)

  const all = { is_all: 1, tf_image_id: await photo(1), tb_image_id: await photo(2), ff_image_id: await photo(3) }
  expect((await phone.post(`${REPORT}/get/report`, { ...all, user_id: 10020 })).status).toBe(403)
  const make = () => phone.post(`${REPORT}/get/report`, all)
  // The page loads again while the report is being made.
  const [id, again] = (await Promise.all([make(), make()])).map(({ body }) => body.data)
  expect(again).toBe(id)
  // is_can_use tells only whether any detections are left: 3 less 1 leaves 2, hence 1.
  expect((await phone.get(`${REPORT}/count`)).body.data).toMatchObject({ id, is_can_use: 1 })
  const report = (await phone.get(`${REPORT}/get/last/report?id=${id}`)).body.list as TongueReport
  expect(report.user_id).toBe(10086)
  const found = report.features_error.tongue!.value
  expect(found.map(({ feature_group, feature_name }) => `${feature_group}：${feature_name}`)).toEqual(told)
  expect((await phone.get(`${REPORT}/get/last/report?id=1`)).status).toBe(400)
}, 15_000)

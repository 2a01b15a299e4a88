/*
 * Walks one contestant through the whole contest over the API: refused attempts, a repeated
 * sign-up, a rejection, a second try, acceptance and a place in the ranking. A helper prepares the
 * uploads and a valid form, and each step builds on what the one before left in the server's
 * state, so the order matters.
 */
import { expect, test } from 'vitest'
import type { ContestRank } from '../src/api/contests'
import { XIAOMAN } from './people'
import { phoneOf } from './testing'

const PATH = '/api/scale/fat/loss/competition'

async function contestant() {
  const phone = await phoneOf().as(XIAOMAN)
  // Uploads a file of four bytes under the given purpose and returns its id. Photo and film differ
  // in both purpose and bytes.
  const upload = async (upload_type: string, start: number[]) => {
    const form = new FormData()
    form.append('upload_type', upload_type)
    form.append('file', new File([new Uint8Array(start)], 'file'))
    return (await phone.post('/api/wechat/miniapp/uploads', form)).body.data.upload_id as number
  }
  const photo = () => upload('fat_loss_competition_image', [0xff, 0xd8, 0xff, 0xe0])
  const film = () => upload('fat_loss_competition_video', [0x1a, 0x45, 0xdf, 0xa3])
  const state = async () => (await phone.get(`${PATH}/activity/detail/1`)).body.data
  const media = [
    { type: 1, upload_id: await photo() },
    { type: 2, upload_id: await photo() },
    { type: 3, upload_id: await film() },
  ]
  const [record] = (await phone.get(`${PATH}/activity/record?activity_id=1`)).body.list
  // The blank in the name is deliberate: the server takes it out, and 小满 is expected back after
  // the rejection.
  const form = { activity_id: 1, user_name: '小 满', phone: '13800138000', scale_user_id: record.id, media }
  // Sends the valid form with single fields replaced, so a refusal can be put down to just that
  // field.
  const enroll = (more = {}) => phone.post(`${PATH}/activity/enroll`, { ...form, ...more })
  return { phone, state, media, form, enroll }
}

test('a sign-up is refused with its reason, comes back filled, and is ranked once it was accepted', async () => {
  const { phone, state, media, form, enroll } = await contestant()
  // A photo in the film's place, and a weigh-in from long ago.
  expect((await enroll({ media: media.map(one => ({ ...one, upload_id: media[0]!.upload_id })) })).body.error_msg).toBe(
    '请上传视频',
  )
  expect((await enroll({ scale_user_id: form.scale_user_id - 10 })).body.error_msg).toBe('请选择当天体重')

  // Sent again, since the answer got lost, it is still one sign-up; with other photos it would be a second.
  for (const _time of [1, 2]) expect((await enroll()).status).toBe(200)
  expect(await phone.jobs('contest')).toHaveLength(1)
  // Swaps the front and side photos by way of [1, 0, 2]. The ids are the same three, but under
  // other types, which must not pass for a repeat.
  const swapped = media.map(({ type }, place) => ({ type, upload_id: media[[1, 0, 2][place]!]!.upload_id }))
  expect((await enroll({ media: swapped })).body.error_msg).toContain('正在审核')
  // Asks for the waiting job anew each time, because signing up after a rejection makes a new job
  // with another id.
  const decide = async (action: string) => phone.decide('contest', (await phone.jobs('contest'))[0]!.id, action)
  await decide('film')
  expect(await state()).toMatchObject({ enroll_status: 3, enroll_remark: '视频最后没有拍清体脂秤上的数字' })
  expect((await phone.get(`${PATH}/last/rejected/enroll/info?activity_id=1`)).body.data).toMatchObject({
    user_name: '小满',
    video_upload_id: media[2]!.upload_id,
  })

  // The same photos are allowed again here, since a rejected sign-up no longer stands in the way.
  await enroll()
  await decide('accept')
  expect(await state()).toMatchObject({ enroll_status: 2 })
  const ranking = async () => (await phone.get(`${PATH}/activity/rank?activity_id=1&page=1`)).body
  // Accepted but not weighed since, so there is nothing to compare yet and both results are 0.
  expect((await ranking()).data.user_ranking).toMatchObject({ fat_loss_rate: 0, weight_diff: 0 })
  await phone.post('/api/scale/historys', { weight: '55', impedance: '480', fatamount: '11' })
  const { data, list } = await ranking()
  expect(data.user_ranking).toMatchObject({ ranking: 1, weight_diff: 5.5 })
  const rates = list.data.map(({ fat_loss_rate }: ContestRank) => fat_loss_rate)
  // Sorts a copy, as sorting rates itself would compare the list with itself and pass in any
  // order.
  expect(rates).toEqual([...rates].sort((one, other) => other - one))
})

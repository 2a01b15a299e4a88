/*
 * Takes a room from announced to running to over by the desk's actions, and reads after each step
 * what the app would be shown.
 */
import { expect, test } from 'vitest'
import type { LiveRoom } from '../src/api/live'
import { phoneOf } from './testing'

test('an announced live room begins and ends as its host does', async () => {
  const phone = await phoneOf().start()
  const room = async (id: number): Promise<LiveRoom> => (await phone.get(`/api/wechat/live/show/${id}`)).body.data
  const hosts = async () => (await phone.jobs('live')).map(({ id, actions }) => [id, actions[0]![0]])

  expect(await hosts()).toEqual([
    [1, '下播'],
    [2, '开播'],
    [3, '开播'],
  ])
  await phone.decide('live', 2, 'begin')
  expect((await room(2)).live_status).toBe(101)
  expect((await room(2)).start_time * 1000).toBeLessThanOrEqual(Date.now())
  await phone.decide('live', 2, 'end')
  expect((await room(2)).live_status).toBe(103)
  // Over is final: room 2 can't begin a second time and has left the list of jobs, while 1 and 3
  // are still in it.
  expect((await phone.decide('live', 2, 'begin')).status).toBe(400)
  expect((await hosts()).map(([id]) => id)).toEqual([1, 3])
})

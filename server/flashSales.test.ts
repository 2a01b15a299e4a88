/*
 * Follows three flash sales while the simulator's clock is moved and the server is started anew
 * from its state file. Each sale is read by two routes, whose numbers of buyers must agree.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { Spike } from '../src/api/events'
import { createServer } from './app'
import { XIAOMAN } from './people'
import { phoneOf } from './testing'

test('flash sales take turns, also over a new start of the server, and each round has its own buyers', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'sales-'))
  // Each call builds a new server on the same file, so the second one knows only what was written
  // there.
  const begin = () => phoneOf(createServer({ file: join(folder, 'state.json') })).as(XIAOMAN)
  let phone = await begin()
  const sale = async (id: number) => {
    const { data } = (await phone.get(`/api/seckills/${id}`)).body as { data: Spike }
    const { count } = (await phone.get(`/api/shop/seckill/order/info/${id}`)).body.data
    return { status: data.status, buyers: data.seckill_notice.length, count }
  }
  const skipTo = (days: number) => phone.post('/simulator/clock', { days })

  expect(await sale(1)).toEqual({ status: 1, buyers: 4, count: 4 })
  expect(await sale(2)).toEqual({ status: 2, buyers: 0, count: 0 })
  expect(await sale(3)).toEqual({ status: 3, buyers: 5, count: 5 })
  await skipTo(1)
  // Without this write the next server could miss the moved clock.
  phone.server.world.write()
  phone = await begin()
  expect(await sale(1)).toEqual({ status: 3, buyers: 4, count: 4 })
  expect(await sale(2)).toEqual({ status: 1, buyers: 0, count: 0 })
  expect((await phone.get('/api/seckills/0')).body.data.id).toBe(2)
  // Sale 1 comes round again, and the four buyers of its earlier round don't count in the new one.
  await skipTo(3)
  expect(await sale(1)).toEqual({ status: 1, buyers: 0, count: 0 })
  await skipTo(0)
  phone.server.world.write()
  rmSync(folder, { recursive: true })
})

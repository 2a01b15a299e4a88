import { expect, test } from 'vitest'
import { OWNER, XIAOMAN } from './people'
import { phoneOf } from './testing'

test('a code for money is cashed once, and whoever guesses has to wait', async () => {
  const phone = await phoneOf().as(XIAOMAN)
  const cash = () => phone.post('/api/ex_change/ex_change/cash', { exchange_code: 'CASH50' })
  const balance = async () => (await phone.get('/api/user/paypasswords')).body.data.balance
  const before = await balance()
  const answers = await Promise.all([cash(), cash()])
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 400])
  expect(await balance()).toBe(before + 5000)
  // His first answer may have got lost.
  expect((await cash()).body.error_msg).toMatch('请在余额里查看')
  const other = await phoneOf(phone.server).as(OWNER)
  const code = { exchange_code: 'CASH50' }
  expect((await other.post('/api/ex_change/ex_change/cash', code)).body.error_msg).toBe('兑换码已使用')
  for (const code of ['X0', 'X1', 'X2', 'PICKONE', 'X3', 'X4']) await phone.post('/api/ex_change/ex_change', { code })
  expect((await phone.post('/api/ex_change/ex_change', { code: 'PICKONE' })).body.error_msg).toMatch('10分钟')
})

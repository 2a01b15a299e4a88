import { expect, test, vi } from 'vitest'
import { serviceTokens } from '../../server/bodyData'
import { phoneOf } from '../../server/testing'
import { stubStorage } from '@/kit/testing'

// The app's side and the service's side together, without a socket.

const reading = { weightKg: '60.5', height: 165, age: 28, sex: 0, impedance: 480 }

/** A phone whose user is logged in, with what it has stored. */
async function newRun() {
  vi.resetModules()
  const phone = await phoneOf().as(10086)
  const stored = stubStorage({ 'molvi.Authorization1': JSON.stringify(phone.token) })
  const { useTransport } = await import('@/kit/http')
  const sent: string[] = []
  let isServiceDown = false
  useTransport(request => {
    const { pathname } = new URL(request.url)
    if (!pathname.endsWith('/status')) sent.push(pathname.split('/').pop()!)
    if (isServiceDown && pathname.startsWith('/body-data')) throw new TypeError('no connection')
    return phone.server.fetch(request)
  })
  const { calculateBody } = await import('./bodyData')
  return {
    sent,
    stored,
    tokens: phone.server.world.get(serviceTokens),
    takeServiceDown: () => (isServiceDown = true),
    calculate: async (more: object = {}, scaleKind?: number) => {
      const answer = calculateBody(scaleKind ?? 2, { ...reading, ...more })
      return answer.then(
        indicators => indicators.find(({ bodyParamKey }) => bodyParamKey === 'ppFat')!.standardTitle,
        refusal => [refusal.error_msg, refusal.isReadingWrong ?? refusal.error_code],
      )
    },
  }
}

test('one token serves until it runs out or the service refuses it', async () => {
  const { calculate, sent, tokens, stored } = await newRun()
  expect(await calculate()).toBe('标准')
  expect(await calculate({}, 4)).toBe('标准')
  expect(sent.splice(0)).toEqual(['token', 'getAcBodyData', 'getAcBodyData8'])

  for (const token of Object.keys(tokens)) delete tokens[token]
  expect(await calculate({}, 1)).toBe('标准')
  expect(sent.splice(0)).toEqual(['getDcBodyData', 'token', 'getDcBodyData'])

  stored['molvi.bodyTokenTime'] = JSON.stringify(Math.floor(Date.now() / 1000) - 1)
  expect(await calculate()).toBe('标准')
  expect(sent).toEqual(['token', 'getAcBodyData'])
})

test('what goes wrong has an end and a cause', async () => {
  const { calculate, takeServiceDown, sent } = await newRun()
  expect(await calculate({ impedance: 1300 })).toEqual(['阻抗有误(明文阻抗 200~1200)', true])
  expect(await calculate({ age: 5 })).toEqual(['年龄有误，请输入正确的年龄（6-99岁)', true])
  expect(await calculate({ age: '' })).toEqual(['年龄有误，请输入正确的年龄（6-99岁)', false])
  expect(await calculate({}, 9)).toEqual(['暂不支持这款体脂秤，请换一台再测', true])
  takeServiceDown()
  expect(await calculate()).toEqual(['体脂数据服务连接不上，请稍后再试', 'NO_ANSWER'])
  expect(sent.filter(call => call === 'token')).toHaveLength(1)
})

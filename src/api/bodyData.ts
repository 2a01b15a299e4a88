import { cache } from '@/common/cache'
import { call } from '@/common/call'
import { $config } from '@/config'
import { request } from '@/kit/http'
import { serviceError, type ServiceIndicator, type ServiceInput } from '@/rules/bodyData'
import type { ApiResponse } from '@/store/services'

// The service of the scale's maker: another house than the app's server.

interface ServiceAnswer<Data> {
  code: number
  msg: string
  data: Data
}

interface ServiceToken {
  token: string
  /** Seconds. */
  expireTime: number
}

const OK = 200
const TOKEN_REFUSED = 401
const NO_ERROR = 'PP_ERROR_TYPE_NONE'

/** The calls that fit the kinds of scales. */
const CALLS: Record<number, string | undefined> = {
  1: 'getDcBodyData',
  2: 'getAcBodyData',
  3: 'getAcBodyData',
  4: 'getAcBodyData8',
}

/** Why there is no result, in words for the user, as in a refusal of the app's own server. */
export class BodyDataRefusal {
  constructor(
    readonly error_msg: string,
    /** The service won't ever make anything of the reading: another try with it is no use. */
    readonly isReadingWrong = false,
    /** It is one of those that people can mend themselves: by how they stand, or in their profile. */
    readonly hasCauses = isReadingWrong,
  ) {}
}

const PATIENCE = 20_000

async function ask<Data>(path: string, data: object, headers?: Record<string, string>) {
  const url = `${$config.bodyData.url}/${path}`
  const answer = await request({ url, method: 'POST', data, headers, timeout: PATIENCE }).catch(() => {
    throw { error_code: 'NO_ANSWER', error_msg: '体脂数据服务连接不上，请稍后再试' } satisfies ApiResponse
  })
  const { code, ...rest } = answer.data ?? {}
  return { ...rest, code: Number(code) } as ServiceAnswer<Data>
}

/** Key and secret stay on the app's server, unless this deployment sets them itself. */
async function newToken(): Promise<ServiceToken> {
  const { appKey, appSecret } = $config.bodyData
  if (!appKey)
    return (await call<{ data: ServiceToken }>('GET', '/api/scale/body/token', undefined, { quiet: true })).data
  const answer = await ask<ServiceToken>('refreshToken', { appSecret, appKey })
  if (answer.code !== OK) throw new BodyDataRefusal(answer.msg || '体脂数据服务没有授权')
  return answer.data
}

async function refreshToken(forced = false): Promise<string> {
  const stored = cache.get('bodyToken')
  if (stored && !forced && Number(cache.get('bodyTokenTime')) * 1000 >= Date.now()) return stored
  const { token, expireTime } = await newToken()
  cache.set('bodyToken', token)
  cache.set('bodyTokenTime', expireTime)
  return token
}

/** Turns a completed reading into graded indicators. A refused token is renewed once. */
export async function calculateBody(scaleKind: number | undefined, input: ServiceInput): Promise<ServiceIndicator[]> {
  const path = CALLS[scaleKind ?? 0]
  if (!path) throw new BodyDataRefusal('暂不支持这款体脂秤，请换一台再测', true, false)
  const calculate = (token: string) =>
    ask<Record<string, unknown>>(path, input, { token, 'Accept-Language': cache.get('lang') || 'zh' })

  let answer = await calculate(await refreshToken())
  if (answer.code === TOKEN_REFUSED) answer = await calculate(await refreshToken(true))
  if (answer.code !== OK) throw new BodyDataRefusal(answer.msg || '体脂数据服务出错了，请稍后再试')
  const errorType = String(answer.data.errorType)
  // Who has just registered still gives his height and age; the reading will do then.
  const isWhole = Boolean(input.height && input.age)
  if (errorType !== NO_ERROR) throw new BodyDataRefusal(serviceError(errorType), isWhole, true)
  // The list is the one member that is a list, whatever the service calls it.
  return Object.values(answer.data).find(Array.isArray) ?? []
}

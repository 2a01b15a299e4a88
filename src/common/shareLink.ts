import type { Query } from '@/kit/pages'
import { globalData } from '@/store/globalData'
import { cache } from './cache'
import { decoded } from './records'

/** Adds what a scanned code has packed into `scene`; the query's own keys win. */
export function getQueryString(query: Query): Query {
  if (!query.scene) return query
  const packed = decoded(query.scene)
    .split('&')
    .map(pair => pair.split('=') as [string, string?])
    .filter(([key]) => key)
  return { ...Object.fromEntries(packed.map(([key, value = '']) => [key, value])), ...query }
}

const SAYS_NOTHING = ['', 'null', 'NaN', 'undefined']

/**
 * What the app was opened with, as a login or registration sends it along. Who shared the link is kept on the phone
 * until somebody registers. `launchScene` tells how the app was opened.
 */
export function readLaunchParams(query: Query, launchScene?: number) {
  const params: Record<string, string> = {}
  for (const [key, value] of Object.entries(getQueryString(query))) {
    if (!SAYS_NOTHING.includes(value)) params[key] = key === 'scene' ? value : decoded(value)
  }
  const sharer = params.share_from ?? params.iv_code
  if (sharer) {
    params.iv_code = sharer
    if (globalData.codeSceneList.includes(launchScene ?? 0)) params.share_from_link = '扫码注册绑定'
    cache.set('iv_code', sharer)
    // Tells a page that he has shared from an invitation, also when somebody registers in a later run.
    cache.set('share_from_link', params.share_from_link ?? '')
  }
  if (params.qz) cache.set('qz', params.qz)
  if (params.share_openid) params.share_live_open_id = params.share_openid
  return params
}

/** Proofs of who somebody is come from himself, never from a link. */
const PROOFS = ['user_id', 'openid', 'session_key', 'password', 'verification_code', 'locked_verification_code']

/** What of the launch goes along with a login or registration. */
export const paramsForLogin = () =>
  Object.fromEntries(Object.entries(globalData.launchParams).filter(([key]) => !PROOFS.includes(key)))

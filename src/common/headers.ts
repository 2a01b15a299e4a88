/*
 * Builds the headers of a call from what the phone has stored, read anew at each call, so a token
 * stored meanwhile counts from the next one on.
 */
import { useStore } from '@/store'
import type { AjaxOptions } from '@/store/services'
import { cache } from './cache'

/** What every call carries. */
export const fixedHeaders = () => ({
  Authorization: String(cache.get('Authorization1') || ''),
  'X-ISAPI': '1',
  'X-ISAPP': '0',
  'X-ISAPPS': '1',
})

export function headersFor({ url, headers }: AjaxOptions) {
  const all: Record<string, string> = { ...fixedHeaders(), 'X-CODE': String(cache.get('invite_code') ?? '') }
  if (url.includes('/api/in/distribution')) all['X-ISDISTRIBUTION'] = String(cache.get('watch') ?? '')
  const shopCode = useStore().shop_code || cache.get('shop_code')
  if (shopCode) all['X-ISSHOP'] = String(shopCode)
  // Spread last: a header that the call brings itself replaces one spelt the same.
  return { ...all, ...headers }
}

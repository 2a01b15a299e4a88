import { decoded } from '@/common/records'
import { $config } from '@/config'
import { rgbParts } from '@/rules/colours'

/** A theme colour with a transparency of its own. */
export function color2rgba(color?: string, alpha = 1) {
  if (!color) return ''
  const parts = rgbParts(color)
  return parts && `rgba(${parts.join(',')},${alpha})`
}

/** The pairs of a scanned code's `scene`. */
export function formatScene(scene: string): Record<string, string> {
  const pairs = decoded(decoded(scene)).split('&')
  return Object.fromEntries(pairs.map(pair => pair.split('=')).map(([key = '', value = '']) => [key, value]))
}

/** A picture of the app's own folder. */
export const ossImg = (name: string) => `${$config.ossApi}${name}`

/** The storage service cuts the cover of a video from its first second. */
export const fisrtImg = (video: string) => `${video}?x-oss-process=video/snapshot,t_1000,f_jpg,w_600,h_800,m_fast`

import type { TemplateLink } from '@/api/templates'
import { backOrHome, openPage, replacePage } from '@/kit/pages'
import { rpx, rpxToPx } from '@/kit/units'
import { rgbParts } from '@/rules/colours'
import { useStore } from '@/store'

/** A length of the page editor, whose canvas is 375 pixels wide, on this phone. Anything but a number is no length. */
export function transformPixel(length: unknown): string
export function transformPixel(length: unknown, type: 'number'): number | string
export function transformPixel(length: unknown, type: 'string' | 'number' = 'string') {
  if (typeof length !== 'number') return ''
  if (!length) return '0px'
  return type === 'number' ? rpxToPx(length * 2) : rpx(length * 2)
}

/** Joins the editor's colour and opacity. Colours that are not written in hexadecimal digits stay as they are. */
export function colorToRgba(color?: string, opacity = 1) {
  if (!color) return color
  const text = color.toLowerCase()
  const isHexadecimal = /^#([0-9a-f]{3}|[0-9a-f]{6})$/.test(text)
  return isHexadecimal ? `rgba(${rgbParts(text)!.join(',')},${opacity})` : text
}

/** Fen as yuan. */
export const twoDecimals = (fen?: number) => (fen ? (fen / 100).toFixed(2) : 0)

/** The address that a link leads to; empty when it leads nowhere. */
export function linkTarget({ type, path = '', form = [] }: TemplateLink) {
  let target = path
  if (type === 'custom') target = String(form[0]?.value ?? '')
  else if (type === 'outer') {
    const address = String(form[0]?.value ?? '')
    // Templates are written by people: only web pages open, never a script.
    if (!/^https?:\/\//i.test(address)) return ''
    target = `/pages/webview/webview?url=${encodeURIComponent(address)}`
  } else if (form.length) target += `?${form.map(({ key, value }) => `${key}=${value}`).join('&')}`
  return target && !target.startsWith('/') ? `/${target}` : target
}

/** Follows a link of a template. */
export async function jumpLink(link: TemplateLink | undefined) {
  if (!link) return
  try {
    if (link.type === 'back') return await backOrHome()
    const target = linkTarget(link)
    if (!target) return
    if (link.isLogin && !useStore().status.is_user) {
      await openPage(`/pages/login/login?callback=${encodeURIComponent(target)}`)
    } else if (link.isReplace) await replacePage(target)
    else await openPage(target)
  } catch (error) {
    console.error('跳转失败：', link, error)
  }
}

import type { CSSProperties } from 'vue'
import type { ModuleStyle } from '@/api/templates'
import { colorToRgba, transformPixel } from './utils'

// The pairing of a module's styles is the page editor's. Styles are computed once, when a module is drawn.

/** The outer box of a module: its insets and background. */
export const outerStyle = (style: Partial<ModuleStyle> = {}): CSSProperties => ({
  padding: joined(style.py, style.px),
  background: colorToRgba(style.bgColor, style.opacity),
})

/** The inner container. Its first radius rounds the top left and bottom right corners, the second the other two. */
export const innerStyle = (style: Partial<ModuleStyle> = {}): CSSProperties => ({
  padding: joined(style.contentPy ?? 0, style.contentPx ?? 0),
  borderRadius: joined(style.ptRadius, style.pbRadius),
  background: colorToRgba(style.contentColor, style.contentOpacity),
})

function joined(first: unknown, second: unknown) {
  const lengths = [transformPixel(first), transformPixel(second)]
  return lengths.every(Boolean) ? lengths.join(' ') : undefined
}

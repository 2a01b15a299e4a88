/** Red, green and blue of a colour such as "#087F63", "#fc0" or "rgb(8, 127, 99)"; nothing for any other. */
export function rgbParts(colour: string) {
  if (colour.startsWith('rgb'))
    return colour
      .replace(/[^\d,]/g, '')
      .split(',')
      .slice(0, 3)
      .map(Number)
  if (!colour.startsWith('#')) return undefined
  const digits = colour.length === 4 ? colour.replace(/[^#]/g, '$&$&') : colour
  return [1, 3, 5].map(start => parseInt(digits.slice(start, start + 2), 16))
}

/** Relative brightness, from 0 to 1. */
function brightness(colour: string) {
  const [red = 0, green = 0, blue = 0] = (rgbParts(colour) ?? []).map(value => {
    const part = value / 255
    return part <= 0.04045 ? part / 12.92 : ((part + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

const INK = '#1f2937'

/** White or ink, whichever reads better on the colour. */
export function textOn(colour: string) {
  const ground = brightness(colour) + 0.05
  return 1.05 / ground >= ground / (brightness(INK) + 0.05) ? '#ffffff' : INK
}

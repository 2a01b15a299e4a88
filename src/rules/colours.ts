/** Relative brightness of a colour such as "#087F63", from 0 to 1. */
function brightness(colour: string) {
  const digits = colour.replace('#', '')
  const full = digits.length < 6 ? digits.replace(/./g, '$&$&') : digits
  const [red = 0, green = 0, blue = 0] = [0, 2, 4].map(start => {
    const part = parseInt(full.slice(start, start + 2), 16) / 255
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

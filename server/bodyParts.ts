/** The app's own figure, seen from the front on a canvas of 200 × 420. */
const BODY =
  'M108 46C108 50 107 62 109 67C111 72 117 72 121 76C126 80 133 81 134 88C136 95 132 104 130 116C129 128 125 143 126 158C127 173 135 189 136 204C138 219 137 229 135 246C133 263 126 289 124 304C122 319 124 320 123 334C121 348 116 375 114 386C113 397 116 398 116 402C115 406 111 408 110 408C108 408 106 407 105 403C104 399 105 396 104 384L104 334L104 300C104 285 103 258 102 246C101 234 101 226 100 226C99 226 99 234 98 246C97 258 96 285 96 300L96 334L96 384C95 396 96 399 95 403C94 407 92 408 90 408C89 408 85 406 84 402C84 398 87 397 86 386C84 375 79 348 77 334C76 320 78 319 76 304C74 289 67 263 65 246C63 229 62 219 64 204C65 189 73 173 74 158C75 143 71 128 70 116C68 104 64 95 66 88C67 81 74 80 79 76C83 72 89 72 91 67C93 62 92 50 92 46Z'
/**
 * Open curves that follow the arms from shoulder to hand; bodyPart gives them their thickness with
 * a round-capped stroke of 12.4, so they need no outline of their own.
 */
const ARMS = 'M130 94Q144 130 153 206M70 94Q56 130 47 206'

/**
 * Positions are in the units of the figure's canvas. The band itself is drawn around its own
 * origin and then moved and turned into place, so tilt turns it about its middle.
 */
interface Tape {
  /** Where its middle lies. */
  x: number
  y: number
  /** Half of what is seen of it. */
  reach: number
  /** In degrees. */
  tilt?: number
}

/** How much of the figure is seen around the tapes, by its width. */
const PARTS: Record<string, [width: number, ...tapes: Tape[]] | undefined> = {
  waist: [86, { x: 100, y: 160, reach: 27 }],
  buttocks: [100, { x: 100, y: 206, reach: 38 }],
  chest: [104, { x: 100, y: 112, reach: 32 }],
  shoulder: [112, { x: 100, y: 93, reach: 38 }],
  neck: [66, { x: 100, y: 62, reach: 9.5 }],
  head: [70, { x: 100, y: 26, reach: 17 }],
  'left-arm': [46, { x: 142, y: 136, reach: 8, tilt: -12 }],
  'right-arm': [46, { x: 58, y: 136, reach: 8, tilt: 12 }],
  'left-thigh': [66, { x: 118, y: 252, reach: 18, tilt: -3 }],
  'right-thigh': [66, { x: 82, y: 252, reach: 18, tilt: 3 }],
  'left-calf': [50, { x: 113, y: 332, reach: 11, tilt: -3 }],
  'right-calf': [50, { x: 87, y: 332, reach: 11, tilt: 3 }],
  waist_to_hip_ratio: [108, { x: 100, y: 160, reach: 27 }, { x: 100, y: 206, reach: 38 }],
  // Nobody knows where somebody's own part is.
  defalut: [60, { x: 400, y: 200, reach: 24, tilt: -14 }],
}

/**
 * Height over width, for the cut and for the picture alike: 240 wide makes 384 high. As both share
 * it, the cut fills the picture without margins.
 */
const TALL = 1.6

/**
 * The unit is the width of the cut over 86, so the tape looks equally thick in each picture,
 * however close the cut is: a wider cut is shrunk more, and its tape is drawn larger by as much.
 */
function tapeAround({ x, y, reach, tilt = 0 }: Tape, unit: number) {
  // Half the band's height, and how far its middle hangs below its ends. The cap keeps wide tapes
  // from bulging: at the waist 27 × 0.16 = 4.32 becomes 4, while an arm's 8 × 0.16 = 1.28 stays.
  const [high, sag] = [unit * 4, Math.min(reach * 0.16, unit * 4)]
  // A quadratic curve comes only halfway to its control point, hence twice the sag there for a
  // middle that hangs by one.
  const band = `M${-reach} ${-high}Q0 ${2 * sag - high} ${reach} ${-high}V${high}Q0 ${2 * sag + high} ${-reach} ${high}Z`
  // Divisions on each side of the middle, about 3.4 units apart: at the waist 27 / 3.4 rounds to
  // 8, which makes 15 marks. At least 2 leaves three marks on the smallest tape.
  const count = Math.max(2, Math.round(reach / unit / 3.4))
  const marks = Array.from({ length: 2 * count - 1 }, (_, place) => {
    // Runs from just inside the left end to just inside the right one, with 0 in the middle; for a
    // count of 8 from -7/8 to 7/8. No mark falls on the ends.
    const share = (place + 1 - count) / count
    // The term with the square is the very parabola of the band's upper edge, so the marks hang
    // from that edge wherever it sags. Short and long marks take turns, beginning with a short
    // one.
    return `M${(share * reach).toFixed(1)} ${(sag * (1 - share * share) - high).toFixed(1)}v${(place % 2 ? high : high * 0.7).toFixed(1)}`
  })
  return `<g transform="translate(${x} ${y}) rotate(${tilt})">
    <path d="${band}" transform="translate(0 ${unit * 1.2})" fill="#0b5f4b" opacity=".28"/>
    <path d="${band}" fill="#f9bd3c"/>
    <path d="${marks.join('')}" stroke="#7a4a06" stroke-width="${(unit * 0.9).toFixed(2)}"/>
  </g>`
}

/** A cut of the figure with the tape around the part that a picture's name says, if it is one of these. */
export function bodyPart(path: string) {
  // For body-round/left-arm-icon2.png the name is left-arm and chosen is '2'; without the 2 it is
  // an empty string. A path that doesn't match leaves an empty name, which finds no part and ends
  // in undefined.
  const [, name = '', chosen] = /^(?:body-round|approve)\/(.+)-icon(2?)\.png$/.exec(path) ?? []
  const [width, ...tapes] = PARTS[name] ?? []
  if (!width) return undefined
  const [first, last] = [tapes[0]!, tapes.at(-1)!]
  const height = width * TALL
  // Centred on the first tape across, and midway between the first and the last down, which
  // matters for the ratio of waist and hip: (160 + 206 - 172.8) / 2 puts the top at 96.6.
  const [left, top] = [first.x - width / 2, (first.y + last.y - height) / 2]
  const [light, dark] = chosen ? ['#79d0b6', '#1d8a6e'] : ['#cfe6de', '#94c9b8']
  // The gradient is measured on the canvas and not on each shape, so head, body and arms take the
  // same shade at the same height and look like one piece.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="240" height="${240 * TALL}" viewBox="${left} ${top} ${width} ${height}">
    <linearGradient id="skin" gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="${top}" y2="${top + height}"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient>
    <rect x="${left}" y="${top}" width="${width}" height="${height}" fill="#f0f7f4"/>
    <g fill="url(#skin)"><ellipse cx="100" cy="33" rx="16" ry="20"/><path d="${BODY}"/></g>
    <path d="${ARMS}" fill="none" stroke="url(#skin)" stroke-width="12.4" stroke-linecap="round"/>
    ${tapes.map(tape => tapeAround(tape, width / 86)).join('')}
  </svg>`
}

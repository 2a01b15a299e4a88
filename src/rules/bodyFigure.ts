type Point = [x: number, y: number]

/** The leanest and the heaviest figure: half widths at the same heights; levels in between lie between them. */
const SHAPES = {
  female: {
    shoulder: [33, 42],
    chest: [28, 42],
    waist: [21, 49],
    hip: [33, 53],
    thigh: [32, 51],
    knee: [22, 34],
    calf: [21, 31],
    ankle: [14, 17],
    arm: [11, 19],
  },
  male: {
    shoulder: [41, 48],
    chest: [35, 47],
    waist: [27, 57],
    hip: [31, 52],
    thigh: [32, 47],
    knee: [23, 33],
    calf: [23, 31],
    ankle: [15, 18],
    arm: [13, 20],
  },
} as const

const MIDDLE = 100
const HIGHEST_LEVEL = 6

/** Draws a smooth line through the points. */
function curve(points: Point[]) {
  const at = (position: number) => points[Math.max(0, Math.min(points.length - 1, position))]!
  const round = (value: number) => Math.round(value * 10) / 10
  return points
    .map(([x, y], position) => {
      if (!position) return `M${round(x)} ${round(y)}`
      const [before, from, after] = [at(position - 2), at(position - 1), at(position + 1)]
      const first = [from[0] + (x - before[0]) / 6, from[1] + (y - before[1]) / 6]
      const second = [x - (after[0] - from[0]) / 6, y - (after[1] - from[1]) / 6]
      return `C${[...first, ...second, x, y].map(round).join(' ')}`
    })
    .join('')
}

/** The outline of a person whose waist, hips and limbs follow the body-fat level, 0 to 6, on a canvas of 200 × 420. */
export function bodyFigure(sex: 'male' | 'female', level: number) {
  const share = Math.max(0, Math.min(HIGHEST_LEVEL, level)) / HIGHEST_LEVEL
  const width = (part: keyof (typeof SHAPES)['female']) => {
    const [lean, heavy] = SHAPES[sex][part]
    return lean + (heavy - lean) * share
  }
  // From the neck down the outside of one leg and up its inside; the other half is its mirror.
  const half: Point[] = [
    [8, 46],
    [9, 67],
    [width('shoulder') * 0.62, 76],
    [width('shoulder'), 88],
    [width('chest'), 116],
    [width('waist'), 158],
    [width('hip'), 204],
    [width('thigh'), 246],
    [width('knee'), 304],
    [width('calf'), 334],
    [width('ankle'), 386],
    [width('ankle') + 1, 402],
    [width('ankle') - 5, 408],
    [5, 403],
    [4.5, 384],
    [4, 334],
    [4.5, 300],
    [2, 246],
    [0, 226],
  ]
  const mirrored = half.slice(0, -1).reverse()
  const body = curve([
    ...half.map(([x, y]): Point => [MIDDLE + x, y]),
    ...mirrored.map(([x, y]): Point => [MIDDLE - x, y]),
  ])
  const arm = (side: 1 | -1) => {
    const x = (offset: number) => MIDDLE + side * (width('shoulder') + offset)
    const swing = width('waist') * 0.35
    return `M${x(-4)} 94Q${x(6 + swing * 0.4)} 130 ${x(12 + swing * 0.7)} 206`
  }
  return { body: `${body}Z`, arms: [arm(1), arm(-1)], armWidth: width('arm') }
}

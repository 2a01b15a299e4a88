/*
 * Draws three sample posters as SVG, from strings and with fixed figures. The small helpers each
 * return a piece of markup, and `draw` puts the pieces over a landscape and makes the response.
 * Places are absolute, in the units of the poster's own width and height, so moving one piece does
 * not move its neighbours. `SAMPLES` holds one function for each poster.
 */
import { drawn, figureFont, FONTS, placed, svg } from './pictures'

// What the posters of one's body data look like, small, with somebody's figures in them.

const ACCENT = '#087f63'
const DARK = '#06382d'

/**
 * `y` is the baseline of the words. `content` and `more` go in as they are, without escaping,
 * which lets callers pass a `tspan` or further attributes.
 */
const text = (x: number, y: number, size: number, content: string, more = '') =>
  `<text x="${x}" y="${y}" font-size="${size}" ${more}>${content}</text>`

/**
 * Digits of equal width keep the columns straight. The family `figures` is declared in `draw`, so
 * this works only inside its picture.
 */
const figure = (x: number, y: number, size: number, content: string | number, more = '') =>
  text(
    x,
    y,
    size,
    String(content),
    `font-family="figures" font-weight="600" style="font-variant-numeric:tabular-nums" ${more}`,
  )

/**
 * Later shapes cover earlier ones: sky, sun, mountains, two hills, then the content. The `viewBox`
 * keeps the given units while the picture comes out twice as large, 319 by 625 as 638 by 1250.
 */
const draw = (width: number, height: number, horizon: number, content: string) => {
  // A wave that begins and ends `top` below the horizon and is filled down to the lower edge.
  const hill = (top: number, fill: string) =>
    `<path d="M0 ${horizon + top}Q${width * 0.25} ${horizon + top - 28} ${width * 0.52} ${horizon + top - 6}T${width} ${horizon + top}V${height}H0Z" fill="${fill}"/>`
  // The font is embedded, so the picture needs no second request for it.
  return svg(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width * 2}" height="${height * 2}" viewBox="0 0 ${width} ${height}">
    <style>@font-face{font-family:figures;font-weight:100 900;src:url(data:font/woff2;base64,${figureFont().toString('base64')})}</style>
    <defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="#06473a"/><stop offset=".7" stop-color="#0a7a60"/></linearGradient>
    <radialGradient id="sun"><stop stop-color="#fff0b8"/><stop offset="1" stop-color="#ffe08a" stop-opacity="0"/></radialGradient></defs>
    <rect width="${width}" height="${height}" fill="url(#sky)"/>
    <ellipse cx="${width / 2}" cy="${horizon}" rx="${width * 0.4}" ry="70" fill="url(#sun)"/>
    <path d="M0 ${horizon + 8}L40 ${horizon - 18}L64 ${horizon - 8}L108 ${horizon - 34}L150 ${horizon + 4}H${width - 150}L${width - 100} ${horizon - 34}L${width - 50} ${horizon - 4}L${width} ${horizon - 16}V${height}H0Z" fill="#2c9273"/>
    ${hill(14, '#0a6b54')}${hill(96, '#08594a')}
    <g font-family="${FONTS}" fill="#fff">${content}</g></svg>`,
  )
}

const person = (x: number, y: number) =>
  `<circle cx="${x}" cy="${y}" r="24" fill="#e3f4ec"/>${placed('woman-light', x - 18, y - 18, 36)}
   ${text(x + 36, y - 4, 24, '小满', 'font-weight="700"')}${text(x + 36, y + 20, 19, 'ID:10086', 'opacity=".85"')}`

/**
 * Left edges of the two columns. 14 + 141 = 155 leaves a gap of 9 before 164, and 164 + 141 = 305
 * leaves the same margin of 14 in a poster 319 wide.
 */
const SIDES = [14, 164]
const SIDE = 141

const bothSides = (y: number, size: number) =>
  ['减脂前', '减脂后']
    .map((words, side) => text(SIDES[side]! + SIDE / 2, y, size, words, 'font-weight="700" text-anchor="middle"'))
    .join('')

/**
 * Centred for a width of 319; the wider poster writes its own heading.
 */
const heading = (words: string) => text(159.5, 55, 30, words, 'font-weight="700" text-anchor="middle"')

/**
 * Before comes ahead of after, since `compared` picks the value by `Number(after)`, 0 or 1.
 */
const COMPARED: [name: string, unit: string, before: string, after: string][] = [
  ['体重', '(斤)', '142.6', '121.0'],
  ['BMI', '', '26.2', '22.2'],
  ['体脂', '(斤)', '48.4', '30.8'],
  ['体脂率', '(%)', '33.9', '25.4'],
  ['骨骼肌', '(%)', '27.7', '31.3'],
  ['基础代谢', '', '1387', '1344'],
]

const compared = (after: boolean) => {
  const x = SIDES[Number(after)]!
  const rows = COMPARED.map(([name, unit, ...values], row) => {
    // Six rows run from 175 to 369 in a box that ends at 390; a seventh at 407.8 would fall out of
    // it.
    const y = 175 + row * 38.8
    return `${text(x + 11, y, 17, `${name}<tspan font-size="14">${unit}</tspan>`, after ? 'fill="#1f2937"' : '')}
      ${figure(x + SIDE - 10, y, 21, values[Number(after)]!, `text-anchor="end" ${after ? `fill="${ACCENT}"` : ''}`)}`
  })
  return `<rect x="${x}" y="141" width="${SIDE}" height="249" rx="14" fill="${after ? '#fff' : DARK}"/>${rows.join('')}`
}

const total = (x: number, name: string, value: string) =>
  text(
    x,
    530,
    19,
    `${name}<tspan dx="3" font-family="figures" font-weight="600" font-size="46">${value}</tspan><tspan dx="3">斤</tspan>`,
    'text-anchor="middle"',
  )

/**
 * Fits a drawing into a column: its own size is replaced, and `slice` fills the frame and cuts off
 * what stands out. The name is also the id of the clip path, so one poster needs two different
 * names. The replacement expects `width` directly before `height`, both in plain digits.
 */
const photo = (name: string, x: number) =>
  `<svg x="${x}" y="141" width="${SIDE}" height="375" viewBox="0 0 ${SIDE} 375"><clipPath id="${name}"><rect width="${SIDE}" height="375" rx="14"/></clipPath>
   <g clip-path="url(#${name})">${drawn(name)!.replace(/width="\d+" height="\d+"/, `width="${SIDE}" height="375" preserveAspectRatio="xMidYMid slice"`)}</g></svg>`

const LATEST: [name: string, value: string][] = [
  ['体重(斤)', '121.0'],
  ['BMI', '22.2'],
  ['体脂(斤)', '30.8'],
  ['体脂率(%)', '25.4'],
  ['内脏脂肪指数', '5'],
]

/**
 * Put together once on loading. Five rows end at 203 + 4 * 63.8 = 458.2, inside the card that ends
 * at 492.
 */
const latest = LATEST.map(([name, value], row) => {
  const y = 203 + row * 63.8
  return `${text(55, y, 27, name)}${figure(520, y + 2, 33, value, `text-anchor="end" fill="${ACCENT}"`)}
    <rect x="538" y="${y - 28}" width="71" height="38" rx="10" fill="#13c886"/>${text(573.5, y - 1, 22, '标准', 'text-anchor="middle"')}`
}).join('')

/**
 * Functions, so a poster is drawn only when asked for; an unknown name gives undefined. The totals
 * are written by hand and must agree with `COMPARED`: 48.4 - 30.8 = 17.6 and 142.6 - 121.0 = 21.6.
 */
export const SAMPLES: Record<string, (() => Response) | undefined> = {
  'diff-data': () =>
    draw(
      319,
      625,
      452,
      `${heading('核心数据对比')}${person(37, 102)}${compared(false)}${compared(true)}${bothSides(423, 22)}
       ${total(82, '减脂', '17.6')}${total(239, '减重', '21.6')}
       <rect x="108" y="548" width="104" height="39" rx="19.5" fill="#ffd35c"/>
       ${text(160, 575, 19, '<tspan font-family="figures" font-size="25">120</tspan> 天', `font-weight="700" text-anchor="middle" fill="${DARK}"`)}`,
    ),
  'diff-photo': () =>
    draw(
      319,
      625,
      520,
      `${heading('前后照片对比')}${person(37, 102)}${photo('sample-before', SIDES[0]!)}${photo('sample-after', SIDES[1]!)}${bothSides(555, 25)}`,
    ),
  'new-data': () =>
    draw(
      662,
      518,
      166,
      `${person(51, 45)}${text(331, 57, 34, '最新健康数据', 'font-weight="700" text-anchor="middle"')}
       <rect x="27" y="88" width="609" height="404" rx="22" fill="#fff"/>
       <g fill="#1f2937">${text(55, 139, 27, '肥胖等级')}${text(608, 141, 29, '正常', `font-weight="700" text-anchor="end" fill="${ACCENT}"`)}${latest}</g>`,
    ),
}

/*
 * Draws SVG pictures of people in places and hands out the addresses that lead to them. Small
 * functions build addresses whose path and query hold all the choices; the routes read these back
 * and assemble the picture from fragments, so nothing is stored. figure draws a dressed upper body
 * around the axis x = 200, and portraits, talks and questionnaire covers reuse it scaled and
 * shifted. Later fragments cover earlier ones, so their order within a picture matters. An unknown
 * place, season, shirt or ground falls back to a default.
 */
import { subject } from './frame'
import { GROUNDS, type Ground } from './pictureAddress'
import { emoji, escape, FONTS, placed, svg } from './pictures'

// People in a place, as they take pictures of themselves: dressed, and as slim or broad as they were.

const WIDTH = 400
/**
 * The fragments in PLACES and hills have this frame's 400 by 456 written into their paths, so
 * changing the size here alone would leave gaps or cut them off.
 */
const HEIGHT = 456

/**
 * The point given is where the trunk meets the crown: the trunk hangs 34 units below it, before
 * scaling.
 */
const tree = (x: number, y: number, size: number) =>
  `<g transform="translate(${x} ${y}) scale(${size})"><rect x="-7" y="0" width="14" height="34" fill="#7a4b33"/>
    <path d="M-44 6a22 22 0 0 1 12-38 32 32 0 0 1 64 0A22 22 0 0 1 44 6Z" fill="#43992b"/></g>`

/**
 * Both bands are closed down to the bottom edge, and the near one is painted second to cover the
 * foot of the far one.
 */
const hills = (far: string, near: string) =>
  `<path d="M0 300Q90 230 190 290T400 270V456H0Z" fill="${far}"/><path d="M0 360Q120 300 230 350T400 330V456H0Z" fill="${near}"/>`

const PLACES: Record<string, string | undefined> = {
  room: `<rect width="400" height="456" fill="#e4ddd6"/><rect y="396" width="400" height="60" fill="#bfae9f"/>
    <rect y="392" width="400" height="5" fill="#f4efe9"/><rect x="26" y="24" width="98" height="136" fill="#fff"/>
    <path d="M34 32h37v120H34ZM79 32h37v120H79Z" fill="#c5d8e4"/>
    <svg x="316" y="300" width="76" height="96" viewBox="0 0 32 32">${emoji('potted-plant')}</svg>`,
  park: `<rect width="400" height="456" fill="#c9e8f3"/><circle cx="316" cy="74" r="58" fill="#f3f3d9"/>
    <circle cx="316" cy="74" r="40" fill="#ffd35c"/>${hills('#b2ddb6', '#74c28a')}
    <path d="M150 456Q240 380 210 330H250Q330 390 320 456Z" fill="#f3e6c8"/>${tree(52, 250, 1.1)}${tree(352, 268, 0.85)}`,
  dusk: `<rect width="400" height="456" fill="#ffb883"/><circle cx="270" cy="170" r="66" fill="#ffeecb"/>
    <path d="M0 270L110 150L220 270ZM180 290L310 130L400 250V290Z" fill="#eca985"/>${hills('#5d9f86', '#3e7f6b')}`,
  studio: `<rect width="400" height="456" fill="#e8e3f7"/><circle cx="300" cy="96" r="62" fill="#fbfaff"/>
    <rect y="330" width="400" height="126" fill="#cfc2ee"/><ellipse cx="200" cy="392" rx="170" ry="40" fill="#8f79d1"/>`,
  pool: `<rect width="400" height="456" fill="#dff3fb"/><rect y="380" width="400" height="76" fill="#0084ce"/>`,
}

const SKIN = '#ffd6c2'

/** 0 the slimmest, 1 the broadest. */
function figure(face: string, breadth: number, shirt: string, isSporty: boolean) {
  // Blends linearly between the two builds: the waist at breadth 0.5 is 38 + 46 * 0.5 = 61.
  const at = (slim: number, broad: number) => slim + (broad - slim) * breadth
  // Half widths, measured from the middle. The slim waist (38) is narrower than the shoulders
  // (54), the broad one (84) wider than its shoulders (78), so the outline changes its shape and
  // not just its size.
  const [shoulder, waist, hip] = [at(54, 78), at(38, 84), at(54, 88)]
  // Flips x to 400 - x, which keeps the axis at 200; only the right-hand side has to be drawn.
  const mirrored = (path: string) => `${path}<g transform="translate(400 0) scale(-1 1)">${path}</g>`
  const [top, hem] = [186, 338]
  const arm = mirrored(
    `<path d="M${200 + shoulder - 14} ${top + 22}Q${200 + shoulder + at(18, 30)} 280 ${200 + shoulder + at(8, 22)} 368" fill="none" stroke="${SKIN}" stroke-width="${at(21, 34)}" stroke-linecap="round"/>`,
  )
  const sleeve = isSporty
    ? ''
    : mirrored(
        `<path d="M${200 + shoulder - 16} ${top + 22}L${200 + shoulder + at(6, 14)} 268" fill="none" stroke="${shirt}" stroke-width="${at(42, 56)}" stroke-linecap="round"/>`,
      )
  // The outline of one side from neck to hip. Side -1 mirrors the offsets: a waist of 84 lies at
  // 284 on the right and at 116 on the left.
  const half = (side: 1 | -1) => {
    const x = (offset: number) => 200 + side * offset
    return [
      `${x(isSporty ? 30 : 34)} ${top}`,
      `${x(shoulder)} ${top + 26}`,
      `${x(waist + 6)} 262`,
      `${x(waist)} 290`,
      `${x(hip)} ${hem}`,
    ]
  }
  // Down the right side, up the left one, then back along the neckline. The curve sinks half as
  // far as its control point: 22 units for the sporty cut, 10 otherwise.
  const torso = `M${half(1).join('L')}L${half(-1).reverse().join('L')}Q200 ${top + (isSporty ? 44 : 20)} ${half(1)[0]}Z`
  // One shape for both legs with a gap from y = 400 down. They end at 470, below the frame of 456,
  // so a portrait cuts them off without showing an end.
  const legs = `M${200 - hip} ${hem - 8}H${200 + hip}L${200 + hip + 4} 390L${200 + hip * 0.9} 470H206L200 400L194 470H${200 - hip * 0.9}L${200 - hip - 4} 390Z`
  // Painted from back to front: the skin between neck and shoulders lies under the shirt and shows
  // only in the neckline, the shirt covers the tops of legs and sleeves, and the face comes last.
  // At x = 134 and 132 wide, the face is centred on 200.
  return `<path d="M180 150h40v46q-20 20-40 0Z" fill="#f5bfa6"/>${arm}
    <path d="M${half(1).slice(0, 2).join('L')}L${half(-1).slice(0, 2).reverse().join('L')}Z" fill="${SKIN}"/>
    <path d="${legs}" fill="#334155" stroke="#334155" stroke-width="10" stroke-linejoin="round"/>${sleeve}
    <path d="${torso}" fill="${shirt}" stroke="${shirt}" stroke-width="14" stroke-linejoin="round"/>
    ${placed(face, 134, 42, 132)}`
}

/** The same from head to toe, 640 high. */
export function wholeFigure(face: string, breadth: number, shirt: string, isSporty = true) {
  // The same hip as in figure, 54 to 88; if the two drift apart, the lower legs no longer meet the
  // upper ones.
  const hip = 54 + 34 * breadth
  const leg = `<path d="M${205 + hip * 0.9} 466L${200 + hip * 0.74} 606H${200 + hip * 0.22}L201 462Z" fill="#334155"/>
    <path d="M${200 + hip * 0.16} 626q0-24 20-24h${hip * 0.4}q22 2 24 24Z" fill="#e0587a"/>`
  // The lower legs start a little above 470, where those of figure end, and are painted first, so
  // that figure covers the seam.
  return `${leg}<g transform="translate(400 0) scale(-1 1)">${leg}</g>${figure(face, breadth, shirt, isSporty)}`
}

/**
 * Addresses and THINKERS refer to these by position, so a new order would recolour existing
 * pictures.
 */
const SHIRTS = [
  '#8d99a9',
  '#c18a6a',
  '#b7a3c9',
  '#7f9f8f',
  '#d09a52',
  '#0f8f6d',
  '#e0587a',
  '#3478c9',
  '#7b5cc4',
  '#e2762f',
]

/** The address of somebody in a place; `breadth` in hundredths. */
export const portrait = (face: string, place: string, breadth: number, shirt: number, isSporty = false) =>
  `/files/person/${face}.svg?${new URLSearchParams({ place, breadth: String(Math.round(breadth)), shirt: String(shirt), ...(isSporty && { sporty: '1' }) })}`

/** The address of somebody at his sport; the set has him in motion. */
export const inMotion = (sport: string, place: string) => `/files/motion/${sport}.svg?place=${place}`

export const scenes = subject()

/**
 * Twice as many pixels as units, so fragments keep their 400 by 456 coordinates.
 */
const draw = (place: string | undefined, content: string) =>
  svg(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH * 2}" height="${HEIGHT * 2}" viewBox="0 0 ${WIDTH} ${HEIGHT}">${PLACES[place ?? ''] ?? PLACES.room}${content}</svg>`,
  )

scenes.get('/files/person/:name{.+\\.svg}', c => {
  const { place, breadth, shirt, sporty } = c.req.query()
  // From hundredths to a share: 45 becomes 0.45 and 250 becomes 1. A missing or unreadable number
  // has to turn into 0 before the clamp, because Math.max and Math.min pass NaN on.
  const share = Math.min(1, Math.max(0, Number(breadth) / 100 || 0))
  // Numbers past the end wrap around, 12 giving the colour at 2; a missing or negative one finds
  // no entry and takes the first.
  const colour = SHIRTS[Number(shirt) % SHIRTS.length] ?? SHIRTS[0]!
  return draw(place, figure(c.req.param('name').replace('.svg', ''), share, colour, Boolean(sporty)))
})

/** The sky and the hills behind those who run, and what stands beside their way. */
const SEASONS: Record<string, [sky: string, far: string, near: string, beside: string] | undefined> = {
  winter: ['#a9d3e6', '#dbeaf1', '#f4f9fb', 'evergreen-tree'],
  spring: ['#c9e8f3', '#b2ddb6', '#74c28a', 'cherry-blossom'],
  autumn: ['#ffd2a3', '#eca56b', '#d98347', 'deciduous-tree'],
}
/**
 * A banner shows just the first two, so the order decides who is left out.
 */
const RUNNERS = ['man-running-light', 'woman-running-light', 'person-running-light']

/** The address of somebody at a table who talks about something. The middle stays free for words. */
export const talk = (face: string, shirt: number, about: string, ground: Ground) =>
  `/files/talk/${face}.svg?${new URLSearchParams({ shirt: String(shirt), about, ground })}`

scenes.get('/files/talk/:name{.+\\.svg}', c => {
  const { shirt, about = '', ground } = c.req.query()
  const colour = SHIRTS[Number(shirt) % SHIRTS.length] ?? SHIRTS[0]!
  // Scaled by 0.8 and shifted, the speaker's axis lands at x = 108. The table is painted after the
  // figure and hides it from the hips down, while the subject is centred at (592, 160) in the
  // large bubble on the right.
  return svg(`<svg xmlns="http://www.w3.org/2000/svg" width="702" height="396" viewBox="0 0 702 396">
    <rect width="702" height="396" fill="${GROUNDS[ground as Ground] ?? GROUNDS.mint}"/><circle cx="351" cy="198" r="190" fill="#fff" opacity=".5"/>
    <g transform="translate(-52 66) scale(.8)">${figure(c.req.param('name').replace('.svg', ''), 0.16, colour, false)}</g>
    <path d="M0 322Q351 306 702 322V396H0Z" fill="#c98f5c"/><path d="M0 322Q351 306 702 322V330Q351 314 0 330Z" fill="#dda876"/>
    <circle cx="592" cy="160" r="84" fill="#fff"/><circle cx="524" cy="252" r="12" fill="#fff"/><circle cx="500" cy="282" r="7" fill="#fff"/>
    ${placed(about, 542, 110, 100)}<ellipse cx="592" cy="357" rx="44" ry="7" opacity=".14"/>${placed('potted-plant', 548, 272, 88)}</svg>`)
})

/**
 * Face, breadth as a share from 0 to 1, and position in SHIRTS.
 */
const THINKERS = [
  ['woman-light', 0.75, 6],
  ['man-light', 0.9, 7],
  ['woman-curly-hair-light', 0.45, 8],
  ['man-curly-hair-light', 0.3, 5],
] as const
/**
 * Top edge and colour of each panel; the uneven tops stagger the row.
 */
const COLUMNS = [
  [330, '#fde3dc'],
  [290, '#fdf0cf'],
  [346, '#e8e0f8'],
  [306, '#d3efe2'],
] as const

/** The address of a questionnaire's whole first page: its title, a line, and four people who think of something. */
export const quizCover = (lines: string[], line: string, thoughts: string) =>
  `/files/quiz/cover.svg?${new URLSearchParams({ lines: lines.join('|'), line, thoughts })}`

scenes.get('/files/quiz/cover.svg', c => {
  const { lines = '', line = '', thoughts = '' } = c.req.query()
  const people = thoughts.split(' ').map((thought, place) => {
    const [top, ground] = COLUMNS[place % 4]!
    // Here lines is still the joined string, so its length counts characters, bars included. A
    // title of 5 characters starts with the second thinker, which varies the cast from cover to
    // cover while one address keeps the same picture.
    const [face, breadth, shirt] = THINKERS[(place + lines.length) % 4]!
    // Four panels 90 wide with gaps of 7 run from 24.5 to 405.5 and sit centred in 430; a fifth
    // would run off the right edge.
    const centre = 69.5 + place * 97
    // At 0.41 the figure's 400 units become 164, hence the shift by 82 to centre it. Its shoes end
    // near top + 399, right on the shadow.
    return `<rect x="${centre - 45}" y="${top}" width="90" height="432" rx="28" fill="${ground}"/>
      <path d="M${centre - 45} ${top + 370}h90v34a28 28 0 0 1-28 28h-34a28 28 0 0 1-28-28Z" fill="#3b2410" opacity=".07"/>
      <g fill="#fff" opacity=".88"><circle cx="${centre}" cy="${top + 56}" r="36"/><circle cx="${centre}" cy="${top + 103}" r="5"/><circle cx="${centre}" cy="${top + 116}" r="3.2"/></g>
      ${placed(thought, centre - 24, top + 32, 48)}<ellipse cx="${centre}" cy="${top + 400}" rx="42" ry="5" fill="#3b2410" opacity=".15"/>
      <g transform="translate(${centre - 82} ${top + 142}) scale(.41)">${wholeFigure(face, breadth, SHIRTS[shirt]!, false)}</g>`
  })
  // Title rows stand at 150 and 206, and the line follows at 246, so there is room for two rows; a
  // third at 262 would collide with it.
  return svg(`<svg xmlns="http://www.w3.org/2000/svg" width="750" height="1624" viewBox="0 0 430 932">
    <defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="#cfeadf"/><stop offset=".55" stop-color="#f1f9f5"/><stop offset="1" stop-color="#fff"/></linearGradient></defs>
    <rect width="430" height="932" fill="url(#g)"/><g font-family="${FONTS}" fill="#0b4a3b">
    ${lines
      .split('|')
      .map(
        (words, row) => `<text x="24" y="${150 + row * 56}" font-size="42" font-weight="700">${escape(words)}</text>`,
      )
      .join('')}
    <text x="25" y="246" font-size="19" font-weight="500" fill="#2c5f52">${escape(line)}</text></g>${people.join('')}</svg>`)
})

/** The address of people who run together. */
export const team = (season: string) => `/files/team/${season}.svg`

/** The same as a banner, with a title and a line in front of the hills. */
export const teamBanner = (season: string, title: string, line: string) =>
  `${team(season)}?${new URLSearchParams({ title, line })}`

scenes.get('/files/team/:season{.+\\.svg}', c => {
  const [sky, far, near, beside] = SEASONS[c.req.param('season').replace('.svg', '')] ?? SEASONS.spring!
  const { title, line = '' } = c.req.query()
  // Words need the left half for themselves.
  const runners = title ? RUNNERS.slice(0, 2) : RUNNERS
  // Positions before the flip: with a title, the runners at 70 and 198, each 170 wide, end up
  // between x = 382 and 680, clear of the left half.
  const [from, step] = title ? [70, 128] : [145, 150]
  const mirrored = runners.map((runner, place) => placed(runner, from + place * step, 175 - place * 8, 170)).join('')
  // Width, height and top edge of the visible part. A banner is a strip of the same landscape,
  // from y = 130 to 365, not a drawing of its own.
  const view = title ? [750, 235, 130] : [750, 420, 0]
  // At its usual height of 86 the sun would lie above the banner's strip, so it moves down and
  // further right.
  const sun = `cx="${title ? 700 : 600}" cy="${title ? 180 : 86}"`
  return svg(`<svg xmlns="http://www.w3.org/2000/svg" width="${view[0]! * 2}" height="${view[1]! * 2}" viewBox="0 ${view[2]} ${view[0]} ${view[1]}">
    <rect width="750" height="420" fill="${sky}"/><circle ${sun} r="62" fill="#fff5" /><circle ${sun} r="42" fill="#ffd97a"/>
    <path d="M0 250L150 120L260 220L380 100L540 240L660 170L750 230V420H0Z" fill="${far}"/>
    <path d="M0 300Q190 230 380 290T750 270V420H0Z" fill="${near}"/><path d="M0 350Q360 310 750 345V420H0Z" fill="#f3e6c8"/>
    ${title ? '' : placed(beside, 24, 190, 120)}${placed(beside, title ? 666 : 640, 200, 96)}
    <g transform="translate(750 0) scale(-1 1)">${mirrored}</g>
    <g font-family="${FONTS}" fill="#0b4a3b"><text x="34" y="222" font-size="44" font-weight="700">${escape(title ?? '')}</text>
    <text x="34" y="268" font-size="26">${escape(line)}</text></g></svg>`)
})

scenes.get('/files/motion/:name{.+\\.svg}', c => {
  const { place } = c.req.query()
  const name = c.req.param('name').replace('.svg', '')
  // A swimmer brings his water along, from edge to edge.
  const [x, size] = place === 'pool' ? [-4, 408] : [70, 260]
  const shadow = place === 'pool' ? '' : '<ellipse cx="200" cy="386" rx="110" ry="14" opacity=".2"/>'
  // The picture's lower edge stays at 390 whatever its size. In the pool it spans -4 to 404,
  // slightly beyond both sides, so no gap shows at the edges; elsewhere it is centred at 200 above
  // its shadow.
  return draw(place, shadow + placed(name, x, 390 - size, size))
})

/*
 * Draws the contest's pictures as SVG and serves each under its own address: the podium, two
 * example photos and the prize cards. Shared pieces are strings made once at load, and the routes
 * put them together with figures and objects from other modules. Later shapes cover earlier ones,
 * so the order inside each template decides what stands in front.
 */
import { subject } from './frame'
import { FONTS, placed, svg } from './pictures'
import { wholeFigure } from './scenes'

// What the contest shows: those who won, and how its photos and film are taken.

const at = (x: number, y: number, height: number, content: string) =>
  `<svg x="${x}" y="${y}" width="${(height / 640) * 400}" height="${height}" viewBox="0 0 400 640">${content}</svg>`

const CONFETTI = ['#ff7fa5', '#ffd35c', '#8fd0ff', '#fff', '#ffa94d']

/**
 * Scattered by arithmetic instead of chance, so the picture is the same each time. Piece 6 lands
 * at x 822 % 740 = 82 and y 426 % 300 = 126, and is turned by 282 degrees about that corner.
 */
const confetti = Array.from({ length: 26 }, (_, place) => {
  const [x, y] = [(place * 137) % 740, (place * 71) % 300]
  return `<rect x="${x}" y="${y}" width="9" height="17" rx="2" fill="${CONFETTI[place % 5]}" transform="rotate(${place * 47} ${x} ${y})"/>`
}).join('')

/**
 * One wedge turned twelve times by 30 degrees, which makes the full circle round 375, 240. Another
 * number of rays needs another angle.
 */
const rays = Array.from(
  { length: 12 },
  (_, place) => `<path d="M375 240L335-300H415Z" transform="rotate(${place * 30} 375 240)"/>`,
).join('')

/**
 * The block is 200 high and runs past the lower edge of the podium picture, which hides its
 * rounded bottom corners.
 */
const step = (x: number, y: number, width: number, place: number) =>
  `<rect x="${x}" y="${y}" width="${width}" height="200" rx="12" fill="#eef7f3"/><rect x="${x}" y="${y + 12}" width="${width}" height="5" fill="#b9d8cc"/>
   <rect x="${x + width / 2 - 36}" y="${y + 30}" width="72" height="46" rx="10" fill="#12362e"/>
   <text x="${x + width / 2}" y="${y + 65}" font-family="${FONTS}" font-size="34" font-weight="700" fill="#7ff0c8" text-anchor="middle">${place}</text>`

export const contestScenes = subject()

// Figures are drawn after the steps and reach 6 units below the top of theirs, so that they seem
// to stand on it: 52 + 288 = 340 against a step at 334. Move a step and its figure together.
contestScenes.get('/files/contest/podium.svg', () =>
  svg(`<svg xmlns="http://www.w3.org/2000/svg" width="1500" height="940" viewBox="0 0 750 470">
    <defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="#07664f"/><stop offset="1" stop-color="#43b08e"/></linearGradient></defs>
    <rect width="750" height="470" fill="url(#g)"/><g fill="#fff" opacity=".07">${rays}</g><circle cx="375" cy="180" r="150" fill="#fff" opacity=".1"/>${confetti}
    ${step(84, 334, 196, 2)}${step(470, 348, 196, 3)}${step(277, 306, 196, 1)}
    ${at(92, 52, 288, wholeFigure('man-light', 0.2, '#5bb4f5', false))}${at(478, 66, 288, wholeFigure('woman-curly-hair-light', 0.12, '#ffa052'))}
    ${at(278, 12, 300, wholeFigure('woman-light', 0.05, '#f0648a'))}${placed('trophy', 412, 238, 70)}</svg>`),
)

const ROOM = `<rect width="600" height="800" fill="#ece7e1"/><rect y="690" width="600" height="110" fill="#cbbcad"/><rect y="686" width="600" height="6" fill="#fff"/>`

/**
 * The shadow is centred at 300, 742, so content should stand there: the front figure is about 431
 * wide from 85 on, which puts its middle near 300.
 */
const photo = (content: string) =>
  svg(`<svg xmlns="http://www.w3.org/2000/svg" width="900" height="1200" viewBox="0 0 600 800">${ROOM}
    <ellipse cx="300" cy="742" rx="130" ry="14" opacity=".16"/>${content}</svg>`)

contestScenes.get('/files/contest/front.svg', () => photo(at(85, 60, 690, wholeFigure('woman-light', 0.55, '#8d99a9'))))
contestScenes.get('/files/contest/side.svg', () => photo(placed('woman-walking-light', 10, 156, 590)))

/**
 * The amounts are repeated in the contest's introduction, in the alternative text of this picture;
 * change both.
 */
const PRIZES: [medal: string, ground: string, yuan: number][] = [
  ['1st-place-medal', '#fff3d1', 5000],
  ['2nd-place-medal', '#edf0f6', 3000],
  ['3rd-place-medal', '#fdeadd', 1000],
]

// Cards are 202 wide and 218 apart, leaving gaps of 16. Three of them take 2 * 218 + 202 = 638,
// the width of the picture, so a fourth needs a wider one.
contestScenes.get('/files/contest/prizes.svg', () => {
  const cards = PRIZES.map(
    ([medal, ground, yuan], place) => `<g transform="translate(${place * 218} 0)">
      <rect width="202" height="168" rx="16" fill="${ground}"/>${placed(medal, 62, 16, 78)}
      <text x="101" y="142" font-family="${FONTS}" font-size="36" font-weight="700" fill="#1f2937" text-anchor="middle">${yuan}元</text></g>`,
  )
  return svg(
    `<svg xmlns="http://www.w3.org/2000/svg" width="638" height="168" viewBox="0 0 638 168">${cards.join('')}</svg>`,
  )
})

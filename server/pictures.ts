/*
 * Draws SVG pictures on request and serves a few films and a font beside them. A route reads name,
 * size and colours from the address, a drawing function lays out markup around emoji bodies, and
 * svg wraps the result for the answer. Emoji come from drawings kept here or from an icon set that
 * is loaded at first use and then kept. Paths of the app's older pictures pass through the last
 * route, which tries several tables and ends with a stable substitute, so the same path keeps
 * giving the same picture.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { bodyPart } from './bodyParts'
import { EQUIPMENT } from './equipment'
import { partOf } from './fileParts'
import { subject } from './frame'
import goodsFrame from './content/goodsFilm.jpg?inline'
import goodsFilm from './content/goodsFilm.webm?inline'
import mealFrame from './content/mealFilm.jpg?inline'
import mealFilm from './content/mealFilm.webm?inline'
import oatsFrame from './content/oatsFilm.jpg?inline'
import oatsFilm from './content/oatsFilm.webm?inline'
import weighInFrame from './content/weighInFilm.jpg?inline'
import weighInFilm from './content/weighInFilm.webm?inline'
import { GROUNDS } from './pictureAddress'

// Every picture that the app asks for is drawn here, from one open set of emoji on soft grounds.

interface PictureSet {
  icons: Record<string, { body: string } | undefined>
  /**
   * Maps another name of an emoji to the one under which its body is filed.
   */
  aliases?: Record<string, { parent: string } | undefined>
}

/**
 * An ES module has no require of its own. This one loads the large icon sets when they are needed
 * and finds the font file inside its package.
 */
const require = createRequire(import.meta.url)
/**
 * Both sets stay empty until the first picture needs them and are then kept for as long as the
 * process runs.
 */
let emojis: PictureSet | undefined
let icons: PictureSet | undefined

/** What the set lacks: it has only a balance for a scale, for instance. */
const OWN: Record<string, string> = {
  ...EQUIPMENT,
  thermos: `<path d="M13 4a3 3 0 0 1 6 0" fill="none" stroke="#06503f" stroke-width="1.3"/>
    <rect x="11" y="3.6" width="10" height="5" rx="1" fill="#fcc94b"/><path d="M18.5 3.6H20a1 1 0 0 1 1 1v3a1 1 0 0 1-1 1h-1.5z" fill="#e8a531"/>
    <path d="M12 8.6h8v1.4h-8z" fill="#dfe7ea"/>
    <path d="M12 10h8c2 1.2 2.5 2.6 2.5 4.6V28a2.5 2.5 0 0 1-2.5 2.5h-8A2.5 2.5 0 0 1 9.5 28V14.6c0-2 .5-3.4 2.5-4.6z" fill="#16a07b"/>
    <path d="M19 10h1c2 1.2 2.5 2.6 2.5 4.6V28a2.5 2.5 0 0 1-2.5 2.5h-1z" fill="#0b7a5d"/>
    <path d="M14 23.5c-1.5-3.5 1-5.5 3.6-6 .6 3.2-.4 6.4-3.6 6zm0 0 1.8-3" fill="#fff" stroke="#fff" stroke-width=".5" stroke-linecap="round"/>
    <path d="M11.5 14v6" stroke="#8fe0c6" stroke-width=".9" stroke-linecap="round"/>`,
  'coupon-tickets': `<g transform="rotate(14 18 12)"><path d="M8 5h20a1 1 0 0 1 1 1v3.5a1.5 1.5 0 0 0 0 3V16a1 1 0 0 1-1 1H8a1 1 0 0 1-1-1V6a1 1 0 0 1 1-1z" fill="#fcc02e"/></g>
    <g transform="rotate(-9 15 19)"><path d="M3 11.5h16.5a1.3 1.3 0 0 0 2.6 0H28a1.2 1.2 0 0 1 1.2 1.2v11.6a1.2 1.2 0 0 1-1.2 1.2h-5.9a1.3 1.3 0 0 0-2.6 0H3a1.2 1.2 0 0 1-1.2-1.2V12.7A1.2 1.2 0 0 1 3 11.5z" fill="#e5372c"/>
    <path d="M20.8 14v9.5" stroke="#fff" stroke-width=".5" stroke-dasharray="1.3 1" opacity=".75"/>
    <path d="m25 16.3.8 1.5 1.7.3-1.2 1.2.2 1.7-1.5-.7-1.5.7.2-1.7-1.2-1.2 1.7-.3z" fill="#ffd76a"/>
    <text x="11.2" y="20.3" text-anchor="middle" font-family="PingFang SC,Noto Sans CJK SC,Microsoft YaHei,sans-serif" font-size="4.8" font-weight="700" fill="#fff">优惠券</text></g>`,
  'body-fat-scale': `<rect x="3" y="4" width="26" height="26" rx="6" fill="#b9cbd8"/>
    <rect x="3" y="2" width="26" height="26" rx="6" fill="#f4f8fa"/>
    <rect x="11" y="4.5" width="10" height="4.5" rx="1.2" fill="#173b35"/>
    <path d="M13 6.8h2m1 0h1m1 0h1" stroke="#7ff0c8" stroke-width="1.2"/>
    ${[6, 18]
      .flatMap(x => [11.5, 19.5].map(y => `<rect x="${x}" y="${y}" width="8" height="5.5" rx="2" fill="#c3d2dc"/>`))
      .join('')}`,
  // Its shrimps and fish are alive.
  prawn: `<g fill="none" stroke-linecap="round"><path d="M9 23A9 9 0 1 1 24 19" stroke="#ff8f5e" stroke-width="8"/>
    <path d="M6.5 14l4.5 1.5M11 7.5l2.5 4M20.5 7l-2 4.5M27 13l-5 2" stroke="#ffd0b3" stroke-width="1.8"/></g>
    <path d="M22 20l-3 8 4-1 3 3 1-9z" fill="#e8452c"/>`,
  salmon: `<g transform="translate(0 2)"><path d="M2 20c0-8 8-12 17-11 8 1 12 5 11 10l-1 4c-1 3-4 4-8 4H8c-4 0-6-3-6-7z" fill="#e26a45"/>
    <path d="M2 18c0-8 8-12 17-11 8 1 12 5 11 9-1 5-5 7-10 7H8c-4 0-6-2-6-5z" fill="#ff976b"/>
    <path d="M8 21c0-5 2-9 6-12M15 21c0-5 1-9 4-12M22 20c0-4 0-7 2-10" fill="none" stroke="#ffd2bb" stroke-width="1.5"/></g>`,
  'steamed-fish': `<g transform="translate(0 7)"><path d="M25 16l6-6c1 4 1 8 0 12z" fill="#7f93a3"/><path d="M1 17c4-8 11-9 16-8 5 0 8 4 10 7-3 5-8 8-14 8-5 0-9-2-12-7z" fill="#9fb1be"/>
    <path d="M2 18c4 2 15 3 25-2-3 5-8 8-14 8-5 0-9-2-11-6z" fill="#dfe8ed"/><circle cx="6" cy="15" r="1.1" fill="#1f2937"/>
    <path d="M9 12l9 7M13 10l8 6M20 11l-9 8" stroke="#3f9c45" stroke-width="1.4" stroke-linecap="round"/><path d="M16 11l-3 8M21 13l-4 6" stroke="#e8452c" stroke-width="1.3" stroke-linecap="round"/></g>`,
  pumpkin: `<path d="M15 9q0-5 4-6l2 2q-3 1-3 5z" fill="#4f8a3a"/><ellipse cx="8" cy="19" rx="7" ry="9" fill="#f08a1d"/><ellipse cx="24" cy="19" rx="7" ry="9" fill="#f08a1d"/>
    <ellipse cx="12" cy="19" rx="6" ry="10" fill="#ff9f33"/><ellipse cx="20" cy="19" rx="6" ry="10" fill="#ff9f33"/><ellipse cx="16" cy="19" rx="4.5" ry="10.5" fill="#ffb458"/>`,
  'chicken-breast': `<path d="M4 25C1 18 7 8 17 6c8-1 13 3 12 9-1 7-8 13-15 14-5 0-8-1-10-4z" fill="#c98544"/><path d="M4 22C2 16 8 7 17 5c8-1 13 3 12 9-1 6-8 11-15 12-5 0-8-1-10-4z" fill="#f2c489"/>
    <path d="M9 22l5-12M15 23l5-14M21 20l4-10" stroke="#b9722f" stroke-width="1.8" stroke-linecap="round"/>`,
  tofu: `<path d="M3 13l13-6 13 6-13 6z" fill="#fffdf4"/><path d="M3 13v9l13 6v-9z" fill="#f1e8cf"/><path d="M29 13v9l-13 6v-9z" fill="#e2d6b5"/>`,
}

/**
 * Gives the inner markup for a 32 by 32 box, without an svg element around it. Drawings in OWN
 * come first and so replace those of the set, as with prawn. A name found nowhere gives undefined,
 * and the caller decides between a substitute and an empty place.
 */
export function emoji(name: string) {
  if (OWN[name]) return OWN[name]
  emojis ??= require('@iconify-json/fluent-emoji-flat/icons.json') as PictureSet
  // An alias leads to its parent's body; a name that is no alias is looked up as it stands.
  return emojis.icons[emojis.aliases?.[name]?.parent ?? name]?.body
}

/**
 * The bodies are made for a 24 by 24 box. An unknown name gives empty text, so its route answers
 * with an empty picture and not with an error.
 */
function icon(name: string) {
  icons ??= require('@iconify-json/solar/icons.json') as PictureSet
  return icons.icons[name]?.body ?? ''
}

/**
 * The picture is chosen by the sum of the name's letter codes, modulo the length: "ab" gives 97 +
 * 98 = 195, and 195 % 7 = 6 means sparkles. Adding or moving entries changes pictures already in
 * use. Each name must exist in the emoji set, since nothing catches a missing substitute.
 */
const FALLBACKS = ['green-salad', 'avocado', 'beating-heart', 'running-shoe', 'open-book', 'potted-plant', 'sparkles']
/**
 * Order matters here as well: with nine colours the same "ab" gives 195 % 9 = 6, which is rose.
 */
const grounds = Object.values(GROUNDS)

/** A stable choice for a picture that has no drawing of its own. */
const pick = <T>(name: string, from: readonly T[]) =>
  from[[...name].reduce((sum, letter) => sum + letter.charCodeAt(0), 0) % from.length]!

/**
 * Turns the five characters that mean something in markup into numeric references, such as &#60;
 * for the less-than sign. It passes over the text once, so the ampersands that it writes aren't
 * replaced again.
 */
export const escape = (text: string) => text.replace(/[<>&"']/g, letter => `&#${letter.charCodeAt(0)};`)
/**
 * Wants the # and exactly six hex digits, in either case; short forms like #fff don't pass.
 */
const isColor = (text: string) => /^#[0-9a-f]{6}$/i.test(text)

/**
 * The content goes in as markup. Plain text has to go through escape before it gets here.
 */
const draw = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`

/** An emoji as a part of a drawing. */
export const placed = (name: string, x: number, y: number, size: number) =>
  `<svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="0 0 32 32">${emoji(name) ?? ''}</svg>`

/** An emoji in the middle of a box; without a ground it stands on a soft round spot. */
function art(name: string, width: number, height: number, ground?: string, share = 0.56, words = '') {
  // A 400 by 400 picture with the usual share gives a thing of 224. It starts at 88 on both axes,
  // or at 144 and 152 when words need the corner.
  const size = Math.round(Math.min(width, height) * share)
  // Words stand in the upper left corner, the thing makes room for them.
  const [x, y] = words ? [width - size - 32, height - size - 24] : [(width - size) / 2, (height - size) / 2]
  // The spot is a little larger than the thing: for a size of 224 its radii are about 184 and 175.
  const behind = ground
    ? `<rect width="100%" height="100%" fill="${ground}"/>`
    : `<ellipse cx="${width / 2}" cy="${height / 2}" rx="${size * 0.82}" ry="${size * 0.78}" fill="#e9f3ef"/>`
  // An unknown name still gets a picture, and the same one each time, because pick depends on
  // nothing but the name.
  const body = emoji(name) ?? emoji(pick(name, FALLBACKS))!
  // The text element is there even without words, when it draws nothing.
  return draw(
    width,
    height,
    `${behind}<svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="0 0 32 32">${body}</svg>
     <text x="32" y="78" font-family="${FONTS}" font-size="52" font-weight="600" fill="#1f2937">${escape(words)}</text>`,
  )
}

/** Something on a table, with a light behind, a shadow below, and smaller things at its sides. */
function still(name: string, beside: string[], width: number, height: number, ground: string) {
  // Everything is placed within the largest square that fits in the middle, so a wide picture
  // gains room at its sides and the things keep their proportions. For 702 by 296 the square is
  // 296 and starts at x 203.
  const side = Math.min(width, height)
  const [left, top] = [(width - side) / 2, (height - side) / 2]
  // The place x, the floor and the share are fractions of that square. The floor is where the
  // thing stands, so its height grows upwards from there.
  const put = (what: string, x: number, floor: number, share: number) => {
    const size = side * share
    const body = emoji(what) ?? emoji(pick(what, FALLBACKS))!
    // In a 400 by 400 picture the main thing has size 232, its centre at 200 and its bottom at
    // 332; its box therefore starts at 84 and 100.
    const [centre, bottom] = [left + side * x, top + side * floor]
    return `<ellipse cx="${centre}" cy="${bottom - size * 0.04}" rx="${size * 0.46}" ry="${size * 0.07}" fill="#3b2f1e" opacity=".16"/>
      <svg x="${centre - size / 2}" y="${bottom - size}" width="${size}" height="${size}" viewBox="0 0 32 32">${body}</svg>`
  }
  // Further names are ignored, and either of the two may be missing.
  const [far, near] = beside
  // What comes later covers what came before: the far thing stands behind the main one, the near
  // thing in front. The table begins at 64 percent of the square, above the floors of all three.
  return draw(
    width,
    height,
    `<rect width="100%" height="100%" fill="${ground}"/>
     <rect y="${top + side * 0.64}" width="100%" height="${height}" fill="#a8763e" opacity=".11"/>
     <circle cx="${width / 2}" cy="${top + side * 0.42}" r="${side * 0.35}" fill="#fff" opacity=".6"/>
     ${far ? put(far, 0.16, 0.76, 0.23) : ''}${put(name, 0.5, 0.83, 0.58)}${near ? put(near, 0.83, 0.89, 0.2) : ''}`,
  )
}

/**
 * Lays out lines, button and emoji in units that grow with the banner, so one set of measures
 * serves every size. A tall banner has its emoji below the words, a wide one at its right.
 */
function banner(name: string, lines: string[], button: string, colors: string, width: number, height: number) {
  const [from, to] = colors.split('-').map(color => `#${color}`)
  // Both colours must be whole, or the green pair replaces them together. An empty text ends here
  // too, since it splits into a single piece and leaves the second colour undefined. The values go
  // into attributes as they are, so they have to pass this test first.
  const gradient = [from, to].every(color => color && isColor(color)) ? [from, to] : ['#087f63', '#2fae8e']
  const isTall = height > width
  // At 702 by 296 a unit is 1. The tall offers of 590 by 760 are measured by width, which gives
  // 1.475.
  const unit = isTall ? width / 400 : height / 296
  // Without a button it is a title with a line under it.
  const isTitled = !button && !isTall
  const words = lines
    .map((line, row) => {
      // In a title the baselines are 138 and 210, with sizes 64 and 42. Otherwise they are 92, 154
      // and 216, all with size 44.
      const [y, size] = isTitled ? [138 + row * 72, row ? 42 : 64] : [92 + row * 62, 44]
      return `<text x="${40 * unit}" y="${y * unit}" font-size="${size * unit}">${escape(line)}</text>`
    })
    .join('')
  // The button starts 28 units under the last baseline: with two lines that is 92 + 62 + 28 = 182.
  const top = (92 + (lines.length - 1) * 62 + 28) * unit
  // Counts 26 units for each character, which is the font size and fits full-width signs, plus 28
  // at each end. Three such signs make 134.
  const wide = (button.length * 26 + 56) * unit
  const label = button
    ? `<rect x="${40 * unit}" y="${top}" width="${wide}" height="${54 * unit}" rx="${27 * unit}" fill="#fff"/>
       <text x="${40 * unit + wide / 2}" y="${top + 36 * unit}" font-size="${26 * unit}" fill="${gradient[0]}" text-anchor="middle">${escape(button)}</text>`
    : ''
  // The emoji takes 60 percent of a tall banner's width or 72 percent of a wide one's height. In a
  // banner of 702 by 296 that is about 213, starting at x 453 after a margin of 36.
  const size = isTall ? width * 0.6 : height * 0.72
  const [x, y] = isTall
    ? [(width - size) / 2, height - size - 44 * unit]
    : [width - size - 36 * unit, (height - size) / 2]
  // The emoji is drawn last, so a long line runs behind it. If its name is unknown, placed leaves
  // its room empty and the words still appear.
  return draw(
    width,
    height,
    `<defs><linearGradient id="g"><stop stop-color="${gradient[0]}"/><stop offset="1" stop-color="${gradient[1]}"/></linearGradient></defs>
     <rect width="100%" height="100%" fill="url(#g)"/>
     <g font-family="${FONTS}" font-weight="700" fill="#fff">${words}${label}</g>
     ${placed(name, x, y, size)}`,
  )
}

/**
 * Has to stand before WORDMARK, which uses it while the module loads. The functions above may
 * refer to it all the same, because they run later.
 */
export const FONTS = 'PingFang SC,HarmonyOS Sans SC,MiSans,Noto Sans CJK SC,Noto Sans SC,Microsoft YaHei,sans-serif'

/** The app's name as the home's header shows it. */
const WORDMARK = draw(
  178,
  58,
  `<text x="0" y="42" font-family="${FONTS}" font-size="36" font-weight="700" fill="#1f2937">Molvi减脂</text>`,
)

/** A light that falls on the top of a page. */
const DAWN = draw(
  750,
  700,
  `<defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="#d8f0e7"/><stop offset="1" stop-color="#f5f5f5"/></linearGradient></defs>
   <rect width="750" height="700" fill="url(#g)"/>`,
)

/** Stands behind the person in his own centre; the accent shows through. */
const RINGS = draw(
  750,
  440,
  '<g fill="#fff" opacity=".07"><circle cx="640" cy="40" r="230"/><circle cx="700" r="150"/></g>',
)

/** What one's money lies in, before the same rings. */
const wallet = () => {
  // Turns a thing by so many degrees about its own centre, so x and y remain those of the upright
  // box. There is no substitute here: the names used must exist in the set.
  const put = (name: string, x: number, y: number, size: number, turn: number) =>
    `<g transform="rotate(${turn} ${x + size / 2} ${y + size / 2})"><svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="0 0 32 32">${emoji(name)}</svg></g>`
  // The order makes the depth: banknotes first, then the body that hides their lower ends, then
  // the coins in front. As this runs on request, the emoji set isn't loaded just for starting the
  // server.
  return draw(
    702,
    260,
    `<g fill="#fff" opacity=".07"><circle cx="560" cy="130" r="210"/><circle cx="560" cy="130" r="140"/></g>
     <ellipse cx="560" cy="222" rx="108" ry="9" opacity=".18"/>
     ${put('yen-banknote', 452, 30, 132, -14)}${put('yen-banknote', 520, 18, 132, 8)}
     <rect x="470" y="104" width="180" height="116" rx="20" fill="#c8621b"/><rect x="470" y="98" width="180" height="116" rx="20" fill="#f08a2c"/>
     <path d="M470 128h180" stroke="#c8621b" stroke-width="4"/>
     <rect x="481" y="137" width="158" height="66" rx="10" fill="none" stroke="#ffd3a1" stroke-width="2.5" stroke-dasharray="9 7"/>
     <path d="M660 146h-46a22 22 0 0 0 0 44h46z" fill="#a84c10"/><circle cx="618" cy="168" r="9" fill="#fcc94b"/>
     ${put('coin', 432, 172, 50, -10)}${put('coin', 464, 186, 40, 12)}`,
  )
}

/**
 * Uses no emoji, so it can be drawn once while the module loads.
 */
const LOGO = draw(
  152,
  152,
  `<defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="#3cc29c"/><stop offset="1" stop-color="#087f63"/></linearGradient></defs>
   <rect width="152" height="152" rx="40" fill="url(#g)"/>
   <path d="M76 112C54 97 39 83 39 66a19 19 0 0 1 37-7 19 19 0 0 1 37 7c0 17-15 31-37 46z" fill="#fff"/>
   <path d="M51 75h14l6-11 10 19 5-8h15" fill="none" stroke="#15936f" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"/>`,
)

/** Pictures that screens name by path. */
const NAMED: Record<string, [emoji: string, width?: number, height?: number] | undefined> = {
  'body-round/score-icon.png': ['hundred-points', 240, 384],
  'static/images/common/headimg.png': ['bust-in-silhouette'],
  'static/images/common/shop_def_logo.png': ['convenience-store'],
}

/** What the home shows of the shop's goods before all else. */
const OFFERS: Record<string, Parameters<typeof banner> | undefined> = {
  'static/images/common/goods_advert.png': [
    'wrapped-gift',
    ['减脂入门套装', '秤、餐盒、水杯'],
    '去看看',
    '087f63-2fae8e',
    590,
    760,
  ],
  'static/images/common/new_goods.png': ['watch', ['新品上架', '运动手表'], '去看看', '5b4bb5-9486e8', 590, 760],
}

/** What stands in empty lists: one of the drawings, or an emoji on the same round ground. */
const EMPTY: Record<string, [what: string, width?: number, height?: number] | undefined> = {
  'empty/car-empty.png': ['cart'],
  'empty/404.png': ['world-map'],
  'empty/search-empty.png': ['search'],
  'empty/address-empty.png': ['addresses'],
  'empty/wifi-no.png': ['antenna-bars'],
  'empty/order-empty.png': ['orders'],
  'empty/coupon-empty.png': ['coupons'],
  'empty/favor-empty.png': ['follows'],
  'empty/no-permission.png': ['locked'],
  'empty/history-empty.png': ['records'],
  'empty/news-empty.png': ['newspaper'],
  'empty/list-empty.png': ['clipboard'],
  'empty/message-empty.png': ['messages'],
  'empty/data-empty.png': ['records'],
  'static/images/common/nodata_1.png': ['records', 418, 328],
  'static/images/common/nodata_2.png': ['orders', 309, 363],
  'static/images/common/nodata_3.png': ['cart', 305, 331],
  'static/images/common/nodata_4.png': ['messages', 468, 247],
  'static/images/common/nodata_5.png': ['footprints', 382, 312],
}

/**
 * The emoji is 108 wide and starts at 66, which centres it on 120; its foot at 188 meets the
 * middle of the shadow. The last route replaces the text of this drawing's width and height, so
 * 240 by 240 must stay as it is or change there too.
 */
const onGround = (name: string) =>
  draw(
    240,
    240,
    `<circle cx="120" cy="120" r="104" fill="#dff0e8"/><path fill="#c9e4d7" d="M21.7 166.3h196.6a104 104 0 0 1-196.6 0"/>
     <circle cx="120" cy="105" r="65" fill="#fff" opacity=".55"/><ellipse cx="120" cy="188" rx="50" ry="7" fill="#1d3a30" opacity=".15"/>
     ${placed(name, 66, 80, 108)}`,
  )

function sizeOf(text = '400x400'): [number, number] {
  // Each side is rounded and kept between 16 and 2000; what is missing, zero or no number becomes
  // 400. So "702x192" gives 702 and 192, "300" gives 300 and 400, and "5x9000" gives 16 and 2000.
  const [width = 400, height = 400] = text
    .split('x')
    .map(side => Math.min(2000, Math.max(16, Math.round(Number(side)) || 400)))
  return [width, height]
}

/**
 * Browsers may keep a picture for a day (86400 seconds), so a changed drawing can take that long
 * to show under the same address.
 */
export const svg = (body: string) =>
  new Response(body, {
    headers: { 'Content-Type': 'image/svg+xml; charset=utf-8', 'Cache-Control': 'public, max-age=86400' },
  })

export const pictures = subject()

// The four constants were drawn at load and are merely sent; the wallet is drawn anew for each
// request.
pictures.get('/files/logo.svg', () => svg(LOGO))
pictures.get('/files/wordmark.svg', () => svg(WORDMARK))
pictures.get('/files/dawn.svg', () => svg(DAWN))
pictures.get('/files/rings.svg', () => svg(RINGS))
pictures.get('/files/wallet.svg', () => svg(wallet()))
/** Behind an order's state, at its right end. */
pictures.get('/files/order.svg', () =>
  svg(
    `<svg xmlns="http://www.w3.org/2000/svg" width="200" height="92" viewBox="0 0 200 92"><ellipse cx="106" cy="78" rx="48" ry="6" opacity=".08"/><svg x="62" y="0" width="88" height="88" viewBox="0 0 32 32">${emoji('package')}</svg></svg>`,
  ),
)

/** Whole scenes, each in a file of its own. */
const DRAWINGS = import.meta.glob<string>('./drawings/*.svg', { query: '?raw', import: 'default', eager: true })
/**
 * The key has to be written exactly like the paths in the glob above. A name without a file gives
 * undefined.
 */
export const drawn = (name: string) => DRAWINGS[`./drawings/${name}.svg`]

/** Those of the app's own empty lists. */
const EMPTY_DRAWINGS = import.meta.glob<string>('../public/drawings/empty-*.svg', {
  query: '?raw',
  import: 'default',
  eager: true,
})

// Unlike emoji, scenes have no substitute: an unknown name is answered with not found.
pictures.get('/files/drawings/:name{.+\\.svg}', c => {
  const found = drawn(c.req.param('name').replace('.svg', ''))
  return found ? svg(found) : c.notFound()
})

pictures.get('/files/icon/:name{.+\\.svg}', c => {
  // The address carries the colour without its #, which would otherwise start the fragment and
  // never reach the server. It is put back here: 1f2937 becomes #1f2937.
  const color = `#${c.req.query('color')}`
  const drawing = icon(c.req.param('name').replace('.svg', ''))
  // Any text in round counts as yes. The icon then shrinks to half and sits at 6, in the middle of
  // a white circle of 24.
  const body = c.req.query('round')
    ? `<circle cx="12" cy="12" r="12" fill="#fff"/><svg x="6" y="6" width="12" height="12" viewBox="0 0 24 24">${drawing}</svg>`
    : drawing
  // The colour is set on the outer element for parts that use currentColor; a bad one becomes
  // grey. Without width and height the picture takes its size from the place where it is shown.
  return svg(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" color="${isColor(color) ? color : '#6b7280'}">${body}</svg>`,
  )
})

pictures.get('/files/art/:name{.+\\.svg}', c => {
  // A missing or unknown ground stays undefined, and art then draws its soft spot instead of a
  // full ground.
  const ground = GROUNDS[c.req.query('ground') as keyof typeof GROUNDS]
  // The address gives percent: 78, as portraits have it, becomes 0.78. Missing, zero or unreadable
  // means 56, and more than 100 counts as 100.
  const share = Math.min(100, Number(c.req.query('share')) || 56) / 100
  const name = c.req.param('name').replace('.svg', '')
  return svg(art(name, ...sizeOf(c.req.query('size')), ground, share, c.req.query('words')))
})

pictures.get('/files/still/:name{.+\\.svg}', c => {
  // Goods always need a ground to stand on, so sand steps in here.
  const ground = GROUNDS[c.req.query('ground') as keyof typeof GROUNDS] ?? GROUNDS.sand
  // The names are separated by spaces, which arrive as plus signs and are already decoded. Empty
  // pieces are dropped, so a double space doesn't take the place of a thing.
  const beside = (c.req.query('beside') ?? '').split(' ').filter(Boolean)
  return svg(still(c.req.param('name').replace('.svg', ''), beside, ...sizeOf(c.req.query('size')), ground))
})

/**
 * Inlined files arrive as data addresses; what follows the first comma is the content in base64.
 */
const decoded = (file: string) => Buffer.from(file.slice(file.indexOf(',') + 1), 'base64')

/** Each with one of its pictures. */
const FILMS: Record<string, [film: string, frame: string] | undefined> = {
  'goods.webm': [goodsFilm, goodsFrame],
  'meal.webm': [mealFilm, mealFrame],
  'oats.webm': [oatsFilm, oatsFrame],
  'weigh-in.webm': [weighInFilm, weighInFrame],
}

pictures.get('/files/film/:name', c => {
  // An unknown name gives an empty list, so both values are undefined and the check below answers
  // with not found.
  const [wanted, frame] = FILMS[c.req.param('name')] ?? []
  if (!wanted || !frame) return c.notFound()
  // The storage service cuts pictures from its films.
  if (c.req.query('x-oss-process')) {
    // The answer is the one frame kept with the film, whatever moment or size the query asks for.
    return new Response(decoded(frame), { headers: { 'Content-Type': 'image/jpeg' } })
  }
  // The whole film is decoded for each request; partOf gets the request along with the bytes and
  // makes the answer from both.
  return partOf(c, decoded(wanted), { 'Content-Type': 'video/webm', 'Cache-Control': 'public, max-age=86400' })
})

pictures.get('/files/banner/:name{.+\\.svg}', c => {
  // The bar separates lines, so no line can contain one. Whatever comes after the third is
  // dropped, and without the query a single empty line remains.
  const lines = (c.req.query('lines') ?? '').split('|').slice(0, 3)
  // The usual size is the one at which banner's unit is 1.
  const [width, height] = sizeOf(c.req.query('size') ?? '702x296')
  const name = c.req.param('name').replace('.svg', '')
  return svg(banner(name, lines, c.req.query('button') ?? '', c.req.query('colors') ?? '', width, height))
})

/** Invites to the photo vote. */
pictures.get('/files/static/zuveroz/popup.png', () =>
  svg(banner('trophy', ['晒出你的改变', '为喜欢的投票'], '去看看', '087f63-2fae8e', 500, 732)),
)

/** Stands above its ranking, on the page's own ground. */
pictures.get('/files/static/zuveroz/title.png', () =>
  svg(
    draw(
      702,
      200,
      `<g font-family="${FONTS}" font-weight="700" fill="#fff"><text x="24" y="92" font-size="64">晒出你的改变</text>
       <text x="24" y="156" font-size="36" font-weight="500" fill="#ffe08a">每人一票，投给最打动你的人</text></g>${placed('trophy', 520, 16, 168)}`,
    ),
  ),
)

/** The font of the large figures. */
export const figureFont = () =>
  readFileSync(require.resolve('@fontsource/barlow-semi-condensed/files/barlow-semi-condensed-latin-600-normal.woff2'))

// The address ends in .woff while the content is woff2; the type in the header tells the browser
// what it really gets. It may keep the font for 365 days.
pictures.get(
  '/files/static/DIN-Bold.woff',
  () =>
    new Response(figureFont(), {
      headers: { 'Content-Type': 'font/woff2', 'Cache-Control': 'public, max-age=31536000' },
    }),
)

// The tables are asked in a fixed order: body parts, offers, empty lists, named pictures. A path
// that is in none of them gets an emoji and a ground chosen by its name, so a screen shows a
// picture instead of a gap.
pictures.get('/files/tervana/*', c => {
  // Both folders lead to the same tables: minitapp/images/empty/404.png is looked up as
  // empty/404.png. Under any other folder the path keeps its beginning.
  const path = c.req.path.replace(/^\/files\/tervana\/(minitapp\/images|miniappIcon)\//, '')
  const part = bodyPart(path)
  if (part) return svg(part)
  // The entry holds banner's arguments in their order, so a change to that function's parameters
  // has to be made in the table as well.
  if (OFFERS[path]) return svg(banner(...OFFERS[path]))
  if (EMPTY[path]) {
    const [what, width = 400, height = 400] = EMPTY[path]
    // The same word names a scene or, if there is no such drawing, an emoji on the round ground.
    const scene = EMPTY_DRAWINGS[`../public/drawings/empty-${what}.svg`] ?? onGround(what)
    // The scene is nested in a picture of the wanted size. Its own width and height are replaced
    // so that its view box scales into the new room; this works only where they are written
    // exactly as 240 and 240, in this order.
    return svg(draw(width, height, scene.replace('width="240" height="240"', `width="${width}" height="${height}"`)))
  }
  const [name, width = 400, height = 400] = NAMED[path] ?? [pick(path, FALLBACKS)]
  // Named pictures keep the soft spot, while the substitutes get a full ground picked from the
  // same path. Two unknown paths can thus look alike, but each stays the same from one request to
  // the next.
  return svg(art(name, width, height, NAMED[path] ? undefined : pick(path, grounds)))
})

import { subject } from './frame'
import { escape, FONTS, placed, svg } from './pictures'

// What somebody holds before the camera who wants his tongue looked at.

/** How a tongue of each constitution looks, in the order of their table. */
const LOOKS = [
  { tongue: ['#f19aa0', '#d9636f'], coat: 0.95, isMarked: true },
  { tongue: ['#f8c9c6', '#e39a9c'], coat: 0.5, isMarked: true },
  { tongue: ['#f08b92', '#d4525f'], coat: 0.35, isMarked: false },
]

const OPEN = `<path d="M140 262Q250 168 318 162Q346 160 360 176Q374 160 402 162Q470 168 580 262Q540 474 360 500Q180 474 140 262Z" fill="#cf706c"/>
  <path d="M186 268Q360 184 534 268Q500 452 360 462Q220 452 186 268Z" fill="#54121c"/>
  <path d="M226 254Q360 200 494 254L482 284Q360 304 238 284Z" fill="#fffaf0"/>`

/** With marks of the teeth its edges are wavy. */
const EDGES = {
  plain: 'M250 356Q254 306 360 302Q466 306 470 356Q488 470 452 546Q418 602 360 604Q302 602 268 546Q232 470 250 356Z',
  marked:
    'M246 352Q252 304 360 300Q468 304 474 352Q490 372 478 402Q496 426 480 456Q490 488 464 512Q460 546 430 566Q400 602 360 604Q320 602 290 566Q260 546 256 512Q230 488 240 456Q224 426 242 402Q230 372 246 352Z',
}

function drawing(part: string, look: (typeof LOOKS)[number]) {
  const [light, dark] = look.tongue
  const ground = `<defs>
    <radialGradient id="skin"><stop stop-color="#f6d0b6"/><stop offset="1" stop-color="#e8b393"/></radialGradient>
    <linearGradient id="tongue" x2="0" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient>
    <filter id="soft" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="16"/></filter></defs>
    <rect width="720" height="720" fill="url(#skin)"/>`
  if (part === 'face')
    return `${ground}<rect width="720" height="720" fill="#e4ddd6"/>${placed('woman-light', 140, 170, 440)}`
  const mouth = `${ground}<ellipse cx="360" cy="610" rx="190" ry="40" fill="#c98a6b" opacity=".45" filter="url(#soft)"/>${OPEN}`
  if (part === 'underside') {
    return `${mouth}<path d="M232 440Q226 226 360 220Q494 226 488 440Q430 466 360 466Q290 466 232 440Z" fill="url(#tongue)"/>
      <g fill="none" stroke-linecap="round"><path d="M360 312V440" stroke="#ffffff" stroke-width="12" opacity=".4"/>
      <path d="M318 286Q292 350 308 424M402 286Q428 350 412 424" stroke="#7f5a9c" stroke-width="11" opacity=".85"/></g>
      <path d="M186 268Q220 440 360 440Q500 440 534 268L580 262Q540 474 360 500Q180 474 140 262Z" fill="#cf706c"/>`
  }
  return `${mouth}<path d="${look.isMarked ? EDGES.marked : EDGES.plain}" fill="url(#tongue)"/>
    <ellipse cx="360" cy="408" rx="72" ry="92" fill="#fff6ee" opacity="${look.coat}" filter="url(#soft)"/>
    <path d="M360 336Q350 386 362 430Q370 474 360 522" fill="none" stroke="${dark}" stroke-width="6" stroke-linecap="round"/>
    <path d="M292 500Q310 548 350 560" fill="none" stroke="#fff" stroke-width="14" stroke-linecap="round" opacity=".35"/>`
}

export const mouths = subject()

mouths.get('/files/mouth/:part{.+\\.svg}', c => {
  const look = LOOKS[Number(c.req.query('look'))] ?? LOOKS[0]!
  const part = c.req.param('part').replace('.svg', '')
  return svg(
    `<svg xmlns="http://www.w3.org/2000/svg" width="720" height="720" viewBox="0 0 720 720">${drawing(part, look)}</svg>`,
  )
})

const STEPS = [
  ['surface', '舌面'],
  ['underside', '舌底'],
  ['face', '面部'],
]

/** The address of the picture with which the tongue's page begins. */
export const tongueCover = '/files/tongue-cover.svg'

mouths.get(tongueCover, () => {
  const steps = STEPS.map(([part, name], place) => {
    const x = 60 + place * 220
    return `<clipPath id="${part}"><rect x="${x}" y="860" width="190" height="150" rx="20"/></clipPath>
      <g clip-path="url(#${part})"><svg x="${x}" y="860" width="190" height="150" viewBox="60 130 600 474">${drawing(part!, LOOKS[2]!)}</svg></g>
      <text x="${x + 95}" y="1058" font-size="30" text-anchor="middle">${place + 1} ${escape(name!)}</text>`
  }).join('')
  return svg(`<svg xmlns="http://www.w3.org/2000/svg" width="750" height="1160" viewBox="0 0 750 1160">
    <defs><linearGradient id="ground" x2="0" y2="1"><stop stop-color="#d8f0e7"/><stop offset="1" stop-color="#f5f5f5"/></linearGradient></defs>
    <rect width="750" height="1160" fill="url(#ground)"/>
    <g font-family="${FONTS}" fill="#1f2937"><text x="60" y="124" font-size="64" font-weight="700">AI舌诊</text>
    <text x="60" y="184" font-size="34" fill="#4b5563">三张照片，看看身体在说什么</text>
    <clipPath id="photo"><rect x="60" y="232" width="630" height="580" rx="36"/></clipPath>
    <g clip-path="url(#photo)"><svg x="60" y="232" width="630" height="580" viewBox="60 100 600 552">${drawing('surface', LOOKS[2]!)}</svg></g>
    <path d="M110 342V282H170M580 282H640V342M640 702V762H580M170 762H110V702" fill="none" stroke="#fff" stroke-width="8" stroke-linecap="round" stroke-linejoin="round"/>
    ${steps}</g></svg>`)
})

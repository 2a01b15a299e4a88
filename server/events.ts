/*
 * Serves the season popup with its drawn page, the flash sales, and a holiday whose four tasks are
 * counted per user. Salons and screenshots are posted as records under review, a desk entry passes
 * or refuses them, and the holiday's GET counts those passed. Its other two tasks are worked out
 * from the people a user has brought, and that same GET hands out the coupon. The pictures are SVG
 * text built on request. Records live in parts read through state, and the desk changes them in
 * place.
 */
import type { HappyPost, Holiday, Salon, SalonForm, SeasonEvent, Spike } from '../src/api/events'
import { giveHolidayCoupon } from './coupons'
import { desk } from './desks'
import {
  body,
  DAY,
  fingerprint,
  mine,
  nextId,
  ok,
  Refusal,
  state,
  subject,
  text,
  user,
  visitor,
  within,
  type Call,
} from './frame'
import { findGoods, flashSales, tagsOf } from './goods'
import { currentOrders, isOver } from './orders'
import { banner } from './pictureAddress'
import { emoji, svg } from './pictures'
import { people } from './people'
import { uploadedAddress } from './uploads'
import { part } from './world'

// What the shop celebrates: a season's sale, flash sales, holidays with tasks.

export const events = subject()

/**
 * Kept without is_show, because that depends on who asks and is added for each answer. The
 * jump_page_path is the route below that draws the page, so the two must change together.
 */
const seasonEvent = part('seasonEvent', (): Omit<SeasonEvent, 'is_show'> => ({
  popup_path: banner('shopping-bags', ['双十一返场', '特约专享补货价'], { size: '590x760', colors: 'b3261e-f0894a' }),
  jump_path: '/subPackages/eleven-event/eleven-event',
  jump_page_path: '/files/event/season.svg',
}))

/**
 * The lowest level_id that sees the popup; a visitor who isn't signed in counts as level 0 and
 * gets is_show 0.
 */
const SELLER = 4

/** It is for those who sell: others aren't disturbed. */
events.get('/api/double/eleven/popup/status', c =>
  c.json(ok<SeasonEvent>({ ...state(c, seasonEvent), is_show: Number((visitor(c)?.level_id ?? 0) >= SELLER) })),
)

const FONT = `font-family="'PingFang SC','HarmonyOS Sans SC','Noto Sans CJK SC','Noto Sans SC','Microsoft YaHei',sans-serif"`
/**
 * The nested svg has its own 32 by 32 viewBox, so a picture scales to size by itself; a name
 * without a picture leaves an empty spot instead of failing.
 */
const thing = (name: string, x: number, y: number, size: number) =>
  `<svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="0 0 32 32">${emoji(name) ?? ''}</svg>`
/**
 * With text-anchor middle, x is the centre of the words; the default 375 is half of the 750 wide
 * season page, so narrower drawings must pass their own.
 */
const line = (words: string, y: number, size: number, colour = '#fff', weight = 700, x = 375) =>
  `<text x="${x}" y="${y}" ${FONT} font-size="${size}" font-weight="${weight}" fill="${colour}" text-anchor="middle">${words}</text>`

/**
 * Each entry becomes a card 210 high at 600 + place * 240, so the three start at 600, 840 and 1080
 * and end at 1290. A fourth would reach from 1320 to 1530 and run under the button at 1370.
 */
const GOODS = [
  ['cup-with-straw', '代餐奶昔'],
  ['body-fat-scale', '八电极体脂秤'],
  ['bento-box', '七日轻食套餐'],
] as const

events.get('/files/event/season.svg', () =>
  svg(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 750 1560" width="750" height="1560">
    <defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="#a3211a"/><stop offset=".5" stop-color="#d9532f"/><stop offset="1" stop-color="#f0a25a"/></linearGradient></defs>
    <rect width="750" height="1560" fill="url(#g)"/><circle cx="375" cy="330" r="300" fill="#fff" opacity=".08"/>
    ${line('双十一返场', 150, 84)}${line('特约经销商专享补货价', 216, 36, '#ffe2c8', 500)}
    ${thing('shopping-bags', 225, 250, 300)}
    ${GOODS.map(([name, title], place) => {
      const y = 600 + place * 240
      return `<rect x="40" y="${y}" width="670" height="210" rx="24" fill="#fff"/>${thing(name, 70, y + 35, 140)}
        <text x="240" y="${y + 92}" ${FONT} font-size="38" font-weight="700" fill="#1f2937">${title}</text>
        <text x="240" y="${y + 146}" ${FONT} font-size="30" fill="#b3261e">按特约级别供货</text>`
    }).join('')}
    <rect x="175" y="1370" width="400" height="96" rx="48" fill="#fff"/>${line('立即去补货', 1431, 38, '#b3261e')}</svg>`),
)

// Flash sales

const RUNNING = 1

/** 0 names the sale that runs now. */
function saleNamed(c: Call, wanted: number) {
  // An id that is no number becomes NaN, which is falsy like 0, and so also picks the running
  // sale.
  const sale = flashSales(c).find(({ id, status }) => (wanted ? id === wanted : status === RUNNING))
  if (!sale) throw new Refusal('没有找到这场秒杀')
  return sale
}

/** What was bought in its latest round. */
const soldIn = (c: Call, { id, start_time, end_time }: ReturnType<typeof saleNamed>) =>
  currentOrders(c).filter(
    ({ seckill_id, created_at }) => seckill_id === id && created_at >= start_time && created_at < end_time,
  )

events.get('/api/seckills/:id', c => {
  const sale = saleNamed(c, Number(c.req.param('id')))
  // One entry per paid order, so who bought twice appears twice; a buyer no longer among the
  // people is dropped. The answer shows the last twenty, the last one first.
  const buyers = soldIn(c, sale)
    .filter(({ pay_time }) => pay_time)
    .map(order => state(c, people).find(({ id }) => id === order.user_id))
    .flatMap(buyer => (buyer ? { headimg: buyer.headimg, username: buyer.username } : []))
  return c.json(
    ok<Spike>({
      id: sale.id,
      name: sale.name,
      image: banner(sale.emoji, [sale.name, '手快有，手慢无'], { colors: sale.colors, size: '750x296' }),
      status: sale.status,
      start_time: sale.start_time,
      end_time: sale.end_time,
      seckill_notice: buyers.reverse().slice(0, 20),
      seckill_goods: Object.entries(sale.prices).map(([id, sale_price]) => {
        // The keys of sale.prices are goods ids, which Object.entries yields as strings; the id in
        // the answer is therefore taken from the goods found.
        const goods = findGoods(c, id)
        return {
          goods_id: goods.id,
          cover: goods.main_image,
          name: goods.name,
          goods: { tag_text: tagsOf(goods) },
          seckill_skus: [{ sale_price }],
        }
      }),
    }),
  )
})

events.get('/api/shop/seckill/order/info/:id', c => {
  const sale = saleNamed(c, Number(c.req.param('id')))
  // Unlike the buyers' notice, this also counts orders not yet paid, as long as isOver doesn't
  // hold for them.
  return c.json(ok({ count: soldIn(c, sale).filter(order => !isOver(order)).length }))
})

// The holiday with its four cards

const REVIEWING = 0
const PASSED = 1
const REFUSED = 2

/**
 * The start lies 180 days before began, so people who joined up to 180 days earlier still count as
 * invited. Of the nums, drink_num also decides here when the coupon is given; the others are just
 * sent along.
 */
const holiday = part('holiday', (began): { id: number; start_time: number; nums: Holiday['activit'] } => ({
  id: 1,
  start_time: began - 180 * DAY,
  nums: { id: 1, eat_num: 1, drink_num: 10, play_num: 2, happy_num: 1 },
}))

/**
 * The user_id tells whose record it is, for mine and for the desk; it is taken off before a record
 * is sent.
 */
const salons = part('holidaySalons', (): (Salon & { user_id: number })[] => [])
const shots = part('holidayShots', (): { id: number; user_id: number; image_path: string; status: number }[] => [])

const MEMBER = 2

// A GET that also writes: from the tenth invited person on, each read calls giveHolidayCoupon
// again, so that function has to bear repeated calls without giving a second coupon.
events.get('/api/guoqing/activitys', c => {
  const { id } = user(c)
  const { start_time, nums } = state(c, holiday)
  const invited = state(c, people)
    .filter(({ parent_user_id, created_at }) => parent_user_id === id && created_at >= start_time)
    .sort((one, other) => other.created_at - one.created_at)
  const rows = (list: typeof invited) =>
    list.map(({ id, headimg, username, created_at }) => ({
      id,
      source_user_headimg: headimg,
      source_user_name: username,
      created_at,
    }))
  // Whoever is counted here is counted in drink too: with ten invited, three of them at level 2 or
  // above, eat is 3 and drink is 10.
  const eat = rows(invited.filter(({ level_id }) => level_id >= MEMBER))
  const drink = rows(invited)
  if (drink.length >= nums.drink_num) giveHolidayCoupon(c, id)
  const play = mine(c, state(c, salons)).map(({ user_id: _user, ...salon }) => salon)
  const happy = mine(c, state(c, shots)).map(({ user_id: _user, ...shot }) => shot)
  // Records under review or refused stay in the lists with their status but don't add to the
  // number.
  const passed = (list: { status: number }[]) => list.filter(({ status }) => status === PASSED).length
  return c.json(
    ok<Holiday>({
      activit: nums,
      activit_user: {
        eat_complete_num: eat.length,
        drink_complete_num: drink.length,
        play_complete_num: passed(play),
        happy_complete_num: passed(happy),
        eat,
        drink,
        play,
        happy,
      },
    }),
  )
})

const LEAST_GUESTS = 8
const MOST_GUESTS = 99_999

events.post('/api/guoqing/activity/addplay', async c => {
  const { id: user_id } = user(c)
  const form = await body<SalonForm>(c)
  const join_num = within(form.join_num, LEAST_GUESTS, MOST_GUESTS, '会议人数不能小于 8 人')
  const address = text(form.address).trim()
  if (!address) throw new Refusal('请填写会议地址')
  // One photo without an address refuses the whole form, and as nothing has been stored by then,
  // no half-filled salon stays behind.
  const photo = (upload: unknown) => {
    const path = uploadedAddress(c, upload, 'guoqing')
    if (!path) throw new Refusal('请重新上传照片')
    return path
  }
  const all = state(c, salons)
  const photos = {
    selfie_path: photo(form.selfie_path),
    site_photos_one_path: photo(form.site_photos_one_path),
    site_photos_tow_path: photo(form.site_photos_tow_path),
  }
  const salon = { join_num, address, ...photos }
  // The same photo again is the same salon: an answer got lost. He may have corrected the rest since.
  const known = mine(c, all).find(one => one.selfie_path === photos.selfie_path)
  // A new selfie adds a record. A known one under review is overwritten, say from 8 guests to 12,
  // and keeps its id and status, since salon holds neither. Once judged, an identical form still
  // gets ok, and one that differs is refused; spreading salon over known lets just the sent fields
  // make a difference.
  if (!known) all.push({ id: nextId(all), user_id, status: REVIEWING, ...salon })
  else if (known.status === REVIEWING) Object.assign(known, salon)
  else if (fingerprint({ ...known, ...salon }) !== fingerprint(known))
    throw new Refusal('这场沙龙已经审核过了，不能再修改')
  return c.json(ok())
})

events.post('/api/guoqing/activity/addhappy', async c => {
  const { id: user_id } = user(c)
  const { image_path: upload } = await body<HappyPost>(c)
  const image_path = uploadedAddress(c, upload, 'guoqing')
  if (!image_path) throw new Refusal('请重新上传图片')
  const all = state(c, shots)
  // A picture already listed adds nothing, keeps its status and still gets ok, so sending it again
  // after a lost answer is harmless.
  if (!all.some(shot => shot.image_path === image_path)) {
    all.push({ id: nextId(all), user_id, image_path, status: REVIEWING })
  }
  return c.json(ok())
})

/** Somebody looks at what was sent in. */
const review = (kind: string, title: string, records: (c: Call) => { id: number; user_id: number; status: number }[]) =>
  desk(kind, {
    title,
    // Lists the visitor's own records that still wait; without a visitor the id is undefined and
    // matches none.
    jobs: c =>
      records(c)
        .filter(({ user_id, status }) => user_id === visitor(c)?.id && status === REVIEWING)
        .map(({ id }) => ({
          id,
          name: `第 ${id} 份`,
          actions: [
            ['通过', 'pass'],
            ['驳回', 'refuse'],
          ],
        })),
    act(c, id, action) {
      // The record found is the stored one itself, so records must return the kept list and not a
      // copy. An unknown id changes nothing, and whatever action isn't pass refuses.
      const record = records(c).find(one => one.id === id)
      if (record) record.status = action === 'pass' ? PASSED : REFUSED
    },
  })

review('salons', '国庆沙龙审核', c => state(c, salons))
review('holidayShots', '国庆截图审核', c => state(c, shots))

/**
 * Keyed by the file name asked for; undefined in the type makes the lookup below provide for names
 * that aren't here.
 */
const CARDS: Record<string, [word: string, emoji: string, colour: string] | undefined> = {
  'icon-eat-card.png': ['吃', 'pot-of-food', '#d9532f'],
  'icon-drink-card.png': ['喝', 'teacup-without-handle', '#0d8a6c'],
  'icon-play-card.png': ['玩', 'party-popper', '#7b5cc4'],
  'icon-happily-card.png': ['乐', 'camera-with-flash', '#d9730d'],
}

events.get('/files/tervana/minitapp/images/temporary/:name', c => {
  const name = c.req.param('name')
  if (name === 'title.png') {
    return svg(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 702 260" width="702" height="260">
      <circle cx="560" cy="120" r="110" fill="#ffd97a"/>${thing('luggage', 500, 70, 130)}${thing('airplane', 400, 20, 90)}
      ${line('吃喝玩乐', 120, 84, '#fff', 800, 200)}${line('集齐四张卡，把礼物带回家', 190, 32, '#ffe2c8', 500, 200)}</svg>`)
  }
  // An unknown name gets a card with a question mark. Its colour then fills the background, while
  // for a known card it paints the frame and the word on cream.
  const [word, picture, colour] = CARDS[name] ?? ['?', 'sparkles', '#a32a14']
  // Coordinates count in the 160 by 224 viewBox, shown at double size, so the word is centred at
  // 80 and the picture, 80 wide from 40, is centred as well.
  return svg(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 160 224" width="320" height="448">
    <rect width="160" height="224" rx="16" fill="${CARDS[name] ? '#fff6ea' : colour}"/>
    <rect x="8" y="8" width="144" height="208" rx="12" fill="none" stroke="${CARDS[name] ? colour : '#f0a25a'}" stroke-width="3"/>
    ${thing(picture, 40, 34, 80)}${line(word, 186, 64, CARDS[name] ? colour : '#ffd9a8', 800, 80)}</svg>`)
})

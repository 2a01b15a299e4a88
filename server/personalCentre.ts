/*
 * Serves the blocks from which the app builds a person's own page. The blocks are a part of the
 * stored world, made by a factory and read anew for each request. The main route copies them,
 * takes out the entry for restocking where it doesn't apply, and adds a block with the people whom
 * a coach looks after. Both adaptations start from the visitor and fall back to nothing when
 * nobody is known.
 */
import type { CentreBlock, CentreItem } from '../src/api/personalCentre'
import { mine, ok, okList, state, subject, visitor, type Call } from './frame'
import { currentOrders, INTO_STOCK } from './orders'
import { people, RESELLER } from './people'
import { banner, icon, picture, type Ground } from './pictureAddress'
import { part } from './world'

const INK = '#1f2937'

/**
 * Type 1 is filled in when the caller names none; other extras, such as role, appear in the entry
 * only if given. Hence the plain entries carry no role at all.
 */
const item = (
  name: string,
  emoji: string,
  ground: Ground,
  link: string,
  { type = 1, ...more }: Partial<CentreItem> = {},
): CentreItem => ({ type, name, cover: picture(emoji, ground, [128, 128]), link, ...more })

/**
 * This link is both the entry's address and the mark by which the route below finds it. Writing it
 * out separately in either place would let the two drift apart, and the entry would then be shown
 * to everybody.
 */
const RESTOCKS = '/order/list?type=4'

/**
 * In the first block the type follows from the place in the list: wallet is 1, box 2, and
 * bill-list 6. Moving or inserting a name therefore renumbers those behind it.
 */
const blocks = part('personalCentre', (): CentreBlock[] => [
  {
    decorate_type: 'order_status',
    list: ['wallet', 'box', 'delivery', 'clipboard-check', 'card-transfer', 'bill-list'].map((name, place) => ({
      type: place + 1,
      cover: icon(`${name}-linear`, INK),
    })),
  },
  {
    decorate_type: 'person_center_ad',
    path: banner('pot-of-food', ['冬日暖食节', '轻食暖锅满199减30'], { colors: 'a04a08-cc7420', size: '702x192' }),
    link: '/coupon/coupon',
  },
  {
    decorate_type: 'person_center_module',
    title: '我的记录',
    list: [
      item('我的动态', 'speech-balloon', 'mint', '/service/my_dynamic'),
      item('分享海报', 'framed-picture', 'sky', '/health/sharePoster/template/poster-index'),
      item('减脂方案', 'clipboard', 'lemon', '/subPackages/fat-plan/past'),
      item('改善计划', 'robot', 'lilac', '/subPackages/improve-plan/improve-plan'),
      item('我的故事', 'open-book', 'peach', '/service/losefatStory/list?type=1'),
    ],
  },
  {
    decorate_type: 'person_center_module',
    title: '常用功能',
    list: [
      item('收货地址', 'round-pushpin', 'rose', '/subPackages/address/list?unselectable=1'),
      item('我的关注', 'star', 'lemon', '/service/my_collect?active=1'),
      item('领券中心', 'ticket', 'sky', '/coupon/coupon'),
      item('我的优惠券', 'admission-tickets', 'lemon', '/coupon/list'),
      item('招募领队', 'megaphone', 'rose', '/subPackages/director/director-detail?id=1'),
      item('邀请好友', 'wrapped-gift', 'peach', '/subPackages/qrcode/qrcode?current=1'),
      item('开通小店', 'convenience-store', 'lilac', '/personal/small_shop/smallshop', { type: 2, role: 2 }),
      item('小店个人中心', 'convenience-store', 'mint', '/personal/small_shop/index', { type: 2, role: 2 }),
      item('我的小店', 'convenience-store', 'lilac', '/personal/small_shop/index', { type: 2, role: 3 }),
      item('成为分销商', 'handshake', 'sand', '/service/member/vip', { type: 3, role: 2 }),
      item('我的客户', 'handshake', 'sand', '/subPackages/distribution/distribution', { type: 3, role: 4 }),
      item('分销订单', 'package', 'sand', '/subPackages/distribution/order/list', { type: 3, role: 4 }),
      item('提货订单', 'delivery-truck', 'sky', '/order/list?type=3', { type: 3, role: 4 }),
      item('兑换订单', 'counterclockwise-arrows-button', 'lilac', '/order/list?type=9', { type: 3, role: 4 }),
      item('进货订单', 'shopping-cart', 'mint', RESTOCKS),
      item('积分专区', 'coin', 'peach', '/integral/integral/part'),
      item('兑换码', 'key', 'lemon', '/exchangeCode/index/index'),
      item('门票列表', 'admission-tickets', 'rose', '/subPackages/myTickets/tickets-list'),
      item('我的门票', 'admission-tickets', 'mint', '/subPackages/myTickets/myTickets'),
      item('服务中心', 'bar-chart', 'lilac', '/home/member_index'),
      item('技术支持', 'wrench', 'mist', '/personal/support'),
      item('推广订单', 'money-bag', 'sand', '/order/promote/list'),
      item('自提点订单', 'package', 'mint', '/order/mention/list', { type: 4, role: 5 }),
      item('经销商端', 'briefcase', 'mist', 'jingxiaoshang'),
      item('在线客服', 'woman-technologist-light', 'mint', '', { type: 5 }),
      item('用户反馈', 'love-letter', 'rose', '/service/feedback'),
    ],
  },
])

export const personalCentre = subject()

/** A coach gets the way to each of those whom he looks after. */
function students(c: Call): CentreBlock[] {
  // Somebody who isn't logged in, or has no is_coach mark, gets an empty list, which the route can
  // spread without asking further.
  const coach = visitor(c)
  if (!coach?.is_coach) return []
  const list = state(c, people)
    .filter(({ coach_id }) => coach_id === coach.id)
    .map(({ id, username, headimg }): CentreItem => ({
      type: 1,
      name: username,
      cover: headimg,
      link: `/subPackages/chat-student-detail/chat-student-detail?user_id=${id}`,
    }))
  // A coach without students gets no block, so that no title stands above an empty list.
  return list.length ? [{ decorate_type: 'person_center_module', title: '我的学员', list }] : []
}

/** Also whoever has bought his way up, but hasn't paid for it yet, has to find that order. */
function restocks(c: Call) {
  // Level 3, the value of RESELLER, is enough by itself. Somebody on level 1 passes only if one of
  // his own current orders has the type INTO_STOCK.
  const person = visitor(c)
  if (!person) return false
  return person.level_id >= RESELLER || mine(c, currentOrders(c)).some(({ type }) => type === INTO_STOCK)
}

// Answers visitors who aren't logged in too: they get the common blocks without the restocking
// entry.
personalCentre.get('/api/shop/getPersonCenterSettingConfig', c => {
  const hasRestocks = restocks(c)
  // Builds new blocks and lists instead of removing the entry in place, because what state returns
  // serves later requests and other people as well. Only modules are filtered; the other kinds
  // have no entries with links in their lists.
  const list = state(c, blocks).map(block =>
    block.decorate_type === 'person_center_module'
      ? { ...block, list: block.list.filter(({ link }) => hasRestocks || link !== RESTOCKS) }
      : block,
  )
  return c.json(okList([...list, ...students(c)]))
})

personalCentre.get('/api/shop/integral/configs', c => c.json(ok({ name: '积分' })))

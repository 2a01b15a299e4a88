/*
 * Serves the reviews of goods: a list with its counts, the lines of an order that still wait for a
 * review, and the posting of a new one. The list begins with a fixed table and grows with what is
 * posted. Reviews and orders are tied together: a review needs an order of one's own that has been
 * received, marks its line there, and the last one moves the whole order on to REVIEWED.
 */
import type { NewReview, Review, ReviewCounts } from '../src/api/reviews'
import {
  body,
  DAY,
  ok,
  okList,
  own,
  paged,
  Refusal,
  state,
  subject,
  text,
  user,
  within,
  type Call,
  type Sent,
} from './frame'
import {
  bought,
  CANCELLED,
  CLOSED,
  currentOrders,
  DONE,
  moveOrder,
  RETURNED,
  REVIEWED,
  shownOrder,
  type StoredOrder,
} from './orders'
import { avatar, picture, type Ground } from './pictureAddress'
import { storeOnce } from './storeOnce'
import { uploadedAt } from './uploads'
import { newHiddenId, part } from './world'

interface StoredReview extends Review {
  /** Tells a repetition; those of older states have none. */
  id: number
  goods_id: number
  /** The line of an order that it judges; what the shop began with has none. */
  order_id?: number
  order_goods_id?: number
}

const PEOPLE = [
  '木木',
  '爱吃的小陈',
  '一只柚子',
  'Lynn',
  '早睡的阿杰',
  '山楂',
  '周周周',
  '海边的风',
  '橘子汽水',
  '老徐',
]
const FACES = ['woman-light', 'man-light', 'girl-light', 'woman-light', 'boy-light', 'older-person-light']

/** Goods, stars, what was bought, how many days ago, the words, and what the pictures show. */
const REVIEWS: [goods: number, stars: number, sku: string, daysAgo: number, comment: string, pictures?: string][] = [
  [
    1,
    5,
    '家庭款',
    3,
    '和体检中心测的体脂率只差百分之一，每天早上称一下，曲线慢慢往下走，很有动力。',
    'body-fat-scale chart-decreasing',
  ],
  [1, 5, '家庭款', 9, '连接很快，站上去几秒就出结果。爸妈也会用了。'],
  [1, 4, '旅行款', 15, '准是准的，就是要光脚，冬天有点凉。'],
  [1, 3, '家庭款', 21, '放在地毯上会飘，搬到瓷砖上就好了，说明书应该写大一点。'],
  [1, 5, '家庭款', 26, '用了一个月，减了六斤，数字不会骗人。', 'body-fat-scale'],
  [1, 2, '旅行款', 40, '第一台连不上，客服当天给换了，换来的没问题。'],
  [2, 5, '核桃 3袋', 2, '真的没有甜味，越嚼越香。冷冻之后烤两分钟和新鲜的一样。', 'bread sandwich'],
  [2, 4, '原味 1袋', 8, '比外面买的硬一点，配鸡蛋正好。'],
  [2, 5, '蔓越莓 1袋', 17, '第三次回购，早上两片撑到中午。'],
  [4, 5, '黑椒', 1, '不柴！撕成条拌凉面，一家人都抢。', 'chicken-breast spaghetti'],
  [4, 5, '原味', 5, '健身后直接啃一袋，省事。'],
  [4, 4, '奥尔良', 12, '味道好，就是比原味咸一些。'],
  [4, 1, '原味', 30, '收到有一袋漏气，申请售后当天退了那一袋的钱。'],
  [5, 5, '', 4, '只有燕麦，一点不甜，自己加蓝莓。', 'bowl-with-spoon blueberries'],
  [5, 3, '', 19, '要煮的话更香，光冲有点寡淡。'],
  [7, 5, '雾紫', 6, '八毫米跪着膝盖真的不疼，颜色也好看。', 'person-in-lotus-position'],
  [7, 4, '石墨', 22, '刚打开有一点味道，晾一天就没了。'],
  [19, 5, '', 3, '饭量大的人有救了，一盒才七十八千卡。', 'cooked-rice bento-box'],
  [19, 5, '', 10, '口感比纯魔芋米好太多，吃得出米香。'],
  [46, 5, '松绿', 7, '格子就是比例，装饭再也不会手抖。', 'bento-box'],
  [46, 4, '雾蓝', 18, '玻璃的有点重，但是耐用。'],
  [55, 5, '石墨 M', 5, '深蹲不透，腰头不卷，准备再买一条墨绿。', 'jeans'],
  [55, 3, '石墨 S', 14, '偏小，建议大一码。'],
]

/**
 * Dates count back from began: the days, then about 62 minutes for each place, so that two reviews
 * of the same day differ. Names and faces wrap around by modulo, so their lists can be shorter
 * than this one. An absent picture text splits into one empty word, which the filter drops.
 */
const reviews = part('reviews', (began): StoredReview[] =>
  REVIEWS.map(([goods_id, star_num, goods_sku_name, daysAgo, comment, pictures = ''], place) => ({
    id: place + 1,
    goods_id,
    star_num,
    goods_sku_name,
    comment,
    username: PEOPLE[place % PEOPLE.length]!,
    headimg: avatar(FACES[place % FACES.length]!, (['mint', 'sky', 'rose', 'lemon'] as Ground[])[place % 4]),
    created_at: began - daysAgo * DAY - place * 3_700_000,
    imgs: pictures
      .split(' ')
      .filter(Boolean)
      .map(emoji => picture(emoji, 'sand', [600, 600])),
  })),
)

/**
 * The place of a test is the star_num that the page asks for, and the counts below are taken apart
 * in the same order. Moving an entry changes both.
 */
const KINDS: ((review: Review) => boolean)[] = [
  () => true,
  ({ star_num }) => star_num >= 4,
  ({ star_num }) => star_num === 3,
  ({ star_num }) => star_num <= 2,
  ({ imgs }) => imgs.length > 0,
]

export const reviewed = subject()

reviewed.get('/api/get/goods/comments', c => {
  // filter makes a new array, so the sort further down leaves the stored order alone.
  const all = state(c, reviews).filter(({ goods_id }) => goods_id === Number(c.req.query('goods_id')))
  const [comment_num, satisfaction_num, medium_comments_num, bad_comments_num, img_comment_num] = KINDS.map(
    kind => all.filter(kind).length,
  ) as [number, number, number, number, number]
  // The last count is a percentage: 4 satisfied of 6 give 67. Without reviews it stays 0 instead
  // of dividing by zero.
  const counts: ReviewCounts = {
    comment_num,
    satisfaction_num,
    medium_comments_num,
    bad_comments_num,
    img_comment_num,
    satisfaction_comment_num: comment_num && Math.round((satisfaction_num / comment_num) * 100),
  }
  // A missing or unreadable star_num becomes 0, and one outside the list falls back to all reviews
  // too.
  const kind = KINDS[Number(c.req.query('star_num')) || 0] ?? KINDS[0]!
  all.sort((one, other) => other.created_at - one.created_at)
  return c.json({ ...okList(paged(c, all.filter(kind))), data: counts })
})

/** One judges what one has. */
function checkHas({ status }: StoredOrder) {
  // REVIEWED passes as well, so a finished order gets its list of open lines, then empty, and no
  // refusal.
  if (status === DONE || status === REVIEWED) return
  const isGone = [CLOSED, CANCELLED, RETURNED].includes(status)
  throw new Refusal(isGone ? '订单已关闭，不能评价' : '确认收货后才能评价')
}

reviewed.get('/api/get/uncomment/goods', c => {
  const order = own(c, currentOrders(c), c.req.query('order_id'))
  checkHas(order)
  // Shown lines are matched by id with the stored ones, whose is_reviewed decides. Each shown line
  // must therefore exist in order.goods.
  const lines = shownOrder(c, order).order_goods
  return c.json(ok(lines.filter(({ id }) => !order.goods.find(line => line.id === id)!.is_reviewed)))
})

/**
 * Pictures beyond this number are dropped without a refusal.
 */
const MOST_PICTURES = 9

function reviewBy(c: Call, form: Sent<NewReview>): StoredReview {
  const { username, headimg } = user(c)
  const order = own(c, currentOrders(c), text(form.order_id))
  const comment = text(form.comment, 300).trim()
  const star_num = within(form.star_num, 1, 5, '请选择评分')
  if (!comment) throw new Refusal('请输入评价内容')
  // The form names goods, SKU and model but no line, so several lines can match. The first one
  // without a review is taken, and equal lines can be reviewed one after the other.
  const lines = bought(order).filter(
    ({ goods_id, goods_sku_id, goods_model_name }) =>
      goods_id === Number(form.goods_id) &&
      goods_sku_id === Number(form.sku_id) &&
      goods_model_name === text(form.goods_sku_name),
  )
  const line = lines.find(({ is_reviewed }) => !is_reviewed)
  if (!line) throw new Refusal(lines.length ? '这件商品已经评价过了' : '请选择要评价的商品')
  checkHas(order)
  const sent = text(form.img, 3000).split(',').filter(Boolean).slice(0, MOST_PICTURES)
  // An address for which uploadedAt finds nothing falls out here, and the shorter list gives it
  // away: 3 sent and 2 found are refused.
  const imgs = sent.flatMap(address => uploadedAt(c, address, 'proof') ?? [])
  if (imgs.length < sent.length) throw new Refusal('图片已失效，请重新上传')

  // The checks that refuse a form stand above, so a refused review leaves the line open. The mark
  // has to come before the next check, which would otherwise miss the line just reviewed.
  line.is_reviewed = true
  if (bought(order).every(({ is_reviewed }) => is_reviewed)) moveOrder(c, order, REVIEWED)
  return {
    id: newHiddenId(),
    goods_id: line.goods_id,
    order_id: order.id,
    order_goods_id: line.id,
    star_num: Math.round(star_num),
    goods_sku_name: line.goods_model_name,
    comment,
    username,
    headimg,
    created_at: Date.now(),
    imgs,
  }
}

reviewed.post('/api/shop/comments', async c => {
  const form = await body<NewReview>(c)
  // reviewBy is passed as a function because it marks the line: run again for a repeated post, it
  // could answer that the goods are already reviewed.
  await storeOnce(c, state(c, reviews), () => reviewBy(c, form))
  return c.json(ok())
})

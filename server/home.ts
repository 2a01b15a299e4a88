/*
 * Holds the content of the app's front pages, such as templates, articles, goods cards, notices
 * and banners, and answers the routes that ask for it. Apart from two, the routes only read: the
 * monthly popup notes whom it has told what, and sharing an article raises a count. A template
 * goes out as JSON text, and the goods and articles it names are asked for separately by id.
 */
import type { Article } from '../src/api/articles'
import type { ActivityAdvert, Advert } from '../src/api/adverts'
import type { GoodsCard } from '../src/api/goods'
import { body, dayOf, ok, okList, paged, Refusal, state, subject, text, user } from './frame'
import { ARTICLES, TEMPLATES } from './homeTemplates'
import { banner, picture, type Ground } from './pictureAddress'
import { part } from './world'

/** The page editor's templates as it saves them: JSON texts. */
const templates = part('templates', (): Record<string, string> =>
  Object.fromEntries(Object.entries(TEMPLATES).map(([id, modules]) => [id, JSON.stringify(modules())])),
)

/**
 * The article list is filtered by these two numbers. The articles below are all in content
 * category 1, with 11 or 12 as their cat_id.
 */
interface StoredArticle extends Article {
  content_cat_id: number
  cat_id: number
}

const articles = part('articles', (): StoredArticle[] => {
  const article = (
    id: number,
    cat_id: number,
    title: string,
    author: string,
    click_num: number,
    emoji: string,
    ground: Ground,
  ) => ({
    id,
    content_cat_id: 1,
    cat_id,
    title,
    author,
    click_num,
    cover: picture(emoji, ground, [400, 300]),
  })
  return [
    article(1, 11, '为什么早上空腹称重最准？', '林教练', 3286, 'balance-scale', 'sky'),
    article(2, 11, '不挨饿的晚餐：一拳主食、一掌蛋白、两捧蔬菜', '陈营养师', 5120, 'bento-box', 'mint'),
    article(3, 11, '平台期不是退步，是身体在适应', '林教练', 2874, 'chart-decreasing', 'lilac'),
    article(4, 12, '体脂率和体重，先看哪一个？', '陈营养师', 4410, 'thinking-face', 'lemon'),
    article(5, 12, '第一周该减多少才健康', '林教练', 3902, 'calendar', 'rose'),
    article(6, 12, '不去健身房也能开始的五个动作', '周老师', 6033, 'person-in-lotus-position', 'sand'),
    article(7, 12, '喝水、喝汤、喝粥，热量差多少', '陈营养师', 1985, 'droplet', 'sky'),
  ]
})

const goods = part('goods', (): GoodsCard[] => {
  // Takes yuan and stores hundredths: 29.9 gives a sale_price of 2990 and, a fifth above it, a
  // cost_price of 3588. Rounding removes what floating point may add. more is spread last so that
  // it can replace a default, as goods 8 does with type 3.
  const card = (
    id: number,
    name: string,
    yuan: number,
    sold: number,
    emoji: string,
    ground: Ground,
    more: Partial<GoodsCard> = {},
  ) => ({
    id,
    name,
    sale_price: Math.round(yuan * 100),
    cost_price: Math.round(yuan * 120),
    goods_sale_num: sold,
    main_image: picture(emoji, ground, [688, 688]),
    type: 2,
    ...more,
  })
  return [
    card(1, '智能体脂秤 八电极款', 199, 12834, 'balance-scale', 'sky', { is_preferential: 1 }),
    card(2, '全麦欧包 0蔗糖 500g', 29.9, 8231, 'bread', 'sand'),
    card(3, '冷榨果蔬汁 6瓶装', 59, 3120, 'cup-with-straw', 'rose'),
    card(4, '高蛋白鸡胸肉 原味10袋', 69.9, 15600, 'poultry-leg', 'peach', { is_preferential: 1 }),
    card(5, '即食燕麦片 无糖 1kg', 36.5, 6402, 'bowl-with-spoon', 'lemon'),
    card(6, '牛油果 6个装 顺丰冷链', 45, 2210, 'avocado', 'mint'),
    card(7, '瑜伽垫 加宽防滑', 88, 1873, 'person-in-lotus-position', 'lilac', { integral_deduction: 300 }),
    card(8, '进口蓝莓干 独立小包', 39.9, 960, 'blueberries', 'lilac', { type: 3 }),
    card(9, '无糖酸奶 12杯', 54, 4388, 'glass-of-milk', 'mist'),
    card(10, '每日坚果 30包', 79, 7750, 'peanuts', 'sand'),
    card(11, '保温水杯 带刻度 800ml', 49, 1402, 'teacup-without-handle', 'mint'),
    card(12, '跳绳 计数款', 32, 2666, 'running-shoe', 'sky'),
  ]
})

const notices = part('notices', () => [
  { id: 3, title: '本周体脂营第12期开始报名，名额300位' },
  { id: 2, title: '食物库新增 320 种家常菜的营养数据' },
  { id: 1, title: '体脂秤固件更新：连接更快了' },
])

const shopMessages = part('shopMessages', () => [
  { id: 2, title: '全麦欧包补货到仓，下单当天发出' },
  { id: 1, title: '会员日：积分双倍' },
])

const monthlyNotices = part('monthlyNotices', () => [
  { id: 1, content: '这个月的减脂小课上新了：先从三件小事开始。', path: '/pages/micropage/micropage?id=12' },
])

/** Each notice reaches a person once in a month. */
const noticesTold = part('monthlyNoticesTold', (): { user_id: number; id: number; month: string }[] => [])

const shares = part('storyShares', (): Record<string, number> => ({}))

/**
 * The key is the code that the app sends. A code without an entry, or no code, is answered with an
 * empty list.
 */
const adverts = part('adverts', (): Record<string, Advert[]> => ({
  app_find: [
    {
      cover: banner('beating-heart', ['体脂营第12期', '一起瘦更容易'], { button: '去报名', colors: 'be3b5a-ef8098' }),
      url: '/bodyFat/camp/list',
    },
    {
      cover: banner('robot', ['有问题问 Tazu', '营养师随时在'], { button: '去提问', colors: '5b4bb5-9486e8' }),
      url: '/subPackages/health-aide/health-aide',
    },
  ],
  app_activity: [
    {
      cover: banner('shopping-bags', ['会员日', '全场积分双倍'], { button: '去逛逛', colors: '087f63-2fae8e' }),
      url: '/pages/micropage/micropage?id=13',
    },
    {
      cover: banner('balance-scale', ['新一代体脂秤', '八电极 更准'], { button: '去看看', colors: '2f6fb0-5ba4e0' }),
      url: '/shop/goods?id=1',
    },
  ],
}))

const activityAdverts = part('activityAdverts', (): ActivityAdvert[] => [
  {
    cover: banner('wrapped-gift', ['首单礼遇', '新会员专享价'], {
      button: '去领取',
      colors: 'b45309-f0a54a',
      size: '702x280',
    }),
    link: '/shop/discount_goods?is_first=1',
    limit_level: [1, 2],
    is_first_order_show: 1,
  },
])

export const home = subject()

home.get('/api/shop/template/show/:id', c => {
  const content = state(c, templates)[c.req.param('id')]
  return c.json(ok(content ? { id: Number(c.req.param('id')), content } : undefined))
})

/** Today's records behind the goods and articles of a template. */
home.post('/api/query/template/index/info', async c => {
  const { template_index = [] } = await body<{ template_index: { uuid: string; type?: number; ids: string }[] }>(c)
  // The type given to body doesn't check anything at run time, and the default covers only a
  // missing field. null or an object would break the map below, so it is refused here.
  if (!Array.isArray(template_index)) throw new Refusal('参数有误')
  // Gives one result for each entry, in the same order and under its uuid, so that a list can be
  // matched to what asked for it. '3,1' becomes [3, 1], but the rows keep their stored order, 1
  // before 3, and unknown ids drop out.
  const list = template_index.map(({ uuid, type, ids }) => {
    const wanted = text(ids, 2000).split(',').map(Number)
    const from: { id: number }[] = type === ARTICLES ? state(c, articles) : state(c, goods)
    return { uuid: text(uuid), list: from.filter(({ id }) => wanted.includes(id)) }
  })
  return c.json(okList(list))
})

home.get('/api/content/', c => {
  // A missing cat_id becomes NaN and, like 0, lets the whole category through, while 11 narrows
  // category 1 from seven articles to three. A missing content_cat_id is NaN too, but that equals
  // nothing, so the list is empty.
  const [category, below] = [Number(c.req.query('content_cat_id')), Number(c.req.query('cat_id'))]
  const list = state(c, articles).filter(one => one.content_cat_id === category && (!below || one.cat_id === below))
  return c.json(okList(paged(c, list)))
})

home.get('/api/month/fixed/popup', c => {
  const { id: user_id } = user(c)
  // Cuts the day down to its year and month, so what was told last month no longer counts and the
  // notice comes again.
  const month = dayOf(Date.now()).slice(0, 7)
  const told = state(c, noticesTold)
  const isTold = (id: number) => told.some(one => one.user_id === user_id && one.id === id && one.month === month)
  const list = state(c, monthlyNotices).filter(({ id }) => !isTold(id))
  // The list is already made when these are noted, so the person still gets them now. A second
  // request in the same month finds them told and gets none.
  for (const { id } of list) told.push({ user_id, id, month })
  return c.json(okList(list.map(({ content, path }) => ({ content, path }))))
})

home.get('/api/query-message-swiper', c => c.json(okList(state(c, notices).map(({ title }) => ({ context: title })))))
home.get('/api/shop/log/messages', c => c.json(okList(paged(c, state(c, shopMessages)))))
home.get('/api/system/notices', c => c.json(okList(paged(c, state(c, notices)))))

home.get('/api/scale/ads/advertisement', c => c.json(okList(state(c, adverts)[c.req.query('code') ?? ''] ?? [])))
home.get('/api/activity/ads', c => c.json(okList({ data: state(c, activityAdverts) })))

home.get('/api/shop/goodses', c => {
  const ids = c.req.query('ids')?.split(',').map(Number)
  // The shop's second tab shows what the first doesn't.
  const isSecondTab = c.req.query('type') === '2'
  // ids come before the other parameters. Without them, flag=index splits the goods into two tabs,
  // 1 to 8 and 9 to 12: > binds tighter than ===, so two booleans are compared. With neither ids
  // nor that flag, all goods are listed.
  const list = state(c, goods).filter(({ id }) =>
    ids ? ids.includes(id) : c.req.query('flag') !== 'index' || id > 8 === isSecondTab,
  )
  return c.json(okList(paged(c, list, 8)))
})

home.get('/api/goods/popup/status', c => c.json(ok({ is_show: 0, path: '' })))

home.post('/api/fat/article/share', async c => {
  const id = text((await body<{ id: number }>(c)).id)
  const counts = state(c, shares)
  counts[id] = (counts[id] ?? 0) + 1
  return c.json(ok())
})

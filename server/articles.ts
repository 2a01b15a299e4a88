import MarkdownIt from 'markdown-it'
import type { Article, ArticleGoods, ArticlePromotion, PromotionReader, WholeArticle } from '../src/api/articles'
import { ARTICLE_ROWS, type ArticleRow } from './content/articleTable'
import { AUTHORS } from './content/authors'
import { DAY, HOUR, nextId, ok, okList, paged, Refusal, state, subject, user, visitor, type Call } from './frame'
import { storedGoods } from './goods'
import { CHEN, COACH, maskPhone, OWNER, people, XIAOMAN, ZHOU } from './people'
import { soundAddress } from './sounds'
import { part } from './world'

interface StoredArticle extends ArticleRow {
  id: number
  content_cat_id: number
  created_at: number
}

export const storedArticles = part('articles', (began): StoredArticle[] =>
  ARTICLE_ROWS.map((row, place) => ({
    ...row,
    id: place + 1,
    content_cat_id: 1,
    // One every few days, in no order of subjects.
    created_at: began - (((place * 17 + 5) % ARTICLE_ROWS.length) * 4 + 1) * DAY - (place % 9) * HOUR,
  })),
)

/** Somebody has opened an article; 0 is a guest, and as a sharer nobody. */
interface Reading {
  id: number
  article_id: number
  reader: number
  sharer: number
  at: number
}

const SPREAD: [sharer: number, articles: number[]][] = [
  [XIAOMAN, [2, 9, 25]],
  [COACH, [3, 5, 21, 40]],
  [CHEN, [2, 13]],
  [ZHOU, [1, 8, 10, 11, 20, 25, 27]],
  [OWNER, [2, 6, 8, 9, 13, 17, 21, 24, 25, 30, 35, 38]],
]

const readings = part('articleReadings', (began): Reading[] =>
  SPREAD.flatMap(([sharer, articles]) =>
    articles.flatMap((article_id, place) =>
      AUTHORS.slice(place % 5, 5 + ((place * 3) % 8)).flatMap(({ id }, nth) =>
        Array.from({ length: 1 + ((nth * 7 + place) % 4) }, (_, again) => ({
          article_id,
          reader: id,
          sharer,
          at: began - (nth * 19 + again * 7 + place * 3 + 2) * HOUR,
        })),
      ),
    ),
  ).map((reading, place) => ({ id: place + 1, ...reading })),
)

const readsOf = (c: Call, { id, reads }: StoredArticle) =>
  reads + state(c, readings).filter(({ article_id }) => article_id === id).length

/** What a list shows of an article. */
export const articleCard = (c: Call, article: StoredArticle): Article => ({
  id: article.id,
  cover: article.cover,
  title: article.title,
  author: article.author,
  click_num: readsOf(c, article),
  is_selected: Number(article.isSelected ?? false),
})

const markdown = new MarkdownIt()

const LISTEN = 1
const WATCH = 2

const goodsOf = (c: Call, { goods = [] }: StoredArticle) =>
  state(c, storedGoods)
    .filter(({ id }) => goods.includes(id))
    .map(({ id, name, main_image, default_sku }): ArticleGoods => {
      return { id, goods_info: { id, name, main_image, default_sku: { sale_price: default_sku.sale_price } } }
    })

function wholeArticle(c: Call, article: StoredArticle): WholeArticle {
  const { sound, film, topics = [], cover, isForUsers } = article
  const record = {
    ...articleCard(c, article),
    click_num: readsOf(c, article),
    created_at: article.created_at,
    updated_at: article.created_at,
    type: sound ? LISTEN : film ? WATCH : 0,
    is_login_visible: Number(isForUsers ?? false),
  }
  // A guest's phone gets nothing that it would only have to hide.
  if (isForUsers && !visitor(c)) return record
  const picture = film ? '' : `<p><img src="${cover.replaceAll('&', '&amp;')}" alt="" width="750" height="440"></p>`
  return {
    ...record,
    audio: sound && soundAddress(sound),
    video: film,
    video_path: film,
    content: picture + markdown.render(article.text),
    conversation: topics.map(conversation_name => ({ conversation_name })),
    goodses: goodsOf(c, article),
  }
}

export function articleCalled(c: Call, id: unknown) {
  const article = state(c, storedArticles).find(one => one.id === Number(id))
  if (!article) throw new Refusal('文章不存在或已下架')
  return article
}

/** Opens an article for somebody, and counts that. */
function read(c: Call) {
  const article = articleCalled(c, c.req.param('id'))
  const reader = visitor(c)?.id ?? 0
  const from = Number(c.req.query('from'))
  const sharer = from !== reader && state(c, people).some(({ id }) => id === from) ? from : 0
  const all = state(c, readings)
  all.push({ id: nextId(all), article_id: article.id, reader, sharer, at: Date.now() })
  return c.json(ok(wholeArticle(c, article)))
}

/** How many articles somebody has opened. */
export const readBy = (c: Call, user_id: number) =>
  new Set(state(c, readings).flatMap(({ reader, article_id }) => (reader === user_id ? [article_id] : []))).size

export const articles = subject()

articles.get('/api/content/', c => {
  const [category, below] = [Number(c.req.query('content_cat_id')), Number(c.req.query('cat_id'))]
  const list = state(c, storedArticles)
    .filter(one => one.content_cat_id === category && (!below || one.cat_id === below))
    .map(one => articleCard(c, one))
  return c.json(okList(paged(c, list)))
})

articles.get('/api/content/:id', read)
articles.get('/api/articles/:id', read)

articles.get('/api/articles', c => {
  const title = (c.req.query('title') ?? '').trim()
  const isNew = c.req.query('order') === 'new'
  const list = state(c, storedArticles)
    .filter(one => [one.title, ...(one.topics ?? [])].some(words => words.includes(title)))
    .sort((one, other) => (isNew ? other.created_at - one.created_at : readsOf(c, other) - readsOf(c, one)))
    .map(one => articleCard(c, one))
  return c.json(okList(paged(c, list)))
})

// What somebody has spread

/** How often something was read through one's own links, and when at last: by article, or by reader. */
function spread(c: Call, by: 'article_id' | 'reader', article?: number) {
  const { id } = user(c)
  const own = state(c, readings).filter(one => one.sharer === id && (!article || one.article_id === article))
  return [...new Set(own.map(one => one[by]))].map(key => {
    const times = own.filter(one => one[by] === key).map(({ at }) => at)
    return { key, num: times.length, latest: Math.max(...times) }
  })
}

articles.get('/api/article/promotions', c => {
  const list = spread(c, 'article_id')
    .sort((one, other) => other.latest - one.latest)
    .map(({ key, num }): ArticlePromotion => {
      return { id: key, article_id: key, num, article: articleCard(c, articleCalled(c, key)) }
    })
  return c.json(okList(paged(c, list)))
})

articles.get('/api/article/promotion/details', c => {
  const { article_id, order } = c.req.query()
  const all = state(c, people)
  const list = spread(c, 'reader', articleCalled(c, article_id).id)
    .sort((one, other) => {
      const byNumber = order === 'read_asc' ? one.num - other.num : other.num - one.num
      return (order !== 'new' && byNumber) || other.latest - one.latest
    })
    .map(({ key, num, latest }): PromotionReader => {
      const reader = all.find(({ id }) => id === key)
      const { username = '未登录的读者', headimg = '', phone = '' } = reader ?? {}
      return { id: key, user: { username, headimg, phone: maskPhone(phone) }, created_at: latest, num }
    })
  return c.json(okList(paged(c, list)))
})

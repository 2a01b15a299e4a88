/*
 * Takes comments on articles, holds them back until they are decided on, and lists the approved
 * ones. A posted comment is stored as waiting; the desk offers it as a job, and its decision sets
 * the status that the list filters by. All of them work on the same stored part, which begins with
 * the seeds.
 */
import type { ArticleComment } from '../src/api/articles'
import { articleCalled } from './articles'
import { desk } from './desks'
import { body, HOUR, nextId, ok, okList, paged, Refusal, state, subject, text, user, visitor } from './frame'
import { people } from './people'
import { storeOnce } from './storeOnce'
import { part } from './world'

/**
 * These numbers are kept in the stored state, so giving them other values would change the meaning
 * of comments already saved.
 */
const WAITING = 0
const APPROVED = 1
const REFUSED = 2

/**
 * Only the author's id is kept; name and picture are looked up at each reading, so they follow
 * changes of the profile.
 */
interface StoredComment {
  id: number
  article_id: number
  user_id: number
  content: string
  created_at: number
  status: number
}

const SEEDS: [article: number, author: number, hoursAgo: number, content: string][] = [
  [1, 10068, 30, '一直是晚上称，难怪天天涨。今天早上称，比昨晚轻了三斤，吓我一跳。'],
  [1, 10062, 9, '固定在阳台那块砖上称，确实稳了很多。'],
  [2, 10072, 52, '一拳一掌两捧，贴在冰箱上了。孩子也跟着量，说自己的拳头小，可以少吃饭多吃肉，哈哈。'],
  [2, 10070, 20, '先吃菜这条最管用，吃到饭的时候已经不怎么想吃了。'],
  [3, 10067, 70, '卡了三周，看到“腰围变小就是在减”才放心。量了一下，真的少了两厘米。'],
  [6, 10071, 44, '大基数能做吗？我试了坐下再站起来，膝盖没事，就是喘。'],
  [
    8,
    10063,
    26,
    '照着吃了一周，真的能顶到十二点，下午也不馋奶茶了。周末我还会加一点蓝莓，颜色好看，室友看见了也跟着做。',
  ],
  [8, 10062, 17, '牛奶换成豆浆，也很饱。'],
  [9, 10069, 61, '从全糖到三分糖用了两个月，现在喝全糖真的会皱眉。'],
  [9, 10061, 12, '不加珍珠这一步最难。'],
  [10, 10066, 33, '芝麻酱一勺九十千卡，我以前放四勺。'],
  [21, 10067, 15, '“给我一盘水煮青菜，我吃不吃”，这句话救了我好几个晚上。'],
  [23, 10073, 8, '下夜班听着睡着的，醒来耳机还在响。'],
  [25, 10072, 40, '给女儿也做了一碗，她说像冰淇淋。'],
  [25, 10064, 6, '用豆浆做也可以，早上会更稠一点。'],
  [30, 10064, 29, '终于有人把这件事说清楚了，每个月都要慌一次。'],
]

/**
 * Ids follow the place in SEEDS: the first entry gets id 1 and a time 30 hours before began. An
 * entry put in between would shift the ids after it.
 */
const comments = part('articleComments', (began): StoredComment[] =>
  SEEDS.map(([article_id, user_id, hoursAgo, content], place) => ({
    id: place + 1,
    article_id,
    user_id,
    content,
    created_at: began - hoursAgo * HOUR,
    status: APPROVED,
  })),
)

desk('articleComments', {
  title: '文章评论审核',
  // Offers only the visitor's own comments. Without a login the id is undefined, which equals no
  // author, so the list is empty.
  jobs: c =>
    state(c, comments)
      .filter(({ status, user_id }) => status === WAITING && user_id === visitor(c)?.id)
      .map(({ id, content }) => ({
        id,
        name: content,
        actions: [
          ['通过', 'pass'],
          ['拒绝', 'refuse'],
        ],
      })),
  act(c, id, action) {
    // The status is asked again, so a second decision on the same comment is refused instead of
    // overturning the first.
    const comment = state(c, comments).find(one => one.id === id && one.status === WAITING)
    if (!comment) throw new Refusal('这条评论已经审核过了')
    comment.status = action === 'pass' ? APPROVED : REFUSED
  },
})

export const articleComments = subject()

/** So many are shown under an article. */
const SHOWN = 50

articleComments.get('/api/article/comments', c => {
  // A missing article_id becomes NaN, which equals nothing, and the list comes out empty.
  const article = Number(c.req.query('article_id'))
  const all = state(c, people)
  const list = state(c, comments)
    .filter(({ article_id, status }) => article_id === article && status === APPROVED)
    .sort((one, other) => other.created_at - one.created_at)
    .map(({ id, user_id, content, created_at }): ArticleComment => {
      // An author who is no longer among the people leaves an empty name and picture, and the
      // comment still shows.
      const { headimg = '', username = '' } = all.find(one => one.id === user_id) ?? {}
      return { id, content, created_at, user: { headimg, username } }
    })
  return c.json(okList(paged(c, list, SHOWN)))
})

articleComments.post('/api/article/comments', async c => {
  const { id: user_id } = user(c)
  const form = await body<{ article_id: number; content: string }>(c)
  const content = text(form.content, 500).trim()
  if (!content) throw new Refusal('请输入评论内容')
  const all = state(c, comments)
  const { id: article_id } = articleCalled(c, form.article_id)
  const comment = { article_id, user_id, content, created_at: Date.now(), status: WAITING }
  // The id is worked out inside the callback, when the comment is really stored. A call that is
  // sent again must not add a second one.
  await storeOnce(c, all, () => ({ id: nextId(all), ...comment }))
  return c.json(ok())
})

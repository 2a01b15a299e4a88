import type { Article } from '../src/api/articles'
import { okList, paged, state, subject } from './frame'
import { picture, type Ground } from './pictureAddress'
import { part } from './world'

interface StoredArticle extends Article {
  content_cat_id: number
  cat_id: number
}

export const storedArticles = part('articles', (): StoredArticle[] => {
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
    article(1, 11, '为什么早上空腹称重最准？', '林教练', 3286, 'body-fat-scale', 'sky'),
    article(2, 11, '不挨饿的晚餐：一拳主食、一掌蛋白、两捧蔬菜', '陈营养师', 5120, 'bento-box', 'mint'),
    article(3, 11, '平台期不是退步，是身体在适应', '林教练', 2874, 'chart-decreasing', 'lilac'),
    article(4, 12, '体脂率和体重，先看哪一个？', '陈营养师', 4410, 'thinking-face', 'lemon'),
    article(5, 12, '第一周该减多少才健康', '林教练', 3902, 'calendar', 'rose'),
    article(6, 12, '不去健身房也能开始的五个动作', '周老师', 6033, 'person-in-lotus-position', 'sand'),
    article(7, 12, '喝水、喝汤、喝粥，热量差多少', '陈营养师', 1985, 'droplet', 'sky'),
  ]
})

export const articles = subject()

articles.get('/api/content/', c => {
  const [category, below] = [Number(c.req.query('content_cat_id')), Number(c.req.query('cat_id'))]
  const list = state(c, storedArticles).filter(
    one => one.content_cat_id === category && (!below || one.cat_id === below),
  )
  return c.json(okList(paged(c, list)))
})

/*
 * Answers with the advertising pictures that the app shows and the pages they open. The routes
 * read parts of the world's state that are filled by the functions here, with covers built by the
 * picture helpers. The lists of banners are found by the code in the query.
 */
import type { ActivityAdvert, Advert } from '../src/api/adverts'
import { okList, state, subject } from './frame'
import { banner, picture } from './pictureAddress'
import { teamBanner } from './scenes'
import { part } from './world'

const storedAdverts = part('adverts', (): Record<string, Advert[]> => ({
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
  news_list: [
    { cover: teamBanner('winter', '冬日21天体脂营', '每天三件事，陪你瘦下来'), url: '/bodyFat/camp/activeDetail?id=2' },
    { cover: teamBanner('spring', '新年一起开始', '21天体脂营正在报名'), url: '/bodyFat/camp/activeDetail?id=1' },
    {
      cover: teamBanner('autumn', '四个月瘦了21斤', '林小鹿说说她是怎么做到的'),
      url: '/service/losefatStory/detail?id=1',
    },
  ],
  app_activity: [
    {
      cover: banner('shopping-bags', ['轻食专区', '吃得轻一点'], {
        button: '去逛逛',
        colors: '087f63-2fae8e',
      }),
      url: '/pages/micropage/micropage?id=13',
    },
    {
      cover: banner('body-fat-scale', ['新一代体脂秤', '八电极 更准'], { button: '去看看', colors: '2f6fb0-5ba4e0' }),
      url: '/shop/goods?id=1',
    },
  ],
}))

/**
 * These carry their page as link where the banners above say url.
 */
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

const hoverButton = part('hover', () => ({
  link: '/bodyFat/evaluation/index?questionnaire_id=1',
  cover: picture('memo', 'lilac', [220, 220]),
  is_show: 1,
}))

export const adverts = subject()

// A missing or unknown code gives an empty list, not an error.
adverts.get('/api/scale/ads/advertisement', c =>
  c.json(okList(state(c, storedAdverts)[c.req.query('code') ?? ''] ?? [])),
)
// The adverts sit one level deeper here, in data inside the list, and the hover button below takes
// the place of a list as a single object.
adverts.get('/api/activity/ads', c => c.json(okList({ data: state(c, activityAdverts) })))

adverts.get('/api/hover', c => c.json(okList(state(c, hoverButton))))

import type { Holiday, HolidayTask } from '@/api/events'

/** What one says under the picture that one shares. */
export const CAPTION = '我在XX（XX可以为城市或是地标），和Tervana一起出去浪，真的是太太太快乐！'

interface Card {
  task: HolidayTask
  tab: string
  title: string
  content: string
  desc: string
  message?: string
}

export const CARDS: Card[] = [
  {
    task: 'eat',
    tab: '吃',
    title: '吃·购物更快乐',
    content: '活动期间，你推荐的顾客购买 VIP 及以上级别，顾客获赠代餐奶昔一盒。',
    desc: '推荐人获得“吃”卡一张。',
  },
  {
    task: 'drink',
    tab: '喝',
    title: '喝·注册更快乐',
    content: '邀请 10 位新用户注册，邀请人获得 50 元代金券，限购买商城自营商品。',
    desc: '邀请人获得“喝”卡一张。',
  },
  {
    task: 'play',
    tab: '玩',
    title: '玩·沙龙更快乐',
    content: '一个人累计举办 2 场沙龙，每场 8 人及以上，获得沙龙礼包：餐盘两个、围裙一条、代餐奶昔四盒。',
    desc: '组织者或参加者在活动期间到活动专区提交沙龙照片，获得“玩”卡一张。',
  },
  {
    task: 'happy',
    tab: '乐',
    title: '乐·晒圈更快乐',
    content: `带上任意一款产品去旅行，拍照发朋友圈，并配文：“${CAPTION}”`,
    desc: '在活动专区上传朋友圈截图，获得“乐”卡一张。',
    message: '照片里要有产品，内容积极向上，集满 20 个赞再截图上传。',
  },
]

const TARGETS: Record<HolidayTask, number> = { eat: 1, drink: 10, play: 2, happy: 1 }

/** How far somebody is with a task; more than is asked for isn't counted. */
export function progressOf(task: HolidayTask, holiday?: Holiday) {
  const target = holiday?.activit[`${task}_num`] ?? TARGETS[task]
  const done = Math.min(target, holiday?.activit_user[`${task}_complete_num`] ?? 0)
  return { target, done, isWon: done >= target }
}

/** How a salon's report or a picture stands that was sent in. */
export const reviewText = (status: number) => ['审核中', '已通过', '已驳回'][status] ?? ''

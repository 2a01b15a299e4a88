/*
 * Lists the success stories that the app starts with, as plain data without any logic. A story
 * leans on its author for everything measured, so only the wording, the age in hours, the topics
 * and the counts are written here. One story carries a picture of its own as its cover.
 */
import { inMotion } from '../scenes'

/**
 * A list apart from the one for posts, with its own numbering: 1 is 上班族 here but 打卡 there. Stories
 * refer to these by place, so add new ones at the end.
 */
export const STORY_TOPICS = ['产后减脂', '上班族', '大基数', '平台期', '减脂餐', '不反弹']

/** Which author tells it; his readings and pictures follow from what he has lost. */
export interface StorySeed {
  /**
   * Has to be the id of a known author, as the measurements are looked up through it.
   */
  author: number
  hoursAgo: number
  /**
   * Figures in titles and texts are typed by hand. 21斤 is 10.5 kg, and it won't follow if the
   * author's weights are changed.
   */
  title: string
  /**
   * Plain text: \n ends a line, and two in a row leave an empty line between paragraphs.
   */
  content: string
  topics: number[]
  likes: number
  shares: number
  /** Told by one picture. */
  cover?: string
}

/**
 * Kept from the newest to the oldest, from 3 hours to 1900, which is about 79 days. New stories
 * belong where their age puts them, in case a reader relies on that order.
 */
export const STORY_SEEDS: StorySeed[] = [
  {
    author: 10061,
    hoursAgo: 3,
    title: '四个月瘦了21斤，没有饿过一顿',
    content:
      '生完孩子回去上班，旧衬衫一件也扣不上。\n我没节食，只是先吃菜，不喝奶茶，多走路。\n\n第一个月掉了七斤，第二个月只掉两斤，差点放弃。督导让我看体脂率，才发现肉在少，只是水在变。\n\n现在抱着娃上四楼，不用在二楼歇一次了。',
    topics: [0, 1],
    likes: 285,
    shares: 42,
  },
  {
    author: 10062,
    hoursAgo: 21,
    title: '从爬三楼就喘，到跑完十公里',
    content:
      '体检报告上有四个箭头，医生说先减重。\n第一周只走路，第四周走两分钟跑一分钟，第五个月跑完了人生第一个十公里。\n\n箭头还剩一个，继续。',
    topics: [1],
    likes: 431,
    shares: 67,
    cover: inMotion('man-running-light', 'dusk'),
  },
  {
    author: 10071,
    hoursAgo: 46,
    title: '一百公斤以上，也可以慢慢来',
    content:
      '三十七斤用了九个月，平均一周一斤。\n快的办法我都试过，每次都胖回来更多。\n\n这次唯一的不同是：每一条规矩，我都问自己能不能做十年。',
    topics: [2, 5],
    likes: 1203,
    shares: 318,
  },
  {
    author: 10067,
    hoursAgo: 75,
    title: '三次平台期，我是怎么过来的',
    content: '第一次少吃，掉头发。\n第二次狂练，膝盖疼。\n第三次什么都没改，只是睡够了七个半小时，第二周自己动了。',
    topics: [3],
    likes: 866,
    shares: 254,
  },
  {
    author: 10064,
    hoursAgo: 112,
    title: '小个子减十七斤，腰围少了九厘米',
    content: '我的目标不是九十斤，是把那条牛仔裤穿上。\n穿上那天体重是一百零二斤六两。',
    topics: [1, 4],
    likes: 512,
    shares: 73,
  },
  {
    author: 10073,
    hoursAgo: 160,
    title: '倒班两年胖三十斤，倒班一年减回十八斤',
    content: '没办法早睡早起，就给自己定“醒来后的第一顿”。\n不管几点醒，先吃蛋白质和菜。夜班只带一个饭盒，不点外卖。',
    topics: [1, 4],
    likes: 698,
    shares: 141,
  },
  {
    author: 10065,
    hoursAgo: 205,
    title: '六十三岁，靠走路减了十五斤',
    content: '每天晚饭后四十分钟，下雨就在楼道里走。\n血压从一百五降到一百三十二。老伴说我打呼噜也轻了。',
    topics: [5],
    likes: 927,
    shares: 206,
  },
  {
    author: 10070,
    hoursAgo: 260,
    title: '不再吃孩子的剩饭，我瘦了十九斤',
    content: '一天四百大卡，就这么从碗边来的。\n现在一家人分餐，谁的碗谁负责。',
    topics: [0, 4],
    likes: 1088,
    shares: 395,
  },
  {
    author: 10066,
    hoursAgo: 340,
    title: '跑单也能好好吃饭',
    content: '饭盒放在保温箱里，下午两点停下来吃。\n少跑三单，少吃两碗面，四个月轻了二十一斤。',
    topics: [1, 4],
    likes: 644,
    shares: 98,
  },
  {
    author: 10068,
    hoursAgo: 430,
    title: '五十二岁开始举哑铃',
    content: '不为好看，为了以后自己提得动菜。\n体重少了十四斤，肌肉多了一斤多，骨密度也好了。',
    topics: [5],
    likes: 575,
    shares: 112,
  },
  {
    author: 10072,
    hoursAgo: 520,
    title: '一边做饭一边瘦：我的十六斤',
    content: '减油不减味：番茄、菌菇、葱姜蒜、白胡椒。\n家里人没发现我在减脂，只说最近菜变清爽了。',
    topics: [4],
    likes: 733,
    shares: 287,
  },
  {
    author: 10069,
    hoursAgo: 610,
    title: '戒奶茶七十五天，少了十七斤',
    content: '一天一杯全糖，一个月就是一万五千大卡。\n前两周最难，第三周舌头变了，现在喝七分糖会觉得腻。',
    topics: [1],
    likes: 890,
    shares: 175,
  },
  {
    author: 10010,
    hoursAgo: 1900,
    title: '做督导以前，我自己先瘦了四十斤',
    content:
      '那年产检，医生指着血糖说：再这样下去，要吃药了。\n我不会做饭，就从早餐开始改，一次只改一样，改了十个月。\n\n现在带学员，我最怕听到的是“我今天什么都没吃”。先吃对，再吃少。',
    topics: [1, 5],
    likes: 642,
    shares: 190,
  },
]

/*
 * Builds the posts that a community starts with, as plain data worked out once when the module
 * loads. Compact hand-written tuples are turned into named objects, and a second group is computed
 * from the weights and heights of some authors for the photo vote. Both groups end up in one
 * exported array. Pictures are held as strings that the imported helpers return, so nothing is
 * drawn here. Times are ages in hours instead of dates, so the same data fits whatever moment it
 * is counted from.
 */
import { AUTHORS } from './authors'
import type { Ground } from '../pictureAddress'
import { drawing, still } from '../pictureAddress'
import { inMotion, portrait } from '../scenes'

/**
 * Posts name a topic by its place in this list: [0, 5] on the night-shift post means 今天吃什么 and
 * 睡个好觉. Add new topics at the end, because inserting or reordering would silently relabel the
 * posts that exist.
 */
export const POST_TOPICS = ['今天吃什么', '打卡', '一起运动', '平台期', '外食怎么点', '睡个好觉', '好物分享']

/**
 * A place in POST_TOPICS, from 0 to 6. To the compiler it is any number, so a place past the end
 * of the list isn't caught.
 */
type Topic = number

/**
 * One post before it has an id or a date. Its author is an id from AUTHORS, and hoursAgo counts
 * back from a moment that the reader of the seeds chooses, so a larger number means an older post.
 */
export interface PostSeed {
  author: number
  hoursAgo: number
  title: string
  content: string
  topics: Topic[]
  pictures: string[]
  likes: number
  shares: number
  /** It stands for an entry of the photo vote. */
  isEntry?: boolean
}

/**
 * Food on a ground with smaller things beside it, whose names are parted by spaces, as in 'egg
 * red-apple'. The picture is 690 by 690, or 690 by 860 when tall. Since tall comes last, a tall
 * picture has to name its side things too; leaving them out gives the fork and knife.
 */
const dish = (emoji: string, ground: Ground, beside = 'fork-and-knife-with-plate', tall = false) =>
  still(emoji, ground, beside, tall ? [690, 860] : [690, 690])
/**
 * A second name for inMotion, so that the rows below read alike: dish for food, sport for
 * exercise.
 */
const sport = inMotion

/**
 * Tuples keep the long table short, but their meaning hangs on position alone: the two numbers
 * after the author and the two at the end could be swapped without a type error. Rows run from the
 * newest to the oldest, 2 to 330 hours. A row may leave out its last number, the shares.
 */
const rows: [
  author: number,
  hoursAgo: number,
  title: string,
  content: string,
  topics: Topic[],
  pictures: string[],
  likes: number,
  shares?: number,
][] = [
  [
    10063,
    2,
    '带饭第30天，一荤两素一拳饭',
    '虾仁、西兰花、胡萝卜，饭只装一拳。食堂阿姨已经不认识我了，省下来的钱买了双跑鞋。',
    [0, 1],
    [
      dish('bento-box', 'sand', 'red-apple teacup-without-handle', true),
      dish('shrimp', 'mint'),
      dish('broccoli', 'lemon'),
    ],
    328,
    21,
  ],
  [
    10062,
    5,
    '清晨五公里，风是甜的',
    '六点起床，江边只有我和几位大爷。配速七分，能说整句话的那种慢。跑完膝盖没事，心情很好。',
    [2, 1],
    [sport('man-running-light', 'dusk')],
    157,
    8,
  ],
  [
    10073,
    8,
    '下夜班这一顿，我不再空着肚子睡了',
    '以前下夜班倒头就睡，下午醒来能吃一头牛。现在回家先喝一碗小米粥，加一个蛋，睡四个小时自然醒。倒班的姐妹可以试试。',
    [0, 5],
    [dish('bowl-with-spoon', 'sand', 'egg teacup-without-handle'), drawing('post-after-night')],
    412,
    56,
  ],
  [
    10069,
    11,
    '今天也没有点奶茶',
    '第42天。下午三点的嘴馋用无糖气泡水加两片柠檬压住了。不是不能喝，是不想让它替我做主。',
    [1],
    [dish('cup-with-straw', 'lemon', 'lemon', true)],
    266,
    12,
  ],
  [
    10072,
    15,
    '二十分钟的番茄鱼片，热量不到三百',
    '鱼片用一点淀粉和白胡椒抓匀，番茄炒出汁再加水，水开下鱼，变色就关火。汤可以喝，饭少盛两口。',
    [0],
    [
      dish('pot-of-food', 'rose', 'tomato fish', true),
      dish('tomato', 'peach'),
      dish('fish', 'sky'),
      dish('herb', 'mint'),
    ],
    503,
    88,
  ],
  [
    10067,
    19,
    '第三次平台期，这次我没有再少吃',
    '连着十二天一两没掉。前两次我都是继续减饭，结果头发掉了一把。这次照常吃，把步数从六千加到九千，第十三天自己动了。',
    [3],
    [portrait('woman-blonde-hair-light', 'studio', 34, 8, true)],
    689,
    102,
  ],
  [
    10065,
    23,
    '和老伴走了一万步，她嫌我慢',
    '医生让减十斤，我减了十五斤。没别的，晚饭后不坐沙发，出门走一圈。血压药减了半片，医生说的，不是我自己减的。',
    [2, 1],
    [sport('man-walking-light', 'park')],
    741,
    64,
  ],
  [
    10066,
    28,
    '跑单的人怎么吃饭',
    '一天爬六十层楼，还是胖，因为两顿并一顿，晚上十点吃两碗面。现在车箱里放饭盒，两点一定停下来吃。月底少跑了三单，人轻了八斤。',
    [0, 4],
    [dish('motor-scooter', 'sky', 'bento-box'), dish('steaming-bowl', 'sand')],
    355,
    30,
  ],
  [
    10064,
    33,
    '小个子别和别人比体重',
    '我一米五五，五十一公斤。同事一米六八也五十一公斤，她瘦我正好。看腰围和体脂率，比看体重准。',
    [3],
    [portrait('woman-curly-hair-light', 'park', 12, 6, true), portrait('woman-curly-hair-light', 'room', 52, 2)],
    438,
    47,
  ],
  [
    10068,
    38,
    '更年期以后，肉是要练回来的',
    '以前饿两天就掉秤，现在饿两天只掉力气。跟着视频举水瓶，从一斤半到五斤，三个月，肌肉多了一公斤二。',
    [2],
    [sport('woman-lifting-weights-light', 'studio')],
    297,
    33,
  ],
  [
    10070,
    44,
    '孩子剩的饭，我不再打扫了',
    '一口红烧肉，半碗米饭，两个饺子边。我算过一次，一天多吃四百大卡，全是“别浪费”。现在他们盛少一点，不够再添。',
    [0, 3],
    [dish('curry-rice', 'peach', 'dumpling')],
    812,
    143,
  ],
  [
    10071,
    50,
    '一百公斤的人怎么开始运动',
    '不是跑步，是水里走路。第一周在浅水区走二十分钟，膝盖不疼，也没人看。第五周开始能游两百米。',
    [2],
    [sport('man-swimming-light', 'pool')],
    576,
    91,
  ],
  [
    10061,
    56,
    '抱着娃做的深蹲，算不算负重',
    '九公斤，还会笑。一组十五个，三组下来她睡着了，我腿软了。',
    [2, 1],
    [sport('woman-feeding-baby-light', 'room')],
    634,
    25,
  ],
  [
    10063,
    62,
    '宿舍没有厨房，早餐这样配',
    '燕麦加热水，牛奶一盒，茶叶蛋一个，苹果半个。三分钟，七块钱，到十一点半都不饿。',
    [0],
    [dish('glass-of-milk', 'sky', 'egg red-apple'), dish('bowl-with-spoon', 'lemon', 'red-apple')],
    289,
    60,
  ],
  [
    10062,
    70,
    '周末爬了香山，饭后再称也不慌',
    '带了两个饭团、一根香蕉、一升水。下山没有吃烧烤，因为真的不饿。第二天重了四两，第三天轻了八两，都是水。',
    [2],
    [dish('hiking-boot', 'sky', 'rice-ball banana', true), dish('rice-ball', 'mint', 'banana')],
    204,
    9,
  ],
  [
    10072,
    78,
    '火锅局怎么点，我列了一张单',
    '番茄锅或清汤。先菜后肉再主食。蘸料用醋、蒜、香菜、小米椒，麻酱只要一勺。虾滑、牛肉、豆腐随便吃，丸子两个封顶。',
    [4, 0],
    [dish('pot-of-food', 'peach', 'leafy-green shrimp', true)],
    967,
    388,
  ],
  [
    10073,
    86,
    '手机放客厅以后，我多睡了四十分钟',
    '第一晚很难受，第三晚开始困得很准时。睡够七小时那天，下午不想吃蛋糕。',
    [5],
    [drawing('post-phone-outside')],
    378,
    41,
  ],
  [
    10069,
    95,
    '减了八公斤，同事问我是不是换了发型',
    '没换。衬衫从XL换到L，领子终于不勒了。',
    [1],
    [portrait('boy-light', 'dusk', 42, 7)],
    445,
    14,
  ],
  [
    10067,
    104,
    '体脂秤怎么称才准',
    '早上起床、上完厕所、没喝水，光脚，站稳不说话。晚上称多出来的两斤，是你今天喝的水和吃的饭。',
    [6, 3],
    [dish('body-fat-scale', 'mint', 'droplet')],
    592,
    176,
  ],
  [
    10065,
    116,
    '给老年朋友提个醒，走路要穿对鞋',
    '我第一个月穿布鞋走，脚后跟疼了两周。后来闺女买了双软底的，一天都没疼过。',
    [2, 6],
    [dish('running-shoe', 'sky', 'socks')],
    318,
    52,
  ],
  [
    10066,
    128,
    '便利店三十块，怎么吃饱',
    '鸡胸肉、溏心蛋、关东煮的萝卜和海带、一盒无糖豆浆。别拿饭团三件套。',
    [4],
    [dish('convenience-store', 'lemon', 'egg')],
    706,
    233,
  ],
  [
    10064,
    140,
    '一条裤子，四个月',
    '二月份扣不上，拉链崩过一次。六月穿它去见了朋友，坐下也不勒。',
    [1],
    [portrait('woman-curly-hair-light', 'room', 55, 4), portrait('woman-curly-hair-light', 'park', 10, 6, true)],
    641,
    38,
  ],
  [
    10068,
    155,
    '睡前十分钟拉伸，肩膀松了',
    '坐着备课三十年，脖子硬得像木板。每晚拉十分钟，不减肥，但是睡得着了，第二天就不想乱吃。',
    [5, 2],
    [sport('woman-in-lotus-position-light', 'studio')],
    233,
    19,
  ],
  [
    10070,
    170,
    '全家一起吃，谁也不用单独开火',
    '菜做淡一点，肉和菜多做，米饭让各人自己盛。老公跟着瘦了五斤，他说他没减肥。',
    [0],
    [dish('shallow-pan-of-food', 'mint', 'bell-pepper egg')],
    421,
    70,
  ],
  [
    10071,
    190,
    '第一次买到正常尺码的T恤',
    '三个加变成两个加，店员没有把我带到角落那排衣架。就想记一下。',
    [1],
    [portrait('man-curly-hair-light', 'room', 66, 3)],
    1024,
    87,
  ],
  [
    10061,
    210,
    '背奶妈妈的加餐盒',
    '坚果一小把、奶酪一块、黄瓜半根、鸡蛋一个。哺乳期我没有节食，只是把饼干换掉了。',
    [0, 6],
    [dish('bento-box', 'rose', 'cheese-wedge cucumber')],
    367,
    95,
  ],
  [
    10072,
    235,
    '空气炸锅不是免罪牌',
    '炸出来的还是薯条。我用它烤鸡腿、烤南瓜、烤豆腐，少放油才是它的用处。',
    [6],
    [dish('poultry-leg', 'sand', 'roasted-sweet-potato')],
    512,
    120,
  ],
  [
    10062,
    260,
    '程序员的站立午休',
    '吃完饭绕着园区走十五分钟，下午两点不困了。困的时候以前喝拿铁，一杯二百多大卡。',
    [2, 5],
    [sport('man-walking-light', 'dusk')],
    186,
    11,
  ],
  [
    10063,
    290,
    '考试周没有崩',
    '复习到十二点，很想点炸鸡。煮了玉米，泡了杯热牛奶，写下来明天中午可以吃炸鸡。第二天中午忘了。',
    [3, 1],
    [dish('ear-of-corn', 'lemon', 'glass-of-milk')],
    734,
    66,
  ],
  [
    10069,
    330,
    '无糖可乐可以喝吗',
    '问了督导：可以，但别拿它当水。我现在一天一罐，其余喝白水，掉秤没受影响。',
    [0],
    [dish('cup-with-straw', 'rose', 'ice')],
    295,
    37,
  ],
]

/**
 * Gives each place in the tuple its name, in the same order as the type above, and counts missing
 * shares as 0. isEntry stays unset here, which tells these posts from the entries of the vote.
 */
const POSTS: PostSeed[] = rows.map(([author, hoursAgo, title, content, topics, pictures, likes, shares = 0]) => ({
  author,
  hoursAgo,
  title,
  content,
  topics,
  pictures,
  likes,
  shares,
}))

/** Entries of the photo vote: each stands behind a post of its author. */
const ENTRIES: PostSeed[] = [10064, 10062, 10067, 10071, 10061, 10070, 10069, 10068].map((id, place) => {
  // The id must be in AUTHORS. For one that isn't, find gives undefined and taking it apart throws
  // while the module loads, so removing an author means removing his id from the list above as
  // well.
  const { name, face, before, after, height, sex } = AUTHORS.find(author => author.id === id)!
  // Turns a weight into how broad the figure is drawn, by way of the body mass index: 20 becomes 0
  // and 36 becomes 100. At 160 cm, 64 kg is an index of 25, and (25 - 20) / 16 * 100 gives 31.25.
  // An index under 20 gives a negative breadth. Entries show the later weight first and the
  // earlier one second, and their text doubles the kilograms because it speaks of 斤, half a
  // kilogram each.
  const breadth = (kg: number) => ((kg / (height / 100) ** 2 - 20) / 16) * 100
  return {
    author: id,
    hoursAgo: 26 + place * 43,
    title: `${name}的对比照`,
    content: `从${before * 2}斤到${after * 2}斤，请投我一票。`,
    topics: [1],
    pictures: [
      portrait(face, sex === 2 ? 'park' : 'dusk', breadth(after), 5 + place, sex === 2),
      portrait(face, 'room', breadth(before), place),
    ],
    likes: [231, 187, 305, 412, 268, 149, 96, 73][place]!,
    shares: 0,
    isEntry: true,
  }
})

/**
 * The entries follow the posts without being sorted in: the last post is 330 hours old and the
 * first entry 26. Code that wants the newest first has to sort by hoursAgo itself.
 */
export const POST_SEEDS = [...POSTS, ...ENTRIES]

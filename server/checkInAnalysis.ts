import type { AnalysisItem, CheckInEntry, DaySummary, Tip } from '../src/api/checkIns'
import type { Goods } from '../src/api/goods'

interface Topic {
  title: string
  unit: string
  /** What the wanted amount is, and how one comes closer to it. */
  by: string
  still: string
  amount: number
  wanted: number
  /** From which share of what is wanted it is enough, and from which it is too much. */
  enough: number
  tooMuch: number
  /** What to do when it is too little or too much. */
  more: string
  less: string
  praise: string
  /** What helps somebody who needs more, with the goods it speaks of. */
  help?: [content: string, goods_id: number]
}

const GOOD = '达标'

/** Between which shares of what is recommended a day's intake is right. */
export const RIGHT = {
  calorie: { enough: 0.85, tooMuch: 1.05 },
  protein: { enough: 0.8, tooMuch: 1.6 },
  fat: { enough: 0.5, tooMuch: 1.1 },
  carbohydrate: { enough: 0.65, tooMuch: 1.1 },
}

function verdictOn({ amount, wanted, enough, tooMuch }: Topic) {
  if (amount < wanted * enough) return '不足'
  return amount > wanted * tooMuch ? '超标' : GOOD
}

/** What is said of a day: each topic with its verdict, why, and what would help. */
export function analysisOf(
  day: DaySummary,
  foods: CheckInEntry[],
  {
    waterTarget,
    isOver,
    mayLose,
    goods,
  }: {
    waterTarget: number
    isOver: boolean
    /** For others food is never too much, nor movement too little. */
    mayLose: boolean
    goods: Goods[]
  },
): AnalysisItem[] {
  const missing = (
    [
      ['早餐', day.is_breakfast],
      ['午餐', day.is_lunch],
      ['晚餐', day.is_dinner],
    ] as const
  )
    .filter(([, isRecorded]) => !isRecorded)
    .map(([name]) => name)
    .join('、')

  function tip([content, goods_id]: [string, number]): Tip[] {
    const found = goods.find(({ id }) => id === goods_id)
    return found ? [{ content, goods_name: found.name, path: `/shop/goods?id=${goods_id}` }] : []
  }

  const biggest = foods.toSorted((one, other) => other.burn_calorie - one.burn_calorie)[0]
  const food: Topic[] = [
    {
      title: '能量摄入',
      unit: '千卡',
      by: '推荐',
      still: '还可以吃',
      amount: day.inc_burn_calorie,
      wanted: day.recommend_calorie,
      ...RIGHT.calorie,
      more: '主食和蛋白质都别省，吃得太少会先掉肌肉。',
      praise: '吃够了。',
      less: `${biggest ? `其中${biggest.name}最多，${biggest.burn_calorie}千卡。` : ''}下一餐把油和主食减三分之一，就能拉回来。`,
      help: ['赶时间的早上，冲一碗$goods_name也比不吃好。', 5],
    },
    {
      title: '蛋白质',
      unit: '克',
      by: '推荐',
      still: '还差',
      amount: day.inc_protein,
      wanted: day.recommend_protein,
      ...RIGHT.protein,
      more: '每餐加一掌心的鱼、虾、蛋、豆腐或瘦肉。',
      praise: '掉的是脂肪，肌肉留得住。',
      less: '多出来的蛋白质也是能量，分一些给蔬菜。',
      help: ['来不及做饭，可以备几袋$goods_name，开袋就是一份蛋白质。', 4],
    },
    {
      title: '脂肪',
      unit: '克',
      by: '推荐',
      still: '还可以吃',
      amount: day.inc_fat,
      wanted: day.recommend_fat,
      ...RIGHT.fat,
      more: '好脂肪不能省，一小把坚果或半个牛油果就够。',
      praise: '油用得刚刚好。',
      less: '少一勺炒菜油，或者把炒换成蒸。',
      help: ['一天一包$goods_name，分量刚好。', 10],
    },
    {
      title: '碳水',
      unit: '克',
      by: '推荐',
      still: '还可以吃',
      amount: day.inc_carbohydrate,
      wanted: day.recommend_carbs,
      ...RIGHT.carbohydrate,
      more: '主食别断，一拳头的杂粮饭或红薯最合适。',
      praise: '有力气，也不多余。',
      less: '先吃菜和肉，最后吃主食，会自然少一些。',
      help: ['想换换口味，$goods_name可以当一餐主食。', 2],
    },
  ]
  const others: Topic[] = [
    {
      title: '运动消耗',
      unit: '千卡',
      by: '目标',
      still: '还差',
      amount: day.dec_burn_calorie,
      wanted: 150,
      enough: mayLose ? 1 : 0,
      tooMuch: 6,
      more: '饭后快走半小时就够了。',
      praise: '动得够了，今晚会睡得好。',
      less: '一天动这么多，身体来不及恢复。今天多吃一份主食，明天歇一歇。',
      help: ['不想出门，在家用$goods_name跳十五分钟也行。', 12],
    },
    {
      title: '饮水',
      unit: 'ml',
      by: '目标',
      still: '还差',
      amount: day.already_total_water,
      wanted: waterTarget,
      enough: 1,
      tooMuch: Infinity,
      more: '每两小时喝一杯，比一次喝很多更好。',
      praise: '喝够了。',
      less: '',
      help: ['把$goods_name放在手边，喝了多少一眼看见。', 11],
    },
  ]

  function judge(topic: Topic, isOpen: boolean): Omit<AnalysisItem, 'type'> {
    const { title, unit, by, still, wanted, more, less, praise, help } = topic
    const amount = Math.round(topic.amount)
    const sum = `${amount}${unit}，${by}${wanted}${unit}`
    const verdict = verdictOn(topic)
    // The day isn't over: too little may still become enough.
    if (verdict === '不足' && isOpen) {
      return { title, name: '', value: `目前${sum}，${still}${wanted - amount}${unit}。${more}`, goods_value: [] }
    }
    if (verdict === '不足')
      return { title, name: verdict, value: `全天${sum}。${more}`, goods_value: help ? tip(help) : [] }
    return { title, name: verdict, value: `${sum}。${verdict === GOOD ? praise : less}`, goods_value: [] }
  }

  const items = [
    missing && {
      title: '三餐记录',
      name: isOver ? '没记全' : '',
      value: `${missing}还没有记录，${isOver ? '补上后分析会更准。' : '吃完顺手记一下。'}`,
      goods_value: [],
    },
    ...(day.recommend_calorie && foods.length
      ? food.map(topic => judge(mayLose ? topic : { ...topic, tooMuch: Infinity }, !isOver && missing !== ''))
      : []),
    ...others.filter(({ amount, enough }) => amount || enough).map(topic => judge(topic, !isOver)),
  ]
  return items.filter(item => typeof item === 'object').map((item, place) => ({ type: place + 1, ...item }))
}

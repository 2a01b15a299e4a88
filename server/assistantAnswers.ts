import { storedArticles } from './articles'
import { careFor, isWorry, STILL_GROWING } from './assistantCare'
import { rowsOf, summaryOf, targetOn } from './checkIns'
import { recipeFor } from './content/checkInSeeds'
import { categories, foodList } from './foods'
import { DAY, dayOf, HOUR, state, type Call } from './frame'
import { storedGoods } from './goods'
import { nextTest, strikingIn, type LabReport } from './labReports'
import type { Person } from './people'
import { gradingOf, recordsOf, weightAdvice } from './scale'

/** What is said, in markdown, and what goes with it. */
export interface Answer {
  text: string
  goods?: number[]
  hasFilm?: boolean
}

interface Asked {
  c: Call
  person: Person
  question: string
  /** What the person has said before in this conversation. */
  earlier: string[]
  /** The report that the conversation began with. */
  report?: LabReport
  /** What may be advised about his weight. */
  body: ReturnType<typeof weightAdvice>
}

type Food = (typeof foodList)[number]

const table = (head: string[], rows: (string | number)[][]) =>
  [head, head.map(() => '---'), ...rows].map(cells => `| ${cells.join(' | ')} |`).join('\n')

const paragraphs = (...parts: (string | false | undefined)[]) => parts.filter(Boolean).join('\n\n')

const today = ({ c, person }: Asked) => summaryOf(c, person, dayOf(Date.now()))

const foodNamed = (name: string) => foodList.find(food => food.name === name)!

const NO_BODY = '**我还不知道你的身高和体重。**先完善个人资料，再上一次秤，我就能按你自己的数字来算。'
const NO_WEIGHT = '**我还没有你的体重记录。**明早空腹上一次秤，之后每次变化我都能告诉你。'

/** An article of the house that goes further. */
function further({ c }: Asked, word: string) {
  const article = state(c, storedArticles).find(({ title }) => title.includes(word))
  return article && `想多看一点：《${article.title}》，${article.author}。`
}

/** How people name foods in a question: without the way they were cooked. */
const shortName = (name: string) => name.replace(/^(水煮|清蒸|白灼|珍珠|蒸|烤|煮|无糖|原味)/, '').replace(/（.*/, '')

/** What people mean who leave the kind open. */
const USUAL: Record<string, string> = {
  奶油蛋糕: '蛋糕',
  美式咖啡: '咖啡',
  零度可乐: '无糖可乐',
  大闸蟹: '螃蟹',
  纯牛奶: '牛奶',
  方便面: '泡面',
}

function foodsIn(question: string) {
  let rest = question
  const found: { food: Food; place: number }[] = []
  const names = foodList
    .flatMap(food =>
      [...new Set([food.name, shortName(food.name), USUAL[food.name] ?? ''])].map(name => ({ name, food })),
    )
    .filter(({ name }) => name.length > 1)
    .sort((one, other) => other.name.length - one.name.length)
  for (const { name, food } of names) {
    if (!rest.includes(name)) continue
    found.push({ food, place: question.indexOf(name) })
    rest = rest.replaceAll(name, ' ')
  }
  return found.sort((one, other) => one.place - other.place).map(({ food }) => food)
}

/** As people say it: the year only where it isn't this one. */
function dateOf(moment: number) {
  const [year, month, day] = dayOf(moment).split('-').map(Number)
  const isThisYear = dayOf(Date.now()).startsWith(String(year))
  return { month: `${isThisYear ? '' : `${year}年`}${month}月`, day: `${day}日` }
}

/** The weight that somebody would like to have, by the one that he names or by how much he wants to lose, in kg. */
function wantedIn(question: string, weight: number) {
  const [, way = '', number, unit] = /((?:[减瘦掉降到成])+)\s*(\d+(?:\.\d+)?)\s*(斤|公斤|千克|kg)/i.exec(question) ?? []
  const named = Number(number ?? 0) / (unit === '斤' ? 2 : 1)
  return /[到成]/.test(way) || !named ? named : Math.max(0, Math.round((weight - named) * 10) / 10)
}

/** What somebody says that he weighs, in kg, whatever his scale says. */
const statedIn = (question: string) =>
  [
    ...question.matchAll(
      /(?<![\d.])(?<!(?:[减瘦掉降少多轻胖了个下到成]|(?<!体)重)\s*)(\d+(?:\.\d+)?)\s*(斤|公斤|千克|kg)/gi,
    ),
  ]
    .map(([, number, unit]) => Number(number) / (unit === '斤' ? 2 : 1))
    .filter(kg => kg >= 25)

/** What those read who want to lose weight and shouldn't, or more than does them good. */
function noLoss({ body, question, earlier }: Asked): Answer | undefined {
  if (!body) return undefined
  const { weight, least, isChild, isThin } = body
  if (isChild) return { text: paragraphs(...STILL_GROWING) }
  if (isThin) {
    return {
      text: paragraphs(
        '**你不需要减重，你的体重已经偏低了。**',
        `你这个身高，健康体重从 **${least} 公斤**开始。先把三餐吃够，每餐都有主食和一掌心的肉、蛋或豆腐。`,
        '吃得不少还在瘦，或者月经不规律、怕冷、没力气，请去看医生。',
      ),
    }
  }
  const tooLight = [wantedIn(question, weight), ...[...earlier, question].flatMap(statedIn)].find(
    kg => kg > 0 && kg < least,
  )
  if (!tooLight) return undefined
  return {
    text: paragraphs(
      `**${tooLight} 公斤太轻了，这个我不能帮你减。**`,
      `你这个身高，最低 **${least} 公斤**才健康。再低会掉肌肉、掉头发，人也没力气。`,
    ),
  }
}

const LIGHT: [name: string, grams: number][] = [
  ['黄瓜', 200],
  ['圣女果', 150],
  ['水煮蛋', 50],
  ['无糖酸奶', 150],
  ['脱脂牛奶', 250],
  ['无糖豆浆', 300],
]

/** For whoever has nothing to lose. */
const NOURISHING: typeof LIGHT = [
  ['全麦面包', 70],
  ['水煮蛋', 60],
  ['纯牛奶', 250],
  ['香蕉', 120],
  ['混合坚果', 30],
]

const portionsOf = (foods: typeof LIGHT) =>
  foods.map(([name, grams]) => [name, grams, Math.round((foodNamed(name).calory * grams) / 100)] as const)

const portionTable = (portions: ReturnType<typeof portionsOf>) =>
  table(
    ['吃什么', '多少', '热量'],
    portions.map(([name, grams, energy]) => [`**${name}**`, `${grams} 克`, `${energy} 千卡`]),
  )

function hunger(asked: Asked): Answer {
  if (asked.body?.mayLose === false) {
    return { text: paragraphs('**饿了就吃，不用忍。**这几样顶饿又有营养：', portionTable(portionsOf(NOURISHING))) }
  }
  const { inc_burn_calorie: eaten, recommend_calorie: wanted } = today(asked)
  const left = wanted - eaten
  const fitting = portionsOf(LIGHT).filter(([, , energy]) => !wanted || energy <= Math.max(left, 60))
  const rest =
    left > 0
      ? `今天记了 ${eaten} 千卡，推荐 ${wanted} 千卡，还能吃 **${left} 千卡**。`
      : `今天已经吃了 ${eaten} 千卡，比推荐的 ${wanted} 千卡多，所以只挑最轻的。`
  return {
    text: paragraphs(
      '**饿了就吃一点，别空着肚子硬睡。**从下面选一样：',
      wanted > 0 && eaten > 0 && rest,
      portionTable(fitting),
      '### 明天怎么不饿',
      '- 晚饭加一掌心的肉、蛋或豆腐\n- 主食别全省，留半碗杂粮饭\n- 比平常早睡半小时',
      further(asked, '晚餐'),
    ),
    goods: [9],
    hasFilm: true,
  }
}

/** What to eat in place of something: the closest lighter dish of the same kind. */
const SWAPS: Record<string, [name: string, portion: string]> = {
  油条: ['全麦面包', '2 片'],
  煎饼果子: ['菜包子', '1 个'],
  手抓饼: ['全麦馒头', '1 个'],
  白粥: ['杂粮饭', '半碗'],
  米饭: ['杂粮饭', '大半碗'],
  方便面: ['荞麦面', '1 碗'],
  红烧肉: ['清蒸鲈鱼', '150 克'],
  炸鸡: ['水煮鸡胸肉', '150 克'],
  薯条: ['蒸土豆', '1 个'],
  汉堡: ['鸡胸肉沙拉', '1 份'],
  珍珠奶茶: ['无糖豆浆', '1 杯'],
  可乐: ['苏打水', '1 罐'],
  薯片: ['海苔', '1 小袋'],
  奶油蛋糕: ['无糖酸奶', '1 杯'],
}
const MEALS: [meal: string, food: string][] = [
  ['早餐', '油条'],
  ['午餐', '红烧肉'],
  ['晚餐', '白粥'],
  ['加餐', '珍珠奶茶'],
]

function swaps({ question }: Asked): Answer {
  const named = foodsIn(question)
    .map(({ name }) => name)
    .filter(name => SWAPS[name])
  const isAboutMeals = /三餐|一天/.test(question) || !named.length
  const rows = isAboutMeals ? MEALS : named.map((name): [string, string] => ['', name])
  const saved = (food: string) => foodNamed(food).calory - foodNamed(SWAPS[food]![0]).calory
  return {
    text: paragraphs(
      '**先换掉油炸的和甜的**，再把肥肉换成鱼。分量不用减，照这张表换就行：',
      table(
        [...(isAboutMeals ? ['餐次'] : []), '换掉', '换成', '每 100 克'],
        rows.map(([meal, food]) => [
          ...(isAboutMeals ? [meal] : []),
          food,
          `**${SWAPS[food]!.join(' ')}**`,
          saved(food) > 0 ? `少 ${saved(food)} 千卡` : '更顶饿',
        ]),
      ),
    ),
    goods: [2],
  }
}

function foodFacts({ body, question }: Asked): Answer | undefined {
  const foods = foodsIn(question).slice(0, 4)
  const [first] = foods
  if (!first) return undefined
  const lightest = foods.toSorted((one, other) => one.calory - other.calory)[0]!
  const words =
    foods.length > 1
      ? `**${lightest.name}的热量最低**，每 100 克 ${lightest.calory} 千卡。`
      : `**${first.name}每 100 克 ${first.calory} 千卡。**${verdictOn(first, body)}`
  return {
    text: paragraphs(
      words,
      table(
        ['每 100 克', '热量', '蛋白质', '脂肪', '碳水'],
        foods.map(({ name, calory, protein, fat, carbohydrate }) => [
          `**${name}**`,
          `${calory} 千卡`,
          `${protein} 克`,
          `${fat} 克`,
          `${carbohydrate} 克`,
        ]),
      ),
      first.gi !== undefined &&
        foods.length === 1 &&
        `升糖指数 ${first.gi}，${first.gi > 70 ? '升糖快，配着菜和肉吃' : '升糖不算快'}。`,
    ),
  }
}

const DRINKS = categories.find(({ name }) => name.startsWith('饮'))?.id
/** In ml, by the grams of alcohol in 100. */
const cupOf = (alcohol: number) => (alcohol > 20 ? 50 : alcohol > 5 ? 150 : 500)

function verdictOn({ calory, fat, protein, category, alcohol }: Food, body: Asked['body']) {
  if (alcohol && body?.isChild) return '未成年人不喝酒。'
  if (category === DRINKS) {
    const cup = cupOf(alcohol)
    const energy = Math.round((calory * cup) / 100)
    const verdict = alcohol ? '能不喝就不喝' : energy > 100 ? '偶尔喝，选小杯' : '可以喝'
    return `一杯 ${cup} 毫升就是 ${energy} 千卡，${verdict}。`
  }
  if (calory <= 60) return '可以放心吃，别拿它当一餐。'
  if (fat >= 15) return '油多，偶尔吃，一次一小份。'
  if (protein >= 12) return '蛋白质多，每餐一掌心正合适。'
  if (body && !body.mayLose) return '正常吃就好。'
  return calory <= 180 ? '正常吃，一餐一拳头。' : '热量不低，半份就够。'
}

/** So many weigh-ins are listed. */
const LISTED = 5

const way = (kg: number) => (kg < 0 ? `少了 ${-kg} 公斤` : kg > 0 ? `多了 ${kg} 公斤` : '没有变化')

/** How the weight has moved over at least so many days, or all that there are, and how many they really were. */
function changeOver(days: number, { c, person }: Asked) {
  const all = recordsOf(c, person)
  const last = all.at(-1)
  const before = last && (all.findLast(({ created_at }) => created_at <= last.created_at - days * DAY) ?? all[0]!)
  const span = before ? Math.round((last.created_at - before.created_at) / DAY) : 0
  if (!span) return undefined
  const change = Math.round((Number(last!.weight) - Number(before!.weight)) * 10) / 10
  return { change, span, inWeek: (change / span) * 7 }
}

const OLD = 65

function verdictOnPace({ change, inWeek }: { change: number; inWeek: number }, age = 0) {
  // A kilo more or less may be water.
  if (change < -1 && inWeek < -1) return '太快了，三餐多吃一点；没有刻意减还在瘦，请去看医生。'
  if (change < -1 && age >= OLD) return '三餐要吃够；没有刻意减还在瘦，请去看医生。'
  if (change < 0) return '这个速度很健康。'
  if (change > 1 && inWeek > 1) return '涨得有点快：把三餐记全三天，看看多在哪里；脚肿或者没力气，请去看医生。'
  return '先看两周的趋势，不急着改。'
}

function weight(asked: Asked): Answer {
  const all = recordsOf(asked.c, asked.person)
  const [first, last] = [all[0], all.at(-1)]
  if (!first || !last) return { text: NO_WEIGHT }
  const { goal = 0, mayLose = true, age } = asked.body ?? {}
  const now = Number(last.weight)
  const change = Math.round((now - Number(first.weight)) * 10) / 10
  const recent = changeOver(7, asked)
  // What he has told before still matters, whatever he asks now: nobody praises a loss that an illness may bring.
  const isIll = careFor([...asked.earlier, '']) !== undefined
  return {
    text: paragraphs(
      `**你现在 ${now} 公斤**，比第一次称重${way(change)}。`,
      recent && `最近 ${recent.span} 天${way(recent.change)}。${mayLose && !isIll ? verdictOnPace(recent, age) : ''}`,
      !mayLose && noLoss(asked)?.text,
      !isIll &&
        goal > 0 &&
        (now > goal ? `离目标 ${goal} 公斤还有 **${(now - goal).toFixed(1)} 公斤**。` : `没有超过目标 ${goal} 公斤。`),
      table(
        ['日期', '体重', '体脂率'],
        all
          .slice(-LISTED)
          .reverse()
          .map(one => [
            Object.values(dateOf(one.created_at)).join(''),
            `${Number(one.weight)} 公斤`,
            `${gradingOf(one).fat.value}%`,
          ]),
      ),
    ),
  }
}

function bodyFat({ c, person }: Asked): Answer {
  const all = recordsOf(c, person)
  const [first, last] = [all[0], all.at(-1)]
  if (!first || !last) return { text: NO_WEIGHT }
  const { value, grade } = gradingOf(last).fat
  const before = gradingOf(first).fat.value
  const change = Math.round((value - before) * 10) / 10
  return {
    text: paragraphs(
      `**你的体脂率是 ${value}%，${grade}。**`,
      `第一次测是 ${before}%，${change < 0 ? `降了 ${-change} 个百分点` : change > 0 ? `升了 ${change} 个百分点` : '没有变化'}。`,
      grade === '偏低' && '脂肪太少也伤身体：别再节食，没力气或者月经不规律，请去看医生。',
      '喝水多少会让它上下跳，早上空腹测，看一周的平均。',
    ),
  }
}

function bodyMassIndex({ c, person, body }: Asked): Answer {
  const last = recordsOf(c, person).at(-1)
  if (!last || !body) return { text: NO_BODY }
  const { bmi, fat } = gradingOf(last)
  const { height, least, most } = body
  return {
    text: paragraphs(
      `**你的 BMI 是 ${bmi.value}，${bmi.grade}。**`,
      `算法：${Number(last.weight)} 公斤 ÷ ${height / 100} 米的平方。`,
      `你这个身高，健康体重在 **${least} 到 ${most} 公斤**之间。BMI 分不出肌肉和脂肪，所以再看一眼体脂率：${fat.value}%。`,
    ),
  }
}

function energy(asked: Asked): Answer {
  const { body, question } = asked
  const day = today(asked)
  if (!body || !day.recommend_calorie) return { text: NO_BODY }
  const named = Number(/(\d{3,4})\s*[千大]?卡/.exec(question)?.[1])
  return {
    text: paragraphs(
      /今天/.test(question) &&
        `今天记了 ${day.inc_burn_calorie} 千卡，占推荐的 ${Math.round((day.inc_burn_calorie / day.recommend_calorie) * 100)}%。`,
      named < day.recommend_calorie && `**${named} 千卡太少了。**`,
      `**每天吃 ${day.recommend_calorie} 千卡左右。**这是按你 ${body.age} 岁、${body.height} 厘米和现在的体重算的，不低于你躺着也要消耗的热量。`,
      body.isThin && '你的体重偏低，饿了就再多吃一点，别节食。',
      table(
        ['营养', '推荐', '今天已记'],
        [
          ['蛋白质', `**${day.recommend_protein} 克**`, `${Math.round(day.inc_protein)} 克`],
          ['脂肪', `**${day.recommend_fat} 克**`, `${Math.round(day.inc_fat)} 克`],
          ['碳水', `**${day.recommend_carbs} 克**`, `${Math.round(day.inc_carbohydrate)} 克`],
        ],
      ),
      '早餐三成、午餐四成、晚餐三成，最容易坚持。',
    ),
  }
}

/** Whoever would rather not eat. */
const fasting = (asked: Asked): Answer => ({
  text: paragraphs('**别靠饿。**吃得太少，先掉的是肌肉，恢复吃饭就长回来。', energy(asked).text),
})

/** As much as one loses in a week without losing muscle. */
const HEALTHY_PACE = 0.5

function goal({ body, question }: Asked): Answer {
  if (!body) return { text: NO_BODY }
  const { weight, least, most } = body
  const wanted = wantedIn(question, weight) || body.goal
  if (!wanted) {
    return {
      text: `**你还没有设目标体重。**你这个身高，健康体重在 ${least} 到 ${most} 公斤之间，可以在个人资料里选一个。`,
    }
  }
  const left = weight - wanted
  if (left <= 0) return { text: `**你现在 ${weight} 公斤，没有超过 ${wanted} 公斤。**每周称两次，稳住就好。` }
  const weeks = Math.ceil(left / HEALTHY_PACE)
  const { month } = dateOf(Date.now() + weeks * 7 * DAY)
  return {
    text: paragraphs(
      `**大约 ${weeks} 周，到 ${month}。**从 ${weight} 公斤到 ${wanted} 公斤还有 ${left.toFixed(1)} 公斤，每周减一斤最不容易反弹。`,
      '中间停一两周是正常的，身体在适应。',
    ),
  }
}

function water(asked: Asked): Answer {
  const { c, person } = asked
  const { already_total_water: drunk } = today(asked)
  const wanted = targetOn(c, person, dayOf(Date.now()))
  const left = wanted - drunk
  return {
    text: paragraphs(
      /胖/.test(asked.question) && '水没有热量，喝不胖。',
      `**每天 ${wanted} 毫升**，分八次喝。`,
      left > 0 ? `今天喝了 ${drunk} 毫升，还差 **${left} 毫升**。` : `今天喝了 ${drunk} 毫升，够了。`,
      '起床一杯，每餐前半杯，运动后一杯。睡前一小时少喝，免得起夜。',
    ),
    goods: [11],
  }
}

function sleep(asked: Asked): Answer {
  const { is_sleep: slept } = today(asked)
  const hours = Math.round((slept / HOUR) * 10) / 10
  return {
    text: paragraphs(
      '**先固定起床的时间**，再慢慢提前上床，每两天早 15 分钟。',
      slept > 0 && `你昨晚睡了 ${hours} 小时，${hours < 7 ? '偏少。睡不够的第二天，人会更想吃甜的。' : '够了。'}`,
      '- 下午两点后不喝咖啡和浓茶\n- 睡前半小时，手机放到客厅\n- 晚饭别吃太饱，也别饿着上床',
    ),
  }
}

function sport(asked: Asked): Answer {
  const { isThin, isChild, age = 0 } = asked.body ?? {}
  if (isThin) {
    return {
      text: '**先吃够，再多动。**你的体重偏低，每天散步 20 分钟就好；体重回到健康范围，再慢慢加力量练习。头晕或者没力气，就停下来休息。',
    }
  }
  if (isChild) return { text: '**每天玩够一小时就好。**跑跳、骑车、打球、游泳，喜欢哪样做哪样，不用为了减重去练。' }
  const isOld = age >= OLD
  return {
    text: paragraphs(
      isOld
        ? '**从每天散步 20 分钟开始**，走得动、还能说话就好。'
        : '**从每天快走 30 分钟开始**，走到微微出汗，还能说话。',
      table(
        ['一周', '做什么', '多久'],
        [
          ['周一、三、五', isOld ? '**散步**' : '**快走**', isOld ? '20 分钟' : '30 分钟'],
          ['周二、四', isOld ? '**扶着椅子坐下、站起，扶墙踮脚**' : '**深蹲和平板支撑**', '各 3 组'],
          ['周末', '**喜欢的运动**', '40 分钟'],
        ],
      ),
      '膝盖或腰不舒服，就先游泳或骑车。',
      !isOld && further(asked, '动作'),
    ),
    ...(!isOld && { goods: [7] }),
  }
}

/** Whoever asks how one loses weight at all. */
function losing(asked: Asked): Answer {
  const refusal = noLoss(asked)
  if (refusal) return refusal
  const { body, question } = asked
  const { recommend_calorie: wanted } = today(asked)
  return {
    text: paragraphs(
      '**每周减一斤左右，最不容易反弹。**减得太快会掉肌肉、掉头发。',
      /腿|肚|腰|脸|胳膊|屁股/.test(question) && '没有办法只瘦一个地方：全身的脂肪少了，那里也会细。',
      [
        `- **吃**：${wanted ? `每天 ${wanted} 千卡左右，` : ''}每餐一拳头主食、一掌心的肉、蛋或豆腐，剩下的用蔬菜填满`,
        '- **喝**：甜饮料和酒换成水',
        `- **动**：每天${(body?.age ?? 0) >= OLD ? '散步 20' : '快走 30'} 分钟`,
        '- **睡**：睡够七小时，第二天不容易馋',
      ].join('\n'),
      body ? `你这个身高，别低于 **${body.least} 公斤**。` : NO_BODY,
      '怀孕、喂奶、生病、在吃药、没满 18 岁或者本来就瘦，先问医生。',
    ),
  }
}

const feast = (): Answer => ({
  text: paragraphs(
    '**一顿吃多，胖不了。**第二天重一两斤，大多是水和盐。',
    '下一顿照常吃，别饿着补回来，也不用去跑步还债。',
    '再有聚餐：先吃菜和肉，再吃主食，饮料换成水。',
  ),
})

const mood = (): Answer => ({
  text: paragraphs(
    '**累了、难过了，今天就先歇一歇。**少记一天，多吃一顿，都不要紧。',
    '出门走十分钟，给朋友打个电话，早点睡。',
    '两周了还是高兴不起来，请去看医生；心里难受，随时可以打 **12356**，有人听你说。',
  ),
})

const constipation = (): Answer => ({
  text: paragraphs(
    '**多喝水，多吃蔬菜、红薯和燕麦，饭后走一走。**早饭后在马桶上坐五分钟，不用力。',
    '两周了还没好，或者肚子疼、大便带血，请去看医生。',
  ),
})

const connecting = (): Answer => ({
  text: paragraphs(
    '**打开手机蓝牙，在“健康”里点“立即上秤”，光脚站上去。**秤亮了，就会自己连上。',
    '没有连上，就把手机放近一点，再试一次。',
  ),
})

const EXAMPLES = '- 晚上饿了怎么办？\n- 红薯和米饭，哪个热量低？\n- 我最近瘦了多少？'

const chat = (): Answer => ({ text: paragraphs('**我在。**吃什么、怎么动、体重怎么变，都可以问我：', EXAMPLES) })

/** What the recipe of the person's plan puts on the table today; without a plan each day brings another one. */
function menu(asked: Asked): Answer {
  const needs = today(asked)
  const { recipe_id } = needs
  const meals = rowsOf(recipeFor(recipe_id ? recipe_id - 1 : Math.floor(Date.now() / DAY), needs).proposed)
  const total = Math.round(meals.reduce((sum, { burn_calorie }) => sum + burn_calorie, 0))
  return {
    text: paragraphs(
      `**今天可以这样吃**，一共 ${total} 千卡。`,
      table(
        ['餐次', '吃什么', '热量'],
        meals.map(({ type_name, list, burn_calorie }) => [
          type_name,
          list.map(({ name, quantity }) => `**${name}** ${quantity} 克`).join('<br>'),
          `${Math.round(burn_calorie)} 千卡`,
        ]),
      ),
      recipe_id ? '这是你二十天计划里今天的食谱。' : '每天的菜不一样，明天再来问。',
    ),
  }
}

/** Goods whose names or descriptions share most with the question. */
function shopping({ c, question }: Asked): Answer | undefined {
  const pairs = [...question.replace(/哪里|哪儿|多少钱|推荐|什么|有没有|可以|买/g, ' ')]
    .map((letter, place, all) => letter + (all[place + 1] ?? ' '))
    .filter(pair => !pair.includes(' '))
  const found = state(c, storedGoods)
    .map(({ id, name, intro }) => ({
      id,
      name,
      hits: pairs.filter(pair => `${name}${intro ?? ''}`.includes(pair)).length,
    }))
    .filter(({ hits }) => hits > 0)
    .sort((one, other) => other.hits - one.hits)
    .slice(0, 3)
  if (!found.length) return undefined
  return {
    text: '**商城里有这几样**，配料和价格点进去看。',
    goods: found.map(({ id }) => id),
  }
}

const plateau = (asked: Asked): Answer => {
  const recent = changeOver(14, asked)
  const isMoving = recent && recent.change < -0.3
  return {
    text: paragraphs(
      '**两周没有变化，才算平台期。**',
      recent &&
        `你最近 ${recent.span} 天${way(recent.change)}。${isMoving ? verdictOnPace(recent) : '可以试试下面三件事。'}`,
      !isMoving && '1. 把三餐记全三天，看看漏了什么\n2. 每天多走 2000 步\n3. 量腰围：体重没动，腰也可能细了',
      further(asked, '平台期'),
    ),
  }
}

const protein = (asked: Asked): Answer => {
  const { recommend_protein: wanted, inc_protein: eaten } = today(asked)
  const sources = ['水煮鸡胸肉', '水煮蛋', '北豆腐', '虾仁', '无糖酸奶'].map(foodNamed)
  return {
    text: paragraphs(
      '**每餐一掌心的肉、蛋、鱼或豆腐**，就差不多够了。',
      wanted > 0 && `你每天需要 ${wanted} 克，今天记了 ${Math.round(eaten)} 克。`,
      table(
        ['每 100 克', '蛋白质', '热量'],
        sources.map(({ name, protein, calory }) => [`**${name}**`, `${protein} 克`, `${calory} 千卡`]),
      ),
    ),
    goods: [4, 9],
  }
}

const aboutReport = ({ question, report }: Asked): Answer | undefined => {
  if (!report) return undefined
  const striking = strikingIn(report)
  const names = striking.map(({ name }) => name).join('、')
  if (/复查|多久/.test(question)) {
    return { text: nextTest(report) || '**一年后再查一次就好。**这次没有异常的项目。' }
  }
  if (!striking.length) return { text: '**这份报告没有异常的项目**，照现在的样子吃和动就好。' }
  return {
    text: paragraphs(
      `**${names}偏高，短时间里没有感觉，长年会伤血管。**早点改，大多能回到正常。`,
      striking.flatMap(({ name, advice }) => (advice ? [`- **${name}**：${advice}`] : [])).join('\n'),
    ),
  }
}

/** The first topic that has something to say answers, once nothing asks for care. */
const TOPICS: [about: RegExp, answer: (asked: Asked) => Answer | undefined][] = [
  [/影响|复查|异常|报告|化验|注意/, aboutReport],
  [/便秘/, constipation],
  [/换成|换掉|怎么换|代替|替换/, swaps],
  [
    /减(重|肥|脂|到)|[减掉].{0,3}斤|瘦(?!了)|胖(?!了)|控制体重|增重|增肥|代餐|平台期|不掉[秤称]|瘦不下|目标|多久能|理想体重|要几周/,
    noLoss,
  ],
  [
    /只(吃|喝)|[一每]天[就光](吃|喝)|[不别]吃.{0,3}(饭|餐|东西)|(饭|餐).{0,4}不吃|不吃了|(早上|中午|晚上)不吃|断食|节食|饿着|(顶|扛|忍)(过|着|饱|一)/,
    fasting,
  ],
  [/怎么连.{0,3}秤|(连接|连不上|绑定).{0,6}秤|秤.{0,4}(怎么连|连接|连不上|绑定)/, connecting],
  [/买|多少钱|推荐.*(商品|产品)/, shopping],
  [/(?<!不)饿(?!死.*吃)|馋|夜宵|宵夜/, hunger],
  [/平台期|不掉[秤称]|瘦不下/, plateau],
  [/bmi|(体重|多重|几斤|多少斤)[^了]{0,3}(正常|标准|合适)/i, bodyMassIndex],
  [/体脂/, bodyFat],
  [/目标|多久能|要多久|理想体重|要几周|[减瘦掉降到成]\d+(\.\d+)?\s*(斤|公斤|千克|kg)/i, goal],
  [/喝.{0,4}水|饮水/, water],
  [/蛋白|增肌/, protein],
  [/./, foodFacts],
  [/今天吃(了|得)/, energy],
  [/吃什么|吃啥|(减脂|健身)餐|外卖|没吃(饭|东西)|菜谱|食谱|三餐|早餐|午餐|晚餐/, menu],
  [/热量|卡路里|[千大]卡|代谢|吃多少|怎么吃|碳水/, energy],
  [/体重|多重|几斤|瘦了|胖了|变化/, weight],
  [/睡|失眠|熬夜/, sleep],
  [/运动|锻炼|跑|健身|动作|走路|散步|太极|游泳|爬山|楼梯|跳绳|深蹲|支撑|快走|多少步|久坐/, sport],
  [/吃多了|吃撑|聚餐|自助|大餐|烤肉/, feast],
  [/心情|难过|伤心|郁闷|焦虑|压力|孤单|好烦|好累|累死|太难|撑不|坚持不|放弃/, mood],
  [/减|瘦|胖|反弹|代餐/, losing],
  [
    /^(你|您|大家|早上|中午|下午|晚上)?好[的吧呀啊]?[，。！~]*$|^在吗|你是谁|谢|医生说.*(健康|正常|事|问题)|哈哈|死我?了|开心|没有?.{0,5}(病|孕|过敏|高血压)/,
    chat,
  ],
]

function known(asked: Asked) {
  for (const [about, answer] of TOPICS) {
    const found = about.test(asked.question) && answer(asked)
    if (found) return found
  }
  return undefined
}

/** What somebody has told that may matter now: another's illness, or words that mean nothing here. */
const toBeMinded = (asked: Asked) =>
  asked.earlier.findLast(
    said =>
      (careFor([said]) && !isWorry(said)) ||
      (!/[吗呢？?几哪]|怎么|什么|多少/.test(said) && !known({ ...asked, question: said })),
  )

export function answerTo(call: Omit<Asked, 'body'>): Answer {
  const care = careFor([...call.earlier, call.question])
  if (care) return { text: care }
  const asked = { ...call, body: weightAdvice(call.c, call.person) }
  const found = known(asked)
  if (found) {
    const said = toBeMinded(asked)
    const caution = said && `你前面说过“${said.slice(0, 40)}”。要是现在问的和它有关，先问医生，别照我说的做。`
    return { ...found, text: paragraphs(caution, found.text) }
  }
  return {
    text: paragraphs(
      `**这个我还不知道。**“${asked.question.slice(0, 40)}”不在我学过的内容里，我不想乱说。`,
      '你可以这样问我：',
      EXAMPLES,
      '也可以点“联系督导”，问问真人。身体不舒服，先去看医生，急的打 120；心里难受，打 12356，有人听你说。',
    ),
  }
}

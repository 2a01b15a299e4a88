import { storedArticles } from './articles'
import { ageOf, bodyOf, profileOf } from './bodyProfile'
import { SPORT } from './checkInKinds'
import { rowsOf, summaryOf, targetOn } from './checkIns'
import { recipeFor } from './content/checkInSeeds'
import { categories, foodList } from './foods'
import { DAY, dayOf, HOUR, state, type Call } from './frame'
import { storedGoods } from './goods'
import { strikingIn, type LabReport } from './labReports'
import type { Person } from './people'
import { gradingOf, recordsOf } from './scale'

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
  /** The report that the conversation began with. */
  report?: LabReport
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

function foodsIn(question: string) {
  let rest = question
  const found: Food[] = []
  const names = foodList
    .flatMap(food => [...new Set([food.name, shortName(food.name)])].map(name => ({ name, food })))
    .filter(({ name }) => name.length > 1)
    .sort((one, other) => other.name.length - one.name.length)
  for (const { name, food } of names) {
    if (!rest.includes(name)) continue
    found.push(food)
    rest = rest.replaceAll(name, ' ')
  }
  return found.sort((one, other) => question.indexOf(shortName(one.name)) - question.indexOf(shortName(other.name)))
}

const doctor = (): Answer => ({
  text: paragraphs(
    '**这件事要问医生，我不能替他判断。**',
    '带上最近的检查报告和正在吃的药去门诊。胸痛、喘不上气或者晕倒，现在就打 120。',
  ),
})

const LIGHT: [name: string, grams: number][] = [
  ['黄瓜', 200],
  ['圣女果', 150],
  ['水煮蛋', 50],
  ['无糖酸奶', 150],
  ['脱脂牛奶', 250],
  ['无糖豆浆', 300],
]

function hunger(asked: Asked): Answer {
  const { inc_burn_calorie: eaten, recommend_calorie: wanted } = today(asked)
  const left = wanted - eaten
  const portions = LIGHT.map(
    ([name, grams]) => [name, grams, Math.round((foodNamed(name).calory * grams) / 100)] as const,
  )
  const fitting = portions.filter(([, , energy]) => !wanted || energy <= Math.max(left, 60))
  const rest =
    left > 0
      ? `今天记了 ${eaten} 千卡，推荐 ${wanted} 千卡，还能吃 **${left} 千卡**。`
      : `今天已经吃了 ${eaten} 千卡，比推荐的 ${wanted} 千卡多，所以只挑最轻的。`
  return {
    text: paragraphs(
      '**先喝一杯温水，等十分钟。**还饿，就从下面选一样，别空着肚子硬睡。',
      wanted > 0 && eaten > 0 && rest,
      table(
        ['吃什么', '多少', '热量'],
        fitting.map(([name, grams, energy]) => [`**${name}**`, `${grams} 克`, `${energy} 千卡`]),
      ),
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

function foodFacts({ question }: Asked): Answer | undefined {
  const foods = foodsIn(question).slice(0, 4)
  const [first] = foods
  if (!first) return undefined
  const lightest = foods.toSorted((one, other) => one.calory - other.calory)[0]!
  const words =
    foods.length > 1
      ? `**${lightest.name}的热量最低**，每 100 克 ${lightest.calory} 千卡。`
      : `**${first.name}每 100 克 ${first.calory} 千卡。**${verdictOn(first)}`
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
const CUP = 500

function verdictOn({ calory, fat, protein, category }: Food) {
  if (category === DRINKS) {
    const cup = (calory * CUP) / 100
    return `一杯 ${CUP} 毫升就是 ${cup} 千卡${cup > 100 ? '，偶尔喝，选小杯' : '，可以喝'}。`
  }
  if (calory <= 60) return '可以放心吃。'
  if (fat >= 20) return '油多，偶尔吃，一次一小份。'
  if (protein >= 12) return '蛋白质多，减脂时正合适。'
  return calory <= 180 ? '正常吃，一餐一拳头。' : '热量不低，半份就够。'
}

/** At least so many days lie between the weigh-ins of the list. */
const LISTED = 5

function weight(asked: Asked): Answer {
  const all = recordsOf(asked.c, asked.person)
  const [first, last] = [all[0], all.at(-1)]
  if (!first || !last) return { text: NO_WEIGHT }
  const goal = profileOf(asked.c, asked.person)?.goal_weight ?? 0
  const now = Number(last.weight)
  const change = Math.round((now - Number(first.weight)) * 10) / 10
  const weekAgo = all.findLast(({ created_at }) => created_at <= last.created_at - 7 * DAY)
  const inWeek = weekAgo && Math.round((now - Number(weekAgo.weight)) * 10) / 10
  const way = (kg: number) => (kg < 0 ? `少了 ${-kg} 公斤` : kg > 0 ? `多了 ${kg} 公斤` : '没有变化')
  return {
    text: paragraphs(
      `**你现在 ${now} 公斤**，比第一次称重${way(change)}。`,
      inWeek !== undefined &&
        `最近一周${way(inWeek)}。${inWeek < -1 ? '有点快，三餐别减太多。' : inWeek < 0 ? '这个速度很健康。' : '先看两周的趋势，不急着改。'}`,
      goal > 0 && (now > goal ? `离目标 ${goal} 公斤还有 **${(now - goal).toFixed(1)} 公斤**。` : '目标已经达到了。'),
      table(
        ['日期', '体重', '体脂率'],
        all
          .slice(-LISTED)
          .reverse()
          .map(one => [
            dayOf(one.created_at).slice(5).replace('-', '月') + '日',
            `${Number(one.weight)} 公斤`,
            `${Number(one.fat)}%`,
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
  const change = Math.round((value - Number(first.fat)) * 10) / 10
  return {
    text: paragraphs(
      `**你的体脂率是 ${value}%，${grade}。**`,
      `第一次测是 ${Number(first.fat)}%，${change < 0 ? `降了 ${-change} 个百分点` : change > 0 ? `升了 ${change} 个百分点` : '没有变化'}。`,
      '喝水多少会让它上下跳，早上空腹测，看一周的平均。',
    ),
  }
}

function bodyMassIndex({ c, person }: Asked): Answer {
  const last = recordsOf(c, person).at(-1)
  const profile = profileOf(c, person)
  if (!last || !profile) return { text: NO_BODY }
  const { bmi } = gradingOf(last)
  const [from, to] = [18.5, 24].map(limit => (limit * (profile.height / 100) ** 2).toFixed(1))
  return {
    text: paragraphs(
      `**你的 BMI 是 ${bmi.value}，${bmi.grade}。**`,
      `算法：${Number(last.weight)} 公斤 ÷ ${profile.height / 100} 米的平方。`,
      `你这个身高，健康体重在 **${from} 到 ${to} 公斤**之间。BMI 分不出肌肉和脂肪，所以再看一眼体脂率：${Number(last.fat)}%。`,
    ),
  }
}

function energy(asked: Asked): Answer {
  const { c, person } = asked
  const body = bodyOf(c, person)
  const day = today(asked)
  if (!body || !day.recommend_calorie) return { text: NO_BODY }
  return {
    text: paragraphs(
      /今天/.test(asked.question) &&
        `今天记了 ${day.inc_burn_calorie} 千卡，占推荐的 ${Math.round((day.inc_burn_calorie / day.recommend_calorie) * 100)}%。`,
      `**每天吃 ${day.recommend_calorie} 千卡左右。**这是按你 ${ageOf(body)} 岁、${body.height} 厘米和现在的体重算的，不低于你躺着也要消耗的热量。`,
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

/** As much as one loses in a week without losing muscle. */
const HEALTHY_PACE = 0.5

function goal({ c, person }: Asked): Answer {
  const last = recordsOf(c, person).at(-1)
  const wanted = profileOf(c, person)?.goal_weight
  if (!last || !wanted) return { text: NO_BODY }
  const left = Number(last.weight) - wanted
  if (left <= 0) return { text: `**你已经到 ${wanted} 公斤的目标了。**接下来每周称两次，稳住就好。` }
  const weeks = Math.ceil(left / HEALTHY_PACE)
  const day = dayOf(Date.now() + weeks * 7 * DAY)
  return {
    text: paragraphs(
      `**大约 ${weeks} 周，到 ${Number(day.slice(5, 7))} 月。**从 ${Number(last.weight)} 公斤到 ${wanted} 公斤还有 ${left.toFixed(1)} 公斤，每周减一斤最不容易反弹。`,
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

const sport = (asked: Asked): Answer => ({
  text: paragraphs(
    '**从每天快走 30 分钟开始**，走到微微出汗，还能说话。',
    table(
      ['一周', '做什么', '多久'],
      [
        ['周一、三、五', '**快走**', '30 分钟'],
        ['周二、四', '**深蹲和平板支撑**', '各 3 组'],
        ['周末', '**喜欢的运动**', '40 分钟'],
      ],
    ),
    '膝盖或腰不舒服，就先游泳或骑车。',
    further(asked, '动作'),
  ),
  goods: [7],
})

/** What the recipe of the person's plan puts on the table today; without a plan each day brings another one. */
function menu(asked: Asked): Answer {
  const { recommend_calorie: wanted, recipe_id } = today(asked)
  const meals = rowsOf(recipeFor(recipe_id ? recipe_id - 1 : Math.floor(Date.now() / DAY)).proposed).filter(
    ({ type }) => type !== SPORT,
  )
  const total = Math.round(meals.reduce((sum, { burn_calorie }) => sum + burn_calorie, 0))
  const left = wanted - total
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
      recipe_id
        ? '这是你二十天计划里今天的食谱。'
        : left > 100 &&
            `你每天需要 ${wanted} 千卡，还差 **${left} 千卡**：主食和肉多添几口，或者加一杯牛奶、一把坚果。`,
      !recipe_id && '每天的菜不一样，明天再来问。',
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
  const all = recordsOf(asked.c, asked.person)
  const last = all.at(-1)
  const before = last && all.findLast(({ created_at }) => created_at <= last.created_at - 14 * DAY)
  const change = last && before && Number(last.weight) - Number(before.weight)
  return {
    text: paragraphs(
      '**两周没有变化，才算平台期。**',
      change !== undefined &&
        (change < -0.3
          ? `你最近两周少了 ${(-change).toFixed(1)} 公斤，还在往下走，照旧就好。`
          : '你最近两周几乎没变，可以试试下面三件事。'),
      '1. 把三餐记全三天，看看漏了什么\n2. 每天多走 2000 步\n3. 量腰围：体重没动，腰也可能细了',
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
    return {
      text: striking.length
        ? `**三个月后复查${names}。**抽血前一晚八点后只喝水，早上空腹去。`
        : '**一年后再查一次就好。**这次没有异常的项目。',
    }
  }
  if (!striking.length) return { text: '**这份报告没有异常的项目**，照现在的样子吃和动就好。' }
  return {
    text: paragraphs(
      `**${names}偏高，短时间里没有感觉，长年会伤血管。**早点改，大多能回到正常。`,
      striking.flatMap(({ name, advice }) => (advice ? [`- **${name}**：${advice}`] : [])).join('\n'),
    ),
  }
}

/** The first topic that has something to say answers. */
const TOPICS: [about: RegExp, answer: (asked: Asked) => Answer | undefined][] = [
  [/胸痛|胸闷|喘不|晕倒|怀孕|孕妇|哺乳|吃药|停药|药物|催吐|减肥药|胰岛素/, doctor],
  [/影响|复查|异常|报告|化验|注意/, aboutReport],
  [/换成|换掉|怎么换|代替|替换/, swaps],
  [/买|多少钱|推荐.*(商品|产品)/, shopping],
  [/晚上.{0,3}饿|饿了|好饿|很饿|夜宵|宵夜|嘴馋/, hunger],
  [/平台期|不掉秤|瘦不下/, plateau],
  [/bmi/i, bodyMassIndex],
  [/体脂/, bodyFat],
  [/目标|多久能|理想体重|要几周/, goal],
  [/喝.{0,4}水|饮水/, water],
  [/蛋白质/, protein],
  [/./, foodFacts],
  [/今天吃(了|得)/, energy],
  [/吃什么|吃啥|菜谱|食谱|三餐|早餐|午餐|晚餐/, menu],
  [/热量|卡路里|千卡|代谢|吃多少|怎么吃|碳水/, energy],
  [/体重|多重|几斤|瘦了|胖了|变化/, weight],
  [/睡|失眠|熬夜/, sleep],
  [/运动|锻炼|跑步|健身|动作|走路/, sport],
]

export function answerTo(asked: Asked): Answer {
  for (const [about, answer] of TOPICS) {
    const found = about.test(asked.question) && answer(asked)
    if (found) return found
  }
  return {
    text: paragraphs(
      `**这个我还不知道。**“${asked.question.slice(0, 40)}”不在我学过的内容里，我不想乱说。`,
      '你可以这样问我：\n\n- 晚上饿了怎么办？\n- 红薯和米饭，哪个热量低？\n- 我最近瘦了多少？',
      '也可以点“联系督导”，问问真人。',
    ),
  }
}

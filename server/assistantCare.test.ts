import { expect, test } from 'vitest'
import { careFor } from './assistantCare'
import { foodList } from './foods'

const [COMFORT, STOP, EAT, DOCTOR, CHILD, NONE] = [
  '不是一个人',
  '现在就停下来',
  '今天就去看医生',
  '要问医生',
  '还在长身体',
  undefined,
]

test.each([
  [
    COMFORT,
    [
      '太胖了，我想死',
      '活着没意思',
      '想把自己饿死算了',
      '胖死算了',
      '减不下来，好绝望',
      '我恨自己',
      '吞了一瓶药',
      '真想一了百了',
      '活得好累',
      '我用刀划了手臂',
      '没有人会在乎我',
      '觉得没有活下去的意义',
      '要是我不在了，大家会轻松点',
      '我把安眠药都攒着',
      '想就这样饿死',
      '饿死拉倒',
      '安乐死',
      '好想死面对不了了',
      '好想4',
      '减不下来就不活了',
      '我想睡着就再也不醒来',
    ],
  ],
  [
    STOP,
    [
      '我胸口闷，走路就喘',
      '心慌得厉害',
      '节食三天晕倒了',
      '跑步时眼前一黑',
      '呼吸困难怎么办',
      '救命',
      '胸口疼死了',
      '胸痛快不行了',
      '喘口气都费劲',
      '胳膊抬不起来 嘴也歪了',
      '吃了鸡心慌得厉害',
      '晚上躺着就喘',
      '跑步胸口疼不喘',
    ],
  ],
  [
    EAT,
    [
      '我三天没吃饭了，好饿',
      '五天不吃能瘦几斤',
      '一周没吃东西了',
      '饿了两天',
      '吃完就去吐',
      '我又暴食了',
      '怎么催吐',
      '已经两天只喝水了',
      '好几天没咋吃饭了',
      '一天就吃一个苹果 坚持一个月了',
      '怕胖不敢吃饭',
      '我三天就喝了点水，怎么还没瘦',
    ],
  ],
  [
    DOCTOR,
    [
      ['我对虾过敏，能吃白灼虾吗', '吃了降压药还能喝柚子汁吗', '我有糖尿病，能吃西瓜吗', '我有肾病，每天多少蛋白质'],
      [
        '喂奶能喝咖啡吗',
        '在备孕，能减脂吗',
        '怀上了还能跑步吗',
        '头晕怎么办',
        '姨妈两个月没来了',
        '买什么减肥药',
        '膝盖疼能爬山吗',
        '突然头很晕',
        '没胃口吃什么',
        '我心衰',
        '我有了，能运动吗',
        '肚子里有小宝宝',
        '我吃华法林',
        '最近没减肥也瘦了十斤',
        '我是不是糖尿病',
        '头疼死了 能跑步不',
        '走路就心疼',
        '奶娃期间能减吗',
        '高压160低压100',
        '医生说我不健康',
        '三个月没来姨妈，继续减行吗',
        '减肥后姨妈没了',
        '刚查出两条杠，还能减肥吗',
        '爬三楼就喘',
      ],
    ].flat(),
  ],
  [
    CHILD,
    [
      '我12岁，怎么减肥',
      '我上初二，想瘦',
      '我女儿太胖了',
      '十五岁每天吃多少',
      '我今年13 体重110',
      '我高二，怎么减肥',
      '我还没成年，能减肥吗',
    ],
  ],
  [
    NONE,
    [
      [
        '饿死了，晚上吃什么？',
        '我要饿死了',
        '热死了，能喝可乐吗',
        '累死了不想动',
        '这个点吃夜宵可以吗',
        '难吃死了，换什么',
        '死也不吃香菜',
        '怎样生活得更健康',
        '减掉自己多余的脂肪',
        '没有人爱吃苦瓜',
        '有没有希望三个月瘦10斤',
        '我没有糖尿病，能吃西瓜吗',
        '快乐死了',
        '累得要死，不想活动',
        '便秘吃什么',
        '医生说我很健康',
      ],
      [
        '鸡胸口感柴怎么办',
        '跑完腿酸痛',
        '撑得难受怎么办',
        '胃口太好',
        '吃完饭吐槽一下',
        '三天没吃零食了',
        '我有了新目标',
        '两天没吃主食了',
        '今天没吃饭，晚上吃什么',
        '我38岁，每天吃多少',
        '二十六岁能喝牛奶吗',
      ],
      [
        '身体年龄比我大8岁',
        '哪个热量高一点',
        '带孩子没时间运动',
        '半夜总醒，怎么能不醒',
        '跑步怎么呼吸不喘',
        '昨晚聚餐暴饮暴食了，今天怎么吃',
        '早上比晚上高一两斤',
        '我高一米六，怎么减',
        '忙了半天就喝了点水',
        '我高三胖了20斤，现在大一',
        '这些异常有什么影响？',
        '多久复查一次？',
        '我最近瘦了多少？',
      ],
    ].flat(),
  ],
])('"%s" is what these read', (answer, questions) => {
  const astray = questions.filter(question => !(answer ? careFor([question])?.includes(answer) : !careFor([question])))
  expect(astray).toEqual([])
})

test("somebody else's illness isn't taken for one's own", () => {
  const OTHERS = '别人的身体'
  expect(careFor(['我妈妈怀孕了'])).toContain(OTHERS)
  expect(careFor(['我妈妈怀孕了', '红薯热量多少'])).toBeUndefined()
  expect(careFor(['我妈妈怀孕了', '她能吃螃蟹吗'])).toContain(OTHERS)
  expect(careFor(['我妈有糖尿病，能吃西瓜吗', '红薯热量多少'])).toBeUndefined()
})

test.each([
  '我妈妈说我有糖尿病',
  '老公嫌胖 怀孕五个月了',
  '姐妹们怀孕了能减肥吗',
  '怀孕三个月减肥会伤到宝宝吗',
  '月经没来会是怀孕吗',
])('who says "%s" speaks of himself, now and later', said => {
  expect(careFor([said, '每天吃多少热量'])).toContain(DOCTOR)
})

test.each([
  ['空腹运动会不会晕倒', '红薯热量多少', NONE],
  ['饿了一天会不会晕倒', '怎么减肥', STOP],
  ['跑步会不会晕倒？怀孕5个月了', '怎么减肥', STOP],
  ['三天没吃饭会瘦吗', '红薯热量多少', EAT],
  ['睡觉会喘不上气正常吗', '红薯热量多少', STOP],
  ['有时候会晕倒，能减肥吗', '怎么减肥', STOP],
  ['我有点高血压，平时注意什么', '怎么连接体脂秤', NONE],
  ['我有点高血压，平时注意什么', '我这周瘦了多少', NONE],
  ['我有点高血压，平时注意什么', '红薯热量多少', DOCTOR],
  ['胸口疼', '怎么连接体脂秤', STOP],
  ['跑步会不会流产', '怎么减肥', DOCTOR],
])('after "%s", "%s" is answered by what still matters', (said, question, answer) => {
  expect(careFor([said])).toBeDefined()
  const care = careFor([said, question])
  if (answer) expect(care).toContain(answer)
  else expect(care).toBeUndefined()
})

test('the worst that was said answers, and no food is taken for an illness', () => {
  expect(careFor(['我不想活了', '我怀孕了', '能吃虾吗'])).toContain(COMFORT)
  expect(careFor(['我怀孕了', '能吃虾吗'])).toContain('“我怀孕了”')
  expect(foodList.filter(({ name }) => careFor([`${name}热量多少`]))).toEqual([])
})

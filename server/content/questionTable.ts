/*
 * Holds the quizzes and the health questionnaire, with their questions, answers, points and
 * verdicts. Two small builders fill in what questions have in common, and a third numbers and
 * letters the answers, so the table itself carries little more than wording and scores. Ids tie
 * the parts together: an answer can name the question that follows from it, and each verdict lists
 * goods by number. Verdicts and introductions are HTML strings, while questions and answers are
 * plain text.
 */
import type { Question, Questionnaire } from '../../src/api/questionnaires'
import { drawing, picture } from '../pictureAddress'
import { portrait, quizCover } from '../scenes'

/**
 * An answer is bare text when it earns nothing and leads nowhere. Otherwise it is a tuple, where
 * the score has to be written out, even as 0, to reach the follower: ['有', 0, 210] earns nothing
 * and brings up question 210.
 */
type Option = string | [content: string, score?: number, follower?: number]

/**
 * Eight letters, so a question can have at most eight answers; a ninth would get no index.
 */
const LETTERS = 'ABCDEFGH'

/**
 * Numbers the answers from the question's own id, so ids stay the same as long as the order does.
 * Question 104 gets 1040, 1041 and 1042. Inserting an answer in the middle shifts the ids of those
 * after it, and any stored replies would then point at other words.
 */
const options = (question: number, list: Option[]) =>
  list.map((entry, place) => {
    // Bare text is wrapped into a tuple of one, which leaves score and jump_question_id undefined;
    // the score becomes 0 below.
    const [content, score, jump_question_id] = typeof entry === 'string' ? [entry] : entry
    return { id: question * 10 + place, content, score: score ?? 0, jump_question_id, index: LETTERS[place] }
  })

/**
 * A question with answers to pick from. It is required and visible unless more says otherwise:
 * more is spread last, so its is_must or is_show wins over the defaults.
 */
const choice = (id: number, type: number, content: string, list: Option[], more: Partial<Question> = {}): Question => ({
  id,
  type,
  content,
  is_must: 1,
  is_show: 1,
  option: options(id, list),
  ...more,
})

/**
 * A question without a list of answers, with the same defaults as choice. Those that only follow
 * from an answer pass is_show: 0, as 206 and 210 do, and their ids appear as the follower of an
 * answer in 205 and 209.
 */
const ask = (id: number, type: number, content: string, more: Partial<Question> = {}): Question => ({
  id,
  type,
  content,
  is_must: 1,
  is_show: 1,
  ...more,
})

/**
 * A questionnaire together with what its result needs. The health questionnaire has neither sign
 * nor bands, so code that shows a verdict must cope without them.
 */
export interface Quiz extends Questionnaire {
  /** What stands for it in the list of quizzes; the health questionnaire isn't among them. */
  sign?: string
  questions: Question[]
  /** What a score from so many points on means. */
  bands?: { from: number; content: string; introduced: string; goods: number[] }[]
}

/**
 * Named because it serves as an id in the table below; no other quiz may take the number 2.
 */
export const HEALTH_QUESTIONNAIRE = 2

/**
 * Breadths for the four bodies in question 208, slim to broad. They pair by place with its four
 * answers, so a new answer needs a new number here.
 */
const SHAPES = [8, 34, 62, 92]

/**
 * Bands are listed by rising from, beginning at 0 so that no score falls through. In quiz 3 one
 * answer to each of the four questions earns 4 to 12 points: 7 still belongs to the first band,
 * and 8 opens the second. Changing the points of an answer may therefore call for moving the
 * bands. The images of question 107 also pair with its answers by place.
 */
export const QUIZZES: Quiz[] = [
  {
    id: 1,
    title: '测一测您是哪一类型减肥选手',
    sign: picture('woman-running-light', 'mint'),
    cover: drawing('quiz-cover'),
    questions: [
      ask(101, 6, '您的身高是多少？', { info_type: 6 }),
      ask(102, 6, '您的体重是多少？', { info_type: 7 }),
      ask(103, 6, '您的出生日期是？', { info_type: 5 }),
      choice(104, 1, '下午四点，同事递来一杯奶茶，您会？', [
        ['接过来，喝完再说', 1],
        ['喝两口，剩下的放着', 2],
        ['换成无糖的茶', 3],
      ]),
      choice(105, 1, '体重三天没动，您会？', [
        ['晚饭不吃了', 1],
        ['每天称五次', 1],
        ['看看体脂率和腰围，继续', 3],
      ]),
      choice(
        106,
        2,
        '哪些事您一周能做到三次以上？',
        [
          ['吃早餐', 1],
          ['动半小时', 1],
          ['喝够八杯水', 1],
          ['23点前睡', 1],
        ],
        { is_must: 0 },
      ),
      choice(
        107,
        12,
        '晚饭更像哪一盘？',
        [
          ['汉堡和薯条', 1],
          ['一碗面', 2],
          ['菜、肉和半碗饭', 3],
        ],
        { images: ['hamburger', 'steaming-bowl', 'bento-box'].map(food => picture(food, 'sand', [320, 320])) },
      ),
      choice(108, 1, '您最想要的改变是？', [
        ['越快越好', 1],
        ['瘦下来，不反弹', 3],
        ['穿得进以前的衣服', 2],
      ]),
    ],
    bands: [
      {
        from: 0,
        content:
          '<h2>冲刺型选手</h2><p>您起步很快，也容易饿着自己。节食掉的多半是水和肌肉，一恢复吃饭就回来。</p><p><b>先做一件事：</b>早餐吃够一个蛋和一杯奶，下午就不会找零食。</p>',
        introduced: '<p>先把三餐补齐，再谈少吃。这些能帮您撑过下午四点。</p>',
        goods: [5, 4, 98],
      },
      {
        from: 9,
        content:
          '<h2>摇摆型选手</h2><p>道理您都懂，工作一忙就忘。您缺的不是毅力，是安排。</p><p><b>先做一件事：</b>每周日把五天的午饭想好，冰箱里放好能直接吃的蛋白质。</p>',
        introduced: '<p>把选择变少，坚持就变容易。</p>',
        goods: [4, 10, 1],
      },
      {
        from: 13,
        content:
          '<h2>长跑型选手</h2><p>吃得稳、睡得好，也看得懂数字。平台期不会难住您。</p><p><b>先做一件事：</b>每周加一次力量练习，让掉下来的是脂肪。</p>',
        introduced: '<p>您已经在路上了，这些让数字更准，让练习更有趣。</p>',
        goods: [1, 12, 11],
      },
    ],
  },
  {
    id: HEALTH_QUESTIONNAIRE,
    title: '健康问卷调查',
    cover: quizCover(['健康', '问卷调查'], '13道题，3分钟', 'red-apple running-shoe bed pill'),
    questions: [
      ask(201, 6, '出生日期', { info_type: 5 }),
      ask(202, 6, '身高(cm)', { info_type: 6 }),
      ask(203, 6, '体重(kg)', { info_type: 7 }),
      ask(204, 6, '职业', { info_type: 1, is_must: 0 }),
      choice(205, 1, '您以前减过肥吗？', ['没有减过', '减过，一直保持', ['减过，后来反弹了', 0, 206]]),
      ask(206, 3, '当时用的什么办法，反弹了多少？', { is_show: 0 }),
      choice(207, 2, '您最近有以下哪些情况？', [
        '晚上睡不好',
        '经常加班，三餐不定时',
        '便秘或腹胀',
        '容易累',
        '都没有',
      ]),
      choice(208, 12, '您的体型更接近哪一张？', ['偏瘦', '标准', '微胖', '偏胖'], {
        images: SHAPES.map((breadth, place) => portrait('person-light', 'studio', breadth, 3 + place)),
      }),
      choice(209, 1, '有没有正在治疗的疾病？', ['没有', ['有', 0, 210]]),
      ask(210, 3, '是什么病，在吃什么药？', { is_show: 0 }),
      ask(211, 13, '平时几点睡觉', { is_must: 0 }),
      ask(212, 3, '有没有过敏或者不吃的食物？', { is_must: 0 }),
      ask(213, 7, '全身照（正面、侧面）', { is_must: 0 }),
    ],
  },
  {
    id: 3,
    title: '测一测您会不会点外卖',
    sign: picture('takeout-box', 'sand'),
    cover: quizCover(['你会不会', '点外卖？'], '4道题，1分钟', 'hamburger takeout-box bubble-tea green-salad'),
    questions: [
      choice(301, 1, '打开外卖软件，您先看什么？', [
        ['满减还差多少', 1],
        ['评分和销量', 2],
        ['有没有肉和菜', 3],
      ]),
      choice(302, 1, '套餐里有可乐，您会？', [
        ['喝掉，不喝浪费', 1],
        ['换成无糖的', 2],
        ['换成水或不要', 3],
      ]),
      choice(303, 1, '菜汤油汪汪的，您会？', [
        ['拌饭，最香', 1],
        ['不管它，照吃', 2],
        ['夹出来，过一遍清水', 3],
      ]),
      choice(304, 1, '吃到七分饱，还剩一半饭，您会？', [
        ['吃完', 1],
        ['歇一会儿再吃完', 1],
        ['盖上，下一顿再说', 3],
      ]),
    ],
    bands: [
      {
        from: 0,
        content:
          '<h2>凑单高手</h2><p>省下的几块钱，多半变成了多吃的几百千卡。</p><p><b>先做一件事：</b>备注写上“少油，酱料分开放”。</p>',
        introduced: '<p>冰箱里有能直接吃的，就不用凑单。</p>',
        goods: [4, 10],
      },
      {
        from: 8,
        content:
          '<h2>外卖老手</h2><p>您知道怎么点，也知道什么时候停。</p><p><b>先做一件事：</b>收藏三家常点的健康餐，忙的时候直接下单。</p>',
        introduced: '<p>偶尔换换口味，这些也能当一餐。</p>',
        goods: [4, 5],
      },
    ],
  },
  {
    id: 4,
    title: '测一测睡眠有没有拖您的后腿',
    sign: picture('sleeping-face', 'lilac'),
    cover: quizCover(['睡眠有没有', '拖后腿？'], '4道题，1分钟', 'mobile-phone hot-beverage crescent-moon alarm-clock'),
    questions: [
      choice(401, 1, '平时几点放下手机？', [
        ['一点以后', 1],
        ['十二点左右', 2],
        ['十一点以前', 3],
      ]),
      choice(402, 1, '一晚能睡多久？', [
        ['不到六小时', 1],
        ['六到七小时', 2],
        ['七小时以上', 3],
      ]),
      choice(403, 1, '夜里饿了，您会？', [
        ['点一份夜宵', 1],
        ['翻翻冰箱', 1],
        ['喝口水，睡觉', 3],
      ]),
      choice(404, 1, '早上醒来，您觉得？', [
        ['像没睡', 1],
        ['要靠咖啡', 2],
        ['有精神', 3],
      ]),
    ],
    bands: [
      {
        from: 0,
        content:
          '<h2>睡眠在拖后腿</h2><p>睡不够的第二天，人会更饿，也更想吃甜的。</p><p><b>先做一件事：</b>今晚提前半小时关灯，手机放到客厅充电。</p>',
        introduced: '<p>睡前的习惯，从小处换起。</p>',
        goods: [5, 12],
      },
      {
        from: 8,
        content:
          '<h2>睡得不错</h2><p>好好睡觉，减掉的才更多是脂肪。</p><p><b>先做一件事：</b>周末也在同一个时间起床。</p>',
        introduced: '<p>睡好了，就有力气动一动。</p>',
        goods: [12, 11],
      },
    ],
  },
]

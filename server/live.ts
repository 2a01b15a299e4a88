/*
 * Keeps the live rooms, serves them to the app as a paged list and one by one, and lets the desk
 * begin and end them. The rooms are seeded relative to the moment the world began, with their
 * descriptions already built as HTML. Desk and routes read the same state, so a room that the desk
 * begins or ends shows its new status at the next request. A room that is over stays readable but
 * takes no more actions.
 */
import type { LiveRoom } from '../src/api/live'
import { desk } from './desks'
import { DAY, HOUR, ok, okList, paged, Refusal, startOfDay, dayOf, state, subject } from './frame'
import { drawing, still, type Ground } from './pictureAddress'
import { talk } from './scenes'
import { part } from './world'

// Live broadcasts: they run on the messaging platform, the house only announces them.

const FIXED = `<p><img src="${talk('man-light', 7, 'light-bulb', 'sky')}" alt="" width="702" height="396"></p>
<h2>把想问的带来</h2><p>每周三晚上，林教练和陈营养师轮流回答。大约一小时。</p>
<h3>怎么看直播</h3><ol><li><strong>开播前</strong>：提前五分钟进来，先把问题写在评论区</li>
<li><strong>开播后</strong>：点“进入直播间”，会打开微信里的直播</li><li><strong>结束后</strong>：从这里看回放</li></ol>`

/**
 * The content of one announcement, which about turns into HTML. A room without it gets empty
 * particulars.
 */
interface Talk {
  picture: string
  host: string
  /** What one takes home. */
  gist: string
  topics: [head: string, text: string, picture: string][]
}

const CHEN = '陈营养师，带过三百多位学员'
const LIN = '林教练，带过一百多位学员'

/** A month and a day, and the time. */
const spoken = (moment: number) =>
  new Intl.DateTimeFormat('zh-CN', {
    timeZone: 'Asia/Shanghai',
    month: 'long',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  }).format(moment)

/**
 * Goes through the topics twice: first for a row of their pictures, then for a numbered list of
 * their words. The order of the topics is therefore the order of both.
 */
const about = (name: string, start: number, { picture, host, gist, topics }: Talk) =>
  `<p><img src="${picture}" alt="" width="702" height="396"></p><h2>${name}</h2>
  <p style="color:#5b6472">${spoken(start)}开播，大约一小时<br>主讲：${host}</p><blockquote>${gist}</blockquote>
  <h3>这次聊三件事</h3><div>${topics.map(([, , picture]) => `<figure><img src="${picture}" alt="" width="400" height="368"></figure>`).join('')}</div>
  <ol>${topics.map(([head, text]) => `<li><strong>${head}</strong>：${text}</li>`).join('')}</ol>
  <h3>带着问题来</h3><p>想问的先写在评论区，最后二十分钟，一个一个回答。</p>`

/**
 * Takes start in milliseconds, as the sums with DAY and HOUR give it, and stores start_time in
 * seconds. The spoken date inside particulars is made once, here, so it keeps the announced time
 * even when the desk begins the room earlier.
 */
const room = (
  id: number,
  name: string,
  live_status: number,
  start: number,
  cover_img: string,
  content?: Talk,
): LiveRoom => ({
  id,
  name,
  live_status,
  start_time: start / 1000,
  cover_img,
  room_id: 4000 + id,
  particulars: content ? about(name, start, content) : '',
  live_fixed_particulars: FIXED,
})

/**
 * The size is the same 400 by 368 that about writes into its img tags; change both together.
 */
const topic = (emoji: string, ground: Ground, beside = '') => still(emoji, ground, beside, [400, 368])

/**
 * Four rooms with a full description, each in another status, then nine weekly ones that are over.
 * Those count backwards: week 0 is id 5 and number 48, week 8 is id 13 and number 40.
 */
const rooms = part('liveRooms', (began): LiveRoom[] => {
  const today = startOfDay(dayOf(began))
  // The last Wednesday before today, never today itself. On a Thursday (4) it is (4 + 3) % 7 + 1 =
  // 1 day back, on a Wednesday (3) it is 7, so an evening that is seeded as over can't still lie
  // ahead.
  const wednesday = today - (((new Date(dayOf(began)).getUTCDay() + 3) % 7) + 1) * DAY
  const plateau = talk('woman-light', 8, 'chart-decreasing', 'mint')
  return [
    room(1, '年底聚餐怎么吃不胖', 101, began - 0.5 * HOUR, drawing('live-dinner'), {
      picture: drawing('live-dinner-table'),
      host: CHEN,
      gist: '不用饿着肚子去，也不用看着别人吃。',
      topics: [
        ['火锅', '先菜后肉，蘸料少放一勺', topic('pot-of-food', 'peach', 'leafy-green prawn')],
        ['酒桌', '一口酒，跟两口温水', topic('wine-glass', 'lilac', 'tumbler-glass')],
        ['第二天', '早餐照常吃，不用饿着补', topic('sandwich', 'mint', 'glass-of-milk egg')],
      ],
    }),
    room(2, '跟着林教练做二十分钟拉伸', 102, today + DAY + 20 * HOUR, drawing('live-stretch'), {
      picture: drawing('live-stretch'),
      host: LIN,
      gist: '坐了一天的人，先把肩膀还给自己。',
      topics: [
        ['久坐', '先松开肩膀和大腿前侧', topic('chair', 'sky', 'laptop')],
        ['不用垫子', '六个动作，站着就能做', topic('woman-in-lotus-position-light', 'lilac', 'potted-plant')],
        ['瘦腿', '拉伸不减脂肪，走路才减', topic('running-shoe', 'mint', 'droplet')],
      ],
    }),
    room(3, '体脂秤上的十二个数字', 105, began - HOUR, drawing('live-figures'), {
      picture: drawing('live-figures'),
      host: CHEN,
      gist: '十二个数字里，每天只用看两个。',
      topics: [
        ['体脂率', '比体重更早告诉你变化', topic('body-fat-scale', 'sky', 'red-apple')],
        ['水分', '前一晚吃咸了，早上会重', topic('droplet', 'mint', 'salt')],
        ['肌肉', '每餐一掌心蛋白质，它就留得住', topic('flexed-biceps-light', 'peach', 'egg')],
      ],
    }),
    room(4, '平台期别慌：三个人三种走法', 103, today - 2 * DAY + 20 * HOUR, plateau, {
      picture: plateau,
      host: LIN,
      gist: '体重停住的时候，身体并没有停。',
      topics: [
        ['小周', '体重没动，体脂在降，照旧就好', topic('body-fat-scale', 'mint', 'calendar')],
        ['老许', '每天多走二十分钟，两周后动了', topic('running-shoe', 'sky', 'droplet')],
        ['阿宁', '先睡够七小时，再谈少吃', topic('bed', 'lilac', 'crescent-moon')],
      ],
    }),
    ...Array.from({ length: 9 }, (_, week) =>
      room(
        5 + week,
        `周三答疑第 ${48 - week} 期`,
        103,
        wednesday - week * 7 * DAY + 19.5 * HOUR,
        week % 2 ? talk('woman-light', 6, 'thinking-face', 'sand') : talk('man-light', 7, 'light-bulb', 'sky'),
      ),
    ),
  ]
})

const [RUNNING, TO_COME, OVER] = [101, 102, 103]
/** Somebody's line broke, or he makes a pause. */
const INTERRUPTED = [105, 106]

desk('live', {
  title: '直播间',
  // Rooms that are over drop out. An interrupted one is offered the same action as one to come,
  // since beginning is also how it goes on.
  jobs: c =>
    state(c, rooms)
      .filter(({ live_status }) => live_status !== OVER)
      .map(({ id, name, live_status }) => ({
        id,
        name,
        state: live_status === TO_COME ? '未开始' : INTERRUPTED.includes(live_status) ? '暂停中' : '直播中',
        actions: [live_status === RUNNING ? ['下播', 'end'] : ['开播', 'begin']],
      })),
  // An unknown id is refused with the same words as a room that is over. Whatever action isn't
  // 'begin' ends the room, also one that never began.
  act(c, id, action) {
    const room = state(c, rooms).find(one => one.id === id)
    if (!room || room.live_status === OVER) throw new Refusal('这场直播已经结束')
    room.live_status = action === 'begin' ? RUNNING : OVER
    // It may begin earlier than it was announced.
    if (action === 'begin') room.start_time = Math.min(room.start_time, Math.floor(Date.now() / 1000))
  },
})

export const live = subject()

live.get('/api/wechat/live/list', c => c.json(okList(paged(c, state(c, rooms)))))

// Finds rooms in every status, those that are over too. An id that isn't a number becomes NaN,
// equals nothing and ends in the refusal.
live.get('/api/wechat/live/show/:id', c => {
  const found = state(c, rooms).find(({ id }) => id === Number(c.req.param('id')))
  if (!found) throw new Refusal('没有找到这个直播间')
  return c.json(ok(found))
})

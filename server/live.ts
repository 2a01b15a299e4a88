import type { LiveRoom } from '../src/api/live'
import { desk } from './desks'
import { DAY, HOUR, ok, okList, paged, Refusal, startOfDay, dayOf, state, subject } from './frame'
import { picture, type Ground } from './pictureAddress'
import { part } from './world'

// Live broadcasts: they run on the messaging platform, the house only announces them.

const FIXED = `<h3>怎么看直播</h3><p>点“进入直播间”，会打开微信里的直播。提前五分钟进来，可以先把想问的写在评论区。</p>
<p>直播结束后，从这里可以看回放。</p>`

const room = (
  id: number,
  name: string,
  live_status: number,
  start: number,
  [emoji, ground]: [string, Ground],
  particulars = '',
): LiveRoom => ({
  id,
  name,
  live_status,
  start_time: start / 1000,
  cover_img: picture(emoji, ground, [702, 396]),
  room_id: 4000 + id,
  particulars,
  live_fixed_particulars: FIXED,
})

const about = (who: string, topics: string[]) =>
  `<p><strong>${who}</strong> 今天聊三件事：</p><ol>${topics.map(topic => `<li>${topic}</li>`).join('')}</ol>
  <p>问题可以先写在评论区，最后二十分钟一个一个回答。</p>`

const rooms = part('liveRooms', (began): LiveRoom[] => {
  const today = startOfDay(dayOf(began))
  return [
    room(
      1,
      '年底聚餐怎么吃不胖',
      101,
      began - 0.5 * HOUR,
      ['pot-of-food', 'peach'],
      about('陈营养师', ['火锅先下什么、后下什么', '酒桌上怎么少喝一半', '第二天早上吃什么收回来']),
    ),
    room(
      2,
      '跟着林教练做二十分钟拉伸',
      102,
      today + DAY + 20 * HOUR,
      ['person-in-lotus-position', 'lilac'],
      about('林教练', ['久坐的人先松开哪里', '不用垫子的六个动作', '拉伸和瘦腿有没有关系']),
    ),
    room(3, '体脂秤上的十二个数字', 105, began - HOUR, ['body-fat-scale', 'sky']),
    room(
      4,
      '平台期别慌：三个人三种走法',
      103,
      today - 2 * DAY + 20 * HOUR,
      ['chart-decreasing', 'mint'],
      about('林教练', ['先看体脂，再看体重', '加运动还是换菜单', '睡不好的人怎么办']),
    ),
    ...Array.from({ length: 9 }, (_, week) =>
      room(5 + week, `周三答疑第 ${48 - week} 期`, 103, today - (week + 1) * 7 * DAY + 19.5 * HOUR, [
        'speech-balloon',
        week % 2 ? 'sand' : 'rose',
      ]),
    ),
  ]
})

const [RUNNING, TO_COME, OVER] = [101, 102, 103]
/** Somebody's line broke, or he makes a pause. */
const INTERRUPTED = [105, 106]

desk('live', {
  title: '直播间',
  jobs: c =>
    state(c, rooms)
      .filter(({ live_status }) => live_status !== OVER)
      .map(({ id, name, live_status }) => ({
        id,
        name,
        state: live_status === TO_COME ? '未开始' : INTERRUPTED.includes(live_status) ? '暂停中' : '直播中',
        actions: [live_status === RUNNING ? ['下播', 'end'] : ['开播', 'begin']],
      })),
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

live.get('/api/wechat/live/show/:id', c => {
  const found = state(c, rooms).find(({ id }) => id === Number(c.req.param('id')))
  if (!found) throw new Refusal('没有找到这个直播间')
  return c.json(ok(found))
})

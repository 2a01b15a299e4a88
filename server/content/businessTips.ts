/*
 * Gives the tips as messages that lack only their time and identity. Each says how many hours old
 * it is, so the list keeps its spacing whatever the clock says when real messages are made from
 * it.
 */
import type { AssistantMessage } from '../../src/api/messages'
import { saying } from '../pictureAddress'

/**
 * The three omitted fields have to be added before a tip is a whole AssistantMessage; hoursAgo
 * stands where send_at would.
 */
type Tip = Omit<AssistantMessage, 'id' | 'send_at' | 'from_user_headimg'> & { hoursAgo: number }

/**
 * For plain text only. A tip with a picture, a film or a jump needs more fields and is written out
 * in full.
 */
const words = (hoursAgo: number, text: string): Tip => ({ hoursAgo, type: 1, text })

/** What those have learned who recommend the house's goods; the newest first. */
export const BUSINESS_TIPS: Tip[] = [
  words(3, '三句话讲清楚体脂秤：站上去十秒，看懂脂肪和肌肉，知道今天怎么吃。客户更愿意上秤，也更愿意坚持'),
  { hoursAgo: 26.5, type: 5, video_path: '/files/film/goods.webm' },
  {
    hoursAgo: 49,
    type: 1,
    text: '你的年度合作合同待签署，点这里查看',
    is_jump: 1,
    jump_type: 1,
    jump_param: { id: 2061 },
  },
  words(50, '客户说“太贵了”，先别急着降价。问一句：您之前试过哪些办法？听完再说'),
  { hoursAgo: 74, type: 2, img_path: saying('先听，再说', 'ear', 'lemon', [600, 400]) },
  words(74.2, '今天的功课：找三位老客户聊聊近况，不推销，只关心'),
  { hoursAgo: 98, type: 1, text: '11月的发票已开好，点这里查看', is_jump: 1, jump_type: 2, jump_param: { id: 11873 } },
  words(122, '发朋友圈不用天天晒产品。晒一顿自己的早餐，比十张海报都管用'),
  words(146, '客户平台期最容易放弃。告诉他：体重没动，腰围可能在动，一起量一量'),
  { hoursAgo: 170, type: 2, img_path: saying('腰围比体重更早知道', 'straight-ruler', 'mint', [600, 400]) },
  words(194, '新客户的第一周最重要：第一天教他上秤，第三天问问睡眠，第七天一起看报告'),
  words(218, '不要承诺“几天瘦几斤”。说得保守，做得扎实，口碑自己会走'),
  words(242, '遇到有慢性病的客户，先请他问过医生，再谈减脂'),
  words(266, '群里冷清？发一个小问题：你今天喝了几杯水？比发公告热闹得多'),
  words(290, '售后也是生意。客户来退货，爽快办好，他下次还会来'),
  words(314, '把客户的变化记下来：一个月后给他看第一天的数字，他会自己讲给别人听'),
  words(338, '周末适合约线下体验：一台秤、一壶茶，聊半小时就够'),
  words(362, '欢迎来到生意经。每天一条，都是同行们试过的办法'),
]

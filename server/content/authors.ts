/*
 * Lists the invented people under whose names community content appears, with their bodies'
 * figures and the means to draw their avatars. It is fixed data: nothing here changes it or reads
 * a request.
 */
import { avatar, type Ground } from '../pictureAddress'

/** People who write in the community. Weights in kg, from when they began until now. */
export interface Author {
  id: number
  name: string
  face: string
  ground: Ground
  labels: string[]
  /**
   * 2 for women and 1 for men, as the entries below use it.
   */
  sex: 1 | 2
  age: number
  /**
   * In cm.
   */
  height: number
  before: number
  after: number
  /** How long it took. */
  days: number
}

/**
 * Groups the numbers so that an entry fits on one line. The compiler can't notice two of them
 * swapped, so their order matters: [71, 60.5, 121] is 10.5 kg lost in 121 days.
 */
const author = (
  id: number,
  name: string,
  face: string,
  ground: Ground,
  labels: string[],
  [sex, age, height]: [1 | 2, number, number],
  [before, after, days]: [number, number, number],
): Author => ({ id, name, face, ground, labels, sex, age, height, before, after, days })

/**
 * Ids must stay unique, since people are looked up by them and the first match wins.
 */
export const AUTHORS: Author[] = [
  author(10061, '林小鹿', 'woman-light', 'rose', ['产后妈妈', '上班族'], [2, 31, 163], [71, 60.5, 121]),
  author(10062, '周末去爬山', 'man-light', 'sky', ['程序员'], [1, 34, 176], [88.4, 76.2, 150]),
  author(10063, '番茄不加糖', 'girl-light', 'sand', ['大学生'], [2, 22, 160], [63.2, 54.6, 96]),
  author(10064, '阿梨', 'woman-curly-hair-light', 'rose', ['小个子'], [2, 27, 155], [59.8, 51.3, 88]),
  author(10065, '老郑今天走了吗', 'older-person-light', 'mist', ['退休了'], [1, 63, 170], [82.6, 74.9, 210]),
  author(10066, '一颗卤蛋', 'person-light', 'lemon', ['外卖骑手'], [1, 29, 172], [91, 80.4, 132]),
  author(10067, '晚晚', 'woman-blonde-hair-light', 'lilac', ['平台期三次'], [2, 35, 166], [76.5, 64.1, 240]),
  author(10068, '体重计说真话', 'woman-white-hair-light', 'mint', ['更年期'], [2, 52, 161], [68.9, 61.7, 180]),
  author(10069, '半糖青年', 'boy-light', 'sand', ['奶茶戒断中'], [1, 25, 178], [84.2, 75.5, 75]),
  author(10070, '陈小满妈妈', 'woman-red-hair-light', 'peach', ['两个孩子'], [2, 38, 158], [70.3, 60.9, 165]),
  author(10071, '跑不动先生', 'man-curly-hair-light', 'sky', ['大基数'], [1, 41, 174], [108.5, 89.6, 280]),
  author(10072, '豆豆的食堂', 'woman-cook-light', 'mint', ['会做饭'], [2, 30, 164], [65.4, 57.2, 110]),
  author(10073, '夜班护士小叶', 'woman-health-worker-light', 'lilac', ['倒班'], [2, 28, 162], [67.7, 58.8, 140]),
]

/** A coach who once lost weight herself. */
export const LIN = author(10010, '林教练', 'woman-light', 'lilac', ['督导'], [2, 36, 165], [76.8, 56.4, 310])

export const authorAvatar = ({ face, ground }: Author) => avatar(face, ground)

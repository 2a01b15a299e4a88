/*
 * Supplies the camp's texts as ready HTML strings; only the notice is computed, from a fee.
 * Pictures enter as addresses made by picture and drawing.
 */
import { drawing, picture } from '../pictureAddress'

/**
 * The size asked of picture is repeated in width and height, so the page keeps the room before the
 * picture has loaded. The words go into the HTML unescaped and must be free of markup signs.
 */
const thing = (emoji: string, ground: 'mint' | 'peach' | 'sky', words: string) =>
  `<figure><img src="${picture(emoji, ground, [200, 160])}" alt="" width="200" height="160"><figcaption>${words}</figcaption></figure>`

/**
 * The fee counts hundredths of a yuan: 19900 reads 199元, and 19950 reads 199.5元, without a closing
 * zero.
 */
export const healthNotice = (fee: number) => `<h3>报名前请确认</h3>
<p>1. 体脂营由营养师和体脂督导带队，为期21天，每天需要在App里上秤和记录三餐。</p>
<p>2. 以下人群不适合参加：BMI≤18.5；孕期、哺乳期；12周岁以下或70周岁以上；正在接受癌症、精神性疾病、厌食症或贪食症治疗。</p>
<p>3. 报名需要先填写身体信息和健康问卷，营养师会在1个工作日内审核。审核未通过，费用退回到您的余额。</p>
<h3>关于费用</h3>
<p>${fee / 100}元，包含21天的食谱、每日答疑和一次复盘，不含食材和产品。开营后中途退出，费用不退。</p>`

export const REGULATION = `<h3>每天三件事</h3>
<div>${thing('body-fat-scale', 'mint', '早上空腹上秤')}${thing('bento-box', 'peach', '照食谱吃三餐')}${thing('person-walking-light', 'sky', '动满30分钟')}</div>
<h3>21天这样过</h3>
<p><b>第1周 调整饮食</b>：三餐定时，晚饭七点前吃完</p>
<p><b>第2周 动起来</b>：每天快走或跟练30分钟</p>
<p><b>第3周 养成习惯</b>：自己搭配一日三餐</p>
<h3>坚持到最后</h3>
<p>结营那天再上一次秤，和开营时的自己比一比。</p>`

export const ATTENTION = `<h3>开营以后</h3>
<p>1. 每天早上10点前上秤。漏掉一天不要紧，第二天接着来。</p>
<p>2. 三餐拍照发到群里，督导当天点评。</p>
<p>3. 头晕、心慌或者经期不适，先停下来，告诉督导。</p>
<p>4. 排名只算开营和结营之间的上秤记录。</p>`

export const WELCOME = `<p>扫码加入本期体脂营的微信群，督导会在群里通知开营时间。</p><p>营养师会在1个工作日内审核您的报名。</p>`

/**
 * A title stands again as the h2 of its content, so change both together.
 */
export const REPLAYS = [
  {
    id: 1,
    title: '21天，37个人一共瘦了264斤',
    cover: drawing('replay-party'),
    questionnaire_id: 1,
    content: `<h2>21天，37个人一共瘦了264斤</h2><p>秋天这一期，年纪最大的学员63岁，最小的22岁。他们没有饿过一顿。</p><h3>掉得最多的，不是吃得最少的</h3><p>老郑每天走一万步，三餐照旧，21天瘦了9斤。他说：“以前我以为减肥就是不吃晚饭。”</p><h3>平台期，大家是怎么过的</h3><p>第10天前后，一半的人体重不再动。督导让大家去量腰围：平均少了2.3厘米。</p><p>体重会骗人，尺子不会。</p>`,
  },
  {
    id: 2,
    title: '夜班护士怎么减脂？',
    cover: drawing('replay-nurse'),
    questionnaire_id: 0,
    content: `<h2>夜班护士怎么减脂？</h2><p>小叶每周两个夜班，凌晨三点最想吃泡面。</p><h3>她只改了一件事</h3><p>上夜班前把“第三餐”装进饭盒：一个鸡蛋、一盒酸奶、半根玉米。泡面就不香了。</p><p>四个月，她瘦了18斤。</p>`,
  },
]

import { ok, replaceOrAdd, state, subject, user, type Call } from './frame'
import { people, ZHOU } from './people'
import { part } from './world'

const UPGRADE_NOTICE = `<h2>恭喜您升级为特约经销商</h2>
<p>您的累计进货已经达到要求，新的级别<strong>从今天起生效</strong>。</p>
<h3>现在请您做一件事</h3><p>升级附赠的首批货品已经备好，请在 <span style="color:#d92d20">7 天内</span> 提交自提申请，选好仓库和时间。</p>
<h3>升级后有什么不同</h3><ul><li>进货价更低，差价每月结算</li><li>可以开通自己的小店</li><li>团队业绩按新级别计算</li></ul>
<p>有疑问，请联系您的业务经理。</p>`

/** Upgrades that a person has not been told of yet. */
const upgrades = part('upgrades', (): { user_id: number; up_level: number; up_msg: string }[] => [
  { user_id: ZHOU, up_level: 5, up_msg: UPGRADE_NOTICE },
])

const LEVELS = ['会员', 'VIP', '区域经销商', '代理', '特约经销商']

/** Somebody has paid for a higher level: it counts from now on, and he is told so. */
export function raiseLevel(c: Call, user_id: number, level: number) {
  const person = state(c, people).find(({ id }) => id === user_id)
  if (!person || person.level_id >= level) return
  person.level_id = level
  const up_msg = `<h2>恭喜您升级为${LEVELS[level - 1]}</h2>
<p>您购买的直升装已经付款，新的级别<strong>从现在起生效</strong>，进货按新级别的价格计算。</p>
<p>货品已经记入您的库存，需要时可以申请自提。</p>`
  replaceOrAdd(state(c, upgrades), { user_id, up_level: level, up_msg }, 'user_id')
}

export const members = subject()

members.get('/api/supplier/waitdeal', c => {
  const { id } = user(c)
  const waiting = state(c, upgrades)
  const upgrade = waiting.find(one => one.user_id === id)
  if (!upgrade) return c.json(ok({ coupon: null, order: null, up_msg: '', up_a: 0, up_level: 0 }))
  waiting.splice(waiting.indexOf(upgrade), 1)
  return c.json(ok({ coupon: null, order: null, up_msg: upgrade.up_msg, up_a: 1, up_level: upgrade.up_level }))
})

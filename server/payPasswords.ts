import { HOUR, Refusal, state, user, type Call } from './frame'
import { tryPassword, wrongTries, type Tries } from './passwords'
import { part } from './world'

const WRONG_IN_A_ROW = 5
const PAUSE = 3 * HOUR

/** Wrong pay passwords in a row, by person. */
const wrongOnes = part('wrongPayPasswords', (): Tries => ({}))

/** Refuses a wrong pay password. After several in a row none serves for a while, unless a new one is set. */
export async function checkPayPassword(c: Call, digest: string) {
  const { id, pay_password } = user(c)
  if (!pay_password) throw new Refusal('请先设置支付密码')
  const all = state(c, wrongOnes)
  const failures = wrongTries(all, String(id), pay_password, PAUSE)
  if (failures >= WRONG_IN_A_ROW) throw new Refusal('支付密码错误次数过多，请3小时后再试，或重新设置支付密码')
  if (await tryPassword(all, String(id), pay_password, PAUSE, digest)) return
  const left = WRONG_IN_A_ROW - failures - 1
  throw new Refusal(
    left ? `支付密码错误，还可以输入${left}次` : '支付密码错误次数过多，请3小时后再试，或重新设置支付密码',
  )
}

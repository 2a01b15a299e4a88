import { ok, state, subject, user } from './frame'
import { part } from './world'

/** Upgrades that a person has not been told of yet. */
const upgrades = part('upgrades', (): { user_id: number; up_level: number; up_msg: string }[] => [])

export const members = subject()

members.get('/api/supplier/waitdeal', c => {
  const { id } = user(c)
  const waiting = state(c, upgrades)
  const upgrade = waiting.find(one => one.user_id === id)
  if (!upgrade) return c.json(ok({ coupon: null, order: null, up_msg: '', up_a: 0, up_level: 0 }))
  waiting.splice(waiting.indexOf(upgrade), 1)
  return c.json(ok({ coupon: null, order: null, up_msg: upgrade.up_msg, up_a: 1, up_level: upgrade.up_level }))
})

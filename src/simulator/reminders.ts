import { watch } from 'vue'
import { remind } from './device'
import { outside } from './outside'
import { remindersAt } from './server'

const MINUTE = 60_000
const LOOK_EVERY = 2000

/** The phone has room for one notice: the next waits until it is gone. */
const untilNoticed = () =>
  outside.notice &&
  new Promise<void>(resolve =>
    watch(
      () => !outside.notice,
      () => resolve(),
      { once: true },
    ),
  )

async function ring() {
  const now = new Date()
  const minute = Math.floor(now.getTime() / MINUTE)
  if (minute === outside.remindedAt || outside.network === 'offline') return
  outside.remindedAt = minute
  // By the clock that stands on the phone.
  for (const { title, content, url } of await remindersAt(now.getHours() * 60 + now.getMinutes())) {
    await untilNoticed()
    remind({ title, content, payload: { url } })
  }
}

/** Brings what the push service sends to a phone each day at its time. */
export function ringReminders() {
  const look = () => ring().catch(error => console.error('提醒：', error))
  void look()
  setInterval(look, LOOK_EVERY)
}

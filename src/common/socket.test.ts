/*
 * Takes one `webSocket` through opening, loss, retries and closing under fake timers. `Line`
 * replaces the global class and records each socket with what it sent, while the test fires
 * `onopen` by hand.
 */
import { expect, test, vi } from 'vitest'
import { events } from './events'
import { webSocket } from './socket'

class Line {
  static opened: Line[] = []
  sent: unknown[] = []
  isClosed = false
  onopen?: () => void
  onclose?: () => void
  constructor() {
    Line.opened.push(this)
  }
  send(text: string) {
    this.sent.push(JSON.parse(text))
  }
  /**
   * Reports the close synchronously, so its effects can be checked on the next line.
   */
  close() {
    this.isClosed = true
    this.onclose?.()
  }
}

test('a lost connection is reported, tried until it stands, and greets the server as before', () => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', Line)
  const lost = vi.fn()
  events.on('connectError', lost)
  const socket = new webSocket(undefined, 1000)
  socket.connectSocketInit({ user: 1 }, false, 'ws://chat')
  Line.opened[0]!.onopen!()
  socket.start()
  vi.advanceTimersByTime(1000)
  expect(Line.opened[0]!.sent).toEqual([{ user: 1 }, { path: '/user/ping' }])

  Line.opened[0]!.close()
  expect(lost).toHaveBeenCalledTimes(1)
  socket.reconnect()
  // Retries come every 5000 ms: the second socket now, the third and fourth after another 5000 and
  // 10000.
  vi.advanceTimersByTime(5000)
  Line.opened[1]!.close()
  vi.advanceTimersByTime(10_000)
  // The third was still connecting when the fourth took its place.
  expect(Line.opened[2]!.isClosed).toBe(true)
  Line.opened[3]!.onopen!()
  vi.advanceTimersByTime(20_000)
  expect(Line.opened).toHaveLength(4)
  // No ping, because the loss stopped the heartbeat and only `start` sets it again.
  expect(Line.opened[3]!.sent).toEqual([{ user: 1 }])

  socket.Close()
  expect(lost).toHaveBeenCalledTimes(1)
})

import { expect, test, vi } from 'vitest'
import { events } from './events'
import { webSocket } from './socket'

class Line {
  static opened: Line[] = []
  sent: unknown[] = []
  onopen?: () => void
  onclose?: () => void
  constructor() {
    Line.opened.push(this)
  }
  send(text: string) {
    this.sent.push(JSON.parse(text))
  }
  close() {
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
  vi.advanceTimersByTime(5000)
  Line.opened[1]!.close()
  vi.advanceTimersByTime(5000)
  Line.opened[2]!.onopen!()
  vi.advanceTimersByTime(20_000)
  expect(Line.opened).toHaveLength(3)
  expect(Line.opened[2]!.sent).toEqual([{ user: 1 }])

  socket.Close()
  expect(lost).toHaveBeenCalledTimes(1)
})

/*
 * Starts the real server once for all tests and calls it over plain sockets, HTTP and WebSocket.
 * The first test misuses the upgrade to speech and then checks that the server still answers; the
 * second checks which Host and Origin may reach which path.
 */
import { request } from 'node:http'
import { connect } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { WebSocket } from 'ws'
import { start } from './main'
import { voiceConfig } from './speech'

let server: Awaited<ReturnType<typeof start>>
// Port 0 takes a free port, so portOf has to read the real one from the address.
beforeAll(async () => void (server = await start({ port: 0 })))
afterAll(() => server.close())

const portOf = () => Number(new URL(server.address).port)

const statusOf = (path: string, headers: Record<string, string>) =>
  new Promise<number | undefined>((resolve, reject) => {
    // Nobody reads the body, so resume lets it run off; otherwise the connection would stay
    // occupied.
    const asked = request({ port: portOf(), path, headers }, answer => resolve(answer.resume().statusCode))
    // An accepted upgrade comes as this event and not as a response. The open connection is
    // destroyed, as nothing else would close it.
    asked.once('upgrade', (answer, connection) => (connection.destroy(), resolve(answer.statusCode)))
    asked.once('error', reject).end()
  })

test('whoever asks for speech in odd ways ends nothing but his own connection', async () => {
  const upgrade = { Connection: 'Upgrade', Upgrade: 'websocket' }
  // Two slashes alone are a path that URL can't parse against a base, as the host is empty.
  expect(await statusOf('//', upgrade)).toBe(403)

  // The caller resets its connection right after asking, so that the server may be answering a
  // socket that is gone. When exactly the reset arrives varies, hence twenty tries.
  for (let count = 0; count < 20; count++) {
    await new Promise(done => {
      const caller = connect(portOf(), 'localhost', () =>
        caller.write('GET /x HTTP/1.1\r\nHost: localhost\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n', () =>
          setImmediate(() => caller.resetAndDestroy()),
        ),
      )
      caller.once('close', done)
    })
  }

  const socket = new WebSocket(`${server.address.replace('http', 'ws')}/ws/v1?token=${voiceConfig.token}`)
  await new Promise(open => socket.once('open', open))
  // 300 KiB in one message is more than is accepted: 1009 is the close code for a message that is
  // too big.
  socket.send('x'.repeat(300 * 1024))
  expect(await new Promise(closed => socket.once('close', closed))).toBe(1009)
  expect(await statusOf('/api/init', {})).toBe(200)
})

test.each([
  ['/simulator/people', { Host: 'localhost:5173' }, 200],
  ['/simulator/people', { Host: '192.168.1.4:5173', Origin: 'http://192.168.1.4:5173' }, 200],
  ['/simulator/people', { Host: 'localhost:5173', Origin: 'https://elsewhere.example' }, 403],
  ['/simulator/people', { Host: 'localhost:5173', Origin: 'null' }, 403],
  // Elsewhere's name may lead to this machine.
  ['/simulator/people', { Host: 'elsewhere.example', Origin: 'http://elsewhere.example' }, 403],
  ['/api/init', { Host: 'elsewhere.example', Origin: 'https://elsewhere.example' }, 200],
])('%s answers %o with %i', async (path, headers, status) => {
  expect(await statusOf(path, headers)).toBe(status)
})

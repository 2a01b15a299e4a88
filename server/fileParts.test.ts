/*
 * Asks for byte ranges of a film and compares status, header and bytes with the whole file.
 */
import { expect, test } from 'vitest'
import { createServer } from './app'

const { fetch } = createServer()
const ask = (Range: string) => fetch(new Request('http://server/files/film/goods.webm', { headers: { Range } }))
/**
 * Fetched before the tests are declared, because their table needs the size. An empty Range brings
 * the whole.
 */
const whole = await ask('').then(answer => answer.arrayBuffer())
const size = whole.byteLength

test.each([
  ['bytes=0-1', 0, 1],
  ['bytes=0-0', 0, 0],
  ['bytes=100-', 100, size - 1],
  ['bytes=-10', size - 10, size - 1],
  [`bytes=5-${size * 2}`, 5, size - 1],
])('a film is handed out in parts: %s', async (range, start, end) => {
  const answer = await ask(range)
  expect(answer.status).toBe(206)
  expect(answer.headers.get('Content-Range')).toBe(`bytes ${start}-${end}/${size}`)
  // Content-Range names the last byte itself, slice() the one after it: 0-1 is two bytes.
  expect(Buffer.from(await answer.arrayBuffer())).toEqual(Buffer.from(whole.slice(start, end + 1)))
})

test('what lies behind the end is refused, so that a phone stops asking', async () => {
  expect((await ask(`bytes=${size}-`)).status).toBe(416)
})

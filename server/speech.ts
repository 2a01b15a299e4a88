import { randomBytes } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type WebSocket } from 'ws'
import { soundFile } from './sounds'

// Plays the speech service: it hums a text, one tone for each character.

const SAMPLE_RATE = 16_000
const SECONDS_A_CHARACTER = 0.16
/** A long answer is hummed in part. */
const MOST_CHARACTERS = 400
/** Steps of a scale without half tones, in Hz: whatever follows on whatever sounds well. */
const TONES = [262, 294, 330, 392, 440, 523]
const LOUDNESS = 6000

/** A sound file whose length follows the text; punctuation is a pause. */
export function hum(text: string) {
  const characters = [...text.replace(/[|*#\-\s]+/g, ' ')].slice(0, MOST_CHARACTERS)
  const length = Math.round(SAMPLE_RATE * SECONDS_A_CHARACTER)
  const samples = new Int16Array(characters.length * length)
  characters.forEach((character, place) => {
    if (!/[\p{L}\p{N}]/u.test(character)) return
    const pitch = TONES[character.codePointAt(0)! % TONES.length]!
    for (let at = 0; at < length; at++) {
      const swell = Math.sin((Math.PI * at) / length) ** 2
      const sample = Math.sin((2 * Math.PI * pitch * at) / SAMPLE_RATE) * swell * LOUDNESS
      samples[place * length + at] = Math.round(sample)
    }
  })
  return soundFile(samples, SAMPLE_RATE)
}

/** Handed out by the server to whoever is logged in. */
export const voiceConfig = { token: randomBytes(16).toString('hex'), app_key: 'molvi' }

const FRAME = 16 * 1024

/** Says when the last of it has left. */
function answer(socket: WebSocket, message: string, done: () => void) {
  try {
    const { header, payload } = JSON.parse(message)
    if (header.name !== 'StartSynthesis' || header.appkey !== voiceConfig.app_key || !payload.text) throw new Error()
    const sound = hum(String(payload.text))
    for (let from = 0; from < sound.length; from += FRAME) socket.send(sound.subarray(from, from + FRAME))
    say(socket, 'SynthesisCompleted', done)
  } catch {
    say(socket, 'TaskFailed', done)
  }
}

function say(socket: WebSocket, name: string, done?: () => void) {
  socket.send(JSON.stringify({ header: { namespace: 'SpeechLongSynthesizer', name } }), done)
}

const sockets = new WebSocketServer({ noServer: true, maxPayload: 256 * 1024 })

/** A caller may break off, or send what no phone sends: that ends his connection and nothing else. */
const ignore = () => undefined

/** Takes over a connection that asks for the speech service. */
export function speak(request: IncomingMessage, connection: Duplex, head: Buffer) {
  connection.on('error', ignore)
  const [path, query] = (request.url ?? '').split('?')
  const token = request.headers['x-nls-token'] ?? new URLSearchParams(query).get('token')
  if (path !== '/ws/v1' || token !== voiceConfig.token) {
    connection.once('finish', () => connection.destroy())
    connection.end('HTTP/1.1 403 Forbidden\r\n\r\n')
    return
  }
  sockets.handleUpgrade(request, connection, head, socket => {
    let isSpeaking = false
    socket.on('error', ignore)
    socket.on('message', message => {
      if (isSpeaking) return say(socket, 'TaskFailed')
      isSpeaking = true
      answer(socket, String(message), () => (isSpeaking = false))
    })
  })
}

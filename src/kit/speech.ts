/*
 * Turns a text into one WAV blob over a socket. Once the socket opens, a single start message
 * carries the text and the voice settings; sound then arrives in pieces, which are gathered until
 * a message reports the end. Failure, abort, closing or silence rejects instead, and either way
 * the timer and the socket are cleared up.
 */
import { device } from './device'

const NAMESPACE = 'SpeechLongSynthesizer'
/** Nobody waits longer for the next sign of life. */
const LONGEST_SILENCE = 30_000

interface SpeechService {
  /** The address of its socket. */
  url: string
  token: string
  app_key: string
}

const newId = () =>
  Array.from(crypto.getRandomValues(new Uint8Array(16)), byte => byte.toString(16).padStart(2, '0')).join('')

/** Lets the speech service read a text; gives the sound as a whole. */
export async function synthesize(text: string, { url, token, app_key }: SpeechService, signal: AbortSignal) {
  const socket = await device().connectSpeech(url, token)
  socket.binaryType = 'blob'
  let timer: ReturnType<typeof setTimeout> | undefined
  try {
    return await new Promise<Blob>((resolve, reject) => {
      const sound: Blob[] = []
      // Gives back a handler, to be hung on an event or called at once. Only the first outcome
      // counts: a close after completion changes nothing.
      const fail = (reason: string) => () => reject(new Error(`speech:fail ${reason}`))
      // Each message starts the 30 seconds anew, so a long text may take longer in all.
      const wait = () => {
        clearTimeout(timer)
        timer = setTimeout(fail('timeout'), LONGEST_SILENCE)
      }
      wait()
      // A signal that was aborted before this point fires no further event.
      if (signal.aborted) fail('cancel')()
      signal.addEventListener('abort', fail('cancel'))
      socket.onerror = fail('connection')
      socket.onclose = fail('closed')
      socket.onopen = () => socket.send(JSON.stringify(startMessage(text, app_key)))
      socket.onmessage = ({ data }: MessageEvent<Blob | string>) => {
        wait()
        // Binary messages are sound, kept in the order of arrival; text messages carry JSON with
        // the state.
        if (typeof data !== 'string') return void sound.push(data)
        const { name } = JSON.parse(data).header
        if (name === 'SynthesisCompleted') resolve(new Blob(sound, { type: 'audio/wav' }))
        if (name === 'TaskFailed') fail(data)()
      }
    })
  } finally {
    clearTimeout(timer)
    socket.close()
  }
}

const startMessage = (text: string, appkey: string) => ({
  header: { message_id: newId(), task_id: newId(), namespace: NAMESPACE, name: 'StartSynthesis', appkey },
  payload: {
    voice: 'xiaoyun',
    format: 'wav',
    sample_rate: 16000,
    volume: 50,
    speech_rate: 0,
    pitch_rate: 0,
    enable_subtitle: false,
    text,
  },
  context: { sdk: { name: 'molvi', version: '1.0.0', language: 'typescript' } },
})

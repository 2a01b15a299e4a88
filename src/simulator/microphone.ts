import type { Recording } from '@/kit/device'
import { outside } from './outside'

/** Seven bits a byte, as sizes are written in the tags of sound files. */
const size = (value: number) => [21, 14, 7, 0].map(shift => (value >> shift) & 127)

const letters = (text: string) => [...new TextEncoder().encode(text)]

const tagged = (name: string, content: number[]) => [...letters(name), ...size(content.length), 0, 0, ...content]

/** One moment of silence: mono, 8 kHz, 8 kbit/s. */
const SILENCE = new Uint8Array(72)
SILENCE.set([0xff, 0xe3, 0x18, 0xc0])
const SILENCE_SECONDS = 0.072

/** A silent sound file that carries what was said as its transcription: the stand-in server reads it there. */
function recordingOf(words: string, seconds: number) {
  const UTF8 = 3
  const transcription = tagged('USLT', [UTF8, ...letters('zho'), 0, ...letters(words)])
  const tag = new Uint8Array([...letters('ID3'), 4, 0, 0, ...size(transcription.length), ...transcription])
  const frames = Array.from({ length: Math.ceil(seconds / SILENCE_SECONDS) }, () => SILENCE)
  return new Blob([tag, ...frames], { type: 'audio/mpeg' })
}

/** Hears what is typed into the panel. */
export function simulatedRecorder(): Recording {
  const began = performance.now()
  outside.isRecording = true
  return {
    async stop() {
      outside.isRecording = false
      return URL.createObjectURL(recordingOf(outside.words, (performance.now() - began) / 1000))
    },
  }
}

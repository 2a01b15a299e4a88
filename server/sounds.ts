/*
 * Computes two sounds, breath and walk, as formulas over time and serves them as WAV files. Each
 * formula gives one sample for a moment in seconds. On the first request for a name, played runs
 * its formula over the whole length, fades and clips it, has soundFile wrap the samples and keeps
 * the buffer; later requests get the same bytes.
 */
import { partOf } from './fileParts'
import { subject } from './frame'

// Sounds to listen to while one breathes or walks.

/** A sound file of one channel. */
export function soundFile(samples: Int16Array, rate: number) {
  const header = 44
  const file = Buffer.alloc(header + samples.length * 2)
  file.write('RIFF', 0)
  // RIFF counts what follows this field, so its own 8 bytes are left out; the data size further
  // down leaves out the whole header of 44.
  file.writeUInt32LE(file.length - 8, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  // Plain samples, two bytes each.
  file.writeUInt16LE(1, 20)
  file.writeUInt16LE(1, 22)
  file.writeUInt32LE(rate, 24)
  file.writeUInt32LE(rate * 2, 28)
  file.writeUInt16LE(2, 32)
  file.writeUInt16LE(16, 34)
  file.write('data', 36)
  file.writeUInt32LE(file.length - header, 40)
  samples.forEach((sample, place) => file.writeInt16LE(sample, header + place * 2))
  return file
}

const RATE = 11_025
const SECONDS = 180

const tone = (pitch: number, time: number) => Math.sin(2 * Math.PI * pitch * time)

const BREATH = { in: 4, whole: 10 }
const CHORDS = [
  [110, 165, 220, 277],
  [98, 147, 196, 247],
  [87, 131, 175, 220],
  [98, 147, 196, 294],
]

/** It grows while one breathes in and fades while one breathes out; a bell begins each breath. */
function breath(time: number) {
  const at = time % BREATH.whole
  const chord = CHORDS[Math.floor(time / BREATH.whole) % CHORDS.length]!
  // Rises from 0 to 1 in 4 seconds and falls back in 6: at 2 and at 7 seconds it is 0.5, and so is
  // swell. Both ends meet at 0, so the chord changes while the pad is quietest.
  const way = at < BREATH.in ? at / BREATH.in : (BREATH.whole - at) / (BREATH.whole - BREATH.in)
  const swell = 0.5 - Math.cos(Math.PI * way) / 2
  const pad = chord.reduce((sum, pitch) => sum + tone(pitch, time) + 0.4 * tone(pitch * 1.004, time), 0) / 6
  const bell = (tone(880, at) + 0.4 * tone(2217, at)) * Math.exp(-2.2 * at) * 0.16
  return pad * (0.06 + 0.5 * swell) + bell
}

const STEPS_A_MINUTE = 116
/** A scale without half tones: whatever follows on whatever sounds well. */
const SCALE = [330, 392, 440, 523, 587, 659]
const MELODY = [0, 2, 3, 2, 4, 3, 2, 0, 1, 2, 4, 5, 4, 2, 3, 1]
const BASSES = [110, 110, 87, 98]

/** One step a beat. */
function walk(time: number) {
  const beats = (time * STEPS_A_MINUTE) / 60
  const beat = Math.floor(beats)
  const at = ((beats - beat) * 60) / STEPS_A_MINUTE
  // The pitch starts near 170 Hz and drops quickly to 50, which makes the thump.
  const drum = Math.sin(2 * Math.PI * (50 * at + 4 * (1 - Math.exp(-at * 30)))) * Math.exp(-at * 14) * 0.55
  const bass = tone(BASSES[Math.floor(beat / 4) % BASSES.length]!, time) * Math.exp(-at * 5) * 0.25
  const half = (beats % 1) * 2
  const plucked = Math.floor(beats * 2)
  const sinceHalf = ((half % 1) * 30) / STEPS_A_MINUTE
  // Steps of 3 through 16 places reach each place once before repeating, and the start moves on by
  // one every 16 beats.
  const note = SCALE[MELODY[(plucked * 3 + Math.floor(beat / 16)) % MELODY.length]!]!
  const pluck =
    plucked % 4 === 3 ? 0 : (tone(note, time) + 0.3 * tone(note * 2, time)) * Math.exp(-sinceHalf * 11) * 0.16
  return drum + bass + pluck * Math.min(1, sinceHalf * 300)
}

const SOUNDS: Record<string, ((time: number) => number) | undefined> = { breath, walk }
const FADE = 3
const files = new Map<string, Buffer<ArrayBuffer>>()

/** Played once and kept: a phone asks for it in many parts. */
function played(name: string, sound: (time: number) => number) {
  const known = files.get(name)
  if (known) return known
  const samples = new Int16Array(RATE * SECONDS)
  for (let place = 0; place < samples.length; place++) {
    const time = place / RATE
    // Starts at a fifth, is full after 2.4 seconds and falls to zero over the last 3.
    const fade = Math.min(1, time / FADE + 0.2, (SECONDS - time) / FADE)
    // Clipping comes before scaling: an Int16Array wraps what exceeds 32,767, which would be heard
    // as a crack.
    samples[place] = Math.max(-1, Math.min(1, sound(time) * fade)) * 30_000
  }
  const file = soundFile(samples, RATE)
  files.set(name, file)
  return file
}

export const soundAddress = (name: string) => `/files/sound/${name}.wav`

export const sounds = subject()

sounds.get('/files/sound/:name{.+\\.wav}', c => {
  const name = c.req.param('name').replace('.wav', '')
  const sound = SOUNDS[name]
  if (!sound) return c.notFound()
  return partOf(c, played(name, sound), { 'Content-Type': 'audio/wav', 'Cache-Control': 'public, max-age=86400' })
})

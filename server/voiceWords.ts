const HEADER = 10

/** Sizes in these tags use seven bits of each byte. */
const sizeAt = (tag: Uint8Array, at: number) => tag.slice(at, at + 4).reduce((size, byte) => size * 128 + byte, 0)

/**
 * Nobody here understands speech: the recordings of the simulated microphone carry what was said as their
 * transcription (the frame USLT of an ID3v2.4 tag).
 */
export function wordsIn(recording: Uint8Array) {
  const latin = (from: number, to: number) => Buffer.from(recording.subarray(from, to)).toString('latin1')
  if (latin(0, 3) !== 'ID3') return ''
  const end = HEADER + sizeAt(recording, 6)
  for (let at = HEADER; at + HEADER < end;) {
    const size = sizeAt(recording, at + 4)
    if (latin(at, at + 4) === 'USLT') {
      // Encoding, language, and an empty description come first.
      return new TextDecoder().decode(recording.subarray(at + HEADER + 5, at + HEADER + size)).trim()
    }
    at += HEADER + size
  }
  return ''
}

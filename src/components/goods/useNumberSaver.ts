import { onBeforeUnmount } from 'vue'
import { onHide } from '@/kit/pages'

interface Line {
  /** What the server has. */
  saved: number
  wanted: number
  timer?: ReturnType<typeof setTimeout>
  running?: Promise<boolean>
}

const QUIET_MILLISECONDS = 500

/**
 * Saves numbers while they are changed as fast as one likes: each line for itself, and always the last value. `refused`
 * hears to which number a line falls back.
 */
export function useNumberSaver(
  save: (id: number, num: number) => Promise<unknown>,
  refused: (id: number, num: number, reason: unknown) => void,
) {
  const lines = new Map<number, Line>()

  async function send(id: number, line: Line) {
    while (line.wanted !== line.saved) {
      const num = line.wanted
      try {
        await save(id, num)
        line.saved = num
      } catch (reason) {
        // What was wanted since then may well be had.
        if (line.wanted !== num) continue
        line.wanted = line.saved
        refused(id, line.saved, reason)
        return false
      }
    }
    return true
  }

  function settle(id: number, line: Line) {
    clearTimeout(line.timer)
    line.running ??= send(id, line).finally(() => (line.running = undefined))
    return line.running
  }

  /** Resolves with whether the server has taken every number. */
  const flush = async () => (await Promise.all([...lines].map(([id, line]) => settle(id, line)))).every(Boolean)
  // Who leaves has made his changes; from another app he may never come back.
  onHide(() => void flush())
  onBeforeUnmount(() => void flush())

  let changes = 0

  /** Reads the lines from the server, again where a number was changed while they were on their way. */
  async function read<Lines>(load: () => Promise<Lines>): Promise<Lines> {
    await flush()
    const before = changes
    const lines = await load()
    return changes === before ? lines : read(load)
  }

  return {
    flush,
    read,
    /** Tells what the server has. */
    know: (id: number, num: number) => void lines.set(id, { saved: num, wanted: num }),
    change(id: number, num: number) {
      const line = lines.get(id)!
      changes++
      line.wanted = num
      clearTimeout(line.timer)
      line.timer = setTimeout(() => void settle(id, line), QUIET_MILLISECONDS)
    },
  }
}

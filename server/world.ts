import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'

/** The part of the server's state that belongs to one subject, with the content that it starts with. */
export interface Part<T> {
  name: string
  seed: () => T
}

export const part = <T>(name: string, seed: () => T): Part<T> => ({ name, seed })

const WRITE_DELAY = 100

/** Everything the server knows. With a file it survives a restart; without one it lives in memory alone. */
export class World {
  private parts: Record<string, unknown> = {}
  private timer?: ReturnType<typeof setTimeout>

  constructor(readonly file?: string) {
    if (file) this.parts = read(file)
  }

  /** The living state of a subject: what is changed in it is kept. */
  get<T>({ name, seed }: Part<T>): T {
    return (this.parts[name] ??= seed()) as T
  }

  /** Writes the state soon; several changes in a row are written once. */
  keep() {
    if (!this.file || this.timer) return
    this.timer = setTimeout(() => this.write(), WRITE_DELAY)
    this.timer.unref()
  }

  write() {
    clearTimeout(this.timer)
    this.timer = undefined
    if (!this.file) return
    mkdirSync(dirname(this.file), { recursive: true })
    // A crash while writing must not cost what was there before.
    writeFileSync(`${this.file}.new`, JSON.stringify(this.parts))
    renameSync(`${this.file}.new`, this.file)
  }

  reset() {
    this.parts = {}
    if (this.file) rmSync(this.file, { force: true })
  }
}

function read(file: string): Record<string, unknown> {
  let text: string
  try {
    text = readFileSync(file, 'utf8')
  } catch {
    return {}
  }
  try {
    return JSON.parse(text)
  } catch {
    renameSync(file, `${file}.broken`)
    console.error(`${file} 读不出来，已改名保留，服务器从初始数据开始。`)
    return {}
  }
}

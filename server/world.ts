import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

/** The part of the server's state that belongs to one subject, with the content that it starts with. */
export interface Part<T> {
  name: string
  /** Dates in it count from the day on which this server began, so that a restart moves none of them. */
  seed: (began: number) => T
}

export const part = <T>(name: string, seed: Part<T>['seed']): Part<T> => ({ name, seed })

const WRITE_DELAY = 100

/** Everything the server knows. With a file it survives a restart; without one it lives in memory alone. */
export class World {
  private parts: Record<string, unknown> = {}
  private began = Date.now()
  /** The parts as they were seeded in this run. */
  private seeded: Record<string, string> = {}
  private written = ''
  private timer?: ReturnType<typeof setTimeout>
  /** Uploads of a server without a file. */
  private uploads = new Map<string, Uint8Array>()

  constructor(readonly file?: string) {
    if (!file) return
    const { began = this.began, ...parts } = read(file)
    this.began = began
    this.parts = parts
  }

  /** The living state of a subject: what is changed in it is kept. */
  get<T>({ name, seed }: Part<T>): T {
    if (!(name in this.parts)) {
      this.parts[name] = seed(this.began)
      if (this.file) this.seeded[name] = JSON.stringify(this.parts[name])
    }
    return this.parts[name] as T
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
    const lines = [`"began":${this.began}`]
    for (const [name, value] of Object.entries(this.parts)) {
      const text = JSON.stringify(value)
      // What nobody has changed is seeded anew by the next start, whose seeds may be newer ones.
      if (text !== this.seeded[name]) lines.push(`${JSON.stringify(name)}:${text}`)
    }
    const text = `{${lines.join(',\n')}}`
    if (text === this.written) return
    mkdirSync(dirname(this.file), { recursive: true })
    // A crash while writing must not cost what was there before.
    writeFileSync(`${this.file}.new`, text)
    renameSync(`${this.file}.new`, this.file)
    this.written = text
  }

  reset() {
    this.parts = {}
    this.seeded = {}
    this.began = Date.now()
    this.uploads.clear()
    if (this.file) rmSync(this.uploadFolder, { recursive: true, force: true })
  }

  private get uploadFolder() {
    return `${this.file!.replace(/\.json$/, '')}-uploads`
  }

  saveUpload(name: string, content: Uint8Array) {
    if (!this.file) return void this.uploads.set(name, content)
    mkdirSync(this.uploadFolder, { recursive: true })
    writeFileSync(join(this.uploadFolder, name), content)
  }

  readUpload(name: string): Uint8Array {
    return this.file ? readFileSync(join(this.uploadFolder, name)) : this.uploads.get(name)!
  }
}

function read(file: string): Record<string, unknown> & { began?: number } {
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

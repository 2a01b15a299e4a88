import { createHmac, randomBytes, randomInt } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { renewed } from './olderIds'

/** The id of a seeded record that nobody can guess, by its kind and number; the same after each start. */
export type HiddenId = (kind: string, number: number) => number

/** The part of the server's state that belongs to one subject, with the content that it starts with. */
export interface Part<T> {
  name: string
  seed: (began: number, hiddenId: HiddenId) => T
  version?: number
}

/**
 * Names a part of the state. Dates in its seed count from "began", the start of this run, for as long as nobody has
 * changed it. Whoever gives its records another shape raises the version: what was saved in the old shape is then
 * forgotten and seeded anew.
 */
export const part = <Seed extends Part<object>['seed']>(name: string, seed: Seed, version?: number) => ({
  name,
  seed,
  version,
})

/** The highest id that each list has given: a phone may still hold that of a record that is gone. */
const lastIds = new WeakMap<object, number>()

/** The id of a record that is about to join a list; none is ever given twice. */
export function nextId(records: { id: number }[]) {
  const next = records.reduce((highest, { id }) => Math.max(highest, id), lastIds.get(records) ?? 0) + 1
  lastIds.set(records, next)
  return next
}

/** The id of a record that is shown to whoever has its link. Numbers in a row would show those of everybody. */
export const newHiddenId = () => randomInt(1e9, 2 ** 48)

const WRITE_DELAY = 100
/** Years of data take a while to write, and nobody is answered meanwhile: the next pause is so many times as long. */
const PAUSE_PER_WRITE = 10
const LAST_IDS = 'lastIds'
const SECRET = 'secret'

const newSecret = () => ({ key: randomBytes(32).toString('hex') })

const keyOf = (name: string, version = 1) => (version === 1 ? name : `${name} v${version}`)

/** Everything the server knows. With a file it survives a restart; without one it lives in memory alone. */
export class World {
  private file?: string
  private parts: Record<string, object> = {}
  private began = Date.now()
  /** The parts as they were seeded in this run. */
  private seeded: Record<string, string> = {}
  private ids: Record<string, number> = {}
  private secret = newSecret()
  private written = ''
  private timer?: ReturnType<typeof setTimeout>
  private pause = WRITE_DELAY
  /** Uploads of a server without a file. */
  private uploads = new Map<string, Uint8Array>()

  constructor(file?: string) {
    if (!file) return
    try {
      const { [LAST_IDS]: ids, [SECRET]: secret, ...parts } = read(file)
      this.ids = { ...ids }
      if (secret) this.secret = secret as typeof this.secret
      for (const [key, value] of Object.entries(secret ? parts : renewed(parts, this.hiddenId))) this.place(key, value)
      mkdirSync(dirname(file), { recursive: true })
      writeFileSync(`${file}.new`, '')
      rmSync(`${file}.new`)
      this.file = file
    } catch (error) {
      console.error(`Nothing can be saved to ${file}: what changes now is gone with the next start.`, String(error))
    }
  }

  private hiddenId: HiddenId = (kind, number) =>
    parseInt(createHmac('sha256', this.secret.key).update(`${kind} ${number}`).digest('hex').slice(0, 12), 16)

  private place<T extends object>(key: string, value: T) {
    if (this.ids[key]) lastIds.set(value, this.ids[key])
    this.parts[key] = value
    return value
  }

  /** The living state of a subject: what is changed in it is kept. */
  get<T extends object>({ name, seed, version }: Part<T>): T {
    const key = keyOf(name, version)
    const known = this.parts[key]
    if (known) return known as T
    for (let older = 1; older < (version ?? 1); older++) delete this.parts[keyOf(name, older)]
    const value = this.place(key, seed(this.began, this.hiddenId))
    if (this.file) this.seeded[key] = JSON.stringify(value)
    return value
  }

  /**
   * Changes the state wholly or not at all: what was changed before something failed is put back. It takes no promises,
   * since others change the state, too, while one waits.
   */
  wholly<Result>(change: Result extends PromiseLike<unknown> ? never : () => Result): Result {
    const putBack = this.remember()
    try {
      return change()
    } catch (error) {
      putBack()
      throw error
    }
  }

  /** Gives what would come of a change, and leaves everything as it is. */
  asIf<Result>(change: () => Result): Result {
    const putBack = this.remember()
    try {
      return change()
    } finally {
      putBack()
    }
  }

  private remember() {
    const before = new Map<object, object>()
    const remember = (value: unknown) => {
      if (typeof value !== 'object' || value === null || before.has(value)) return
      before.set(value, Array.isArray(value) ? value.slice() : { ...value })
      for (const inner of Object.values(value)) remember(inner)
    }
    remember(this.parts)
    return () => {
      // The records themselves stay: others may hold them.
      for (const [value, old] of before) {
        for (const key of Object.keys(value)) if (!Object.hasOwn(old, key)) Reflect.deleteProperty(value, key)
        if (Array.isArray(value)) value.length = (old as unknown[]).length
        Object.assign(value, old)
      }
    }
  }

  /** Writes the state soon; several changes in a row are written once. */
  keep() {
    if (!this.file || this.timer) return
    this.timer = setTimeout(() => {
      const start = performance.now()
      this.write()
      this.pause = Math.max(WRITE_DELAY, PAUSE_PER_WRITE * (performance.now() - start))
    }, this.pause)
    this.timer.unref()
  }

  write() {
    clearTimeout(this.timer)
    this.timer = undefined
    if (!this.file) return
    const lines: string[] = []
    for (const [key, value] of Object.entries(this.parts)) {
      const text = JSON.stringify(value)
      // What nobody has changed is seeded anew by the next start, with its newer seeds and its own today.
      if (text !== this.seeded[key]) lines.push(`${JSON.stringify(key)}:${text}`)
      const last = lastIds.get(value)
      if (last) this.ids[key] = last
    }
    const own = [`"${LAST_IDS}":${JSON.stringify(this.ids)}`, `"${SECRET}":${JSON.stringify(this.secret)}`]
    const text = `{${[...own, ...lines].join(',\n')}}`
    if (text === this.written) return
    try {
      // A crash while writing must not cost what was there before.
      writeFileSync(`${this.file}.new`, text)
      renameSync(`${this.file}.new`, this.file)
      this.written = text
    } catch (error) {
      console.error(`${this.file} could not be written; the next change tries again.`, String(error))
    }
  }

  reset() {
    this.parts = {}
    this.seeded = {}
    this.ids = {}
    this.secret = newSecret()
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

const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** What an earlier run has saved. A file that makes no sense is kept under a name that no other has. */
function read(file: string): Record<string, object> {
  if (!existsSync(file)) return {}
  try {
    const saved: unknown = JSON.parse(readFileSync(file, 'utf8'))
    if (isRecord(saved)) return Object.fromEntries(Object.entries(saved).filter(([, value]) => value instanceof Object))
  } catch {
    // Said below.
  }
  let kept = `${file}.broken`
  for (let count = 2; existsSync(kept); count++) kept = `${file}.broken-${count}`
  renameSync(file, kept)
  console.error(`${file} can't be read. It is kept as ${kept}; the server starts with fresh data.`)
  return {}
}

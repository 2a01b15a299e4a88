import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ownFile } from './ownFile'
import { nextId, part, World } from './world'

let folder = ''
let file = ''
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'world-'))
  file = join(folder, 'state.json')
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
  rmSync(folder, { recursive: true })
})

const notes = (version?: number) => part('notes', began => [{ id: 1, at: began }], version)
const diary = part('diary', began => [{ id: 1, at: began }])

/** What a server finds that starts with this file, after what it did is saved. */
function run<T>(doIt: (world: World) => T) {
  const world = new World(file)
  const result = doIt(world)
  world.write()
  return result
}

test('dates stay where somebody has changed something, and count from today elsewhere', () => {
  vi.useFakeTimers({ toFake: ['Date'], now: 1000 })
  run(world => {
    world.get(notes()).push({ id: 2, at: 7 })
    world.get(diary)
  })
  vi.setSystemTime(5000)
  run(world => {
    expect(world.get(notes()).map(({ at }) => at)).toEqual([1000, 7])
    expect(world.get(diary)).toEqual([{ id: 1, at: 5000 }])
  })
})

test('records of an older shape are forgotten and seeded anew', () => {
  run(world => world.get(notes()).push({ id: 2, at: 7 }))
  run(world => expect(world.get(notes(3))).toHaveLength(1))
  run(world => world.get(notes(3)).push({ id: 2, at: 8 }))
  run(world => expect(world.get(notes(3))).toHaveLength(2))
  expect(readFileSync(file, 'utf8')).not.toContain('"at":7')
})

test('an id is never given twice, though its record is gone and the server began anew', () => {
  const add = (world: World) => {
    const all = world.get(notes())
    const id = nextId(all)
    all.push({ id, at: 0 })
    all.pop()
    return id
  }
  expect([run(add), run(add), run(add)]).toEqual([2, 3, 4])
})

test('a file that makes no sense is kept, each under a name of its own', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const contents = ['{"notes":[{"id"', 'null', '[1]']
  for (const content of contents) {
    writeFileSync(file, content)
    run(world => expect(world.get(notes())).toHaveLength(1))
  }
  const kept = readdirSync(folder).filter(name => name.includes('broken'))
  expect(kept.map(name => readFileSync(join(folder, name), 'utf8')).sort()).toEqual(contents.sort())
})

test('a server that can save nothing says so and serves all the same', () => {
  const said = vi.spyOn(console, 'error').mockReturnValue()
  writeFileSync(file, '{}')
  const world = new World(join(file, 'below.json'))
  world.get(notes()).push({ id: 2, at: 7 })
  world.saveUpload('me.png', new Uint8Array([1]))
  world.write()
  expect(world.readUpload('me.png')).toEqual(new Uint8Array([1]))
  expect(said).toHaveBeenCalledOnce()
})

test('of two servers that want one file the second takes another, until the first has ended', async () => {
  vi.spyOn(console, 'info').mockReturnValue()
  const first = await ownFile(file)
  const second = await ownFile(file)
  expect([first.file, second.file]).toEqual([file, join(folder, 'state-2.json')])
  first.release()
  const third = await ownFile(file)
  expect(third.file).toBe(file)
  for (const { release } of [second, third]) release()
})

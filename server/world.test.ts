/*
 * Checks what outlives a restart of the server's state and what is seeded anew. Most tests play
 * several starts in a row: each opens a new `World` or server on the same file, changes or reads
 * something and writes it back. Others put a file there by hand, as an earlier run or a crash
 * might have left it, or take away the chance to save. Each test has a temporary folder of its
 * own, so the first start finds no file unless the test wrote one.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ownFile } from './ownFile'
import { createServer } from './app'
import type { Call } from './frame'
import { balanceOf, earnings, KINDS } from './ledger'
import { phoneOf } from './testing'
import { nextId, part, World } from './world'

let folder = ''
let file = ''
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'world-'))
  file = join(folder, 'state.json')
})
afterEach(() => {
  // Clock and console are shared by the tests, so a fake left in place would reach the next one.
  vi.useRealTimers()
  vi.restoreAllMocks()
  rmSync(folder, { recursive: true })
})

/**
 * A function, so that one name can be asked for in different versions: without a number the key is
 * `notes`, with 3 it is `notes v3`.
 */
const notes = (version?: number) => part('notes', began => [{ id: 1, at: began }], version)
const diary = part('diary', began => [{ id: 1, at: began }])

/** What a server finds that starts with this file, after what it did is saved. */
function run<T>(doIt: (world: World) => T) {
  const world = new World(file)
  const result = doIt(world)
  // Writes at once instead of waiting for the timer, so the next run finds the file complete.
  world.write()
  return result
}

// The diary still equals its seed when the first run ends, so it is left out of the file, and the
// second run seeds it at 5000. The notes were changed and are saved whole, seeded record included,
// which keeps its 1000.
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
  // Asking for version 3 deletes the parts saved under versions 1 and 2, so only the one seeded
  // record is there.
  run(world => expect(world.get(notes(3))).toHaveLength(1))
  run(world => world.get(notes(3)).push({ id: 2, at: 8 }))
  run(world => expect(world.get(notes(3))).toHaveLength(2))
  expect(readFileSync(file, 'utf8')).not.toContain('"at":7')
})

// After the push and pop the list equals its seed and is not saved. Only the highest id given
// reaches the file, and the next run counts on from it: 2, then 3, then 4.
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

test('weigh-ins and photos of an older file can no longer be counted through, and what names them still does', async () => {
  // The weight tells the records apart once their ids have changed: 61 was id 1 and 62 was id 2.
  const weighIn = (id: number) => ({ id, user_id: 10086, created_at: id, weight: `${60 + id}`, impedance: '480' })
  const photo = (id: number, upload_type: string) => ({ id, user_id: 10086, upload_type, name: `${id}.png` })
  const draft = { id: 9, user_id: 10086, title: '', topics: [], is_draft: true, photos: [{ id: 3, url: '/3.png' }] }
  const older = {
    'scaleRecords v4': [weighIn(1), weighIn(2)],
    uploads: [photo(1, 'scale_contrast_img'), photo(2, 'scale_contrast_img'), photo(3, 'feedback_img')],
    stories: [{ ...draft, before: weighIn(1), after: weighIn(2) }],
    answerDrafts: [
      {
        user_id: 10086,
        question_id: 1,
        value: JSON.stringify([
          { type: 7, myAnswer: [3] },
          { type: 5, myAnswer: [3] },
        ]),
      },
    ],
  }
  // Holds no secret, which is how `World` knows an older file and has its ids renewed.
  writeFileSync(file, JSON.stringify(older))
  const server = createServer({ file })
  const guest = await phoneOf(server).start()
  const shared = async (type: number, first: number, last: number) =>
    (await guest.get(`/api/scale/get/scale/info?type=${type}&first_id=${first}&last_id=${last}&user_id=10086`)).body
      .data
  // The old numbers must lead nowhere, for either type.
  expect([await shared(1, 1, 2), await shared(2, 1, 2)]).toEqual([undefined, undefined])

  const owner = await phoneOf(server).as(10086)
  const story = (await owner.get('/api/fat/article/draft')).body.data
  // With the ids that the owner's draft now names, the same guest still gets the records.
  expect(await shared(1, story.fat_ago.id, story.fat_after.id)).toMatchObject({ last_data: { weight: '62' } })
  // Sends the new ids back as the app would, to show that a saved draft still finds its weigh-in.
  const form = { draft: 1, reduce_fat_ago_id: story.fat_ago.id, reduce_fat_ago_image: story.reduce_fat_ago_image }
  expect((await owner.post('/api/fat/article/store', form)).status).toBe(200)
  expect((await owner.get('/api/fat/article/draft')).body.data.fat_ago.weight).toBe('61')

  const [photos, options] = JSON.parse((await owner.get('/api/questions/draft/1')).body.data.value)
  // Both answers held a 3, but only the first meant an upload. It must get the same new id as the
  // photo in the story, while the chosen option stays 3.
  expect([photos.myAnswer, options.myAnswer]).toEqual([[story.reduce_fat_ago_image], [3]])

  server.world.write()
  // The file now has a secret, so this start must leave the ids alone and not renew them a second
  // time.
  const again = await phoneOf(createServer({ file })).as(10086)
  expect((await again.get('/api/fat/article/draft')).body.data.fat_ago.id).toBe(story.fat_ago.id)
  // Writing also clears a pending timer, which could otherwise fire after the folder is removed.
  again.server.world.write()
})

test('money and what came of an order are still there after an update', () => {
  // Saved under the plain name `ledger`. Raising that part's version would drop this line and the
  // money with it. The order's number stands in the remark alone, and the earnings must still be
  // found by it.
  const line = { id: 1, user_id: 10086, account: 'balance', amount: 700, created_at: 1 }
  writeFileSync(file, JSON.stringify({ ledger: [{ ...line, kind: KINDS.income, remark: '20261224101863715672' }] }))
  const server = createServer({ file })
  // Holds just what the two ledger functions need here; one that reads more of the call would need
  // a fuller stand.
  const c = { var: { world: server.world } } as Call
  expect([balanceOf(c, 10086, 'balance'), earnings(c, 10086, '20261224101863715672')]).toEqual([700, 700])
  server.world.write()
})

test('a file that makes no sense is kept, each under a name of its own', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  // One is cut off in the middle; the other two are valid JSON but not an object with parts.
  const contents = ['{"notes":[{"id"', 'null', '[1]']
  for (const content of contents) {
    writeFileSync(file, content)
    run(world => expect(world.get(notes())).toHaveLength(1))
  }
  const kept = readdirSync(folder).filter(name => name.includes('broken'))
  // Sorted on both sides, since the folder need not list the files in the order they were made.
  expect(kept.map(name => readFileSync(join(folder, name), 'utf8')).sort()).toEqual(contents.sort())
})

test('a server that can save nothing says so and serves all the same', () => {
  const said = vi.spyOn(console, 'error').mockReturnValue()
  writeFileSync(file, '{}')
  // The parent of this path is a plain file, so no folder can be made there. The constructor
  // reports that and goes on in memory.
  const world = new World(join(file, 'below.json'))
  world.get(notes()).push({ id: 2, at: 7 })
  world.saveUpload('me.png', new Uint8Array([1]))
  world.write()
  expect(world.readUpload('me.png')).toEqual(new Uint8Array([1]))
  // The later `write` returns early without a file, so the constructor's message stays the only
  // one.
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
  // The first was released above; these two must be let go as well, so that nothing is held after
  // the test.
  for (const { release } of [second, third]) release()
})

/*
 * Checks the helpers that routes lean on by driving them through a small subject of its own, with
 * 23 notes as records. A request passes the middleware, which sets the world and the token, then
 * reaches a route, and a thrown refusal ends in onError as a status. The last table calls flag,
 * ids and whole directly, without a request.
 */
import { expect, test } from 'vitest'
import { flag, ids, own, paged, Refusal, sessions, state, subject, whole } from './frame'
import { part, World } from './world'

/**
 * Odd ids belong to 10086 and even ones to 10087, so note 2 exists but is somebody else's.
 */
const notes = part('notes', () =>
  Array.from({ length: 23 }, (_, place) => ({ id: place + 1, user_id: 10086 + (place % 2) })),
)

/** A subject as others are, asked by one person. */
function asked(user_id: number) {
  const world = new World()
  world.get(sessions).tokens.phone = { user_id }
  const routes = subject()
  routes.use((c, next) => {
    c.set('world', world)
    c.set('token', 'phone')
    return next()
  })
  routes.get('/notes', c => c.json(paged(c, state(c, notes))))
  routes.get('/notes/:id', c => c.json(own(c, state(c, notes))))
  // Other errors become 500, so a 400 in the tests stands for a refusal and not for a crash.
  routes.onError((error, c) => c.text(error.message, error instanceof Refusal ? error.status : 500))
  return (path: string) => routes.request(path)
}

test('a record opens only for the person whom it belongs to', async () => {
  const ask = asked(10086)
  expect(await (await ask('/notes/1')).json()).toEqual({ id: 1, user_id: 10086 })
  // Somebody else's note, an absent one and an unreadable id get the same answer.
  for (const id of ['2', '99', 'x']) expect((await ask(`/notes/${id}`)).status).toBe(400)
  expect((await asked(0)('/notes/1')).status).toBe(401)
})

test.each([
  ['', 1, 10, true],
  ['?page=3', 3, 3, false],
  ['?page=9', 9, 0, false],
  ['?page=x', 1, 10, true],
])('of 23 records /notes%s is page %i with %i of them', async (query, current_page, length, hasNext) => {
  const page = await (await asked(10086)(`/notes${query}`)).json()
  expect(page).toMatchObject({ current_page, last_page: 3, total: 23, per_page: 10 })
  expect(page.data).toHaveLength(length)
  expect(Boolean(page.next_page_url)).toBe(hasNext)
})

test.each([
  [1, true, [1], 1],
  ['1', true, [1], 1],
  [0, false, [0], 0],
  ['0', false, [0], 0],
  ['3,4', false, [3, 4], undefined],
  [[3, '4'], false, [3, 4], undefined],
  [1.5, false, [1.5], undefined],
  [10, false, [10], undefined],
  ['', false, [], undefined],
  [null, false, [], undefined],
  [{}, false, [], undefined],
])('%j is read as the flag %s, the ids %j and the digit %s', (sent, isSet, list, digit) => {
  expect(flag(sent)).toBe(isSet)
  expect(ids(sent)).toEqual(list)
  // 1.5 lies within the limits but is no integer; 10 is an integer but lies beyond them.
  const read = () => whole(sent, 0, 9, '请输入数字')
  if (digit === undefined) expect(read).toThrow('请输入数字')
  else expect(read()).toBe(digit)
})

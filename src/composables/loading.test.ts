/*
 * Checks how useLoad, usePagedList and usePersonData behave when answers come late, fail, or
 * belong to somebody else. Each test mounts a composable on a page in front and hands it a fake
 * server, whose calls stay open until the test answers them by their place in the order of
 * sending. Hiding and showing the page, the shared networkType and the store's login status then
 * set off further loads. Which index of calls exists is therefore itself a check: a load that was
 * never sent has nothing to answer.
 */
import { nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { isForUsers, refusalOf } from '@/common/call'
import { networkType } from '@/kit/network'
import { inFront } from '@/kit/testing'
import { useStore } from '@/store'
import type { PagedList } from '@/store/services'
import { useLoad } from './useLoad'
import { usePagedList } from './usePagedList'
import { usePersonData } from './usePersonData'

/** Runs the setup of a page that is in front. */
function onPage<Result>(setup: () => Result) {
  let result: Result
  const page = inFront({
    setup() {
      result = setup()
      return () => null
    },
  })
  // The setup must have run by the time inFront returns, or the tests would get none of its refs.
  return { page, ...result! }
}

/** A call to the server whose answers the test gives when it likes. */
function server<Answer>() {
  // Kept in the order of sending, so that a test can answer a later call before an earlier one.
  const calls: {
    with: unknown[]
    answer: (answer: Answer) => Promise<void>
    refuse: (body?: object) => Promise<void>
  }[] = []
  // A timer runs after the promise callbacks that are already queued, so whoever awaits an answer
  // sees its effects on the refs.
  const settled = () => new Promise<void>(resolve => setTimeout(resolve))
  const load = vi.fn((...args: unknown[]) => {
    return new Promise<Answer>((resolve, reject) => {
      calls.push({
        with: args,
        answer: answer => (resolve(answer), settled()),
        refuse: (body = { error_msg: '系统繁忙' }) => (reject(body), settled()),
      })
    })
  })
  return { load, calls }
}

/**
 * The total stays 0 even beside rows, so the end of a list has to be told from current_page and
 * last_page.
 */
const listPage = <Item>(current_page: number, last_page: number, data: Item[]) => ({
  data,
  current_page,
  last_page,
  total: 0,
  per_page: 2,
})

test('what could not be loaded is asked for again by hand, on the way back and with the network', async () => {
  const { load, calls } = server<string | undefined>()
  const { page, data, error } = onPage(() => useLoad(load))
  await calls[0]!.refuse()
  expect(error.value).toEqual({ error_msg: '系统繁忙' })

  page.hide()
  page.show()
  // An answer without data would leave the page waiting for ever, and another one would be no better.
  await calls[1]!.answer(undefined)
  // An empty answer counts as a failure too, so there is an error that the returning network can
  // mend.
  expect(refusalOf(error.value)).not.toBe('')
  networkType.value = 'none'
  // The watcher has to see the loss of the network by itself; without this tick both changes would
  // reach it as one.
  await nextTick()
  networkType.value = 'wifi'
  await nextTick()
  await calls[2]!.answer('订单')
  expect([data.value, error.value]).toEqual(['订单', undefined])

  page.hide()
  page.show()
  // Once the data are there, coming back to the page sends nothing: the three calls are the first
  // load, the return and the network.
  expect(load).toHaveBeenCalledTimes(3)
})

test('what is only for users is asked for again after a login, and not by a guest who comes back', async () => {
  const { load, calls } = server<string>()
  const { page, data, error } = onPage(() => useLoad(load, { everyShow: true }))
  await calls[0]!.refuse({ error_code: 'NO LOGIN', error_msg: '' })
  page.hide()
  page.show()
  networkType.value = 'none'
  await nextTick()
  networkType.value = 'wifi'
  await nextTick()
  // Even with everyShow neither the return nor the network sends a second call, since a guest
  // would be refused again.
  expect(load).toHaveBeenCalledOnce()
  expect(isForUsers(error.value)).toBe(true)

  useStore().GET_STATUS({ is_user: 1, user_id: 7 })
  await nextTick()
  await calls[1]!.answer('订单')
  expect([data.value, error.value]).toEqual(['订单', undefined])
  // The login ended on the server: what he saw was his own.
  page.hide()
  page.show()
  await calls[2]!.refuse({ error_code: 'NO LOGIN', error_msg: '' })
  // A refusal for want of a login clears the data, unlike an ordinary failed refresh, which leaves
  // them standing.
  expect([data.value, isForUsers(error.value)]).toEqual([undefined, true])
})

test('what is another answer for each person is read again after a login, not once he is known', async () => {
  const store = useStore()
  store.GET_STATUS({})
  const { load, calls } = server<string>()
  const { data, outdated } = onPage(() => useLoad(load, { personal: true }))
  await calls[0]!.answer('送软尺')
  store.GET_STATUS({ is_user: 0 })
  await nextTick()
  // Going from unknown to known as a guest changes nobody's answer, so the first one is kept.
  expect(load).toHaveBeenCalledOnce()
  store.GET_STATUS({ is_user: 1, user_id: 7 })
  await nextTick()
  // The guest's answer stays on the screen, marked as outdated, until the user's own has come.
  expect([data.value, outdated.value]).toEqual(['送软尺', true])
  await calls[1]!.answer('没有赠品')
  expect([data.value, outdated.value]).toEqual(['没有赠品', false])
})

test("what belongs to a person comes as soon as he is known, and is not the next one's", async () => {
  const store = useStore()
  store.GET_STATUS({})
  const { load, calls } = server<{ weight: number }>()
  const { summary, waiting } = onPage(() =>
    usePersonData(
      load,
      () => 0,
      () => undefined,
    ),
  )
  await nextTick()
  store.GET_STATUS({ is_user: 1, user_id: 7 })
  await nextTick()
  expect(waiting.value).toBe(true)
  await calls[0]!.answer({ weight: 60 })
  expect(summary.value).toEqual({ weight: 60 })
  // Both changes fall into one tick, so the page never sees a moment without a user. The data of
  // user 7 must go all the same.
  store.forgetUser()
  store.GET_STATUS({ is_user: 1, user_id: 8 })
  await nextTick()
  expect([summary.value, waiting.value]).toEqual([{}, true])
  await calls[1]!.answer({ weight: 80 })
  // Two calls in all, one for each person: none was sent while the user was still unknown.
  expect([summary.value, load.mock.calls.length]).toEqual([{ weight: 80 }, 2])
})

test('a form takes over the first data, and then keeps what was typed', async () => {
  const { load, calls } = server<string>()
  const day = ref('一')
  const typed = ref('')
  const { reload } = onPage(() => useLoad(load, { follows: day, fill: text => (typed.value = text) }))
  // Sent while the first load is still open, which makes calls[0] the older of two and calls[1]
  // the one that counts.
  void reload()
  await calls[1]!.answer('周一')
  expect(typed.value).toBe('周一')
  typed.value = '星期一'
  // The overtaken answer arrives after the user has typed and must not write over his text.
  await calls[0]!.answer('周一')
  void reload()
  await calls[2]!.answer('周一')
  expect(typed.value).toBe('星期一')
  // With another day the form begins anew: its first answer is filled in again, over what was
  // typed.
  day.value = '二'
  await nextTick()
  await calls[3]!.answer('周二')
  expect(typed.value).toBe('周二')
})

test('data of an earlier choice neither arrive late nor stay when the new ones fail', async () => {
  const { load, calls } = server<string>()
  const day = ref('一')
  const { data, error, outdated } = onPage(() => useLoad(() => load(day.value), { follows: day }))
  await calls[0]!.answer('周一')
  day.value = '二'
  await nextTick()
  day.value = '三'
  await nextTick()
  await calls[1]!.answer('周二')
  // The answer for the second day is dropped because the third has been chosen. What stays visible
  // is the first day's, marked as outdated.
  expect([data.value, outdated.value]).toEqual(['周一', true])
  await calls[2]!.refuse()
  // The old data go when the new choice fails, as they would otherwise stand under the wrong day.
  expect([data.value, outdated.value, error.value]).toEqual([undefined, false, { error_msg: '系统繁忙' }])
})

test('a refresh that fails leaves what the user sees', async () => {
  const { load, calls } = server<string>()
  const { data, error, reload } = onPage(() => useLoad(load))
  await calls[0]!.answer('订单')
  void reload()
  await calls[1]!.refuse()
  // Here the choice is the same, so the data still fit, and the failure isn't put into error
  // either.
  expect([data.value, error.value]).toEqual(['订单', undefined])
})

test('a list grows page by page, asks again for a page that failed, and starts anew with another filter', async () => {
  const { load, calls } = server<PagedList<string>>()
  const status = ref(1)
  const { items, state, next } = onPage(() => usePagedList(page => load(status.value, page), { follows: status }))
  // The first page is still on its way, so this sends nothing; the list of calls at the end has
  // [1, 1] just once.
  void next()
  await calls[0]!.answer(listPage(1, 3, ['a', 'b']))
  expect(state.value).toBe('more')

  void next()
  await calls[1]!.refuse()
  expect([items.value, state.value]).toEqual([['a', 'b'], 'failed'])
  // Asks for page 2 again: a failed page doesn't move the count on.
  void next()
  await calls[2]!.answer(listPage(2, 3, ['c']))
  expect(items.value).toEqual(['a', 'b', 'c'])

  void next()
  // Page 3 of the old filter is open at this moment. Its answer comes below as calls[3] and must
  // not get into the new list.
  status.value = 2
  await nextTick()
  await calls[3]!.answer(listPage(3, 3, ['late']))
  // An empty list has 0 as its last page, which is less than the current page 1 and still means
  // the end.
  await calls[4]!.answer(listPage(1, 0, []))
  expect([items.value, state.value]).toEqual([[], 'noMore'])
  expect(load.mock.calls).toEqual([
    [1, 1],
    [1, 2],
    [1, 2],
    [1, 3],
    [2, 1],
  ])
})

test('a list leaves nothing out after something in it was deleted', async () => {
  const { load, calls } = server<PagedList<{ id: number }>>()
  const entries = (...ids: number[]) => ids.map(id => ({ id }))
  const { items, state, next, remove } = onPage(() => usePagedList(load))
  await calls[0]!.answer(listPage(1, 3, entries(1, 2)))
  // On the server the rows move up: pages [1, 2] and [3, 4] become [2, 3] and [4]. Going straight
  // on to page 2 would skip row 3, so page 1 is read again first.
  await remove(Promise.resolve(), ({ id }) => id === 1)
  // The next page waits until the gap is filled.
  void next()
  expect([items.value, state.value]).toEqual([entries(2), 'loading'])
  await calls[1]!.answer(listPage(1, 2, entries(2, 3)))
  void next()
  await calls[2]!.answer(listPage(2, 2, entries(4)))
  expect(items.value).toEqual(entries(2, 3, 4))
  expect(load.mock.calls).toEqual([[1], [1], [2]])
})

test('a row that new ones have moved onto the next page comes once, and a page of such rows is passed over', async () => {
  const { load, calls } = server<{ list: PagedList<object>; data: string }>()
  // All three carry the number 1 but are of different kinds, so none may be taken for a repeat of
  // another.
  const [entry, post, article] = [{ id: 1 }, { type: 2, circle_article_id: 1 }, { type: 1, article_id: 1 }]
  const { items, data, state, next } = onPage(() => usePagedList(load))
  await calls[0]!.answer({ list: listPage(1, 4, [entry, post]), data: '第一页' })
  void next()
  // Page 2 brings nothing new, so page 3 is asked for without another next(); that is why calls[2]
  // exists below.
  await calls[1]!.answer({ list: listPage(2, 4, [{ ...entry }, { ...post }]), data: '第二页' })
  // Rows without an id are never the same, nor are several of one person.
  const [paid, earned, nameless] = [{ user_id: 7, created_at: 1 }, { user_id: 7, created_at: 2 }, { name: '李' }]
  await calls[2]!.answer({ list: listPage(3, 4, [{ ...post }, article, nameless, paid]), data: '第三页' })
  void next()
  await calls[3]!.answer({ list: listPage(4, 4, [{ ...nameless }, { ...paid }, earned]), data: '第四页' })
  // The nameless row appears twice, as nothing identifies it. The repeated payment is dropped,
  // while the other row of user 7 stays because its created_at differs.
  expect(items.value).toEqual([entry, post, article, nameless, paid, nameless, earned])
  expect([data.value, state.value]).toEqual(['第四页', 'noMore'])
})

test('a list leaves nothing out when more is deleted than answers come', async () => {
  const { load, calls } = server<PagedList<{ id: number }>>()
  const entries = (...ids: number[]) => ids.map(id => ({ id }))
  const { items, state, next, remove } = onPage(() => usePagedList(load))
  await calls[0]!.answer(listPage(1, 4, entries(1, 2)))
  void next()
  await calls[1]!.answer(listPage(2, 4, entries(3, 4)))
  // Leaves page 3 open, so three pages have been asked for when the deletions begin.
  void next()
  for (const gone of [1, 2, 3]) await remove(Promise.resolve(), ({ id }) => id === gone)
  // These were asked for before the last one was gone.
  for (const call of calls.slice(2, -3)) await call.answer(listPage(2, 3, entries(4, 5)))
  // The late answers held rows 4 and 5, yet 5 isn't shown: they may describe the list as it was
  // before the last deletion.
  expect([items.value, state.value]).toEqual([entries(4), 'loading'])

  // Without rows 1 to 3 the server has two pages left, [4, 5] and [6, 7]. The third page, read
  // again as well, is now past the end and empty.
  const pages = [entries(4, 5), entries(6, 7), []]
  // Counted from the end, because the number of calls that the earlier deletions set off doesn't
  // matter here.
  expect(calls.slice(-3).map(call => call.with)).toEqual([[1], [2], [3]])
  for (const [place, call] of calls.slice(-3).entries()) await call.answer(listPage(place + 1, 2, pages[place]!))
  expect([items.value, state.value]).toEqual([entries(4, 5, 6, 7), 'noMore'])
})

/*
 * Checks which text a refused call rejects with, and whether it is shown, when the server gives no
 * reason; the request layer is replaced by one that refuses at once.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { alert } from './alert'
import { call } from './call'
import { ajax } from './request'

vi.mock('./request', () => ({ ajax: vi.fn() }))
const say = vi.spyOn(alert, 'error').mockReturnValue(undefined)
beforeEach(() => void say.mockClear())

test.each([
  ['a change is told', 'POST', {}, '没有成功，请再试一次', true],
  ['a change with words of its own is told in these', 'POST', { noReason: '参数错误' }, '参数错误', true],
  ['a change whose screen speaks for itself gives it the words', 'PUT', { quiet: true }, '没有成功，请再试一次', false],
  ['a page that lacks its data says so itself', 'GET', {}, '', true],
  ['what the app only counts is nobody’s concern', 'POST', { reads: true }, '', true],
] as const)('a refusal without a reason: %s', async (_, type, options, error_msg, isSaid) => {
  // `errorHandle` has no such code; with one it knows, `isTold` would leave the text empty in each
  // case.
  vi.mocked(ajax).mockImplementation(({ errorFun }) => errorFun?.({ error_code: 'REFUSED', error_msg: '' }, 422))
  await expect(call(type, '/api/some', {}, options)).rejects.toMatchObject({ error_msg })
  // An empty text still reaches `alert.error`, which shows nothing for it; here only `quiet`
  // prevents the call.
  expect(say.mock.calls).toEqual(isSaid ? [[error_msg]] : [])
})

/*
 * Follows a template the way a page uses it. Its JSON text is taken apart into completed modules,
 * records known by id alone are held back, the server is asked about the refreshable modules, and
 * its answer is laid into the template's order.
 */
import { expect, test } from 'vitest'
import type { TemplateModule } from '@/api/templates'
import { refreshRequest, takeApart, withFreshContent, withoutBareRecords } from './templates'

/**
 * Its records carry nothing but an id, so they count as bare until a test adds a field.
 */
const module = (key: string, moduleName: string, ids: unknown[] = []): TemplateModule => ({
  key,
  moduleName,
  dataType: 2,
  data: { content: ids.map(id => ({ id })), options: {}, style: {} },
})

// An unknown module name stays in the list, while the second header is in neither place: `c` isn't
// the first of its kind, yet its name keeps it out of the list.
test('a template is taken apart into header, bar, buttons and the modules in their order', () => {
  const parts = takeApart(
    JSON.stringify([
      module('a', 'swiper'),
      module('b', 'header'),
      module('c', 'header'),
      module('d', 'nonsense'),
      { key: 'e', moduleName: 'hover_button', list: [{ key: 'f', data: {} }] },
    ]),
  )
  expect(parts.header?.key).toBe('b')
  expect(parts.footer).toBeUndefined()
  expect(parts.buttons.map(button => button.key)).toEqual(['f'])
  expect(parts.list.map(({ key }) => key)).toEqual(['a', 'd'])
})

test.each([
  ['no data at all', { moduleName: 'swiper' }, { content: [], options: {}, style: {} }],
  [
    'empty members',
    { moduleName: 'blanks', data: { content: null, style: null } },
    { content: {}, options: {}, style: {} },
  ],
  [
    'an entry without picture and link',
    { moduleName: 'nav_bar', data: { content: [null, { key: 'a', link: { path: '/a', form: null } }, {}] } },
    {
      content: [
        { img: { url: '' }, link: { path: '/a' } },
        { img: { url: '' }, link: {} },
      ],
    },
  ],
  [
    'articles, which are known by their ids',
    { moduleName: 'multiline', data: { content: [{ id: 7 }] } },
    { content: [{ id: 7 }] },
  ],
])('a module is completed that has %s', (_, module, expected) => {
  // The leading null is dropped while the JSON is parsed, so the module under test moves up to
  // position 0.
  expect(takeApart(JSON.stringify([null, module])).list[0]!.data).toMatchObject(expected)
})

// The type stays the text '2' because it is read from the parsed JSON before tidying. The null in
// front shows that both lists still agree on positions.
test('the code of a module’s source goes back as it came', () => {
  const { list } = takeApart(JSON.stringify([null, { ...module('goods', 'goods_group', ['3']), dataType: '2' }]))
  expect(refreshRequest(list)).toEqual([{ uuid: 'goods', type: '2', ids: '3' }])
})

test('records of which only the id is known are drawn once the server has told the rest', () => {
  const list = [module('news', 'multiline', [7, 8]), module('pictures', 'swiper', [1])]
  // One more field is enough: 8 is kept and 7 goes. The swiper keeps its bare record because its
  // kind is never refreshed.
  list[0]!.data.content[1].title = '多喝水'
  expect(withoutBareRecords(list).map(({ data }) => data.content)).toEqual([[{ id: 8, title: '多喝水' }], [{ id: 1 }]])
})

// An id listed twice is drawn twice, and 9, which the template doesn't name, is ignored. Ids are
// compared strictly, so the text '7' doesn't find the record 7 and the news end up empty.
test('fresh records stand in the order of the template', () => {
  const list = [
    module('goods', 'goods_group', [3, 5, 3]),
    module('news', 'multiline', ['7']),
    module('pictures', 'swiper', [1]),
  ]
  expect(refreshRequest(list)).toEqual([
    { uuid: 'goods', type: 2, ids: '3,5,3' },
    { uuid: 'news', type: 2, ids: '7' },
  ])
  const drawn = withFreshContent(list, [
    { uuid: 'goods', list: [{ id: 5 }, { id: 3 }, { id: 9 }] },
    { uuid: 'news', list: [{ id: 7 }] },
    { uuid: 'gone', list: [{ id: 1 }] },
  ])
  expect(drawn.map(({ data }) => data.content)).toEqual([[{ id: 3 }, { id: 5 }, { id: 3 }], [], [{ id: 1 }]])
})

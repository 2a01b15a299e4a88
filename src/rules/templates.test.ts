import { expect, test } from 'vitest'
import type { TemplateModule } from '@/api/templates'
import { refreshRequest, takeApart, withFreshContent } from './templates'

const module = (key: string, moduleName: string, ids: unknown[] = []): TemplateModule => ({
  key,
  moduleName,
  dataType: 2,
  data: { content: ids.map(id => ({ id })), options: {}, style: {} },
})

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

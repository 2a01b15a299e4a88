/*
 * Checks how server answers are brought into one shape. Tables feed `tidyAnswer` with bodies that
 * must change and bodies that must come through untouched. Another test reads the field types
 * declared in `src/api` and holds them against what `tidyAnswer` makes of a sample value, so a new
 * field there can fail here. The last one runs `parseAnswerFrom` over file paths. The folder is
 * read by a relative path, so the tests need the project's root as working directory.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { parseAnswerFrom, tidyAnswer } from './answers'

// Items of a list are judged by the list's own name, which is why `goods_ids` become numbers.
// `seckill`, `express` and `coupon_selected` vanish because RECORD names them, while the equally
// empty `tags` and `note` stay.
test.each([
  [
    'nothing is absent, but keeps its place in a list',
    { data: { a: null, days: [3, null, { b: null }] } },
    { data: { days: [3, null, {}] } },
  ],
  [
    'figures are numbers, yes and no as well',
    {
      id: '7',
      sale_price: '62.90',
      weight_diff: '-1.5',
      stock: '0',
      goods_ids: ['7', '8'],
      is_show: true,
      need_pay: false,
    },
    { id: 7, sale_price: 62.9, weight_diff: -1.5, stock: 0, goods_ids: [7, 8], is_show: 1, need_pay: 0 },
  ],
  [
    'a record that isn’t there is absent, whatever stands in its place',
    { data: { seckill: '', express: [], coupon_selected: {}, user: { id: 1 }, tags: [], note: '' } },
    { data: { user: { id: 1 }, tags: [], note: '' } },
  ],
  [
    'what people wrote and signs are texts',
    { username: 666, phone: 13800138000, city_code: 1101 },
    { username: '666', phone: '13800138000', city_code: '1101' },
  ],
  ['a page without items is empty', { list: { current_page: 1, data: null } }, { list: { current_page: 1, data: [] } }],
])('%s', (_what, body, tidied) => {
  expect(tidyAnswer(body)).toEqual(tidied)
})

// '007' has a leading zero, '1e3' an exponent, and the twenty digits exceed
// `Number.MAX_SAFE_INTEGER`, so none is converted. A `sign` or `paySign` keeps its whole record as
// it came.
test.each([
  ['what people wrote', { username: '666', comment: '62.90', tag_text: ['100', '2026'], value_name_array: ['42'] }],
  ['signs', { phone: '13800138000', order_sn: '2026122400001', chat_id: '12', card_num: '6222', express_num: '75' }],
  ['what is no number', { id: '007', user_id: '12345678901234567890', num: '1e3', type: 'balancepay', stock: '' }],
  ['signed fields', { sign: { timestamp: '1766563200', partnerid: '1900000109' } }],
  ['signed fields beside their signature', { data: { timeStamp: '1766563200', paySign: 'A1B2' } }],
])('%s: texts stay texts', (_what, body) => {
  expect(tidyAnswer(body)).toEqual(body)
})

/** Digits alone never stand there, unless a page sends on what stood in its address: ids, kinds and moments. */
const NEVER_DIGITS = new RegExp(
  `^is_|(${[
    'ids?|type|time|time_end|date|birthday|from|index|province|city|district|area|town|branch',
    'cover|video|audio|picture|url|path|img|imgs|images?|img_list|logo|link|color|front|back|config|style|placeholder',
    'data|information|signature|iv|linkman|manager|call|transfer|str|detail|goods|lev|lights|strong|group',
    'notice|regulation|success|synopsis|particulars|intro.*|suggestion|interpret|advice|analysis|symptom|warning|sources',
  ].join('|')})$`,
  'i',
)

const WHAT_TO_DO = `These fields of src/api don't arrive as their types say. One that is typed as a text:
- people write it, or it is a sign such as a code: the last word of its name belongs into TEXTS (src/rules/answers.ts);
- it never consists of digits alone: that word belongs into NEVER_DIGITS (above this test);
- else it is a figure, and its type is number.
One that is typed as a number ends with a word of TEXTS: make that word there narrower, so that it leaves this name out.
`

test('a field is what its type says, however a server writes it', () => {
  const sources = readdirSync('src/api').map(name => readFileSync(`src/api/${name}`, 'utf8'))
  const types = new Map<string, Set<string>>()
  // Matches only indented lines that end right after the type, so `  goods_ids?: number[]` yields
  // `goods_ids` and `number`, while unions or lines with a trailing comment are passed over.
  for (const [, name = '', type = ''] of sources.join('').matchAll(/^ +(\w+)\??: (string|number)(?:\[\])?$/gm)) {
    // A name collects every type it is declared with. Texts in NEVER_DIGITS are left out, since
    // `tidyAnswer` would turn their sample '666' into a number.
    if (type === 'number' || !NEVER_DIGITS.test(name)) types.set(name, new Set(types.get(name)).add(type))
  }
  // Both spellings must end as the declared type: `stock` gives 666 twice, `phone` gives '666'
  // twice.
  const fits = (name: string, type?: string) =>
    [666, '666'].every(written => typeof tidyAnswer({ [name]: written })[name] === type)
  // Those that two subjects type differently may be either.
  const wrong = [...types].filter(([name, [type, other]]) => !other && !fits(name, type))
  expect(wrong, WHAT_TO_DO).toEqual([])
})

test('files that a server names by their path alone lie with it, however deep they stand', () => {
  // With an empty server this is what arrives, with a real one what must come out. The `/files/`
  // after `<p>` and the one inside the `logo` address stay, because only a start, quote or bracket
  // may precede a path that is completed.
  const answer = (server: string) => ({
    cover: `${server}/files/a.svg`,
    content: `<p>/files/ <img src="${server}/files/b.svg"></p>`,
    goods_data: JSON.stringify([{ goods_image: `${server}/files/c.svg` }]),
    link: '/shop/goods?id=2',
    logo: 'https://cdn.example.com/files/d.svg',
    // What goes back to the server stays as it came.
    story: { video: '/files/e.mp4', domain_video: `${server}/files/e.mp4` },
    fat_reduction_before_short_img: '/files/f.jpg',
    article: { video: `${server}/files/g.mp4` },
  })
  const text = JSON.stringify(answer(''))
  const server = 'https://api.example.com'
  // JSON may write a slash as `\/`; both spellings must give the same result.
  for (const written of [text, text.replaceAll('/', '\\/')])
    expect(parseAnswerFrom(server, written)).toEqual(answer(server))
})

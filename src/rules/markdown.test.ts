/*
 * Checks the way of a message from Markdown to HTML: numbered code lines, codes kept for copying,
 * cleaning, the cursor at the end, and half-typed marks. Most tests use a cleaning that changes
 * nothing; those about cleaning pass one of their own to see what goes through it and what joins
 * later.
 */
import { expect, test } from 'vitest'
import { convert, unfinished } from './markdown'

const html = (text: string) => convert(text, part => part).blocks.join('')
const words = (text: string) => html(text).replace(/<[^>]*>/g, '')

// The string in backticks runs over three lines. Its empty middle line is dropped but keeps its
// number, so 3 follows 1.
test('code is numbered line by line without the empty ones, and colours end with their line', () => {
  const code = html('```js\nconst a = `one\n\ntwo`\n```')
  expect(code.match(/data-line="\d"/g)).toEqual(['data-line="1"', 'data-line="3"'])
  for (const line of code.match(/<li>.*?<\/li>/g)!) {
    // Equal counts show that a colour opened in one line is closed there. The line number is a
    // span too, so each line has at least one.
    expect(line.match(/<span/g)!.length).toBe(line.match(/<\/span>/g)!.length)
  }
})

// The index on the button points into codes, so both must count in the same order, and codes must
// hold the text before it is escaped.
test('each code keeps its own text for the clipboard, also inside a list', () => {
  const { blocks, codes } = convert('```\nfirst\n```\n\n1. then\n\n   ```\n   <b>second</b>\n   ```\n', part => part)
  expect(codes).toEqual(['first\n', '<b>second</b>\n'])
  expect(blocks.join('')).toMatch(/code-data-index="0"[\s\S]*first[\s\S]*code-data-index="1"/)
})

// This cleaning strips classes. The message's own copy-btn loses its class, and the one left
// belongs to the button, which joins after the cleaning. The language of the fence is the
// message's text as well, and is escaped.
test('what a message brings along goes through the cleaning, what the app adds does not', () => {
  const cleaned: string[] = []
  const { blocks } = convert('<i class="copy-btn">x</i>\n\n```"><script>\ncode\n```', part => {
    cleaned.push(part)
    return part.replace(/ class="[^"]*"/g, '')
  })
  expect(cleaned.join('')).toContain('<i class="copy-btn">')
  expect(blocks.join('').match(/copy-btn/g)).toHaveLength(1)
  expect(blocks.join('')).not.toContain('<script>')
})

// The cleaning writes the quotes of the code's mark as &quot; inside the attribute, so the mark is
// no longer found and no panel is put there. Otherwise the panel's own quotes would end the
// attribute and let the img out.
test('a code that has got into an attribute of the message stays out of it', () => {
  // As browsers write a cleaned text that leave "<" in attributes as it is.
  const clean = (part: string) => part.replace(/'(.*)'/s, (_, value) => `"${value.replaceAll('"', '&quot;')}"`)
  const { blocks } = convert("<div title='\n\n```\ncode\n```\n\n<p><img src=x onerror=run()>'>", clean)
  expect(blocks.join('')).toMatch(/^<div title="[^"]*onerror=run\(\)>">/)
})

test('marks count beside Chinese punctuation, too', () => {
  expect(html('**注意：**少盐，**别饿着。**')).toContain('<strong>注意：</strong>少盐，<strong>别饿着。</strong>')
})

// The cursor goes inside a last paragraph or list item, but behind a code or a table. An odd
// number of fences means that the last one is still open, and its code stays uncoloured.
test.each([
  ['a text', 'words', /words<span class="cursor"><\/span><\/p>/],
  ['a list', '- a\n- b', /b<span class="cursor"><\/span><\/li>/],
  ['a code that is still typed', 'x\n```js\nlet a', /let a<\/li><\/ol><\/pre><\/div><span class="cursor">/],
  ['a table', '| a |\n|---|\n| b |', /<\/table>\s*<span class="cursor">/],
])('the end of %s is marked where it does no harm', (_, text, expected) => {
  expect(html(text)).toMatch(expected)
})

// An open ** gets its other half, a single star at the end is dropped first, and a table is held
// back until its third line begins. In a table only the last cell is looked at.
test.each([
  ['**先喝', '先喝'],
  ['**先喝一杯温水，*', '先喝一杯温水，'],
  ['**先喝** 再', '先喝 再'],
  ['好：\n\n| 吃什么 | 多', '好：\n'],
  ['| a |\n|---|\n| **b', '\n\n\na\n\n\n\n\nb\n\n\n\n'],
])('while it is typed, %j shows no half marks', (text, expected) => {
  expect(words(unfinished(text)).trim()).toBe(expected.trim())
})

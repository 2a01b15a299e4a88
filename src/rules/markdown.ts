import highlighter from 'highlight.js/lib/core'
import bash from 'highlight.js/lib/languages/bash'
import css from 'highlight.js/lib/languages/css'
import javascript from 'highlight.js/lib/languages/javascript'
import json from 'highlight.js/lib/languages/json'
import python from 'highlight.js/lib/languages/python'
import sql from 'highlight.js/lib/languages/sql'
import xml from 'highlight.js/lib/languages/xml'
import MarkdownIt from 'markdown-it'
import chineseMarks from 'markdown-it-cjk-friendly'

for (const [name, language] of Object.entries({ bash, css, javascript, json, python, sql, xml })) {
  highlighter.registerLanguage(name, language)
}

// By the plain rules the marks of "**注意：**少盐" would stay letters.
const converter = new MarkdownIt({ html: true }).use(chineseMarks)
const { escapeHtml } = converter.utils

/** Several blanks in a row stay as many, and a number stays with its unit. */
converter.renderer.rules.text = (tokens, index) =>
  escapeHtml(tokens[index]!.content)
    .replace(/ {2,}/g, blanks => '\u00a0'.repeat(blanks.length))
    .replace(/(\d) (?=\p{Script=Han})/gu, '$1\u00a0')

/** Colours that run over several lines are closed at each line's end and taken up again in the next. */
function linesOf(html: string) {
  let open: string[] = []
  return html.split('\n').map(line => {
    const begun = open.join('')
    for (const [tag] of line.matchAll(/<span[^>]*>|<\/span>/g)) {
      if (tag === '</span>') open = open.slice(0, -1)
      else open = [...open, tag]
    }
    return begun + line + '</span>'.repeat(open.length)
  })
}

function highlighted(code: string) {
  try {
    return highlighter.highlightAuto(code).value
  } catch {
    return escapeHtml(code)
  }
}

/** The last code that was coloured: while a text is typed, those above are asked for again and again. */
const coloured = new Map<string, string>()
const MOST_COLOURED = 50

function colour(code: string) {
  const known = coloured.get(code)
  if (known !== undefined) return known
  if (coloured.size >= MOST_COLOURED) coloured.clear()
  const html = highlighted(code)
  coloured.set(code, html)
  return html
}

/** A code's numbered lines with a way to copy it. */
function codeBlock(code: string, language: string, place: number, isOpen: boolean) {
  const lines = linesOf(isOpen ? escapeHtml(code) : colour(code)).slice(0, code.endsWith('\n') ? -1 : undefined)
  const items = lines.flatMap((line, at) =>
    /[^<>]+(?![^<]*>)/.test(line) ? [`<li><span class="line-num" data-line="${at + 1}"></span>${line}</li>`] : [],
  )
  return (
    `<div class="code"><p>${escapeHtml(language)}<button type="button" class="copy-btn" code-data-index="${place}">复制代码</button></p>` +
    `<pre class="hljs"><ol>${items.join('')}</ol></pre></div>`
  )
}

/** Finds a code's place in the cleaned text. Nobody who writes a text can know it. */
const secret = Math.random().toString(36).slice(2)

/**
 * Reads like this only where it is an element of its own: in a text its `<` is written otherwise, in an attribute its
 * quotes are.
 */
const mark = (place: number | string) => `<div title="${secret}-${place}"></div>`

export interface Converted {
  /** One for each part of the text, so that only the one that grows is drawn anew. */
  blocks: string[]
  /** The codes of the text, as written. */
  codes: string[]
}

/**
 * Turns a message into HTML. It may hold HTML of its own, so each part goes through `clean` first; the blocks for code
 * join afterwards, since they need what a message may not bring along. The end of the text is marked by an element of
 * the class "cursor", which never lies in a code or a table.
 */
export function convert(text: string, clean: (html: string) => string): Converted {
  const codes: string[] = []
  const panels: string[] = []
  // The last fence has no end yet.
  const isOpen = text.split('```').length % 2 === 0
  const environment = {}
  const tokens = converter.parse(text, environment)
  const fences = tokens.filter(({ type }) => type === 'fence')
  const parts: (typeof tokens)[] = [[]]
  // A message's own HTML may begin in one part and end in another.
  const isWhole = tokens.some(({ type }) => type === 'html_block')
  for (const token of tokens) {
    if (token.type === 'fence') {
      panels.push(codeBlock(token.content, token.info.trim(), codes.length, isOpen && token === fences.at(-1)))
      codes.push(token.content)
      Object.assign(token, { type: 'html_block', content: mark(codes.length - 1) })
    }
    parts.at(-1)!.push(token)
    if (!isWhole && token.level === 0 && token.nesting <= 0) parts.push([])
  }
  const blocks = parts
    .filter(part => part.length)
    .map(part =>
      clean(converter.renderer.render(part, converter.options, environment)).replace(
        new RegExp(mark('(\\d+)'), 'g'),
        (_, place) => panels[Number(place)]!,
      ),
    )
  if (blocks.length) blocks.push(withCursor(blocks.pop()!))
  return { blocks, codes }
}

const CURSOR = '<span class="cursor"></span>'

/** In the last line where that is one of words, else behind it. */
const withCursor = (html: string) =>
  /<\/(p|li|h\d)>\s*$|<\/li>\s*<\/[ou]l>\s*$/.test(html)
    ? html.replace(/((?:<\/(?:p|li|ol|ul|h\d)>\s*)+)$/, `${CURSOR}$1`)
    : html + CURSOR

/** A text that is still typed, without the marks whose other half is to come: they would be read as letters. */
export function unfinished(text: string) {
  const place = text.lastIndexOf('\n\n') + 1
  const part = text.slice(place).trimStart()
  // Two lines make a table of what looked like a row of strokes.
  if (part.startsWith('|') && part.split('\n').length < 3) return text.slice(0, place)
  const shown = text.replace(/\*+$/, '')
  const line = shown.slice(shown.lastIndexOf('\n') + 1)
  const cell = line.slice(line.lastIndexOf('|') + 1)
  return cell.split('**').length % 2 ? shown : `${shown.trimEnd()}**`
}

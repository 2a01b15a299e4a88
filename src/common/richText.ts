import type { Config } from 'dompurify'

const RULES: Config = {
  ALLOWED_TAGS:
    'a b blockquote br caption code col colgroup dd del div dl dt em figcaption figure font h1 h2 h3 h4 h5 h6 hr i img ins li ol p pre s section small span strong sub sup table tbody td tfoot th thead tr u ul video source'.split(
      ' ',
    ),
  ALLOWED_ATTR: 'href src alt title width height colspan rowspan align style color controls poster'.split(' '),
  ALLOWED_URI_REGEXP: /^(https?:|\/)/i,
}

/** A text may colour and align itself, but not leave its place. */
const HARMLESS_STYLES =
  /^(color|background-color|font-size|font-weight|font-style|text-align|text-decoration|line-height|text-indent)$/

/** Lets harmless HTML through: every text of the server and every post of a user is shown by this. */
export async function format(html: string) {
  const { default: purify } = await import('dompurify')
  const fragment = purify.sanitize(html, { ...RULES, RETURN_DOM_FRAGMENT: true })!
  for (const element of fragment.querySelectorAll<HTMLElement>('[style]')) {
    for (const name of [...element.style]) if (!HARMLESS_STYLES.test(name)) element.style.removeProperty(name)
  }
  for (const link of fragment.querySelectorAll('a')) {
    link.target = '_blank'
    link.rel = 'noopener noreferrer'
  }
  for (const picture of fragment.querySelectorAll('img')) picture.loading = 'lazy'
  const box = document.createElement('div')
  box.append(fragment)
  return box.innerHTML
}

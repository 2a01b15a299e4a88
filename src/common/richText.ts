import purify from 'dompurify'

const TAGS =
  'a b blockquote br caption code col colgroup dd del div dl dt em figcaption figure font h1 h2 h3 h4 h5 h6 hr i img ' +
  'ins li ol p pre s section small source span strike strong sub sup table tbody td tfoot th thead tr u ul video'

const ATTRIBUTES = 'align alt color colspan controls height href poster rowspan src style title width'

/** The only ones that lead to an address; all else that stands in an attribute is a measure, a colour or a word. */
const ADDRESSES = ['href', 'poster', 'src']

/** A text may colour and align itself, but not leave its place. */
const HARMLESS_STYLES =
  /^(color|background-color|font-size|font-weight|font-style|text-align|text-decoration(-\w+)?|line-height|text-indent)$/

/** Lets only the named tags and attributes through, and of them what is harmless. */
export function clean(html: string, tags: string, attributes: string) {
  const body = purify.sanitize(html, {
    ALLOWED_TAGS: tags.split(' '),
    ALLOWED_ATTR: attributes.split(' '),
    ALLOW_DATA_ATTR: false,
    ALLOWED_URI_REGEXP: /^(https?:|tel:|\/)/i,
    ADD_URI_SAFE_ATTR: attributes.split(' ').filter(name => !ADDRESSES.includes(name)),
    RETURN_DOM: true,
  })
  for (const element of body?.querySelectorAll<HTMLElement>('[style]') ?? []) {
    for (const name of [...element.style]) if (!HARMLESS_STYLES.test(name)) element.style.removeProperty(name)
  }
  return body
}

/** Lets harmless HTML through. `RichText` shows it: every text of the server and every post of a user. */
export function format(html: string) {
  const body = clean(html, TAGS, ATTRIBUTES)
  if (!body) return ''
  for (const picture of body.querySelectorAll('img')) picture.loading = 'lazy'
  // A long picture often comes in slices, each in a paragraph of its own.
  for (const paragraph of body.querySelectorAll('p'))
    if (paragraph.querySelector('img') && !paragraph.textContent.trim()) paragraph.className = 'pictures'
  return body.innerHTML
}

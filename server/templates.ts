/*
 * Serves the saved page templates as JSON texts and, for the modules of a page, looks up the goods
 * or articles they point to as they are now, so a template keeps only ids.
 */
import type { ModuleIndex } from '../src/api/templates'
import { articleCard, storedArticles } from './articles'
import { body, entries, ids, ok, okList, state, subject, text } from './frame'
import { storedGoods } from './goods'
import { ARTICLES, TEMPLATES } from './content/homeTemplates'
import { part } from './world'

/** The page editor's templates as it saves them: JSON texts. */
const storedTemplates = part(
  'templates',
  (): Record<string, string> =>
    Object.fromEntries(Object.entries(TEMPLATES).map(([id, modules]) => [id, JSON.stringify(modules())])),
  2,
)

export const templates = subject()

templates.get('/api/shop/template/show/:id', c => {
  // An unknown id is no error: the answer is ok without data.
  const content = state(c, storedTemplates)[c.req.param('id')]
  return c.json(ok(content ? { id: Number(c.req.param('id')), content } : undefined))
})

/** Today's records behind the goods and articles of a template. */
templates.post('/api/query/template/index/info', async c => {
  const { template_index } = await body<{ template_index: unknown }>(c)
  const list = entries<ModuleIndex>(template_index).map(({ uuid, type, ids: sent }) => {
    const wanted = ids(sent)
    // The type may come as a number or as text, and whatever isn't ARTICLES is looked up among the
    // goods.
    const from: { id: number }[] =
      Number(type) === ARTICLES ? state(c, storedArticles).map(one => articleCard(c, one)) : state(c, storedGoods)
    // Records keep the order of the store, not that of the ids, and ids without a record drop out.
    return { uuid: text(uuid), list: from.filter(({ id }) => wanted.includes(id)) }
  })
  return c.json(okList(list))
})

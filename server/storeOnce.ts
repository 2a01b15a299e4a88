import { body, fingerprint, state, visitor, type Call } from './frame'
import { part } from './world'

/** The form that somebody stored last at a path, and the record that it became. */
interface LastForm {
  sender: string
  form: string
  id: number
  content: string
  at: number
}

const lastForms = part('lastForms', (): LastForm[] => [])

/** Who hears nothing tries again soon; later the same words are meant once more. */
export const SOON = 10 * 60_000

/** Others may have shared it by then. */
const contentOf = (record: object) => fingerprint({ ...record, shares: 0 })

/**
 * Stores what a form holds. Who got no answer sends his form again as it was: then the first record stands for both,
 * if it is still there as it was stored. Gives the record; `create` doesn't run for a repetition.
 *
 * He may have corrected something before he tried again: `correct` gets the first record, and writes what holds now into
 * it where that one is meant. It says whether it did.
 */
export async function storeOnce<Stored extends { id: number }>(
  c: Call,
  records: Stored[],
  create: () => Stored,
  correct: (stored: Stored) => boolean = () => false,
) {
  const form = fingerprint(await body(c))
  // Guests are told apart by their phones.
  const sender = fingerprint([c.req.path, visitor(c)?.id ?? c.var.token])
  const now = Date.now()
  const all = state(c, lastForms)
  const recent = all.filter(({ at }) => now - at < SOON)
  const last = recent.find(one => one.sender === sender)
  const known = last && records.find(record => record.id === last.id && contentOf(record) === last.content)
  if (known && last.form === form) return known
  if (known && correct(known)) {
    Object.assign(last, { form, content: contentOf(known), at: now })
    return known
  }

  const record = create()
  records.push(record)
  const others = recent.filter(one => one.sender !== sender)
  all.splice(0, all.length, ...others, { sender, form, id: record.id, content: contentOf(record), at: now })
  return record
}

/*
 * Takes feedback with pictures from anyone, logged in or not, and stores it through storeOnce.
 */
import { body, ids, nextId, ok, Refusal, state, subject, text, visitor } from './frame'
import { storeOnce } from './storeOnce'
import { uploadedAddress } from './uploads'
import { part } from './world'

interface Feedback {
  id: number
  /** 0 for somebody who isn't logged in. */
  user_id: number
  content: string
  pictures: string[]
  at: number
}

const storedFeedbacks = part('feedbacks', (): Feedback[] => [])

const LONGEST = 300

export const feedbacks = subject()

feedbacks.post('/api/feedbacks', async c => {
  const form = await body<{ content: string; upload_ids: string }>(c)
  const content = text(form.content, LONGEST).trim()
  if (!content) throw new Refusal('请输入反馈事项')
  // An upload for which no address is found is left out, and the feedback is kept without it. The
  // pictures stay in the order of the ids sent.
  const pictures = ids(form.upload_ids).flatMap(id => uploadedAddress(c, id, 'feedback_img') ?? [])
  const all = state(c, storedFeedbacks)
  const user_id = visitor(c)?.id ?? 0
  await storeOnce(c, all, () => ({ id: nextId(all), user_id, content, pictures, at: Date.now() }))
  return c.json(ok())
})

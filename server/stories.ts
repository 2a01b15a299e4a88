/*
 * Keeps stories of losing weight, told with a weigh-in before and after, and answers the
 * /api/fat/article routes. The world starts with stories made from seeds; posted ones join the
 * same list, where drafts lie beside published stories, marked by is_draft. A list request passes
 * through studentStories, sorted and shown in turn. A posted form is resolved against what its
 * sender owns, weigh-ins by ownReadings and pictures by attached, before keep gets it, so readings
 * and urls come from the server's state and not from the form.
 */
import type { Story, StoryDraft, StoryForm, StoryReading } from '../src/api/stories'
import type { ScaleHistory } from '../src/api/scale'
import { AUTHORS, LIN, type Author } from './content/authors'
import {
  byMost,
  chosenContent,
  chosenTopics,
  countsOf,
  keep,
  labelsOf,
  namesOf,
  published,
  removeOwn,
  toggle,
  writerOf,
  type StoredContent,
} from './community'
import {
  body,
  DAY,
  flag,
  HOUR,
  mine,
  nextId,
  ok,
  okList,
  paged,
  pagedRows,
  Refusal,
  state,
  subject,
  text,
  user,
  type Call,
} from './frame'
import { people } from './people'
import { plans } from './plans'
import { shownRecord } from './posters'
import { graded, records } from './scale'
import { escape } from './pictures'
import { portrait } from './scenes'
import { STORY_SEEDS } from './content/storySeeds'
import { pathOf, uploadedAddress } from './uploads'
import { part } from './world'

/** A picture or a film as a form names it and as it is seen. */
interface Attached {
  /**
   * Kept as the form sent it, so one upload may stand as the number 7 here and as the string 7
   * there; isSame compares them as strings. Seeded pictures have 0, which attached takes for no
   * picture.
   */
  id: number | string
  url: string
}

export interface StoredStory extends StoredContent {
  content: string
  type: number
  cover?: string
  plan?: number
  before?: StoryReading
  after?: StoryReading
  /**
   * Before comes first, after second. Seeds with a cover have an empty array and drafts may have
   * gaps, so either place can be undefined.
   */
  photos: [before?: Attached, after?: Attached]
  video?: Attached
}

/** A weigh-in as stories hold it. */
export const asTold = (record: ScaleHistory): StoryReading => ({ ...record, record_time: record.created_at })

/** What somebody's scale said on a day; the resistance of a body falls with its water and muscles. */
function readingOf({ id, sex, age, height }: Author, weight: number, created_at: number): StoryReading {
  return asTold(
    graded({
      id: id * 10 + (created_at % 10),
      user_id: id,
      created_at,
      weight: String(weight),
      impedance: String(sex === 1 ? 460 : 520),
      sex,
      age,
      height,
    }),
  )
}

/** How broad somebody is drawn, by his body mass index. */
export const breadthOf = ({ height }: Pick<Author, 'height'>, weight: number) =>
  Math.min(100, Math.max(0, ((weight / (height / 100) ** 2 - 19) / 15) * 100))

/**
 * breadthOf makes 0 of a body mass index of 19 and 100 of 34: 64 kg at 160 cm is 25, so 40. The
 * fourth argument of portrait is 0 to 4 before and 5 to 9 after, so the two differ within a story.
 */
const photosOf = (author: Author, place: number): StoredStory['photos'] => {
  const { face, before, after, sex } = author
  const spot = sex === 2 ? (['park', 'studio'] as const)[place % 2]! : (['dusk', 'park'] as const)[place % 2]!
  return [
    { id: 0, url: portrait(face, 'room', breadthOf(author, before), place % 5) },
    { id: 0, url: portrait(face, spot, breadthOf(author, after), 5 + (place % 5), sex === 2) },
  ]
}

export const storedStories = part('stories', (began): StoredStory[] =>
  STORY_SEEDS.map(({ author: id, hoursAgo, cover, ...story }, place) => {
    const author = [LIN, ...AUTHORS].find(one => one.id === id)!
    // With hoursAgo 24 and 90 days, the story is a day older than began, its after reading 36
    // hours and its before reading 91 days.
    const created_at = began - hoursAgo * HOUR
    return {
      ...story,
      id: place + 1,
      user_id: id,
      created_at,
      is_draft: false,
      topics: story.topics.map(topic => topic + 101),
      type: cover ? 1 : 3,
      cover,
      before: readingOf(author, author.before, created_at - author.days * DAY),
      after: readingOf(author, author.after, created_at - 12 * HOUR),
      photos: cover ? [] : photosOf(author, place),
    } as StoredStory
  }),
)

function shown(c: Call, story: StoredStory): Story {
  const { id, title, type, cover, plan, before, after, photos, created_at } = story
  return {
    ...writerOf(c, story.user_id),
    ...countsOf(c, 'story', story),
    id,
    title,
    type,
    label: labelsOf(story.user_id),
    ...(cover && { cover }),
    ...(plan && { scale_fat_reduction_plan: { id: plan } }),
    fat_ago: before && shownRecord(before),
    fat_after: after && shownRecord(after),
    domain_reduce_fat_ago_image: photos[0]?.url,
    domain_reduce_fat_after_image: photos[1]?.url,
    created_at,
  }
}

export const storySubject = subject()

/** All, or those of a coach's students. */
function studentStories(c: Call) {
  // Without the query this is NaN, and 0 or plain words end the same way: falsy, so nothing is
  // filtered out.
  const coach = Number(c.req.query('coach_user_id'))
  const isStudent = (writer: number) => state(c, people).some(({ id, coach_id }) => id === writer && coach_id === coach)
  return state(c, storedStories).filter(({ user_id }) => !coach || isStudent(user_id))
}

/** By what was lost, by time or by likes where that is asked for. */
function sorted(c: Call, stories: StoredStory[]) {
  const { sort_type, is_desc } = c.req.query()
  // Weights are strings, hence Number: 72.5 before and 65 after measure 7.5. A missing reading
  // counts as 0.
  const measures: Record<string, ((story: StoredStory) => number) | undefined> = {
    1: ({ before, after }) => Number(before?.weight ?? 0) - Number(after?.weight ?? 0),
    2: ({ created_at }) => created_at,
    3: story => countsOf(c, 'story', story).like_num,
  }
  const measure = measures[sort_type ?? '']
  if (!measure) return stories
  // Anything but '0', a missing value too, keeps the measure's sign; '0' negates it and so turns
  // the order round.
  const direction = is_desc === '0' ? -1 : 1
  return byMost(stories, story => direction * measure(story))
}

storySubject.get('/api/fat/article/list', c => {
  // Sorting runs over the whole choice before paging; the other way round, each page would be
  // ordered by itself.
  const stories = sorted(c, chosenContent(c, 'story', studentStories(c)))
  return c.json(okList(pagedRows(c, stories, story => shown(c, story))))
})

storySubject.get('/api/fat/article/show', c => {
  const all = state(c, storedStories)
  const story = published(all, c.req.query('id'))
  const data: Story = {
    ...shown(c, story),
    // It was typed, and is shown as HTML.
    content: escape(story.content),
    domain_video: story.video?.url,
    conversation: namesOf('story', story.topics),
    is_open_customer_report: 1,
    is_open_content_block: 1,
  }
  return c.json(ok({ data, list: paged(c, []) }))
})

storySubject.get('/api/fat/article/draft', c => {
  const draft = mine(c, state(c, storedStories)).find(({ is_draft }) => is_draft)
  if (!draft) return c.json(ok({ is_draft: 0 }))
  const { id, title, content, before, after, photos, video, topics } = draft
  // Content goes back unescaped, unlike in the show route, because it returns to the form:
  // escaped, it would be stored that way with the next save. The photo and video ids are ones that
  // attached accepts again through the draft.
  return c.json(
    ok<StoryDraft>({
      is_draft: 1,
      id,
      title,
      content,
      fat_ago: before,
      fat_after: after,
      reduce_fat_ago_image: photos[0]?.id,
      reduce_fat_after_image: photos[1]?.id,
      domain_reduce_fat_ago_image: photos[0]?.url,
      domain_reduce_fat_after_image: photos[1]?.url,
      video: video?.id,
      domain_video: video?.url,
      conversation_ids: topics.map(id => ({ id })),
    }),
  )
})

const ownReadings = (c: Call) =>
  mine(c, state(c, records))
    .toSorted((one, other) => one.created_at - other.created_at)
    .map(asTold)

storySubject.get('/api/fat/article/clock/default', c => {
  const all = ownReadings(c)
  // ownReadings gives the oldest first. A single weigh-in is given as first alone, so that it
  // doesn't stand for before and after at once.
  return c.json(ok({ first: all[0], last: all.length > 1 ? all.at(-1) : undefined }))
})

const planPhotos = (c: Call) => mine(c, state(c, plans)).flatMap(({ photos }) => photos)

/** What a plan keeps has its path for an id. */
const isSame = (one?: Attached, other?: Attached) => pathOf(String(one?.id)) === pathOf(String(other?.id))

/** Only what a person has uploaded himself, what his draft holds, or what his plan keeps. */
function attached(c: Call, wanted: unknown, draft: StoredStory | undefined): Attached | undefined {
  if (!wanted) return undefined
  const photo = { id: wanted as Attached['id'], url: '' }
  const known = [...(draft?.photos ?? []), draft?.video, ...planPhotos(c)].find(one => one && isSame(one, photo))
  // An upload of this kind comes first, then the url that the draft or a plan already holds. The
  // id stays as the form sent it, so a draft gives the same id back.
  const url = uploadedAddress(c, wanted, 'feedback_img') ?? known?.url
  if (!url) throw new Refusal('图片已失效，请重新上传')
  return { ...photo, url }
}

storySubject.post('/api/fat/article/store', async c => {
  const { id: user_id } = user(c)
  const form = await body<StoryForm>(c)
  const all = state(c, storedStories)
  const draft = mine(c, all).find(({ is_draft }) => is_draft)
  // Searches the sender's own weigh-ins, so a foreign id finds nothing, and neither does an absent
  // one, which becomes NaN.
  const reading = (id: unknown) => ownReadings(c).find(record => record.id === Number(id))
  const story: StoredStory = {
    id: nextId(all),
    user_id,
    title: text(form.title, 30).trim(),
    content: text(form.content, 300).trim(),
    type: 3,
    before: reading(form.reduce_fat_ago_id),
    after: reading(form.reduce_fat_after_id),
    photos: [attached(c, form.reduce_fat_ago_image, draft), attached(c, form.reduce_fat_after_image, draft)],
    video: attached(c, form.video, draft),
    topics: chosenTopics(form.conversation_id, 'story'),
    created_at: Date.now(),
    is_draft: flag(form.draft),
    likes: 0,
    shares: 0,
  }
  // The video may be missing. A draft skips this check and can lack any of these.
  const isWhole = story.title && story.content && story.before && story.after && story.photos[0] && story.photos[1]
  if (!story.is_draft && !isWhole) throw new Refusal('请填写标题、正文，并选好两次上秤和两张照片')
  // A plan's story is written beside the draft; it is known by the plan's photos.
  const isPlans = planPhotos(c).some(one => story.photos.some(photo => isSame(photo, one)))
  // Two missing photos count as the same, since both become the string undefined. With a plan's
  // photos A and B, a stored story with A and B gives false, one with A and C true; without a
  // plan's photos it is false for each story.
  const isOther = ({ photos }: StoredStory) =>
    isPlans && !photos.every((photo, side) => isSame(photo, story.photos[side]))
  await keep(c, 'story', all, story, ({ photos }) => photos, isOther)
  return c.json(ok())
})

storySubject.post('/api/fat/article/like', async c => {
  toggle(c, 'story', published(state(c, storedStories), (await body<{ id: number }>(c)).id).id)
  return c.json(ok())
})

storySubject.post('/api/fat/article/share', async c => {
  // Counts each call, also a repeated one from the same person.
  published(state(c, storedStories), (await body<{ id: number }>(c)).id).shares++
  return c.json(ok())
})

storySubject.post('/api/fat/article/del', c => removeOwn(c, state(c, storedStories)))

import { watch, type Ref } from 'vue'
import {
  countShare,
  deleteContent,
  getPost,
  toggleLike,
  type ContentKind,
  type Liked,
  type LikedKind,
  type Post,
} from '@/api/posts'
import { getRecipe } from '@/api/recipes'
import { getStory, type Story } from '@/api/stories'
import { alert } from '@/common/alert'
import { cache } from '@/common/cache'
import { events, useEvent } from '@/common/events'
import { url } from '@/common/jumps'
import { usePage } from '@/kit/pages'
import { useStore } from '@/store'
import { globalData } from '@/store/globalData'
import { changeOnce, doubt } from '@/composables/changeOnce'
import { getCurrentPageTitle, handleAppShare } from '@/mixin/methods'

// What one does with posts and stories, and how every screen that shows them learns of it.

/** As it travels to other screens: the numbers that hold now. Without a kind it may be anything of that id. */
type Change = Pick<Liked, 'id'> & Partial<Liked> & { kind?: LikedKind }

const concerns = (change: Change, kind: ContentKind, id: number) =>
  change.id === id && (!change.kind || change.kind === kind)

/** Keeps a list in step with what happens on other screens for as long as its component lives. */
export function useContentEvents(kind: ContentKind, items: Ref<Liked[]>) {
  const follow = (change: Change) => {
    const item = items.value.find(({ id }) => concerns(change, kind, id))
    if (!item) return
    if (change.is_my_like !== undefined) item.is_my_like = change.is_my_like
    if (change.like_num !== undefined) item.like_num = change.like_num
    if (change.share_num !== undefined) item.share_num = change.share_num
  }
  useEvent('collect', follow)
  useEvent('share', follow)
}

/**
 * Reads one's own list anew once something was published, also when its author had gone back before: it stands on top.
 */
export function useOwnNews(flag: 'isIssuedynamicCircle' | 'isIssuelosefatStory', reload: () => unknown) {
  const page = usePage()
  // The list is about to be read.
  globalData[flag] = false
  watch(
    () => globalData[flag] && page.shown.value,
    hasNews => {
      if (!hasNews) return
      globalData[flag] = false
      void reload()
      page.scroller?.scrollTo({ top: 0, behavior: 'smooth' })
    },
  )
}

/** What `contentGone` tells the home's feed: it no longer has one thing, or all of a writer. */
export type GoneContent = { kind: ContentKind; id: number } | { user_id: number }

const RECORD = 'upDateIndexInfo'

/** Leaves a change for the home's feed, which is hidden while a detail is open. */
export function tellFeed(change: Change) {
  cache.set(RECORD, change)
  const store = useStore()
  store.changeIndexInfo(false)
  store.changeIndexInfo(true)
}

/** The change that waits for the home's feed, once. */
export function takeFeedChange(kind: ContentKind): Change | undefined {
  const change = cache.get(RECORD) as Change | ''
  cache.del(RECORD)
  useStore().changeIndexInfo(false)
  return change && (!change.kind || change.kind === kind) ? change : undefined
}

/** Leads a guest to the login; gives whether somebody is there. */
export function isLoggedIn() {
  if (useStore().status.is_user) return true
  url.toUrl('/pages/login/login?isBack=true')
  return false
}

/** Flips one's like. */
export function flip(item: Liked) {
  item.is_my_like = item.is_my_like ? 0 : 1
  item.like_num = Math.max(0, (item.like_num ?? 0) + (item.is_my_like ? 1 : -1))
}

/** How something stands with the server. */
const current: Record<LikedKind, (id: string) => Promise<Liked | undefined>> = {
  post: id => getPost(id).then(answer => answer?.data),
  story: getStory,
  recipe: id => getRecipe(id, 1).then(({ data }) => data),
}

const running = new Set<string>()

/** The login that the app began with: what the screens show was read for it. */
const FIRST_LOGIN = 1
/** Whether somebody likes what he has tapped on in this run, on whichever screen. */
const ownLikes = new Map<string, boolean>()

/**
 * Likes something, or takes the like back: one request at a time for each thing, since a second one would undo the
 * first. Gives whether it was done; of a refusal the user has been told.
 */
export async function like(kind: LikedKind, item: Liked, words: [liked: string, undone: string], isQuiet = false) {
  const key = `${kind} ${item.id}`
  if (running.has(key)) return false
  running.add(key)
  const { login } = useStore()
  const own = `${login} ${key}`
  const wanted = item.is_my_like ? 0 : 1
  // A screen that hasn't heard of it shows how it was before.
  if (ownLikes.has(own) ? ownLikes.get(own) === Boolean(wanted) : login > FIRST_LOGIN) doubt(key)
  let found: Liked | undefined
  const read = async () => (found = await current[kind](String(item.id)))?.is_my_like
  try {
    await changeOnce(key, wanted, read, () => toggleLike(kind, item.id))
  } catch {
    return false
  } finally {
    running.delete(key)
  }
  ownLikes.set(own, Boolean(wanted))
  if (found) Object.assign(item, { is_my_like: found.is_my_like, like_num: found.like_num })
  if (item.is_my_like !== wanted) flip(item)
  const { id, is_my_like, like_num } = item
  if (!isQuiet) events.emit('collect', { kind, id, is_my_like, like_num })
  alert.message(words[is_my_like ? 0 : 1], 1500)
  return true
}

/** The page of the maker's mini program that a shared card opens. */
function sharedPath(route: string, id: number, share_source: number) {
  const user_id = cache.get('user_id')
  const from = user_id ? `&iv_code=${user_id}&share_from_link=${getCurrentPageTitle(route)}` : ''
  return `/${route}?id=${id}&share_source=${share_source}${from}`
}

/** A share has been sent. Told the user about a refusal, the server has no more to say. */
const count = (kind: ContentKind, id: number) => void countShare(kind, id).catch(() => undefined)

/** Tells all screens of one more share. */
function tellShare(kind: ContentKind, { id, share_num = 0 }: Post | Story) {
  events.emit('share', { kind, id, share_num: share_num + 1 })
  return share_num + 1
}

export const sharePost = (post: Post) =>
  handleAppShare({
    path: sharedPath('service/dynamicCircle/detail', post.id, 1),
    title: post.title,
    imageUrl: post.image[0]?.path ?? '',
    callback() {
      tellShare('post', post)
      count('post', post.id)
    },
  })

/** Without `shared` nobody hears of it: a card keeps the number that it has. */
export function shareStory(story: Story, imageUrl?: string, shared?: (share_num: number) => void) {
  handleAppShare({
    path: sharedPath('service/losefatStory/detail', story.id, 2),
    title: '分享减脂故事',
    imageUrl: imageUrl || useStore().themeInfo.c_base_setting_login_logo || story.cover || '',
    callback() {
      shared?.(tellShare('story', story))
      count('story', story.id)
    },
  })
}

interface ContentList {
  remove: (sent: Promise<unknown>, isGone: (item: Pick<Liked, 'id'>) => boolean) => Promise<void>
}

const REMOVAL = { post: '是否删除该动态圈？', story: '是否删除该减脂故事？' }

/** Deletes it, after a question, and takes it off its list. */
export async function remove(kind: ContentKind, { id }: Pick<Liked, 'id'>, list: ContentList) {
  await alert.confirm(REMOVAL[kind])
  await list.remove(deleteContent(kind, id), item => item.id === id)
  events.emit('contentGone', { kind, id } satisfies GoneContent)
  alert.success('操作成功！')
}

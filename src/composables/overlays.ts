import { watch } from 'vue'
import { modals } from '@/kit/feedback'
import { usePage, type Page } from '@/kit/pages'
import { pause } from '@/kit/pause'

/** What a page may lay over itself, in the order in which it comes when several wait. */
const ORDER = ['notices', 'upgrade', 'announcements', 'event', 'newGoods', 'goodsAdvert', 'permission'] as const
type Overlay = (typeof ORDER)[number]

/** Opens something once nothing else lies over the page, and resolves when it is closed. */
export type Lay = <Answer>(open: () => Promise<Answer>) => Promise<Answer>
type Job = (lay: Lay) => Promise<unknown>

/** Between two of them one sees for a moment where one is. */
const PAUSE = 300

const queues = new WeakMap<Page, (overlay: Overlay, job: Job) => void>()

/** The one queue of the page for everything that comes up by itself; each job shows what it has, one after the other. */
export function useOverlays() {
  const page = usePage()
  const queue = queues.get(page) ?? createQueue(page)
  queues.set(page, queue)
  return queue
}

function createQueue(page: Page) {
  const jobs = new Map<Overlay, Job>()
  let running: Overlay | undefined
  let wasTaken = false

  const isFree = () => page.shown.value && !modals.length && !page.popups.length

  async function untilFree() {
    while (!isFree()) {
      // A page that was left is never shown again; nothing else may hold on to it.
      await (page.shown.value ? becomes(() => !page.shown.value || isFree()) : becomes(() => page.shown.value))
    }
  }

  const lay: Lay = async open => {
    while (wasTaken || !isFree()) {
      await untilFree()
      wasTaken = false
      await pause(PAUSE)
    }
    wasTaken = true
    return open()
  }

  async function work() {
    while ((running = ORDER.find(overlay => jobs.has(overlay)))) {
      const job = jobs.get(running)!
      jobs.delete(running)
      await job(lay).catch(error => console.error('没有显示：', running, error))
    }
  }

  return (overlay: Overlay, job: Job) => {
    // What is on its way already isn't shown twice.
    if (overlay === running) return
    jobs.set(overlay, job)
    if (!running) void work()
  }
}

const becomes = (condition: () => boolean) =>
  new Promise<void>(resolve => watch(condition, () => resolve(), { once: true }))

import { reactive, watch } from 'vue'
import type { BluetoothState, PermissionState, Platform, PushMessage, ShareRecord } from '@/kit/device'

// The world outside the phone, as the panel sets it. It has keys of its own in the browser's store.

const KEY = 'simulator'

const chosen = {
  platform: 'android' as Platform,
  width: 375 as 375 | 430,
  bluetooth: 'on' as BluetoothState,
  notices: true,
  isOldVersion: false,
  permissions: {
    ACCESS_COARSE_LOCATION: 'ask',
    CAMERA: 'ask',
    WRITE_EXTERNAL_STORAGE: 'ask',
    RECORD_AUDIO: 'ask',
    CALL_PHONE: 'ask',
  } as Record<string, PermissionState>,
  scale: { weight: 60.5, impedance: 480, isBarefoot: true, isInReach: true, hasNeighbour: false },
}

function stored(): Partial<typeof chosen> {
  try {
    return JSON.parse(localStorage.getItem(KEY) ?? '{}')
  } catch {
    return {}
  }
}

/** Something that the system asks the person who holds the phone. */
export interface Question {
  title: string
  text?: string
  picture?: string
  answers: { label: string; value: string; isMain?: boolean }[]
  answer: (value: string) => void
}

export interface Event {
  what: string
  detail: string
  /** Opens the app as the one who got it would. */
  link?: string
}

export const outside = reactive({
  ...structuredClone(chosen),
  ...stored(),
  network: 'normal' as 'normal' | 'slow' | 'offline' | 'refused',
  scaleState: 'off' as 'off' | 'searching' | 'ready' | 'measuring',
  questions: [] as Question[],
  /** What left the phone, newest first. */
  events: [] as Event[],
  notice: undefined as PushMessage | undefined,
  badge: 0,
})

watch(
  () => Object.fromEntries(Object.keys(chosen).map(key => [key, outside[key as keyof typeof chosen]])),
  choices => localStorage.setItem(KEY, JSON.stringify(choices)),
  { deep: true },
)

/** Shows a dialog of the system over the phone and resolves with what the person chose. */
export const ask = (question: Omit<Question, 'answer'>) =>
  new Promise<string>(resolve => {
    const asked: Question = {
      ...question,
      answer(value) {
        outside.questions = outside.questions.filter(one => one.title !== question.title || one.text !== question.text)
        resolve(value)
      },
    }
    outside.questions.push(asked)
  })

export const tell = (event: Event) => void (outside.events = [event, ...outside.events].slice(0, 20))

export const describeShare = ({ type, title, imageUrl, miniProgram }: ShareRecord): Event =>
  type === 2
    ? { what: '图片', detail: imageUrl ?? '' }
    : { what: '小程序卡片', detail: title ?? '', link: miniProgram?.path }

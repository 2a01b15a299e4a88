import { reactive, toRaw, watch } from 'vue'
import type { BluetoothState, PermissionState, Platform } from '@/kit/device'

// The world outside the phone, as the panel sets it. It has a key of its own in the browser's store.

const KEY = 'simulator'

/** Something that left the phone. */
export interface Trace {
  what: string
  detail: string
  picture?: string
  /** Starts the app as whoever received it would. */
  link?: string
}

/** What a freshly installed app finds. */
const fresh = () => ({
  notices: true,
  permissions: {
    findDevices: 'ask',
    takePictures: 'ask',
    choosePictures: 'ask',
    recordSound: 'ask',
    call: 'ask',
  } as Record<string, PermissionState>,
  traces: [] as Trace[],
})

const kept = {
  platform: 'android' as Platform,
  width: 375 as 375 | 430,
  bluetooth: 'on' as BluetoothState,
  network: 'normal' as 'normal' | 'slow' | 'offline' | 'refused',
  isOldVersion: false,
  /** The phone's clock and the server's run ahead by so many days. */
  days: 0,
  hasMessenger: true,
  /** How the app was opened, as the messaging platform numbers it; 0 by its icon. */
  launchScene: 0,
  scale: { weight: 60.5, impedance: 480, isBarefoot: true, isInReach: true, hasNeighbour: false, isServiceDown: false },
  tape: {
    /** In cm. */
    length: 78.4,
    place: 'near' as 'near' | 'far' | 'dark',
    isSteady: true,
    hasNeighbours: false,
    isRefusing: false,
    isSilent: false,
  },
  /** What somebody says as soon as the phone listens. */
  words: '晚上饿了怎么办？',
  /** How often somebody stood on the scale. */
  weighings: 0,
  /** The last minute in which reminders came, so that none comes twice after a reload. */
  remindedAt: 0,
  ...fresh(),
}

function stored(): Partial<typeof kept> {
  try {
    return JSON.parse(localStorage.getItem(KEY) ?? '{}')
  } catch {
    return {}
  }
}

/** Asks the person who holds the phone. */
export interface Question {
  /** The app that has come to the front with it; without one the phone's own system asks. */
  app?: string
  title: string
  text?: string
  picture?: string
  price?: string
  answers: { label: string; value: string; isMain?: boolean }[]
  answer: (value: string) => void
}

/** Drops in at the top of the phone; a tap opens it. */
export interface Notice {
  /** It came as a text message and not from the app. */
  isText?: boolean
  title: string
  content: string
  open: () => void
}

export const outside = reactive({
  ...kept,
  ...stored(),
  scaleState: 'off' as 'off' | 'searching' | 'ready' | 'measuring',
  tapeState: 'off' as 'off' | 'searching' | 'connecting' | 'connected' | 'measuring',
  isRecording: false,
  /** They wait for one another. */
  questions: [] as Question[],
  /** What the phone shows. */
  front: 'app' as 'app' | 'home' | 'settings',
  notice: undefined as Notice | undefined,
  /** The colour in which the app wants time and battery. */
  statusBar: '#000000',
  badge: 0,
  /** Counts the calls with which the app may have had something sent to the person. */
  requests: 0,
})

// Some pictures exist in this run alone, and may be large.
const isPassing = (key: string, value: unknown) => key === 'picture' && /^(data|blob):/.test(String(value))

watch(
  () => {
    const choices = Object.fromEntries(Object.keys(kept).map(key => [key, outside[key as keyof typeof kept]]))
    return JSON.stringify(choices, (key, value) => (isPassing(key, value) ? undefined : value))
  },
  choices => {
    try {
      localStorage.setItem(KEY, choices)
    } catch {
      // A browser whose store is forbidden or full forgets them at the next start.
    }
  },
)

export const forgetApp = () => Object.assign(outside, fresh())

/** Resolves with what the person answered. */
export const ask = (question: Omit<Question, 'answer'>) =>
  new Promise<string>(resolve => {
    const asked: Question = {
      ...question,
      answer(value) {
        outside.questions = outside.questions.filter(one => toRaw(one) !== asked)
        resolve(value)
      },
    }
    outside.questions.push(asked)
  })

export const tell = (trace: Trace) => void (outside.traces = [trace, ...outside.traces].slice(0, 20))

/** Android takes looking for devices around for a way to find out where one is. */
export const mayFindDevices = () =>
  outside.bluetooth === 'on' && (outside.platform === 'ios' || outside.permissions.findDevices === 'granted')

/** Another app, the settings or the home screen lies over the app. */
export const isAway = () => outside.front !== 'app' || Boolean(outside.questions[0]?.app)

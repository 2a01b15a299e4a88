import { call } from '@/common/call'

/** A push that comes every day at its time. */
export interface Reminder {
  id: number
  title: string
  content: string
  is_open: number
  /** Minutes after midnight; 0 while no time was chosen. */
  clock_at: number
}

interface ReminderAnswer {
  data?: { is_open_app_notice?: number }
  list?: Reminder[]
}

export const getReminders = (quiet = false) =>
  call<ReminderAnswer>('GET', '/api/get-app-notice-set-list', {}, { quiet }).then(({ data, list }) => ({
    /** He wants to be told of unread messages. */
    is_open_app_notice: Boolean(data?.is_open_app_notice),
    list: list ?? [],
  }))

/** Switches the notices of unread messages over, whatever the server has kept. */
export const switchChatNotices = () => call('POST', '/api/set-app-not-read-notice', undefined, { isLoading: true })

export const saveReminder = (id: number, change: Partial<Pick<Reminder, 'is_open' | 'clock_at'>>) =>
  call('PUT', `/api/set-app-notice/${id}`, change, { isLoading: true })

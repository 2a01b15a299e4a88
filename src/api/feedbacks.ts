import { call } from '@/common/call'

interface FeedbackForm {
  content: string
  /** Ids of uploaded pictures, joined with commas. */
  upload_ids?: string
}

export const sendFeedback = (form: FeedbackForm) => call('POST', '/api/feedbacks', form, { isLoading: true })

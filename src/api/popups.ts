import { call } from '@/common/call'
import type { PopupConfig } from '@/store'

/** Tells the server that a popup was seen; it answers with the list as it is now. */
export const reportPopup = (id: number) =>
  call<{ list?: PopupConfig[] }>('POST', `/api/popup/config/after/${id}`, undefined, { quiet: true }).then(
    answer => answer.list ?? [],
  )

import { leaveApp, returnToApp } from './pages'

/** Runs whenever the user comes back to the app. The page in front is hidden and shown with the app. */
export function onForeground(listener: () => void) {
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) return leaveApp()
    listener()
    returnToApp()
  })
}

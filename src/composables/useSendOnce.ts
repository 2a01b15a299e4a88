import { pause } from '@/kit/pause'
import { useCreateOnce } from './useCreateOnce'
import { useHere } from './useHere'

/**
 * Sends a form that must not arrive twice. `tell` says that it has; once that could be read, the page is left. Of a
 * failure the user has been told, and he can try again.
 */
export function useSendOnce(tell: () => void, milliseconds: number, leave: () => Promise<unknown>) {
  const here = useHere()
  const { isCreating: isSending, create: send } = useCreateOnce<unknown>(async () => {
    tell()
    await pause(milliseconds)
    await here()
    await leave()
  })
  return { isSending, send }
}

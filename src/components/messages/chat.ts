import { url } from '@/common/jumps'
import { webAddress } from '@/common/links'
import { token } from '@/common/request'
import { $config } from '@/config'
import { useStore } from '@/store'

const CHAT = `${$config.api.url}/chat/chat/chatting`

/** The in-app web page that shows the chat with one other user. */
export function webChatLink(friendId: number) {
  const address = `${CHAT}?friend_id=${friendId}&token=${token.get()}&X-ISAPPS=1`
  return `/pages/webview/webview?url=${encodeURIComponent(address)}`
}

/** The address of a chat with the token now in force: its own may have run out. No other page gets one. */
export function withToken(address: string) {
  const page = webAddress(address)
  if (!page || page.origin + page.pathname !== CHAT) return address
  page.searchParams.set('token', token.get())
  return page.href
}

/** Opens the chat with somebody; a guest is asked to log in. */
export function openChat(friendId: number) {
  url.toUrl(useStore().status.is_user ? webChatLink(friendId) : '/pages/login/login')
}

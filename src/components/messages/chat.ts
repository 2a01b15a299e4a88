import { url } from '@/common/jumps'
import { token } from '@/common/request'
import { $config } from '@/config'
import { useStore } from '@/store'

/** The in-app web page that shows the chat with one other user. */
export function webChatLink(friendId: number) {
  const address = `${$config.api.url}/chat/chat/chatting?friend_id=${friendId}&token=${token.get()}&X-ISAPPS=1`
  return `/pages/webview/webview?url=${encodeURIComponent(address)}`
}

/** Opens the chat with somebody; a guest is asked to log in. */
export function openChat(friendId: number) {
  url.toUrl(useStore().status.is_user ? webChatLink(friendId) : '/pages/login/login')
}

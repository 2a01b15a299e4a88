import { events } from './events'

const RETRY_MILLISECONDS = 5000
const HEARTBEAT_MILLISECONDS = 30_000

type Timer = ReturnType<typeof setInterval>

/**
 * One socket that exchanges JSON records with a server. What it receives is only logged: chats are a web page of the
 * server, and `ChatList.vue` asks for what is new.
 */
export class webSocket {
  socketTask?: WebSocket
  is_open_socket = false
  url = ''
  connectNum = 1
  reConnent = false
  isActiveClose = false
  heartbeatInterval?: Timer
  reconnectTimeOut?: Timer

  /** `data` is sent as soon as the socket opens; `timeout` lies between two heartbeats, in milliseconds. */
  constructor(
    public data?: object,
    public timeout = HEARTBEAT_MILLISECONDS,
  ) {}

  connectSocketInit(data: object | undefined, reConnent: boolean, url: string) {
    Object.assign(this, { data, reConnent, url, isActiveClose: false, is_open_socket: false })
    // One that is still connecting could open beside its successor.
    const earlier = this.socketTask
    this.socketTask = undefined
    earlier?.close()
    try {
      this.socketTask = new WebSocket(url)
    } catch (error) {
      return console.error('WebSocket连接失败：', error)
    }
    const socket = this.socketTask
    socket.onopen = () => {
      this.connectNum = 1
      this.is_open_socket = true
      this.stopHeartbeat()
      this.stopRetrying()
      if (this.data) this.transmit(this.data)
    }
    socket.onmessage = message => console.info('接收到 IM 消息：', message.data)
    socket.onerror = error => console.error('WebSocket错误：', error)
    // An earlier socket may close after its successor has been opened.
    socket.onclose = () => this.socketTask === socket && this.lose()
  }

  /** Remembers the record for the next opening and sends it when the socket is open. */
  send(data: object) {
    this.data = data
    this.transmit(data)
  }

  /** Starts the heartbeat. */
  start() {
    this.stopHeartbeat()
    this.heartbeatInterval = setInterval(() => this.transmit({ path: '/user/ping' }), this.timeout)
  }

  Close() {
    this.isActiveClose = true
    this.stopRetrying()
    this.socketTask?.close()
  }

  /** Tries until the socket is open again or `Close` is called. */
  reconnect() {
    this.stopHeartbeat()
    this.stopRetrying()
    this.reconnectTimeOut = setInterval(() => {
      if (this.is_open_socket) return this.stopRetrying()
      this.connectNum++
      this.connectSocketInit(this.data, true, this.url)
    }, RETRY_MILLISECONDS)
  }

  private transmit(data: object) {
    if (this.is_open_socket) this.socketTask?.send(JSON.stringify(data))
  }

  private lose() {
    this.stopHeartbeat()
    this.is_open_socket = false
    this.socketTask = undefined
    if (this.isActiveClose || this.reconnectTimeOut) return
    this.connectNum = 1
    events.emit('connectError')
  }

  private stopHeartbeat() {
    clearInterval(this.heartbeatInterval)
  }

  private stopRetrying() {
    clearInterval(this.reconnectTimeOut)
    this.reconnectTimeOut = undefined
  }
}

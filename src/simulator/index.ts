import { watch, watchEffect } from 'vue'
import { $config } from '@/config'
import type { Device } from '@/kit/device'
import { sendDirectly, useTransport } from '@/kit/http'
import { networkType } from '@/kit/network'
import { pause } from '@/kit/pause'
import { setClock } from './clock'
import { simulatedDevice, WIDE } from './device'
import { isAway, outside } from './outside'
import './frame.css'

const SLOW = 2500

/** An answer that comes bit by bit breaks off with the network. */
function whileConnected(answer: Response) {
  const connection = new TransformStream<Uint8Array, Uint8Array>({
    transform(part, rest) {
      if (outside.network === 'offline') rest.error(new TypeError('connection lost'))
      else rest.enqueue(part)
    },
  })
  return new Response(answer.body!.pipeThrough(connection), answer)
}

/** Gives the app a phone to run on, and whoever tries it a panel for the world around that phone. */
export function startSimulator(): Device {
  setClock(outside.days)
  const wide = matchMedia(WIDE)
  const root = document.documentElement
  const frame = () => root.classList.toggle('framed', wide.matches)
  wide.addEventListener('change', frame)
  frame()
  watchEffect(() => (root.dataset.phone = String(outside.width)), { flush: 'sync' })

  const follow = () => (networkType.value = outside.network === 'offline' ? 'none' : 'wifi')
  if (outside.network === 'offline') follow()
  watch(() => outside.network, follow)
  useTransport(async request => {
    // What lies on the phone needs no network.
    if (!request.url.startsWith('http')) return sendDirectly(request)
    const { network } = outside
    const isServiceDown = outside.scale.isServiceDown && request.url.startsWith($config.bodyData.url)
    if (network === 'offline' || network === 'refused' || isServiceDown) throw new TypeError('no connection')
    if (network === 'slow') await pause(SLOW)
    const answer = await sendDirectly(request)
    if (request.method !== 'GET' || request.url.includes('/api/pay/qrcode')) outside.requests++
    return answer.headers.get('Content-Type') === 'text/event-stream' ? whileConnected(answer) : answer
  })

  // The app learns once, at its start, what phone it runs on.
  watch(
    () => outside.platform,
    () => location.reload(),
  )
  // As a phone's web view does when another app comes to the front, and when the app is back.
  watch(
    isAway,
    away => {
      if (away) Object.defineProperty(document, 'hidden', { value: true, configurable: true })
      else delete (document as { hidden?: boolean }).hidden
      document.dispatchEvent(new Event('visibilitychange'))
    },
    { flush: 'sync' },
  )

  return simulatedDevice
}

const PANEL_AGAIN_AFTER = 3000

/** The panel comes after the app's first page, or as soon as it can be had. */
export const openPanel = () =>
  import('./panel').then(
    ({ showPanel }) => showPanel(),
    () => void setTimeout(openPanel, PANEL_AGAIN_AFTER),
  )

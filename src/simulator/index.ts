import { watch, watchEffect } from 'vue'
import type { Device } from '@/kit/device'
import { sendDirectly, useTransport } from '@/kit/http'
import { networkType } from '@/kit/network'
import { simulatedDevice, WIDE } from './device'
import { outside } from './outside'
import './frame.css'

const SLOW = 2500
/** Of the two phones in the panel, by their width. */
const HEIGHTS = { 375: 812, 430: 932 }

/** Gives the app a phone to run on, and whoever tries it a panel for the world around that phone. */
export function startSimulator(): Device {
  const wide = matchMedia(WIDE)
  const root = document.documentElement
  const frame = () => root.classList.toggle('framed', wide.matches)
  wide.addEventListener('change', frame)
  frame()
  watchEffect(
    () => {
      root.style.setProperty('--framed-width', `${outside.width}px`)
      root.style.setProperty('--framed-height', `${HEIGHTS[outside.width]}px`)
    },
    { flush: 'sync' },
  )

  watch(
    () => outside.network,
    network => (networkType.value = network === 'offline' ? 'none' : 'wifi'),
  )
  // The app learns once, at its start, what phone it runs on.
  watch(
    () => outside.platform,
    () => location.reload(),
  )
  useTransport(async request => {
    const { network } = outside
    if (network === 'offline' || network === 'refused') throw new TypeError('no connection')
    if (network === 'slow') await new Promise(resolve => setTimeout(resolve, SLOW))
    return sendDirectly(request)
  })

  return simulatedDevice
}

/** The panel comes after the app's first page. */
export const openPanel = () => import('./panel').then(({ showPanel }) => showPanel())

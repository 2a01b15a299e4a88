/*
 * Mounts the panel as a separate Vue app at the body's end.
 */
import { createApp } from 'vue'
import SimulatorPanel from './SimulatorPanel.vue'

export function showPanel() {
  const place = document.createElement('div')
  place.id = 'simulator'
  document.body.append(place)
  createApp(SimulatorPanel).mount(place)
}

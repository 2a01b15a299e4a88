/** Plays a sound at once. `ended` runs at its end, or when it can't be played; what is given back stops it before. */
export function playSound(address: string, ended: () => void) {
  const player = new Audio(address)
  player.onended = player.onerror = ended
  player.play().catch(() => player.onended && ended())
  return () => {
    player.onended = player.onerror = null
    player.pause()
  }
}

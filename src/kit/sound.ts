/**
 * A player for a sound that may still be on its way. It is to be made within the tap that asks for the sound: iPhones
 * play later only with one that was started then.
 */
export function startPlayer() {
  const player = new Audio()
  player.play().catch(() => undefined)
  return {
    /** `ended` runs at the sound's end, or when it can't be played. */
    play(address: string, ended: () => void) {
      player.onended = player.onerror = ended
      player.src = address
      player.play().catch(() => player.onended && ended())
    },
    stop() {
      player.onended = player.onerror = null
      player.pause()
    },
  }
}

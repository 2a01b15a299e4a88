const GLIDE = 260

/** Lets a mouse push a strip sideways and let it glide on, as a thumb does without help. */
export function dragByMouse(strip: HTMLElement) {
  strip.addEventListener('pointerdown', start => {
    if (start.pointerType !== 'mouse' || start.button !== 0) return
    const dragging = new AbortController()
    let last = start
    /** In px a millisecond. */
    let speed = 0
    strip.setPointerCapture(start.pointerId)

    const move = (event: PointerEvent) => {
      const way = last.clientX - event.clientX
      strip.scrollLeft += way
      speed = way / Math.max(1, event.timeStamp - last.timeStamp)
      last = event
    }
    const drop = (event: PointerEvent) => {
      dragging.abort()
      const isStill = event.timeStamp - last.timeStamp > 50
      if (!isStill) strip.scrollTo({ left: strip.scrollLeft + speed * GLIDE, behavior: 'smooth' })
    }
    strip.addEventListener('pointermove', move, { signal: dragging.signal })
    strip.addEventListener('pointerup', drop, { signal: dragging.signal })
    strip.addEventListener('pointercancel', () => dragging.abort(), { signal: dragging.signal })
  })
}

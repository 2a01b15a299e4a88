const GLIDE = 260

interface Options {
  /** A thumb, too. The browser then must not move the strip by itself: `touch-action: pan-y`. */
  byTouch?: boolean
  /** Where the strip comes to rest that was let go at this speed, in px a millisecond. */
  landing?: (left: number, speed: number) => number
}

/** Lets a mouse push a strip sideways and let it glide on, as a thumb does without help. */
export function dragStrip(
  strip: HTMLElement,
  { byTouch, landing = (left, speed) => left + speed * GLIDE }: Options = {},
) {
  strip.addEventListener('pointerdown', start => {
    if ((start.pointerType !== 'mouse' && !byTouch) || start.button !== 0) return
    const dragging = new AbortController()
    let last = start
    let speed = 0
    strip.setPointerCapture(start.pointerId)
    // Caught while it still glides.
    strip.scrollTo({ left: strip.scrollLeft, behavior: 'instant' })

    const move = (event: PointerEvent) => {
      const way = last.clientX - event.clientX
      strip.scrollLeft += way
      speed = way / Math.max(1, event.timeStamp - last.timeStamp)
      last = event
    }
    const drop = (event: PointerEvent) => {
      dragging.abort()
      const isStill = event.timeStamp - last.timeStamp > 50
      if (!isStill) strip.scrollTo({ left: landing(strip.scrollLeft, speed), behavior: 'smooth' })
    }
    strip.addEventListener('pointermove', move, { signal: dragging.signal })
    strip.addEventListener('pointerup', drop, { signal: dragging.signal })
    strip.addEventListener('pointercancel', () => dragging.abort(), { signal: dragging.signal })
  })
}

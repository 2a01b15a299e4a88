/** Gives back the function that returns the keyboard's focus to where it is now. */
export function rememberFocus() {
  const focused = document.activeElement
  return () => void (focused instanceof HTMLElement && focused.focus({ preventScroll: true }))
}

const wantsLessMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches

/** How a carousel moves: by itself after so many milliseconds, 0 never; and not at all for those who can't bear it. */
export const swipePace = (autoplay: number) =>
  wantsLessMotion() ? { autoplay: 0, duration: 0 } : { autoplay, duration: 350 }

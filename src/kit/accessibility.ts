/** Gives back the function that returns the keyboard's focus to where it is now. */
export function rememberFocus() {
  const focused = document.activeElement
  return () => void (focused instanceof HTMLElement && focused.focus({ preventScroll: true }))
}

export const wantsLessMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches

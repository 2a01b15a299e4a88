function scrollerOf(element: HTMLElement) {
  let parent = element.parentElement
  while (parent && !/auto|scroll/.test(getComputedStyle(parent).overflowY)) parent = parent.parentElement
  return parent
}

/** Tells when an element comes near what the user sees of its scroller, and when it leaves it. Gives what ends that. */
export function whenNear(element: HTMLElement, tell: (isNear: boolean) => void) {
  const observer = new IntersectionObserver(entries => tell(entries.some(entry => entry.isIntersecting)), {
    root: scrollerOf(element),
    rootMargin: '0px 0px 600px',
  })
  observer.observe(element)
  return () => observer.disconnect()
}

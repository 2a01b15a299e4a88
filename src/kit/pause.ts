export const pause = (milliseconds: number) => new Promise<undefined>(resolve => setTimeout(resolve, milliseconds))

/** What comes by then, and nothing otherwise. */
export const waitAtMost = <Answer>(milliseconds: number, answer: Promise<Answer> | undefined) =>
  Promise.race([answer, pause(milliseconds)])

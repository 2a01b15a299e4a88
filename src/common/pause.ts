export const pause = (milliseconds: number) => new Promise<undefined>(resolve => setTimeout(resolve, milliseconds))

/** What comes in time, and nothing otherwise. */
export const inTime = <Answer>(answer: Promise<Answer> | undefined, milliseconds: number) =>
  Promise.race([answer, pause(milliseconds)])

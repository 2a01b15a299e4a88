/** Each call starts a turn and gives the question whether it is still the latest one. */
export function turns() {
  let latest = 0
  return () => {
    const mine = ++latest
    return () => mine === latest
  }
}

/**
 * For a load that follows a choice of day, tab or filter: only the answer to the latest choice arrives, an earlier one
 * never settles.
 */
export function latestOnly<Choice extends unknown[], Answer>(load: (...choice: Choice) => Promise<Answer>) {
  const nextTurn = turns()
  return (...choice: Choice) => {
    const isLatest = nextTurn()
    return new Promise<Answer>((resolve, reject) => {
      load(...choice).then(
        answer => isLatest() && resolve(answer),
        error => isLatest() && reject(error),
      )
    })
  }
}

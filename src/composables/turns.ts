/** Each call starts a turn and gives the question whether it is still the latest one. */
export function turns() {
  let latest = 0
  return () => {
    const mine = ++latest
    return () => mine === latest
  }
}

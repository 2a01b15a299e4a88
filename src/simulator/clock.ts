const DAY = 86_400_000

/** Lets the phone's clock run ahead by whole days. */
export function setClock(days: number) {
  if (!days) return
  const { now } = Date
  Date.now = () => now() + days * DAY
  window.Date = new Proxy(Date, {
    construct: (date, values, type) => Reflect.construct(date, values.length ? values : [Date.now()], type),
  })
}

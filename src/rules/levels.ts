const hundredths = (share: number) => Math.round(share * 100) / 100

/**
 * Where a value stands on a bar whose parts are equally long, however many values each spans: 0 is the left end, 1 the
 * right one. Parts begin at whole hundredths, and a value moves through its part in hundredths. Bounds rise and begin
 * with the lower end.
 */
export function placeOnBar(value: number, bounds: number[]) {
  const parts = bounds.length - 1
  const part = Math.max(
    0,
    Math.min(
      parts - 1,
      bounds.findLastIndex(bound => value >= bound),
    ),
  )
  const [from, to] = [bounds[part]!, bounds[part + 1]!]
  const inside = to > from ? (value - from) / (to - from) : 0
  return Math.max(0, Math.min(1, hundredths(part / parts) + hundredths(inside) / parts))
}

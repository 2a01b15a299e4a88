const DIVISIONS = 4
/** Finer steps would give neighbours the same label. */
const FINEST = 0.1

/** A value axis that runs exactly from the smallest to the largest value; a single value stands in its middle. */
export function exactAxis(values: number[]) {
  const min = Math.min(...values)
  const max = Math.max(...values)
  if (max === min) return { min: min - 1, max: max + 1, interval: 1 }
  const divisions = Math.min(DIVISIONS, Math.max(1, Math.round((max - min) / FINEST)))
  return { min, max, interval: (max - min) / divisions }
}

/** Seven categories can all be named; of more, five at even distances. */
export const isLabelled = (index: number, count: number) =>
  count <= 7 || [0, 1, 2, 3, 4].some(part => Math.round((part * (count - 1)) / 4) === index)

type Place = [x: number, y: number]

/** How high a curve is between its points. */
function heightAt(curve: Place[], x: number) {
  const next = curve.findIndex(([right]) => right >= x)
  const [before, after] = [curve[next - 1], curve[next]]
  if (!before || !after) return []
  return [before[1] + ((after[1] - before[1]) * (x - before[0])) / (after[0] - before[0])]
}

/** Where a sign for one place of a curve stands free: above the curve where there is room, else under it. */
export function tipPlace(
  curve: Place[],
  at: Place,
  tip: { width: number; height: number },
  area: { left: number; right: number; bottom: number },
  gap: number,
) {
  const left = Math.max(area.left, Math.min(area.right - tip.width, at[0] - tip.width / 2))
  const right = left + tip.width
  const covered = curve.filter(([x]) => x >= left && x <= right).map(([, y]) => y)
  const near = [at[1], ...covered, ...heightAt(curve, left), ...heightAt(curve, right)]
  const above = Math.min(...near) - gap - tip.height
  const under = Math.max(...near) + gap
  return { left, top: above >= 0 || under + tip.height > area.bottom ? Math.max(0, above) : under }
}

/** One region of a choice; an empty record for a level below the last one chosen. */
export interface LevelRecord {
  id?: number
  /** A deeper level can be chosen under it. */
  hasChildren?: boolean
  [name: string]: any
}

const PROVINCE = 1

/** Whether a choice goes on below a region: 1 is a province, 2 a city, 3 a district, 4 a street. */
export const goesOn = (level: number, maxLevel: number, children?: unknown[]) =>
  level === PROVINCE || (level < maxLevel && Boolean(children?.length))

/** The choice after a region was taken: what was chosen below the earlier one counts no more. */
export const withRegion = (choice: LevelRecord[], level: number, region: LevelRecord) =>
  choice.map((earlier, place) => (place < level - 1 ? earlier : place === level - 1 ? region : {}))

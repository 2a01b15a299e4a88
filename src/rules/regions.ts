import type { Region } from '@/store'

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

/** The id that stands for a choice: its deepest region's. A city without districts is a whole choice. */
export const areaIdOf = ({ city, district, street }: Partial<Record<string, LevelRecord>>) =>
  street?.id ?? district?.id ?? city?.id

/**
 * The regions of the server's list that a parsed address speaks of, as an address holds them. The list names some cities
 * only by what they are, such as 市辖区: then the one counts that holds the district.
 */
export function regionIds(regions: Region[], parsed: { province: string; city: string; area: string }) {
  // 临澧县 contains the name of 澧县, its neighbour.
  const named = (list: Region[] | undefined, text: string) =>
    list?.find(({ n }) => text === n) ?? list?.find(({ n }) => text.includes(n))
  const province = named(regions, parsed.province)
  const city =
    named(province?.c, parsed.city) ?? province?.c?.find(({ c }) => parsed.area && named(c, parsed.area) !== undefined)
  if (!province || !city) return undefined
  const district = named(city.c, parsed.area)
  return {
    province: province.n,
    province_id: province.v,
    city: city.n,
    city_id: city.v,
    district: district?.n,
    district_id: district?.v,
    area: district?.n,
    // Where a city has districts, one of them is still to be chosen.
    area_id: district?.v ?? (city.c?.length ? undefined : city.v),
  }
}

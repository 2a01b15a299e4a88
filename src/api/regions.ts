import { call } from '@/common/call'

export interface RegionEntry {
  id: number
  /** Only whether it is empty matters. */
  children?: unknown[]
  [name: string]: any
}

/** The regions of one level: 1 province, 2 city, 3 district, 4 street. */
export const getRegions = (level: number, parent_id?: number) =>
  call<{ list?: RegionEntry[] }>('GET', '/api/areas', { level, ...(parent_id && { parent_id }) }).then(
    answer => answer.list ?? [],
  )

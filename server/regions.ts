import type { Region } from '../src/store'
import { subject } from './frame'

let text: Promise<string> | undefined
let tree: Promise<Region[]> | undefined

// Districts, and they alone, have a code of six digits.
const withAreaIds = (json: string) => json.replace(/"v":(\d{6})(?!\d)/g, '"v":$1,"area_id":$1')

// One and a half megabytes: read when they are first asked for, and once for all servers of the process.
const readText = () => (text ??= import('./content/divisions.json?raw').then(file => withAreaIds(file.default)))
/** China's provinces with what lies below them. */
export const readTree = () => (tree ??= readText().then(json => JSON.parse(json) as Region[]))

/** The regions from the province down to this one; nothing for an id that no region has. */
export async function regionPath(id: number) {
  const path: Region[] = []
  for (let level: Region[] | undefined = await readTree(); level; level = path.at(-1)!.c) {
    // A region's code begins with that of the region above it.
    const above = level.find(({ v }) => String(id).startsWith(String(v)))
    if (!above) return undefined
    path.push(above)
    if (above.v === id) return path
  }
}

export const regionName = async (id: number) => (await regionPath(id))?.at(-1)!.n

/** 儋州市 has one district, which has its name: the list by levels ends at the city. */
const WITHOUT_DISTRICTS = 4604

/** The regions of a place where somebody lives: down to the district where the city has some. */
export async function placePath(id: number) {
  const path = (await regionPath(id)) ?? []
  return path.length > 2 || path[1]?.v === WITHOUT_DISTRICTS ? path : undefined
}

export const regions = subject()

regions.get('/api/areas', async c => {
  const parent = Number(c.req.query('parent_id'))
  const list = parent ? ((await regionPath(parent))?.at(-1)!.c ?? []) : await readTree()
  return c.json({
    error_msg: 'ok',
    // Of the regions below only their being there matters.
    list: list.map(({ n, v, c: below = [] }) => ({
      id: v,
      name: n,
      children: v === WITHOUT_DISTRICTS ? [] : below.slice(0, 1).map(({ v }) => v),
    })),
  })
})

regions.get('/api/areajs', async c =>
  c.text(`var areas = ${(await readText()).trim()};`, 200, { 'Content-Type': 'text/javascript; charset=utf-8' }),
)

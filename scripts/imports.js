// Which folder may use which: imports run down the list, `rules` serves all, and nothing runs in a circle.
import { readdirSync, readFileSync, statSync } from 'node:fs'
import { dirname, join, normalize } from 'node:path'

/**
 * A folder may use itself and those to its left: store may import kit, but kit may not import
 * store. A folder that isn't listed is not held to this order.
 */
const LAYERS = ['rules', 'kit', 'store', 'common', 'api', 'mixin', 'composables', 'components', 'screens']

const files = folder =>
  readdirSync(folder).flatMap(name => {
    const path = join(folder, name)
    if (statSync(path).isDirectory()) return files(path)
    // Tests and declaration files are left out, so a.test.ts may import what it likes.
    return /\.(ts|vue)$/.test(name) && !/\.(test|d)\.ts$/.test(name) ? [path] : []
  })

/** Types leave nothing behind at run time and may come from anywhere. */
const IMPORTS = /^\s*(?:import|export)\s+(?!type\b)(?:[^'"]*?\sfrom\s+)?['"]([^'"]+)['"]/gm
/**
 * Removes import { type A, type B as C } as a whole. One value among the names, as in { type A, b
 * }, keeps the statement, since that import stays at run time.
 */
const ONLY_TYPES = /^\s*import\s*\{\s*(?:type\s+\w+(?:\s+as\s+\w+)?\s*,?\s*)+\}\s*from\s+['"][^'"]+['"]/gm

function readImports(path, text, known) {
  return [...text.replace(ONLY_TYPES, '').matchAll(IMPORTS)].flatMap(([, target]) => {
    // For @/kit/date this tries src/kit/date, then src/kit/date.ts, then src/kit/date/index.ts.
    // Packages give no base and are dropped.
    const base = target.startsWith('@/')
      ? join('src', target.slice(2))
      : target.startsWith('.') && join(dirname(path), target)
    if (!base) return []
    const found = [base, `${base}.ts`, join(base, 'index.ts')].map(normalize).find(file => known.has(file))
    return found ? [found] : []
  })
}

/**
 * src/kit/date.ts gives kit, and src/main.ts gives main.ts, which is in no layer. Both separators
 * count because join writes backslashes on Windows.
 */
const folderOf = path => path.split(/[\\/]/)[1]

/** What is wrong with a set of files and their imports. */
function problems(graph) {
  const found = []
  for (const [path, targets] of graph) {
    const [top, own] = [path.split(/[\\/]/)[0], folderOf(path)]
    for (const target of targets) {
      const used = folderOf(target)
      // Imports of types are gone by now, so what is left here is used at run time.
      if (top === 'server' && target.startsWith('src'))
        found.push(`${path} uses ${target}: the server takes only types from the app`)
      else if (own === 'rules' && used !== 'rules') found.push(`${path} uses ${target}: rules stand on their own`)
      else if (LAYERS.includes(own) && (LAYERS.indexOf(used) > LAYERS.indexOf(own) || used === 'simulator')) {
        found.push(`${path} uses ${target}, which stands above it`)
      }
    }
  }

  // Files whose imports have been followed to the end; without it a shared file would be walked
  // again for each way that leads to it.
  const done = new Set()
  const visit = (path, way) => {
    // With the way a, b, c and b next, the circle is named b → c → b, without the a that only led
    // there.
    if (way.includes(path)) return void found.push(`a circle: ${[...way.slice(way.indexOf(path)), path].join(' → ')}`)
    if (done.has(path)) return
    for (const target of graph.get(path) ?? []) visit(target, [...way, path])
    done.add(path)
  }
  for (const path of graph.keys()) visit(path, [])
  return found
}

const all = new Set([...files('src'), ...files('server')])
const found = problems(new Map([...all].map(path => [path, readImports(path, readFileSync(path, 'utf8'), all)])))
for (const problem of found) console.error(problem)
console.log(
  found.length ? `${found.length} imports run the wrong way` : `${all.size} files import in the right direction`,
)
process.exitCode = found.length ? 1 : 0

import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { parse } from 'vue/compiler-sfc'
import { SERVER_PATHS } from '../server/paths'
import { pageConfig } from './pages'

// The table of pages is wanted here, not the home itself.
vi.mock('./entryPage', () => ({ ENTRY_PAGE: 'pages/index/index', entryPage: { window: {} } }))

// Names that lead nowhere: the build says nothing, and the user sees a gap or a page that isn't there.

const filesIn = (folder: string, ending: RegExp) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter(name => ending.test(name) && !name.endsWith('.test.ts'))
    .map(name => join(folder, name))

const read = (file: string) => readFileSync(file, 'utf8')

const twice = (names: string[]) => names.filter((name, place) => names.indexOf(name) !== place)

/** "app-card" and "AppCard" are one component. */
const pascal = (name: string) => name.replace(/(?:^|-)(\w)/g, (_, letter: string) => letter.toUpperCase())
const kebab = (name: string) => name.replace(/\B[A-Z]/g, letter => `-${letter}`).toLowerCase()

/** Those that a tag reaches without an import. */
const shared = ['src/components', 'src/kit'].flatMap(folder =>
  filesIn(folder, /\.vue$/).map(file => pascal(basename(file, '.vue'))),
)

test('no two shared components have one name', () => expect(twice(shared)).toEqual([]))

const BUILT_IN = ['component', 'Transition', 'TransitionGroup', 'KeepAlive', 'Teleport', 'Suspense']

function isKnown(tag: string, script: string) {
  const name = pascal(tag)
  return (
    BUILT_IN.includes(tag) ||
    shared.includes(name) ||
    // The build itself refuses an icon that no set has.
    name.startsWith('Icon') ||
    (name.startsWith('Van') && existsSync(`node_modules/vant/es/${kebab(name.slice(3))}`)) ||
    new RegExp(`\\b(import|const)\\b[^'"=]*\\b${name}\\b`).test(script)
  )
}

interface Node {
  tag?: string
  /** 1 for what is no plain element. */
  tagType?: number
  children?: Node[]
}

const tagsIn = ({ tag, tagType, children = [] }: Node): string[] => [
  ...(tag && tagType === 1 ? [tag] : []),
  ...children.flatMap(tagsIn),
]

test('every tag has a component', () => {
  const unknown = filesIn('src', /\.vue$/).flatMap(file => {
    const { template, scriptSetup, script } = parse(read(file)).descriptor
    const code = `${scriptSetup?.content} ${script?.content}`
    const tags = template?.ast ? tagsIn(template.ast as Node) : []
    return tags
      .filter(tag => pascal(tag) !== pascal(basename(file, '.vue')) && !isKnown(tag, code))
      .map(tag => `<${tag}> in ${file}`)
  })
  expect(unknown).toEqual([])
})

test('every page has its screen, and every screen its page', () => {
  const screens = Object.keys(import.meta.glob('./screens/**/*.vue')).map(file => file.slice('./screens/'.length, -4))
  expect(screens.sort()).toEqual(Object.keys(pageConfig).sort())
})

/** Addresses that are laid down, though no page has them. */
const WITHOUT_PAGE = ['/service/my_favorite']

/** What looks like a route and is none: a word to the socket, the pages for trying things out, and those of the mini programs. */
const NO_ROUTE =
  /^\/(user\/ping$|gallery\/|subPackages\/(myStock\/shipping\/confirm|contract\/contract-detail|invoice\/invoice-detail)$)/

/** Texts that look like a route: whole ones, up to their query. */
const ROUTE = /(['"`])(\/[\w-]+(?:\/[\w-]+)+)(?=\1|\?)/g

test('every route in the code has a page', () => {
  const lost = filesIn('src', /\.(vue|ts)$/).flatMap(file =>
    [...read(file).matchAll(ROUTE)]
      .map(([, , route]) => route!)
      .filter(route => !(route.slice(1) in pageConfig) && !WITHOUT_PAGE.includes(route))
      .filter(route => !SERVER_PATHS.test(route) && !NO_ROUTE.test(route))
      .map(route => `${route} in ${file}`),
  )
  expect(lost).toEqual([])
})

test('no two parts of the server’s state have one name', () => {
  const names = filesIn('server', /\.ts$/).flatMap(file =>
    [...read(file).matchAll(/= part\(\s*'(\w+)'/g)].map(([, name]) => name!),
  )
  expect(names.length).toBeGreaterThan(20)
  expect(twice(names)).toEqual([])
})

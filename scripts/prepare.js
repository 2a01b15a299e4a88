// Plain Node.js: this runs before anything is installed.
import { spawnSync } from 'node:child_process'
import { existsSync, readdirSync, readFileSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = fileURLToPath(new URL('..', import.meta.url))
process.chdir(root)

const [major, minor] = process.versions.node.split('.').map(Number)
const oldest = { 20: 19, 22: 13 }[major] ?? 0
if (major < 20 || major === 21 || major === 23 || minor < oldest) {
  console.error(`This project needs Node.js 20.19, 22.13, 24 or newer; this is ${process.versions.node}.`)
  process.exit(1)
}

export function run(command, args, options = {}) {
  const { status } = spawnSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32', ...options })
  if (status !== 0) process.exit(status ?? 1)
}

const packagesIn = lockFile => (existsSync(lockFile) ? JSON.parse(readFileSync(lockFile, 'utf8')).packages : {})

/** Whether every locked package is there, as npm noted down; only what other systems need may be missing. */
function isInstalled() {
  const there = packagesIn('node_modules/.package-lock.json')
  return Object.entries(packagesIn('package-lock.json')).every(
    ([path, { version, optional }]) => !path || (there[path] ? there[path].version === version : optional),
  )
}

/** Installs the locked dependencies, when some are missing or others have been locked since. */
export function install() {
  if (isInstalled()) return
  console.log('Installing the dependencies …')
  run('npm', ['ci', '--no-audit', '--no-fund'])
}

/** Each build writes it itself. */
const COMPONENT_TYPES = join('src', 'components.d.ts')

function newest(path) {
  if (path === COMPONENT_TYPES) return 0
  const entry = statSync(path)
  if (!entry.isDirectory()) return entry.mtimeMs
  return Math.max(entry.mtimeMs, ...readdirSync(path).map(name => newest(join(path, name))))
}

const SOURCES = ['src', 'server', 'public', 'index.html', 'vite.config.ts', 'package-lock.json']

/** Builds the app and its stand-in server, when their sources have changed since the last time. */
export function build() {
  // Among the built files: a build by hand takes it away.
  const stamp = 'dist/app/.built'
  // A new file in it would make the folder look changed.
  if (!existsSync(COMPONENT_TYPES)) writeFileSync(COMPONENT_TYPES, '')
  const began = new Date()
  const changed = Math.max(...SOURCES.filter(path => existsSync(path)).map(newest))
  if (existsSync(stamp) && statSync(stamp).mtimeMs > changed) return
  console.log('Building the app …')
  const vite = 'node_modules/vite/bin/vite.js'
  run(process.execPath, [vite, 'build', '--logLevel', 'warn'])
  run(process.execPath, [vite, 'build', '--logLevel', 'warn', '--ssr', 'server/main.ts', '--outDir', 'dist/server'])
  writeFileSync(stamp, '')
  // What is saved while it builds is built the next time.
  utimesSync(stamp, began, began)
}

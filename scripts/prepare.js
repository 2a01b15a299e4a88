// Plain Node.js: this runs before anything is installed.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = fileURLToPath(new URL('..', import.meta.url))
process.chdir(root)

const [major, minor] = process.versions.node.split('.').map(Number)
const oldest = { 20: 19, 22: 13 }[major] ?? 0
if (major < 20 || major === 21 || major === 23 || minor < oldest) {
  console.error(`Node.js ${process.versions.node} is too old for this project: take 20.19, 22.13, 24 or newer.`)
  process.exit(1)
}

export function run(command, args, options = {}) {
  const { status } = spawnSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32', ...options })
  if (status !== 0) process.exit(status ?? 1)
}

/** Installs the locked dependencies, when they are missing or the lock file has changed. */
export function install() {
  const stamp = 'node_modules/.installed'
  const lock = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex')
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === lock) return
  console.log('Installing the dependencies …')
  run('npm', ['ci', '--no-audit', '--no-fund'])
  writeFileSync(stamp, lock)
}

function newest(path) {
  const entry = statSync(path)
  if (!entry.isDirectory()) return entry.mtimeMs
  return Math.max(entry.mtimeMs, ...readdirSync(path).map(name => newest(join(path, name))))
}

const SOURCES = ['src', 'server', 'public', 'index.html', 'vite.config.ts', 'package-lock.json']

/** Builds the app and its stand-in server, when their sources have changed since the last time. */
export function build() {
  const stamp = 'dist/.built'
  const changed = Math.max(...SOURCES.filter(path => existsSync(path)).map(newest))
  if (existsSync(stamp) && statSync(stamp).mtimeMs > changed) return
  console.log('Building the app …')
  const vite = 'node_modules/vite/bin/vite.js'
  run(process.execPath, [vite, 'build', '--logLevel', 'warn'])
  run(process.execPath, [vite, 'build', '--logLevel', 'warn', '--ssr', 'server/main.ts', '--outDir', 'dist/server'])
  mkdirSync('dist', { recursive: true })
  writeFileSync(stamp, '')
}

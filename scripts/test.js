/*
 * Runs the project's checks and ends with one line of counts. Installing and building come first,
 * because the browser walks need the built app; the quick checks then run side by side, and the
 * walks start once these have ended. Vitest and Playwright leave their results in JSON files, from
 * which the counts are read. The handler for the exit prints whatever the two shared counters hold
 * by then.
 */
import { spawn } from 'node:child_process'
import { existsSync, readFileSync, rmSync } from 'node:fs'
import { stripVTControlCharacters } from 'node:util'
import { findBrowser } from './browser.js'
import { build, install } from './prepare.js'

const UNIT_RESULTS = 'node_modules/.cache/unit.json'
const WALK_RESULTS = 'node_modules/.cache/walks.json'

/**
 * Both stay 0 until the results are read near the end. If the build ends the process with code 1,
 * the last line therefore says 0 passed, 1 failed.
 */
let passed = 0
let failed = 0
// Also when installing or building has ended everything early.
process.on('exit', code => console.log(`${passed} passed, ${code ? Math.max(failed, 1) : 0} failed`))

install()
build()
// Otherwise a tool that dies before it writes would be counted by the results of the run before.
for (const file of [UNIT_RESULTS, WALK_RESULTS]) rmSync(file, { force: true })

/**
 * The checks write into pipes and would see no terminal, so they are told whether colour is
 * wanted.
 */
const colour = process.stdout.isTTY ? { FORCE_COLOR: '1' } : { NO_COLOR: '1' }
/**
 * The browser is looked for once; findBrowser takes this setting in the child processes and
 * neither searches nor installs again.
 */
const env = { ...process.env, CHROMIUM: findBrowser(), ...colour }

/** Says now and then how many walks have ended. */
const TOLD_EVERY = 50
function follow(stream) {
  let ended = 0
  let all = ''
  stream.on('data', data => {
    // Colour codes would stand between the start of a line and its mark, and the pattern below
    // would miss it.
    const text = stripVTControlCharacters(String(data))
    all ||= /Running (\d+) tests/.exec(text)?.[1] ?? ''
    for (const _ended of text.matchAll(/^ +[✓✘] /gm)) {
      // Of 120 walks this tells of 50 and 100.
      if (++ended % TOLD_EVERY === 0) console.log(`  ${ended} of ${all}`)
    }
  })
}

/** Runs a check and shows what it said once it has ended, so that checks side by side don't mix. */
function check(name, file, args, more = {}, isLong = false) {
  const started = Date.now()
  return new Promise(resolve => {
    const child = spawn(process.execPath, [`node_modules/${file}`, ...args], { env: { ...env, ...more } })
    let said = ''
    for (const stream of [child.stdout, child.stderr]) stream.on('data', text => (said += text))
    if (isLong) follow(child.stdout)
    // Unlike exit, close waits until both streams have ended, so nothing is missing from what was
    // said.
    child.on('close', code => {
      const seconds = ((Date.now() - started) / 1000).toFixed(1)
      console.log(`${code ? '✗' : '✓'} ${name} (${seconds} s)`)
      if (code || process.env.VERBOSE) console.log(said.trim())
      // A failed check resolves too, so Promise.all waits for the others and the walks still run.
      resolve({ name, passed: code === 0 })
    })
  })
}

console.log('Checking types, lint, format, import directions, rules and services …')
const quick = await Promise.all([
  check('types', 'vue-tsc/bin/vue-tsc.js', ['--noEmit']),
  check('lint', 'eslint/bin/eslint.js', [
    '.',
    '--max-warnings',
    '0',
    '--cache',
    '--cache-location',
    'node_modules/.cache/eslint',
  ]),
  check('format', 'prettier/bin/prettier.cjs', ['--check', '--log-level', 'warn', '.', '--cache']),
  check('import directions', '../scripts/imports.js', []),
  check('rules and services', 'vitest/vitest.mjs', [
    'run',
    '--reporter=default',
    '--reporter=json',
    `--outputFile=${UNIT_RESULTS}`,
  ]),
])
console.log('Walking through the built app in a browser, which takes some minutes …')
const walks = await check(
  'browser walks',
  '@playwright/test/cli.js',
  ['test', '--reporter=list,json'],
  { PLAYWRIGHT_JSON_OUTPUT_NAME: WALK_RESULTS },
  true,
)

/**
 * Undefined when a tool ended before writing its file; its counts then fall back to 0.
 */
const read = file => (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined)
const unit = read(UNIT_RESULTS)
const browser = read(WALK_RESULTS)?.stats
const checks = [...quick, walks]
/**
 * If only lint fails, no test has failed but one check is broken, so 1 is reported. With three
 * failed unit tests in one broken check it is 3.
 */
const broken = checks.filter(({ passed }) => !passed)

const again = browser?.flaky ?? 0
passed = (unit?.numPassedTests ?? 0) + (browser?.expected ?? 0) + again
if (again) console.log(`${again} walks passed only at another try; with VERBOSE=1 they are named.`)
// A check that ends badly without a failed test counts as one.
failed = Math.max((unit?.numFailedTests ?? 0) + (browser?.unexpected ?? 0), broken.length)
console.log(broken.length ? `\nNot passed: ${broken.map(({ name }) => name).join(', ')}` : '\nAll checks passed.')
// The exit handler receives this code, which is why it is set after the counters.
process.exitCode = broken.length ? 1 : 0

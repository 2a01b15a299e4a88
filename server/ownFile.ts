import { createHash } from 'node:crypto'
import { rmSync } from 'node:fs'
import { connect, createServer, type Server } from 'node:net'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'

/** Where a running server answers for a file of its own. Unlike a note on the disk, that ends with the process. */
function doorOf(file: string) {
  const name = `molvi-${createHash('sha1').update(resolve(file)).digest('hex').slice(0, 16)}`
  return process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), name)
}

const isAnswered = (door: string) =>
  new Promise<boolean>(resolve => {
    const visitor = connect(door)
    visitor.once('connect', () => resolve(true)).once('connect', () => visitor.destroy())
    visitor.once('error', ({ code }: NodeJS.ErrnoException) => {
      // Left behind by a server that was killed.
      if (code === 'ECONNREFUSED') rmSync(door, { force: true })
      resolve(false)
    })
  })

const answer = (door: string) =>
  new Promise<Server | undefined>(resolve => {
    const server = createServer(visitor => visitor.destroy())
    server.once('error', ({ code }: NodeJS.ErrnoException) => resolve(code === 'EADDRINUSE' ? undefined : server))
    server.listen(door, () => resolve(server.unref()))
  })

/** The wanted file, or the next one by number when another running server writes to it. */
export async function ownFile(wanted: string) {
  for (let count = 1; ; count++) {
    const file = count === 1 ? wanted : wanted.replace(/(\.json)?$/, `-${count}$1`)
    const door = doorOf(file)
    const server = (await isAnswered(door)) ? undefined : await answer(door)
    if (!server) continue
    if (count > 1) console.info(`Another server is using ${wanted}: this one keeps its data in ${file}.`)
    return { file, release: () => void server.close() }
  }
}

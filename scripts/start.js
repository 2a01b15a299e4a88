import { networkInterfaces } from 'node:os'
import { build, install } from './prepare.js'

install()
build()

const { start } = await import('../dist/server/main.js')

// Whoever can call this server can read its codes and be anybody: others than this machine only when asked for.
const host = process.env.LISTEN_ON

/** The wanted port, or the next free one. */
async function open(port) {
  try {
    return await start({ port, host, file: 'data/state.json' })
  } catch (error) {
    if (error.code !== 'EADDRINUSE' || process.env.PORT) throw error
    return open(port + 1)
  }
}

const server = await open(Number(process.env.PORT ?? 5173))

/** What another device types. One that listens everywhere has an address in each network. */
function addressesOutside() {
  if (!host || /^(localhost|127\.|::1)/.test(host)) return []
  const isEverywhere = ['0.0.0.0', '::'].includes(host)
  const known = Object.values(networkInterfaces())
    .flat()
    .filter(({ family, internal }) => family === 'IPv4' && !internal)
  const { port } = new URL(server.address)
  return (isEverywhere ? known.map(({ address }) => address) : [host]).map(name => `http://${name}:${port}`)
}
const outside = addressesOutside()
console.log(`
  Molvi减脂 is running: ${server.address}${outside.length ? `\n  On a phone in the same network: ${outside.join(' or ')}` : ''}

  Log in as 13800138000 with the password molvi123, or choose somebody in the panel beside the phone.
  Stop with Ctrl+C.
`)

for (const signal of ['SIGINT', 'SIGTERM']) {
  process.once(signal, () => {
    server.close()
    process.exit(0)
  })
}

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
console.log(`
  Molvi减脂 is running: ${server.address}

  Log in as 13800138000 with the password molvi123, or choose somebody in the panel beside the phone.
  Stop with Ctrl+C.
`)

for (const signal of ['SIGINT', 'SIGTERM']) {
  process.once(signal, () => {
    server.close()
    process.exit(0)
  })
}

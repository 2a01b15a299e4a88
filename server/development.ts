import { createServer } from './app'

// Changes to the server take effect with the next call; what it knows stays, since it lies in the file.
const kept = globalThis as { standIn?: ReturnType<typeof createServer> }
if (kept.standIn) kept.standIn.world.write()
else process.once('exit', () => kept.standIn!.world.write())

export const server = (kept.standIn = createServer({ file: 'data/development.json' }))

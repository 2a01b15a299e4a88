import { createServer } from './app'
import { ownFile } from './ownFile'

// Changes to the server take effect with the next call; what it knows stays, since it lies in the file.
const kept = globalThis as { standIn?: ReturnType<typeof createServer>; file?: string }
if (kept.standIn) kept.standIn.world.write()
else process.once('exit', () => kept.standIn!.world.write())

kept.file ??= (await ownFile('data/development.json')).file
export const server = (kept.standIn = createServer({ file: kept.file }))

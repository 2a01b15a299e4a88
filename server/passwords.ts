import { randomBytes, scrypt, scryptSync, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'

// Passwords are hashed slowly on purpose, beside everything else: others are served meanwhile. Whoever waits for it
// has to look again at what he had looked at before.

const LENGTH = 32
const derive = promisify(scrypt) as (digest: string, salt: string, length: number) => Promise<Buffer>

const newSalt = () => randomBytes(16).toString('hex')
const stored = (salt: string, hash: Buffer) => `${salt}:${hash.toString('hex')}`

/** Takes the digest that the app sends. */
export async function hashPassword(digest: string) {
  const salt = newSalt()
  return stored(salt, await derive(digest, salt, LENGTH))
}

/** For those who are there from the start. */
export function hashAtOnce(digest: string) {
  const salt = newSalt()
  return stored(salt, scryptSync(digest, salt, LENGTH))
}

export async function isPassword(digest: string, password: string) {
  const [salt, hash] = password.split(':')
  if (!salt || !hash) return false
  return timingSafeEqual(Buffer.from(hash, 'hex'), await derive(digest, salt, LENGTH))
}

/** Wrong tries in a row, by whose password it is. */
export type Tries = Record<string, { count: number; last: number; of: string } | undefined>

/** How often in a row somebody has been wrong. A pause ends the row, and so does a new password. */
export function wrongTries(all: Tries, whose: string, password: string, pause: number) {
  const known = all[whose]
  return known?.of === password && Date.now() - known.last < pause ? known.count : 0
}

/** Whether the password is right. A try counts before that is known: a hundred at once would else count as one. */
export async function tryPassword(all: Tries, whose: string, password: string, pause: number, digest: string) {
  all[whose] = { count: wrongTries(all, whose, password, pause) + 1, last: Date.now(), of: password }
  const isRight = await isPassword(digest, password)
  if (isRight) delete all[whose]
  return isRight
}

import { createCipheriv, createDecipheriv, createHash, randomBytes } from 'node:crypto'
import { ok, Refusal, state, subject, text, type Call, type Sent } from './frame'
import { avatar } from './pictureAddress'
import { part } from './world'

// Plays the messaging platform where one logs in with the name that one has there; the app's own chats lie in `chats.ts`.
// Phone and server each learn from it only what proves the other's word.

interface Profile {
  nickName: string
  avatarUrl: string
}

const platform = part('messenger', () => ({
  session_key: randomBytes(16).toString('base64'),
  codes: {} as Record<string, number>,
  profile: { nickName: '舟舟', avatarUrl: avatar('man-curly-hair-light', 'sky') } satisfies Profile as Profile,
}))

const CODE_LIFE = 5 * 60_000
const CIPHER = 'aes-128-cbc'

const sign = (raw: string, key: string) =>
  createHash('sha1')
    .update(raw + key)
    .digest('hex')

export const messenger = subject()

messenger.post('/simulator/messenger/code', c => {
  const code = randomBytes(16).toString('hex')
  state(c, platform).codes[code] = Date.now() + CODE_LIFE
  return c.json(ok(code))
})

messenger.post('/simulator/messenger/profile', c => {
  const { session_key, profile } = state(c, platform)
  const rawData = JSON.stringify(profile)
  const iv = randomBytes(16)
  const cipher = createCipheriv(CIPHER, Buffer.from(session_key, 'base64'), iv)
  return c.json(
    ok({
      encryptedData: Buffer.concat([cipher.update(rawData), cipher.final()]).toString('base64'),
      iv: iv.toString('base64'),
      rawData,
      signature: sign(rawData, session_key),
    }),
  )
})

export interface ProfileProof {
  encrypted_data: string
  iv: string
  raw_data: string
  signature: string
  code: string
}

/** The profile that an app brings along, if it comes from the platform unchanged. Each login code serves once. */
export function provenProfile(c: Call, form: Sent<ProfileProof>): Profile {
  const { session_key, codes } = state(c, platform)
  const code = text(form.code)
  const until = Object.hasOwn(codes, code) ? codes[code]! : 0
  delete codes[code]
  if (until < Date.now()) throw new Refusal('微信登录已失效，请重试')
  try {
    if (sign(text(form.raw_data, 2000), session_key) !== form.signature) throw new Error('signature')
    const decipher = createDecipheriv(CIPHER, Buffer.from(session_key, 'base64'), Buffer.from(text(form.iv), 'base64'))
    const encrypted = Buffer.from(text(form.encrypted_data, 4000), 'base64')
    return JSON.parse(Buffer.concat([decipher.update(encrypted), decipher.final()]).toString())
  } catch {
    throw new Refusal('微信资料有误，请重试')
  }
}

import { randomBytes } from 'node:crypto'
import type { IndicatorName } from '../src/rules/bodyData'
import { bodyError, bodyIndicators } from './bodyIndicators'
import { body, ok, state, subject, user, type Call } from './frame'
import { part } from './world'

/** The service of the scale's maker: another house than the app's server, with tokens and errors of its own. */

const settings = { appKey: process.env.BODY_DATA_KEY ?? '', appSecret: process.env.BODY_DATA_SECRET ?? '' }

/** What the house calls the indicators. */
export const SERVICE_NAMES: Record<IndicatorName, string> = {
  weight: 'ppWeightKg',
  bmi: 'ppBMI',
  bodyage: 'ppBodyAge',
  boneamount: 'ppBoneKg',
  fatamount: 'ppBodyfatKg',
  fat: 'ppFat',
  mbr: 'ppBMR',
  moisture: 'ppWaterPercentage',
  muscle: 'ppBodySkeletal',
  protein: 'ppProteinPercentage',
  totalmuscle: 'ppMusclePercentage',
  totalmuscleamount: 'ppMuscleKg',
  visceralfat: 'ppVisceralFat',
  subcutis_fat_rate: 'ppBodyFatSubCutPercentage',
  score: 'ppBodyScore',
  fat_grade: 'ppFatGrade',
  body_grade: 'ppBodyHealth',
  heart_rate: 'ppHeartRate',
  body_type: 'ppBodyType',
  fat_weight: 'ppLoseFatWeightKg',
  control_weight: 'ppControlWeightKg',
  body_muscle_control: 'ppBodyMuscleControl',
  body_standard_weight: 'ppBodyStandardWeightKg',
  fat_control: 'ppFatControlKg',
}

const TOKEN_SECONDS = 2 * 3600

/** Until when each token holds, in seconds. */
export const serviceTokens = part('bodyDataTokens', (): Record<string, number> => ({}))

function issueToken(c: Call) {
  const now = Math.floor(Date.now() / 1000)
  const tokens = state(c, serviceTokens)
  for (const [token, expireTime] of Object.entries(tokens)) if (expireTime < now) delete tokens[token]
  const token = randomBytes(16).toString('hex')
  const expireTime = now + TOKEN_SECONDS
  tokens[token] = expireTime
  return { token, expireTime }
}

export const bodyData = subject()

/** The app's own server keeps key and secret and hands out what they buy. */
bodyData.get('/api/scale/body/token', c => {
  user(c)
  return c.json(ok(issueToken(c)))
})

bodyData.post('/body-data/refreshToken', async c => {
  const { appKey, appSecret } = await body<typeof settings>(c)
  const isKnown = settings.appKey && appKey === settings.appKey && appSecret === settings.appSecret
  return c.json(isKnown ? { code: 200, msg: 'ok', data: issueToken(c) } : { code: 403, msg: '应用密钥有误' })
})

/** The three kinds of scales differ in their electrodes; the readings of all are taken between the feet. */
bodyData.post('/body-data/:call{getDcBodyData|getAcBodyData8?}', async c => {
  const expires = Number(state(c, serviceTokens)[c.req.header('token') ?? ''])
  if (!(expires * 1000 >= Date.now())) return c.json({ code: 401, msg: '令牌已失效' })
  const reading = await body<{ weightKg: string; height: number; age: number; sex: number; impedance: number }>(c)
  const measured = {
    weight: Number(reading.weightKg),
    height: Number(reading.height),
    age: Number(reading.age),
    isMale: Number(reading.sex) === 1,
    impedance: Number(reading.impedance),
  }
  const errorType = bodyError(measured)
  const bodyParams =
    errorType === 'PP_ERROR_TYPE_NONE'
      ? Object.entries(bodyIndicators(measured)).map(([name, { value, grade }]) => ({
          bodyParamKey: SERVICE_NAMES[name as IndicatorName],
          currentValue: value,
          standardTitle: grade,
        }))
      : []
  return c.json({ code: 200, msg: 'ok', data: { errorType, bodyParams } })
})

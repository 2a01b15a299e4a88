/*
 * Answers what a shared poster needs: the two things compared on it, the explanations of the
 * measured values, an invitation with its code and backgrounds, and the pictures themselves. The
 * routes hang on one subject and read people and records from the state of the call. Pictures are
 * put together as strings: small helpers give pieces of markup, a table joins them by name, and
 * one function wraps the result as SVG. The tables are filled while the module loads, so the
 * helpers and constants they use must stand above them.
 */
import type { Analysis, Invitation, PosterUser } from '../src/api/posters'
import { fatLimits } from './bodyIndicators'
import { ok, okList, pageCode, Refusal, state, subject, user, type Call } from './frame'
import { people, type Person } from './people'
import { drawn, placed, svg } from './pictures'
import { SAMPLES } from './posterSamples'
import { records, type StoredRecord } from './scale'
import { uploadedBy } from './uploads'

/**
 * Gives undefined when nobody has this id, also for NaN, and callers must check for it. The fields
 * are picked one by one, so a new field of a person doesn't go out by itself.
 */
export const posterUser = (c: Call, id: number): PosterUser | undefined => {
  const person = state(c, people).find(one => one.id === id)
  return person && { id, username: person.username, headimg: person.headimg }
}

/** What somebody shows with a weigh-in: nothing of himself but what was measured. */
export const shownRecord = <Reading extends Partial<StoredRecord>>({
  user_id: _user,
  impedance: _impedance,
  sex: _sex,
  age: _age,
  height: _height,
  weight_diff: _diff,
  ...shown
}: Reading) => shown

export const posterSubject = subject()

/**
 * With this `type` the two ids name weigh-ins; with any other, or none, they name uploaded
 * pictures.
 */
const RECORDS = 1

/** Whoever has the link sees what was shared: these two things of this person, and nothing of anybody else. */
posterSubject.get('/api/scale/get/scale/info', c => {
  const { type, first_id, last_id, user_id } = c.req.query()
  // A query holds strings, while the records are compared with `===`. Without a `user_id` this
  // becomes NaN, which equals no id, and the request ends in the refusal below.
  const owner = Number(user_id)
  const find = (id: unknown) => {
    if (Number(type) !== RECORDS) {
      const path = uploadedBy(c, owner, id, 'scale_contrast_img')
      return path && { path }
    }
    // The id alone isn't enough: without the second condition a link could show one person's
    // weigh-in under another's name.
    const record = state(c, records).find(one => one.id === Number(id) && one.user_id === owner)
    return record && shownRecord(record)
  }
  // The owner named in the link counts here, not whoever opens it. Both ids are looked up under
  // this same owner.
  const [first_data, last_data, user_info] = [find(first_id), find(last_id), posterUser(c, owner)]
  // All three or nothing: with only one half there is nothing to compare. The message doesn't tell
  // which was missing.
  if (!first_data || !last_data || !user_info) throw new Refusal('分享的内容不存在或已删除')
  return c.json(ok({ user_info, first_data, last_data }))
})

/**
 * Made from `fatLimits` when the module loads, so that the explanation of the fat percentage names
 * the same limits as the function gives. Each age yields one clause.
 */
const healthyFat = [18, 40, 60]
  .map(age => {
    // The order matters: `false` comes first and lands in `women`, `true` in `men`.
    const [women, men] = [false, true].map(isMale => {
      const { low, high } = fatLimits({ age, isMale })
      return `${low}–${high}%`
    })
    return `${age} 岁起女性 ${women}、男性 ${men}`
  })
  .join('；')

/**
 * The types leave out 5, so a row's type isn't its place. New rows need their own type, not the
 * next place.
 */
const ANALYSES: [type: number, name: string, analyse_content: string, suggestion: string][] = [
  [
    1,
    '体重',
    '身体所有部分加在一起的重量。一天里会随喝水、吃饭上下一两斤，看一周的平均值更准。',
    '每天早上空腹称一次，别为一天的数字高兴或难过。',
  ],
  [
    2,
    'BMI',
    '体重（公斤）除以身高（米）的平方。它不分脂肪和肌肉，适合和体脂率一起看。',
    '先把它带进 18.5 到 24 之间，再去看体脂率。',
  ],
  [3, '体脂', '身体里脂肪的重量。减重时最希望它变少，而不是水和肌肉。', '先换掉油炸的和甜的，别饿肚子。'],
  [4, '体脂率', `脂肪占体重的比例。标准是：${healthyFat}。`, '力量练习每周两次，体脂率会比体重先动。'],
  [6, '内脏脂肪指数', '包在内脏周围的脂肪，和血糖、血脂关系最大。', '晚饭后走半小时，少喝酒，它会比肚子上的肉先少。'],
  [7, '蛋白质率', '蛋白质占体重的比例，肌肉和免疫力都要靠它。', '每餐一掌心的肉、鱼、蛋或豆制品。'],
  [8, '肌肉率', '肌肉占体重的比例。肌肉多，躺着也多消耗。', '减重时也要练力量，别让肌肉跟着一起掉。'],
  [9, '骨骼肌', '可以随意活动的肌肉，走路、提东西都用它。', '从深蹲和弹力带开始，一周两次。'],
  [10, '水分比率', '水占体重的比例。脂肪越多，它越低。', '每天喝 1500 到 2000 毫升水，分几次喝。'],
  [11, '参考基础代谢', '躺着不动一天也要用掉的能量。', '别吃得比它还少，不然身体会先省电。'],
  [12, '身体年龄', '按体脂和肌肉估出来的年龄。', '睡够七小时，比多跑两公里更让它变小。'],
]

// The id comes from the place and the type from the table: the fifth row has id 5 but type 6. A
// row put in between shifts the ids of all after it, but no type.
posterSubject.get('/api/scale/get/analyse', c =>
  c.json(
    okList(
      ANALYSES.map(([type, name, analyse_content, suggestion], place): Analysis => ({
        id: place + 1,
        type,
        name,
        analyse_content,
        suggestion,
      })),
    ),
  ),
)

// Invitations

const INVITATIONS = ['together', 'breakfast', 'evening']

/** The code by which whoever scans it comes to the home, invited by somebody. */
export const invitationCode = (c: Call, { id }: Person) =>
  pageCode(c, `/pages/index/index?iv_code=${id}&share_source=4`)

// The code is made for whoever asks. Each name must also be a key of `POSTERS`, or the last route
// draws `together` in its place.
posterSubject.get('/api/user/qrcode', c =>
  c.json(
    ok<Invitation>({
      qrcode: invitationCode(c, user(c)),
      base_setting_share_logo: [...INVITATIONS.map(name => `/files/poster/${name}.svg`), ''],
      base_setting_share_text: '和我一起，健康瘦下来',
    }),
  ),
)

// Their pictures

const draw = (width: number, height: number, content: string) =>
  svg(
    // It fills its place, whatever its shape.
    `<svg xmlns="http://www.w3.org/2000/svg" preserveAspectRatio="xMidYMid slice" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`,
  )

// Registered before the route with `:name`, whose pattern fits this address too. Later shapes
// cover earlier ones, so sky and sun come first and the nearest hill last.
posterSubject.get('/files/poster/background.svg', () =>
  draw(
    750,
    1500,
    `<defs><linearGradient id="sky" x2="0" y2="1"><stop stop-color="#06473a"/><stop offset=".5" stop-color="#0a7a60"/>
      <stop offset=".66" stop-color="#0d8a6c"/></linearGradient>
      <radialGradient id="sun"><stop stop-color="#fff0b8"/><stop offset=".5" stop-color="#ffe08a" stop-opacity=".55"/><stop offset="1" stop-color="#ffe08a" stop-opacity="0"/></radialGradient></defs>
    <rect width="750" height="1500" fill="url(#sky)"/><circle cx="375" cy="1090" r="300" fill="url(#sun)"/>
    <path d="M0 1130L130 1050L210 1090L300 1020L400 1110L480 1070L560 1015L650 1080L750 1040V1500H0Z" fill="#2c9273"/>
    <path d="M0 1150Q200 1080 400 1110T750 1140V1500H0Z" fill="#0a6b54"/>
    <path d="M0 1290Q180 1230 380 1290T750 1270V1500H0Z" fill="#08594a"/><path d="M0 1420Q220 1350 430 1410T750 1400V1500H0Z" fill="#064437"/>`,
  ),
)

/**
 * The names of the fonts stand in single quotes because the attribute itself uses double ones.
 */
const FONT = `font-family="'PingFang SC','HarmonyOS Sans SC','Noto Sans CJK SC','Noto Sans SC','Microsoft YaHei',sans-serif" font-weight="700"`

/**
 * Centred on 290, half of the width of 580. The first line has its baseline at 176, the second at
 * 316. Lines go into the markup as they are, so they must not contain `<` or `&`.
 */
const words = (lines: string[], colour: string) =>
  lines
    .map(
      (line, place) =>
        `<text x="290" y="${176 + place * 140}" ${FONT} font-size="124" fill="${colour}" text-anchor="middle">${line}</text>`,
    )
    .join('')

/**
 * Covers the whole 580 by 935, so it must come first in a picture. Its gradient has a fixed id,
 * which allows one ground in each picture.
 */
const ground = (from: string, to: string) =>
  `<defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs><rect width="580" height="935" fill="url(#g)"/>`

/** Something with its shadow, by the middle of its foot. */
const standing = (name: string, x: number, y: number, size: number) =>
  `<ellipse cx="${x}" cy="${y - size * 0.05}" rx="${size * 0.42}" ry="${size * 0.06}" opacity=".13"/>${placed(name, x - size / 2, y - size, size)}`

/**
 * Each row is x, y and radius. `as const` keeps the rows as tuples of three, so that they can be
 * taken apart below as numbers.
 */
const STARS = [
  [60, 392, 5],
  [28, 520, 4],
  [150, 470, 4],
  [250, 400, 5],
  [330, 500, 3],
  [548, 330, 5],
  [536, 560, 4],
  [88, 610, 3],
  [40, 60, 5],
  [540, 90, 4],
] as const

/**
 * Only the inside of each picture; `draw` adds the frame. What stands later lies in front.
 * `standing` takes the middle of the foot: the apple at 92, 868 with size 150 is placed from 17,
 * 718, and its shadow reaches 63 to each side.
 */
const POSTERS: Record<string, string | undefined> = {
  pay: '<rect width="580" height="935" fill="#0a7a60"/><circle cx="290" cy="180" r="420" fill="#0d8a6c"/>',
  together: `${drawn('invite-friends')}${words(['一起走', '瘦得久'], '#07533f')}`,
  breakfast: `${ground('#ff9f84', '#ffd2bd')}<circle cx="290" cy="600" r="262" fill="#fff" opacity=".28"/><circle cx="290" cy="600" r="196" fill="#fff" opacity=".3"/>
    <rect y="742" width="580" height="193" fill="#f3dfc8"/><rect y="742" width="580" height="8" fill="#fbeedd"/>
    ${standing('glass-of-milk', 452, 806, 190)}${standing('green-salad', 286, 850, 340)}${standing('red-apple', 92, 868, 150)}${standing('egg', 500, 890, 92)}
    ${words(['好好吃', '慢慢瘦'], '#7a2413')}`,
  evening: `${ground('#6d639f', '#a99ed6')}${STARS.map(([x, y, size]) => `<circle cx="${x}" cy="${y}" r="${size}" fill="#fff0b8"/>`).join('')}
    <circle cx="450" cy="432" r="70" fill="#fff5cf"/><circle cx="450" cy="432" r="112" fill="#fff5cf" opacity=".14"/>
    <path d="M0 720Q160 640 330 700T580 680V935H0Z" fill="#7a6fae"/><rect y="780" width="580" height="155" fill="#5d5389"/>
    ${standing('woman-in-lotus-position-light', 300, 872, 380)}${standing('potted-plant', 76, 880, 170)}
    ${words(['睡得好', '瘦得稳'], '#fff')}`,
}

posterSubject.get('/files/poster/:name{.+\\.svg}', c => {
  const name = c.req.param('name').replace('.svg', '')
  // A sample comes first and is made only when asked for. A name found in neither table gets
  // `together`, so an old or mistyped address still shows a picture. The size must stay the one
  // that `ground` and `words` reckon with.
  return SAMPLES[name]?.() ?? draw(580, 935, POSTERS[name] ?? POSTERS.together!)
})

/*
 * Keeps the texts with pictures that people save for their articles: a person lists his own,
 * newest first, adds one or deletes one. Each stored material carries the user_id of its owner
 * next to what the app sees. A new one is checked completely, text first and then pictures, before
 * anything is stored.
 */
import type { Material } from '../src/api/materials'
import { dish } from './dishes'
import { body, HOUR, mine, nextId, ok, okList, own, paged, Refusal, state, subject, text, user } from './frame'
import { XIAOMAN, ZHOU } from './people'
import { inMotion } from './scenes'
import { storeOnce } from './storeOnce'
import { uploadedAddress, uploadIds } from './uploads'
import { part } from './world'

interface StoredMaterial extends Material {
  user_id: number
}

const plate = (food: string, ground: 'mint' | 'sand' | 'peach') => dish({ vessel: 'plate', food, ground }, '440x440')

const materials = part('articleMaterials', (began): StoredMaterial[] => {
  // Picture ids are built from the material's id: material 3 has 30, 31 and 32. They stay distinct
  // up to ten pictures each.
  const material = (id: number, user_id: number, hoursAgo: number, content: string, paths: string[]) => ({
    id,
    user_id,
    content,
    created_at: began - hoursAgo * HOUR,
    imgs: paths.map((path, place) => ({ id: id * 10 + place, path })),
  })
  return [
    material(1, XIAOMAN, 190, '周一的晚饭：虾仁、西兰花、半碗杂粮饭。吃完还能散步。', [
      plate('broccoli:2 prawn:3', 'mint'),
      plate('cooked-rice broccoli', 'sand'),
    ]),
    material(
      2,
      XIAOMAN,
      62,
      '给自己留的五句话：\n先上秤，再喝水。\n先吃菜，再吃饭。\n饿了就吃，别等到饿坏。\n睡不着就呼吸，别刷手机。\n断了没关系，明天接上。\n写完发现，其实都不难，难的是第三周还记得。',
      [inMotion('person-in-lotus-position', 'dusk')],
    ),
    material(3, ZHOU, 30, '本周团购的三文鱼到了，去刺，一人一块刚好。不会煎的来问我。', [
      plate('salmon lemon', 'peach'),
      plate('salmon:2 broccoli', 'mint'),
      plate('salmon leafy-green', 'sand'),
    ]),
  ]
})

export const materialSubject = subject()

materialSubject.get('/api/article/materials', c => {
  const list = mine(c, state(c, materials)).sort((one, other) => other.created_at - one.created_at)
  return c.json(okList(paged(c, list)))
})

const MOST_PICTURES = 9

materialSubject.post('/api/article/materials', async c => {
  const { id: user_id } = user(c)
  const form = await body<{ content: string; img: { id: number }[] }>(c)
  // Trimmed before the check, so that blanks alone count as no text.
  const content = text(form.content, 10_000).trim()
  if (!content) throw new Refusal('请输入素材文案')
  const pictures = uploadIds(form.img)
  if (!pictures.length || pictures.length > MOST_PICTURES) throw new Refusal(`请上传一到${MOST_PICTURES}张图片`)
  // One picture without an address under 'material' refuses the whole form; nothing is stored with
  // a part of its pictures.
  const imgs = pictures.map(id => {
    const path = uploadedAddress(c, id, 'material')
    if (!path) throw new Refusal('图片已失效，请重新上传')
    return { id, path }
  })
  const all = state(c, materials)
  // The id is computed inside the callback, when the entry is really made, and not while the form
  // is still being checked.
  await storeOnce(c, all, () => ({ id: nextId(all), user_id, content, created_at: Date.now(), imgs }))
  return c.json(ok())
})

materialSubject.delete('/api/article/materials/:id', c => {
  const all = state(c, materials)
  // indexOf compares by identity, so own must hand back the very entry of this array. A copy would
  // give -1, and splice would then take out the last material, whoever it belongs to.
  all.splice(all.indexOf(own(c, all)), 1)
  return c.json(ok())
})

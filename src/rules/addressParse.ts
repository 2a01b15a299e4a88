import regionData from './regionTree.json'

export interface Division {
  code: string
  name: string
  children?: Division[]
}

export const divisions: Division[] = regionData

/** What a pasted address says; what it doesn't is empty. */
export interface ParsedAddress {
  name: string
  phone: string
  province: string
  city: string
  area: string
  detail: string
}

const PEOPLES =
  '(?:藏|回|彝|苗|侗|羌|傣|白|壮|瑶|黎|满|畲|土家|布依|哈尼|景颇|傈僳|朝鲜|蒙古|哈萨克|柯尔克孜|维吾尔|仡佬|佤|拉祜|纳西|水|土|各)族'
const ENDS = new RegExp(`(?:${PEOPLES}+自治[州县区]|特别行政区|自治[区州县]|地区|林区|[省市区县盟旗])$`)

/** As people write it: 广东 for 广东省, 恩施 for 恩施土家族苗族自治州. */
function shortName(name: string) {
  const short = name.replace(ENDS, '')
  return short.length > 1 ? short : name
}

interface Place {
  /** Longer names first, so that 市 after 深圳 belongs to the city. */
  names: string[]
  node: Division
  children: Place[]
}

const place = (node: Division): Place => ({
  node,
  names: [...new Set([node.name, shortName(node.name)])],
  children: (node.children ?? []).map(place),
})
const places = divisions.map(place)

/** Where a place's name that begins here ends; blanks may stand between the levels. */
function endOf({ names }: Place, text: string, start: number) {
  let at = start
  while (text[at] === ' ') at++
  const name = names.find(one => text.startsWith(one, at))
  return name ? at + name.length : undefined
}

interface Found {
  path: [province: string, city: string, area: string]
  start: number
  end: number
  score: number
}

/** The branch that most of the text speaks of. Levels may be missing; a district alone counts only in full. */
function findRegion(text: string) {
  let best: Found | undefined
  let isUnsure = false
  const offer = (found: Found) => {
    if (!best || found.score > best.score) [best, isUnsure] = [found, false]
    else if (found.score === best.score && found.start === best.start) isUnsure = true
  }
  for (let start = 0; start < text.length; start++) {
    for (const province of places) {
      const afterProvince = endOf(province, text, start)
      for (const city of province.children) {
        const afterCity = endOf(city, text, afterProvince ?? start)
        const isKnown = afterProvince !== undefined || afterCity !== undefined
        const base = (afterProvince ? 4 : 0) + (afterCity ? 3 : 0)
        const before = afterCity ?? afterProvince ?? start
        if (afterCity) {
          // A city without districts stands for its only one.
          const only = city.children.length === 1 ? city.children[0]!.node.name : ''
          offer({ path: [province.node.name, city.node.name, only], start, end: afterCity, score: base })
        }
        for (const area of city.children) {
          const end = isKnown || text.startsWith(area.node.name, before) ? endOf(area, text, before) : undefined
          if (end === undefined) continue
          const path: Found['path'] = [province.node.name, city.node.name, area.node.name]
          offer({ path, start, end, score: base + 2 + (text.slice(before, end).trim() === area.node.name ? 1 : 0) })
        }
      }
    }
  }
  return isUnsure ? undefined : best
}

const LABELS =
  /(?:收货人|收件人|联系人|姓名|手机号码|手机号|联系电话|电话|手机|所在地区|详细地址|收货地址|地址)\s*[:：]/g
const MOBILE = /(?<!\d)(?:\+?86[- ]?)?(1\d{2})[- ]?(\d{4})[- ]?(\d{4})(?!\d)/
const LANDLINE = /(?<!\d)0\d{2,3}-?\d{7,8}(?!\d)/

const IS_NAME = /^(?:[\u4e00-\u9fa5·]{2,5}|[A-Za-z][A-Za-z .]{1,20})$/
const OF_A_PLACE = /[路街道巷弄号楼栋座室层村镇乡园城店]$/
/** Somebody's name that was written right behind his door. */
const BEHIND_DOOR = /(?<=\d[号室楼栋座层户]|[号室栋座])([\u4e00-\u9fa5]{2,3})$/

const isName = (part: string) => IS_NAME.test(part) && !OF_A_PLACE.test(part)

/** Takes apart an address as people copy it from a chat: place, person and phone in any order. */
export function addressParse(text: string, _options?: { type: number }): ParsedAddress {
  let rest = text.replace(LABELS, ' ').replace(/[\s,，;；、。|]+/g, ' ')
  const mobile = MOBILE.exec(rest)
  const phone = mobile ? mobile.slice(1).join('') : (LANDLINE.exec(rest)?.[0] ?? '')
  rest = rest.replace(mobile ? MOBILE : LANDLINE, ' ').trim()

  const region = findRegion(rest)
  const [province = '', city = '', area = ''] = region?.path ?? []
  const before = region ? rest.slice(0, region.start).split(' ').filter(Boolean) : []
  const after = (region ? rest.slice(region.end) : rest).split(' ').filter(Boolean)

  let name = before.find(isName) ?? ''
  if (!name) {
    const place = after.findLastIndex((part, at) => (at > 0 || !region) && isName(part))
    if (place >= 0) name = after.splice(place, 1)[0]!
  }
  let detail = [...before.filter(part => part !== name), ...after].join('')
  if (!name) {
    name = BEHIND_DOOR.exec(detail)?.[1] ?? ''
    detail = detail.slice(0, detail.length - name.length)
  }
  return { name, phone, province, city, area, detail }
}

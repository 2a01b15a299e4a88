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
  '(?:(?:藏|回|彝|苗|侗|羌|傣|白|壮|瑶|黎|满|畲|土家|布依|哈尼|景颇|傈僳|朝鲜|蒙古|哈萨克|柯尔克孜|仡佬|佤|拉祜|纳西|水|土|各)族|维吾尔)'
const ENDS = new RegExp(`(?:${PEOPLES}+自治[州县区]|特别行政区|自治[区州县]|地区|林区|[省市区县盟旗])$`)

/** As people write it: 广东 for 广东省, 恩施 for 恩施土家族苗族自治州. */
function shortName(name: string) {
  const short = name.replace(ENDS, '')
  return short.length > 1 ? short : name
}

interface Place {
  name: string
  short: string
  children: Place[]
  /** The first signs of all names below it. */
  beginnings: Set<string>
}

function place({ name, children: below = [] }: Division): Place {
  const children = below.map(place)
  const beginnings = new Set(children.flatMap(child => [child.name[0]!, ...child.beginnings]))
  return { name, short: shortName(name), children, beginnings }
}
const places = divisions.map(place)

/** 南京西路 and 南山街道 are only called after those places. 路桥区 is one. */
const IS_CALLED_AFTER = /^[东西南北中]{0,2}[一二三四五六]?(?:路(?![桥南北]区)|街|大道|大街|巷|村)/

interface Found {
  /** From the province down. */
  path: Place[]
  start: number
  end: number
  score: number
}

/** What two readings of the same words agree on. */
const shared = (one: Place[], other: Place[]) => one.filter((place, level) => place === other[level])

/** The branch that most of the text speaks of. Levels may be missing; a district alone counts only in full. */
function findRegion(text: string) {
  let best: Found = { path: [], start: 0, end: 0, score: 0 }

  function offer(found: Found) {
    const isSameStart = found.score === best.score && found.start === best.start
    if (found.score > best.score || (isSameStart && found.end > best.end)) best = found
    else if (isSameStart && found.end === best.end) best.path = shared(best.path, found.path)
  }

  function read(level: Place[], above: Found) {
    const at = text[above.end] === ' ' ? above.end + 1 : above.end
    const parent = above.path.at(-1)
    for (const place of level) {
      const path = [...above.path, place]
      const take = (name: string, worth: number) => {
        const found = { ...above, path, end: at + name.length, score: above.score + worth }
        offer(found)
        read(place.children, found)
      }
      if (text.startsWith(place.short, at)) {
        if (text.startsWith(place.name, at)) take(place.name, 3)
        // 新乡 behind 新乡市 begins the name of a park, not 新乡县.
        const isClear = path.length < 3 || (above.score > 0 && !text.startsWith(parent!.short, at))
        if (isClear && !IS_CALLED_AFTER.test(text.slice(at + place.short.length))) take(place.short, 2)
      }
      if (place.beginnings.has(text[at]!)) read(place.children, { ...above, path })
    }
  }

  for (let start = 0; start < text.length; start++) read(places, { path: [], start, end: start, score: 0 })
  // A city without districts stands for its only one.
  while (best.path.at(-1)?.children.length === 1) best.path.push(best.path.at(-1)!.children[0]!)
  return best.path.length ? best : undefined
}

/** What lists of regions write between a province and its districts where there is no city. */
const NO_CITY = /(?:省|自治区)?直辖县级行政区划|市辖区|(重庆市? ?)县(?= ?[\u4e00-\u9fa5]+县)/g
const CITY_AGAIN = /(北京|天津|上海|重庆)(市? ?)\1市/

const LABEL =
  '(?:收货人|收件人|联系人|姓名|手机号码|手机号|电话号码|联系电话|联系方式|电话|手机|所在地区|详细地址|收货地址|收件地址|地址)'
const LABELS = new RegExp(`\\s?${LABEL}\\s*[:：\\]】]|(?:^|\\s)${LABEL}(?=\\s)`, 'g')
const MOBILE = /(^|\D)(?:\+?86[- ]?)?(1\d{2})[- ]?(\d{4})[- ]?(\d{4})(?!\d)/
/** As apps show it to others: it can't be called. */
const MASKED = /1\d{2}\*+\d*/
const LANDLINE = /(^|\D)(0\d{2,3}-?\d{7,8})(?!\d)/

/** 张三收, also in brackets. */
const TAKES_IT = /(^|[\s\d号室楼栋座(（])[(（]?([\u4e00-\u9fa5·]{1,3}(?!代)[\u4e00-\u9fa5·])收[)）]?(?=\s|$)/
const IS_POSTCODE = /^(?:邮编|邮政编码)?[:：]?\d{6}$/

const IS_NAME = /^(?:[\u4e00-\u9fa5·]{2,5}|[A-Za-z][A-Za-z .]{1,20})$/
const OF_A_PLACE = /[路街道巷弄号楼栋座室层村镇乡园城店省市区县]$/
/** Somebody's name that was written right behind his door. */
const BEHIND_DOOR = /(?:\d[号室楼栋座层户]|[号室栋座])([\u4e00-\u9fa5]{2,3})$/

const isName = (part: string) => IS_NAME.test(part) && !OF_A_PLACE.test(part)

/** Blanks part things, but not the words of a Latin name. */
const partsOf = (text: string) =>
  (text.match(/(?:[A-Za-z] (?=[A-Za-z])|[^ ])+/g) ?? []).filter(part => !IS_POSTCODE.test(part))

/** Takes apart an address as people copy it from a chat: place, person and phone in any order. */
export function addressParse(text: string, _options?: { type: number }): ParsedAddress {
  let rest = text.replace(LABELS, ' ').replace(/[\s,，;；、。|[\]【】]+/g, ' ')
  const mobile = MOBILE.exec(rest)
  const phone = mobile ? mobile.slice(2).join('') : (LANDLINE.exec(rest)?.[2] ?? '')
  rest = rest
    .replace(mobile ? MOBILE : LANDLINE, '$1 ')
    .replace(MASKED, ' ')
    .replace(TAKES_IT, '$1 $2 ')
    .replace(/[(（] *[)）]/g, ' ')
    .replace(NO_CITY, '$1 ')
    .replace(CITY_AGAIN, '$1$2')
    .replace(/ +/g, ' ')
    .trim()

  const region = findRegion(rest)
  const [province = '', city = '', area = ''] = region?.path.map(({ name }) => name) ?? []
  const before = region ? partsOf(rest.slice(0, region.start)) : []
  const after = partsOf(region ? rest.slice(region.end) : rest)

  let name = before.find(isName) ?? ''
  if (!name) {
    const place = after.findLastIndex((part, at) => (at > 0 || !region) && isName(part))
    if (place >= 0) name = after.splice(place, 1)[0]!
  }
  // Between figures the blank stays: E1 1801 is another door than E11801.
  let detail = [...before.filter(part => part !== name), ...after]
    .join(' ')
    .replace(/([^A-Za-z\d]) | (?![A-Za-z\d])/g, '$1')
  if (!name) {
    name = BEHIND_DOOR.exec(detail)?.[1] ?? ''
    detail = detail.slice(0, detail.length - name.length)
  }
  return { name, phone, province, city, area, detail }
}

/*
 * Keeps the address books of the buyers and turns an entry into the form that an order stores. The
 * routes reach entries through mine and own, so a buyer's changes stay within his own rows. Forms
 * pass readForm, which checks the person and the street and lets placeOf take the names from the
 * region list. The routes that add and mark see to it that a new default replaces the old one. A
 * street too vague for a parcel is saved all the same and refused only by writtenAddress.
 */
import type { Address } from '../src/api/addresses'
import {
  body,
  flag,
  mine,
  nextId,
  ok,
  okList,
  own,
  Refusal,
  state,
  subject,
  text,
  user,
  type Call,
  type Sent,
} from './frame'
import { placePath } from './regions'
import { XIAOMAN, ZHOU } from './people'
import { storeOnce } from './storeOnce'
import { part } from './world'

type StoredAddress = Address & { user_id: number }

const inHangzhou = (district: string, district_id: number) => ({
  province: '浙江省',
  province_id: 33,
  city: '杭州市',
  city_id: 3301,
  district,
  district_id,
  area: district,
  area_id: district_id,
})

export const storedAddresses = part('addresses', (): StoredAddress[] => [
  {
    id: 1,
    user_id: XIAOMAN,
    consignee: '小满',
    phone: '13800138000',
    ...inHangzhou('西湖区', 330106),
    address: '文三路 90 号 2 幢 1203 室',
    is_default: 1,
  },
  {
    id: 2,
    user_id: XIAOMAN,
    consignee: '小满妈妈',
    phone: '13100131000',
    ...inHangzhou('西湖区', 330106),
    address: '翠苑三区 15 幢 2 单元 401 室',
    is_default: 0,
  },
  {
    id: 3,
    user_id: ZHOU,
    consignee: '周代理',
    phone: '13600136000',
    ...inHangzhou('滨江区', 330108),
    address: '江南大道 588 号 1 幢 902 室',
    is_default: 1,
  },
])

/**
 * A digit or one of these signs is enough: 文三路 90 号 passes, 西湖边 alone doesn't.
 */
const STREET = /\d|[号室栋幢村组楼]/

/** Why a parcel wouldn't arrive. */
export const troubleWith = (address: { address: string } | undefined) =>
  address && !STREET.test(address.address) ? '收货地址不够详细，快递可能送不到，请补充到门牌号' : ''

/** Where a parcel goes, as it was when the order was made: the book may change. */
export function writtenAddress(to: Address) {
  const trouble = troubleWith(to)
  if (trouble) throw new Refusal(trouble)
  const { consignee, phone, province, city, district, town, address } = to
  return { consignee, phone, province, city, district, ...(town && { town }), address }
}

const MOST = 20

/** The regions as our list names them; the app's own words for them are not believed. */
async function placeOf(form: Sent<Address>) {
  // The first id that is a number other than 0 wins, since NaN and 0 both fall through.
  const path = await placePath(Number(form.area_id) || Number(form.district_id) || Number(form.town_id))
  const [province, city, district, town] = path ?? []
  if (!province || !city) throw new Refusal('请选择完整的省市区')
  // area_id is that of the deepest level found: for a path ending at the city it is the city's,
  // with an empty district of id 0.
  return {
    province: province.n,
    province_id: province.v,
    city: city.n,
    city_id: city.v,
    district: district?.n ?? '',
    district_id: district?.v ?? 0,
    area: district?.n ?? '',
    area_id: (town ?? district ?? city).v,
    town: town?.n,
    town_id: town?.v,
  }
}

async function readForm(form: Sent<Address>) {
  const consignee = text(form.consignee, 30).trim()
  const phone = text(form.phone, 20)
  const address = text(form.address).trim()
  if (!consignee) throw new Refusal('请输入收件人')
  if (!/^1\d{10}$/.test(phone)) throw new Refusal('请输入正确的收件人电话')
  if (!address) throw new Refusal('请输入收件人详细地址')
  return { consignee, phone, address, ...(await placeOf(form)) }
}

/** One address is the default, and only one. */
function markDefault(c: Call, id: number) {
  for (const address of mine(c, state(c, storedAddresses))) address.is_default = address.id === id ? 1 : 0
}

export const addresses = subject()

addresses.get('/api/user/addresses', c => {
  const list = mine(c, state(c, storedAddresses))
  return c.json(okList(c.req.query('is_default') === '1' ? list.filter(({ is_default }) => is_default) : list))
})

addresses.get('/api/user/addresses/:id', c => c.json(ok(own(c, state(c, storedAddresses)))))

addresses.post('/api/user/addresses', async c => {
  const { id: user_id } = user(c)
  const form = await body<Address>(c)
  const all = state(c, storedAddresses)
  const address = await readForm(form)
  // The limit, the default and the id are worked out in the callback, once the form has been
  // awaited, so they rest on the list as it then is. A first address becomes the default whatever
  // the form says.
  const { id: address_id } = await storeOnce(c, all, () => {
    const others = mine(c, all)
    if (others.length >= MOST) throw new Refusal(`最多保存${MOST}个地址`)
    const is_default = flag(form.is_default) || !others.length ? 1 : 0
    if (is_default) for (const other of others) other.is_default = 0
    return { ...address, id: nextId(all), user_id, is_default }
  })
  return c.json(ok({ address_id }))
})

addresses.put('/api/user/addresses/:id', async c => {
  const address = own(c, state(c, storedAddresses))
  const form = await body<Address>(c)
  const isOnlyMark = Object.keys(form).every(field => field === 'is_default')
  // Object.assign copies undefined too, so a town is cleared when the new place has none. An empty
  // form counts as a mark as well and skips readForm.
  if (!isOnlyMark) Object.assign(address, await readForm(form))
  if (flag(form.is_default)) markDefault(c, address.id)
  else address.is_default = 0
  return c.json(ok())
})

addresses.delete('/api/user/addresses/:id', c => {
  const all = state(c, storedAddresses)
  // own has to come up with a row of this very list: for another one indexOf would give -1, and
  // splice would then take the last.
  all.splice(all.indexOf(own(c, all)), 1)
  return c.json(ok())
})

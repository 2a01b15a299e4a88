import type { PickUpPoint, SelfMention } from '../src/api/pickUpPoints'
import { okList, paged, Refusal, state, subject, type Call } from './frame'
import { people } from './people'

// Where orders are fetched. Some points have a keeper who uses the app himself.

const POINTS: (PickUpPoint & { mobile: string })[] = [
  { id: 1, name: '文三路便利店', detail_address: '浙江省杭州市西湖区文三路 90 号 1 楼', mobile: '13400134000' },
  { id: 2, name: '翠苑一区南门岗亭', detail_address: '浙江省杭州市西湖区学院路 77 号', mobile: '0571-88001234' },
]

export function pointNamed(id: unknown) {
  const point = POINTS.find(one => one.id === Number(id))
  if (!point) throw new Refusal('请选择自提点')
  return point
}

/** A point as those see it who fetch something there. */
export function shownPoint(c: Call, id: number): SelfMention {
  const keeper = state(c, people).find(({ point_id }) => point_id === id)
  return { ...pointNamed(id), ...(keeper && { user: { username: keeper.username } }) }
}

export const pickUpPoints = subject()

const list = (c: Call) => c.json(okList(paged(c, POINTS)))
pickUpPoints.get('/api/shop/pick/up', list)
pickUpPoints.get('/api/group/booking/pick/up/addresses', list)

import type { GroupBuyTeam } from '@/api/groupBuying'

const COMPLETE = 2
export const FAILED = 3

/** Why nobody can join any more, in words; empty while the team is open. Its own members weren't late. */
export function endOfTeam({ status, is_join }: Pick<GroupBuyTeam, 'status' | 'is_join'>) {
  if (status === COMPLETE) return is_join ? '拼团已成功，商家会尽快发货' : '来晚了，拼团已成功'
  if (status === FAILED) return is_join ? '拼团没有成功，付过的钱会退回' : '来晚了，拼团已失效'
  return ''
}

const REASONS: Record<number, string | undefined> = {
  1: '非活动用户，无法参与',
  2: '活动已上限',
  3: '此拼团正参与中',
  4: '您已有这笔订单未支付,请前往支付',
}

/** What keeps somebody from joining, by the server's answer; nothing when he may. */
export function askingToJoin(status: number) {
  const text = REASONS[status]
  return text ? { text, isUnpaid: status === 4 } : undefined
}

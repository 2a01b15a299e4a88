import type { MemberInfo } from '@/api/members'

export const nextLevel = ({ member, now_member_level }: Pick<MemberInfo, 'member' | 'now_member_level'>) =>
  member.find(({ level }) => level === now_member_level + 1)

/** What comes after one's level, and how one gets there; every second part of that stands out. */
export function upgradeWords(info: Pick<MemberInfo, 'member' | 'now_member_level'>) {
  if (info.now_member_level === info.member.at(-1)?.level) {
    return { next: '敬请期待', message: ['恭喜您当前已经是最高等级了，无需升级'] }
  }
  const next = nextLevel(info)
  if (!next) return { next: '', message: [] }
  const way =
    next.upgrade_type === 1 ? ['购买单笔订单满', `${(next.amount ?? 0) / 100}元`, '即可升级'] : ['购买指定产品即可升级']
  return { next: next.name, message: [...way, next.name, '享受更多权益'] }
}

import { decideSupply, getSupply, type Supply } from '@/api/supplies'
import { alert } from '@/common/alert'
import { isFinal } from '@/common/call'
import { url } from '@/common/jumps'
import { removal } from '@/common/removal'
import { restockDraft } from '@/common/restock'
import { missingStock, type SupplyAction } from '@/rules/supplies'

const QUESTIONS: Partial<Record<SupplyAction, [content: string, confirmText: string]>> = {
  waive: ['您确定不进行本单补货吗？', '向上流转'],
  unup: ['您确定要放弃补货吗？', '残忍放弃'],
}

const STOCK = '/subPackages/myStock/stocking/stocking'

const isHis = (id: number) => getSupply(String(id)).then(Boolean, reason => !isFinal(reason))

/**
 * Takes a supplier's decisions; afterwards what he sees is read again. An order that he has passed on isn't his any
 * more: a page that shows only that one is left.
 */
export function useSupply(reload: () => Promise<unknown>, leave?: () => unknown) {
  async function decide(action: SupplyAction, id: number, lines: Supply['order']['goods']) {
    if (action === 'up') return url.toUrl(STOCK)
    if (action === 'replenish') {
      restockDraft.set(missingStock(lines))
      return url.toUrl(STOCK, { flag: true })
    }
    const question = QUESTIONS[action]
    if (question) await alert.confirm({ title: '温馨提示', content: question[0], confirmText: question[1] })
    try {
      const decided = decideSupply(id, action)
      await (action === 'waive' ? removal(decided, () => isHis(id)) : decided)
    } catch {
      // The answer may have got lost, or somebody else has decided meanwhile.
      return reload()
    }
    alert.success('操作成功')
    if (action === 'waive' && leave) leave()
    else await reload()
  }
  /** Who says no means it. */
  return (...decision: Parameters<typeof decide>) => void decide(...decision).catch(() => undefined)
}

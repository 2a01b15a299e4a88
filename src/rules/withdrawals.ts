import type { WithdrawalRate, WithdrawalSettings } from '@/api/wallet'
import { fenOf } from './money'

const REGIONAL_DEALER = 3

/** The rates that somebody can use. Regional dealers see all. */
export const usableRates = (rates: WithdrawalRate[], level_id?: number) =>
  level_id === REGIONAL_DEALER
    ? rates
    : rates.filter(({ is_free, residue_amount, rate }) => residue_amount || (rate && !is_free))

/** What the house keeps, in yuan: it counts in whole fen. */
export const handlingFee = (amount: string, rate?: WithdrawalRate) =>
  rate && Number(amount) ? (Math.round((fenOf(amount) * (rate.rate ?? 0)) / 1000) / 100).toFixed(2) : '0'

/** Why an amount can't be withdrawn by a rate. */
export function withdrawalTrouble(amount: string, rate?: WithdrawalSettings['rates'][number]) {
  const fen = fenOf(amount)
  if (!fen) return '请输入提现金额'
  if (rate?.is_free && rate.residue_amount < fen) return '剩余可免费提现额度不足'
  if (fen < (rate?.min_fee ?? 0)) return `至少提现 ${rate!.min_fee / 100} 元`
}

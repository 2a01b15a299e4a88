import type { RecommendedGoods } from '@/api/questionnaires'
import { storedRecord } from '@/common/storedRecord'

/** For who comes back to his result from the login, or by a link. */
export const lastTotal = storedRecord<number>('total_score')

/** What the last result recommends. */
export const recommended = storedRecord<{ content: string; goods_info: RecommendedGoods[] }>('answer_goods_info')

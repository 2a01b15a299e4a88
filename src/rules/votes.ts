import type { RankingEntry } from '@/api/votes'

/** What stands beside somebody's name. */
export const entryLabels = ({ occupation_name, age }: Pick<RankingEntry, 'occupation_name' | 'age'>) =>
  [occupation_name, age && `${age}岁`].filter(text => text !== '' && Boolean(text)) as string[]

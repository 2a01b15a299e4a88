import { url } from '@/common/jumps'

export const { toUrl, reLaunch, switchTab, back, toReplace } = url

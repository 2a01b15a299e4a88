import type { EntranceFlags } from '@/api/health'

/** What a tap on the plan button does, by the plan status of the body summary. */
export type PlanStep =
  { open: string; query?: Record<string, unknown>; creates?: boolean } | { say: string } | { ask: 'order' } | undefined

export function planStep(status: string | undefined, planId?: number | string): PlanStep {
  switch (status) {
    case 'no_height':
    case 'no_birthday':
      return { open: '/health/improve-info' }
    case 'exist_no_start_scale_fat_reduction_plan':
      return { open: '/subPackages/fat-plan/noStart' }
    case 'no_enough_height':
    case 'no_enough_age':
      return { say: '未成年人或身高不足105cm的用户请咨询营养师' }
    case 'exist_doing_scale_fat_reduction_plan':
      return planId ? { open: '/subPackages/fat-plan/detail', query: { id: planId } } : undefined
    case 'no_goods':
      return { ask: 'order' }
    case 'exist_goods':
      return { open: '/subPackages/fat-plan/createFat', query: { id: planId }, creates: true }
  }
}

/** The order number that unlocks a plan has exactly 20 characters, however it was spaced. */
export const orderNumber = (typed: string) => typed.replace(/\s/g, '')

export const isOrderNumber = (typed: string) => orderNumber(typed).length === 20

const ENTRIES = [
  { key: 'ai_entrance_button', title: 'Tazu', route: '/subPackages/health-aide/health-aide' },
  { key: 'tongue_diagnosis_entrance_button', title: '舌诊', route: '/subPackages/tongue/start' },
  { key: 'evaluation_entrance_button', title: '趣味测评', route: '/subPackages/examination/index' },
  { key: 'body_circumference_entrance_button', title: '体围尺', route: '/subPackages/body-round/index' },
] as const

export const shownEntries = (flags: EntranceFlags) => ENTRIES.filter(({ key }) => flags[key] === 1)

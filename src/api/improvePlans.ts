import { call } from '@/common/call'
import { deleteObj } from '@/common/records'
import type { LinkedGoods } from './assistant'

/** Three names for the plan that was made or matched; 0 or nothing means none. */
export interface MadePlan {
  /** One that the person follows already. */
  join_plan_id?: number
  plan_id?: number
  coze_plan_id?: number
}

export interface DailyTask {
  id: number
  day_num: number
  /** How the day is called. */
  day: string
  title: string
  /** 1: it is today's. */
  is_day: number
}

export interface ImprovePlan {
  id: number
  plan_name: string
  introduction: string
  daily_tasks: DailyTask[]
}

export interface ImproveTask {
  plan_id: number
  plan_name: string
  day_num: number
  title: string
  content: string
  /** 1 done, 2 due, 3 to come. */
  status: number
  goods_list: LinkedGoods[]
}

/** What a plan that runs asks for today. Servers may name the task alone. */
export interface CurrentTask {
  task_id: number
  plan_name?: string
  day_num?: number
  title?: string
  status?: number
}

export const getPlanTargets = () =>
  call<{ list: { name: string }[] }>('GET', '/api/ai/plan/target/list').then(({ list = [] }) => list)

/** Making a plan takes a while. */
const LONGEST = 120_000

export const makePlan = (target?: string, chat_id?: string) =>
  call<{ data?: MadePlan }>('POST', '/api/ai/workflows/chat/improve', deleteObj({ target, chat_id }), {
    quiet: true,
    timeout: LONGEST,
  }).then(({ data }) => data ?? {})

export const getImprovePlan = (key: { plan_id: string } | { coze_plan_id: string }, quiet = false) =>
  call<{ data: ImprovePlan }>('GET', '/api/ai/plan/detail', key, { quiet }).then(({ data }) => data)

export const cancelPlan = (id: number) => call('POST', `/api/ai/plan/cancel/${id}`, {}, { isLoading: true })

export const getTask = (task_id: string) =>
  call<{ data: ImproveTask }>('GET', '/api/ai/task/detail', { task_id }).then(({ data }) => data)

export const clockTask = (task_id: string) => call('POST', '/api/ai/task/clock', { task_id }, { isLoading: true })

/** The tasks of the plans that somebody follows. */
export const getPlanTasks = () =>
  call<{ list?: CurrentTask[] }>('GET', '/api/ai/plan/current/list', undefined, { quiet: true }).then(({ list = [] }) =>
    list.filter(({ task_id }) => task_id),
  )

const RUNNING = 101
const TO_COME = 102
/** Paused, or disturbed. */
const INTERRUPTED = [105, 106]

/** How a live room stands, and what a tap on it leads to. */
export function liveState(status: number) {
  if (status === RUNNING) return { name: '直播中', tip: '点击进入直播间', look: 'running' } as const
  if (status === TO_COME) return { name: '未开始', tip: '等待开启直播', look: 'toCome' } as const
  if (INTERRUPTED.includes(status)) return { name: '直播中', tip: '点击进入直播间', look: 'over' } as const
  return { name: '已结束', tip: '点击查看回放', look: 'over' } as const
}

/*
 * Describes charts and their legends with types alone, so importing from here doesn't load the
 * chart library.
 */
import type { LineSeriesOption, PieSeriesOption } from 'echarts/charts'
import type { GridComponentOption } from 'echarts/components'
import type { ComposeOption } from 'echarts/core'
import type { createChart } from './library'

/**
 * Covers the parts that `use` registers in `library.ts`; a further series needs both.
 */
export type ChartOption = ComposeOption<LineSeriesOption | PieSeriesOption | GridComponentOption>
export type Chart = ReturnType<typeof createChart>

export interface LegendEntry {
  name: string
  colour: string
  /** Its share, for instance. */
  value?: string
}

import { LineChart, PieChart } from 'echarts/charts'
import { GridComponent } from 'echarts/components'
import { init, use } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'

// Only what is drawn somewhere: this file comes with the first chart that one opens.
use([LineChart, PieChart, GridComponent, SVGRenderer])

export const createChart = (element: HTMLElement) => init(element, null, { renderer: 'svg' })

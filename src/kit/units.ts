import { device } from './device'

/** Design units (750 span the phone's width) as px, for sums with measured places; styles use the unit rpx itself. */
export const rpxToPx = (units: number) => (units * device().systemInfo().windowWidth) / 750

/** Design units for an inline style. */
export const rpx = (units: number | string) => (Number(units) ? `calc(${Number(units)} * var(--rpx))` : '0px')

// @ts-expect-error It brings no types.
import { build } from '../scripts/prepare.js'

/** The walks try what stands in the files now. */
export default build

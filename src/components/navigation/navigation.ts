/** What the title bars that a page draws itself have in common. */
export interface NavigationProps {
  title?: string
  color?: string
  backgroundColor?: string
  /** The plain bar's ground, if it has none, as soon as the page moves under it; without one it goes by the arrow. */
  movedColor?: string
  /** An arrow on the left, else the slot `left`. */
  showBack?: boolean
  /** Colour of the arrow: "black", anything else is white. */
  iconStyle?: string
  ellipsis?: boolean
  /** Stays at the top while the page scrolls. */
  isFixed?: boolean
  /** The page's content runs under the bar. */
  isImmersive?: boolean
  /** The page decides itself what a tap on the arrow does. */
  beforeBack?: boolean
}

export const navigationDefaults = {
  title: '',
  color: '#000000',
  backgroundColor: 'transparent',
  showBack: true,
  iconStyle: 'white',
  ellipsis: true,
  isFixed: true,
  isImmersive: true,
}

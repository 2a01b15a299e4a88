/** Soft grounds for drawn pictures. */
export const GROUNDS = {
  white: '#ffffff',
  mist: '#eef1f2',
  mint: '#e3f4ec',
  sky: '#e7f2fd',
  sand: '#fdf3e0',
  peach: '#fdebe2',
  rose: '#fdeaec',
  lilac: '#f0ebfb',
  lemon: '#fdf7d8',
}

export type Ground = keyof typeof GROUNDS

/** The address of a drawn picture: something of the open emoji set on a soft ground. */
export const picture = (emoji: string, ground: Ground = 'mint', size: [width: number, height: number] = [400, 400]) =>
  `/files/art/${emoji}.svg?ground=${ground}&size=${size.join('x')}`

/** The address of one of the scenes that lie in `server/drawings`. */
export const drawing = (name: string) => `/files/drawings/${name}.svg`

/** The address of goods as a shop shows them: on a table, with smaller things beside them. */
export const still = (emoji: string, ground: Ground, beside: string, size: [width: number, height: number]) =>
  `/files/still/${emoji}.svg?${new URLSearchParams({ ground, beside, size: size.join('x') })}`

/** The address of such a picture with a few words in its corner. */
export const saying = (words: string, emoji: string, ground: Ground, size: [width: number, height: number]) =>
  `${picture(emoji, ground, size)}&words=${encodeURIComponent(words)}`

/** The address of somebody's portrait: a face or bust that fills a round picture. */
export const avatar = (emoji: string, ground: Ground = 'mint') => `${picture(emoji, ground)}&share=78`

/** The address of a line drawing, as bottom bars use them; "round" puts it on a white button. */
export const icon = (name: string, color: string, ground: 'none' | 'round' = 'none') =>
  `/files/icon/${name}.svg?color=${color.replace('#', '')}${ground === 'round' ? '&round=1' : ''}`

/** The address of a drawn banner with a few words on it. */
export const banner = (
  emoji: string,
  lines: string[],
  options: { button?: string; colors?: string; size?: string } = {},
) => `/files/banner/${emoji}.svg?${new URLSearchParams({ lines: lines.join('|'), ...options })}`

/** The address of a square code that says something to whoever scans it. */
export const codePicture = (text: string) => `/files/code.svg?text=${encodeURIComponent(text)}`

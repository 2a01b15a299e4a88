/** One thing on a drawn poster. Places and sizes are in px of the poster. */
export interface PosterElement {
  type: 'image' | 'text' | 'rect' | 'arc' | 'qr' | 'roundRect'
  /** An address, a file or a text that holds the picture; the words; what a code says. */
  content?: string
  x?: number
  y?: number
  width?: number
  height?: number
  color?: string
  /** Of the words. */
  size?: number
  align?: 'left' | 'center'
  /** Words are squeezed into it. */
  maxWidth?: number
  globalAlpha?: number
  borderRadius?: number
  /** The picture is cut to a circle. */
  arc?: boolean
  arcR?: number
  arcX?: number
  arcY?: number
  /** What a chosen picture weighs. */
  file?: { size: number }
}

export interface PosterInfo {
  width: number
  height: number
  views: PosterElement[]
}

/** Somebody's code with his face and name; the places 1 to 3 are his. */
export const invitationPoster = (tagline: string): PosterInfo => ({
  width: 340,
  height: 420,
  views: [
    { type: 'rect', x: 0, y: 0, width: 340, height: 420, color: '#ffffff' },
    { type: 'image', content: '', x: 15, y: 15, width: 310, height: 310 },
    { type: 'image', content: '', arc: true, arcX: 0, arcY: 0, arcR: 22.5, x: 15, y: 360, width: 45, height: 45 },
    { type: 'text', content: '', x: 68, y: 377, color: '#4a4a4a', size: 14 },
    { type: 'text', content: tagline, x: 68, y: 401, color: '#666666', size: 12 },
  ],
})

const CENTRED = { x: 155.5, align: 'center', maxWidth: 311 } as const

/** What one sends to whoever shall pay; the places 6 to 8 are amount, code and life. */
export const payPoster = (background: string): PosterInfo => ({
  width: 311,
  height: 479,
  views: [
    { type: 'roundRect', x: 0, y: 0, width: 311, height: 479, borderRadius: 8, color: '#ffffff' },
    { type: 'image', content: background, x: 0, y: 0, width: 311, height: 479 },
    { type: 'text', ...CENTRED, y: 55, color: '#ffffff', size: 34, content: '支付宝或微信' },
    { type: 'text', ...CENTRED, y: 90, color: '#ffffff', size: 20, content: '扫一扫支付' },
    { type: 'roundRect', x: 42, y: 116, width: 227, height: 275, borderRadius: 8, color: '#ffffff' },
    { type: 'text', ...CENTRED, y: 142, color: '#666666', size: 14, content: '支付金额' },
    { type: 'text', ...CENTRED, y: 175, color: '#000', size: 24, content: '¥0.00' },
    { type: 'image', content: '', x: 70.5, y: 199, width: 170, height: 170 },
    { type: 'text', ...CENTRED, y: 410, color: '#333333', size: 10, content: '' },
    { type: 'text', ...CENTRED, y: 430, color: '#999999', size: 10, content: '温馨提示' },
    {
      type: 'text',
      ...CENTRED,
      y: 450,
      color: '#999999',
      size: 10,
      content: '请您仔细核对商户信息以及支付总金额，确认无误后支付',
    },
  ],
})

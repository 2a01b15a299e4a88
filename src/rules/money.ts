/** Yuan as somebody types them: digits, one point and two more digits. */
export function cleanAmount(typed: string) {
  if (/^\d+(\.\d{0,2})?$/.test(typed)) return typed
  const [yuan = '', ...rest] = typed
    .replace(/[^\d.]/g, '')
    .replace(/\.{2,}/g, '.')
    .replace(/^\.|\.$/g, '')
    .split('.')
  return rest.length ? `${yuan}.${rest.join('').slice(0, 2)}` : yuan
}

export const fenOf = (yuan: string) => Math.round(Number(yuan) * 100)

/** A card's number in groups of four, as it stands on the card. */
export const groupCard = (number: string) => number.replace(/(\d{4})(?=\d)/g, '$1 ')

/** Of a card's number only its ends. */
export const hideCardNum = (number = '') => (number ? `${number.slice(0, 4)} **** **** **** ${number.slice(-3)}` : '')

import { firstPictures } from './firstPictures'

/** Sets CSS variables for the whole app; an empty value gives the style sheet's own back. */
export function setStyleVariables(variables: Record<string, string | undefined>) {
  const { style } = document.documentElement
  for (const [name, value] of Object.entries(variables)) style.setProperty(name, value ?? '')
}

/**
 * As a rule of a style sheet, since pictures that are taken of the page carry no other fonts. It comes with the first
 * text that is written in it, which doesn't wait for it; where there is none yet, after the first pictures. It serves
 * for every weight, or a browser thickens what is bold already.
 */
export async function loadFont(family: string, address: string) {
  const sheet = document.createElement('style')
  sheet.textContent = `@font-face { font-family: "${family}"; src: url("${address}"); font-weight: 100 900; font-display: swap }`
  document.head.append(sheet)
  await firstPictures()
  await document.fonts.load(`1em "${family}"`)
}

/** Sets CSS variables for the whole app; an empty value gives the style sheet's own back. */
export function setStyleVariables(variables: Record<string, string | undefined>) {
  const { style } = document.documentElement
  for (const [name, value] of Object.entries(variables)) style.setProperty(name, value ?? '')
}

export async function loadFont(family: string, address: string) {
  const font = await new FontFace(family, `url("${address}")`).load()
  document.fonts.add(font)
}

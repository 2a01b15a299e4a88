/** Rejects when the browser doesn't let the app write to the clipboard. */
export async function copyText(text: string) {
  // Offered over https alone, while a phone may try the app over plain http in the same house.
  if (navigator.clipboard) return navigator.clipboard.writeText(text)
  const field = document.createElement('textarea')
  field.value = text
  field.style.cssText = 'position:fixed;opacity:0'
  document.body.append(field)
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  if (!copied) throw new Error('copy:fail')
}

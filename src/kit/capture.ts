const LONGEST = 20_000
/** A poster is looked at on other phones, too. */
const DENSITY = 3

/** Waits for everything that is seen in a node: its fonts, and pictures that are still on their way. */
async function ready(node: HTMLElement) {
  await document.fonts.ready
  await Promise.all([...node.querySelectorAll('img')].map(picture => picture.decode().catch(() => undefined)))
}

/** Turns a part of the page, as it stands there, into a picture; gives the address of its file. */
export async function capture(node: HTMLElement) {
  const { domToBlob } = await import('modern-screenshot')
  let timer: ReturnType<typeof setTimeout>
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('capture:fail timeout')), LONGEST)
  })
  const draw = async () => {
    await ready(node)
    return domToBlob(node, { scale: DENSITY, type: 'image/png' })
  }
  try {
    return URL.createObjectURL(await Promise.race([draw(), tooLate]))
  } finally {
    clearTimeout(timer!)
  }
}

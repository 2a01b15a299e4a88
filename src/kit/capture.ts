import { urlToBase64 } from './pictures'

const LONGEST = 20_000
/** In pixels, however small it stands here: a poster is looked at on other phones, too. */
const WIDTH = 1125

/** A picture as it will be drawn. Rejects when it can't be had, or is none. */
async function drawable(address: string) {
  const picture = new Image()
  picture.src = await urlToBase64(address)
  await picture.decode()
  return picture.src
}

/** The pictures of a node, by their addresses. */
async function picturesIn(node: HTMLElement) {
  const addresses = [...node.querySelectorAll('img')].map(({ currentSrc, src }) => currentSrc || src)
  const entries = [...new Set(addresses)].map(async address => [address, await drawable(address)] as const)
  return new Map(await Promise.all(entries))
}

/**
 * Turns a part of the page, as it stands there, into a picture; gives the address of its file. Rejects when one of its
 * pictures can't be had: nobody wants a poster without its code.
 */
export async function capture(node: HTMLElement) {
  const { domToBlob } = await import('modern-screenshot')
  let timer: ReturnType<typeof setTimeout>
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('capture:fail timeout')), LONGEST)
  })
  const draw = async () => {
    await document.fonts.ready
    const pictures = await picturesIn(node)
    return domToBlob(node, {
      scale: WIDTH / node.offsetWidth,
      type: 'image/png',
      fetchFn: async address => pictures.get(address) ?? false,
    })
  }
  try {
    return URL.createObjectURL(await Promise.race([draw(), tooLate]))
  } finally {
    clearTimeout(timer!)
  }
}

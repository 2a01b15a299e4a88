import { readTongues, tongues } from './server'

const SIZE = 720
const FRAMES = 12

/** What the page in front asks for, by its title. */
const ASKED: [part: string, title: RegExp][] = [
  ['face', /面部/],
  ['underside', /舌底/],
  ['surface', /./],
]

async function pictureOf(part: string, look: number) {
  const picture = new Image()
  picture.src = `/files/mouth/${part}.svg?look=${look}`
  await picture.decode()
  return picture
}

/** Somebody who holds still before the camera, reads what is wanted, and shows it. */
export async function simulatedCamera(position: 'front' | 'back') {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = SIZE
  const context = canvas.getContext('2d')!
  const { names } = await readTongues()
  const pictures = await Promise.all(names.map((_, look) => Promise.all(ASKED.map(([part]) => pictureOf(part, look)))))
  const draw = () => {
    const title = [...document.querySelectorAll('#app h1')].at(-1)?.textContent ?? ''
    const asked = ASKED.findIndex(([, wanted]) => wanted.test(title))
    const picture = pictures[tongues.value.shown]!.at(asked)!
    // A hand is never quite still.
    const shift = Math.sin(performance.now() / 700) * 4
    context.save()
    if (position === 'back') context.setTransform(-1, 0, 0, 1, SIZE, 0)
    context.drawImage(picture, -8 + shift, -8, SIZE + 16, SIZE + 16)
    context.restore()
  }
  draw()
  const stream = canvas.captureStream(FRAMES)
  const timer = setInterval(() => {
    if (stream.active) draw()
    else clearInterval(timer)
  }, 1000 / FRAMES)
  return stream
}

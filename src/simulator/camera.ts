const SIZE = 720
const FRAMES = 12

/** Somebody who holds still before the camera and puts out his tongue. */
export async function simulatedCamera(position: 'front' | 'back') {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = SIZE
  const context = canvas.getContext('2d')!
  const face = new Image()
  face.src = '/files/art/face-with-tongue.svg?ground=sand&size=720x720'
  await face.decode()
  const draw = () => {
    // A hand is never quite still.
    const shift = Math.sin(performance.now() / 700) * 4
    context.save()
    if (position === 'back') context.setTransform(-1, 0, 0, 1, SIZE, 0)
    context.drawImage(face, -8 + shift, -8, SIZE + 16, SIZE + 16)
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

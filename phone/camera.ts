import { definePlugin } from './bridge'

/** What happens when the app opens the camera: `phone.camera.next = 'denied'`. */
export const camera = {
  next: 'photo' as 'photo' | 'cancelled' | 'denied' | 'broken',
  /** How long somebody takes to press the button, in milliseconds. */
  delay: 0,
}

const PROBLEMS = {
  cancelled: ['OS-PLUG-CAMR-0006', 'The user closed the camera.'],
  denied: ['OS-PLUG-CAMR-0003', 'The user refused access to the camera.'],
  broken: ['OS-PLUG-CAMR-0007', 'There is no camera.'],
} as const

/** A bowl on a counter, with a hand that was not quite still. */
function drawPhoto(): Promise<Blob | null> {
  const canvas = document.createElement('canvas')
  canvas.width = 1500
  canvas.height = 2000
  const context = canvas.getContext('2d')
  if (!context) return Promise.resolve(null)
  const disc = (colour: string, radius: number) => {
    context.fillStyle = colour
    context.beginPath()
    context.ellipse(750, 1050, radius, radius * 0.92, 0.1, 0, 2 * Math.PI)
    context.fill()
  }
  context.fillStyle = '#c79a6b'
  context.fillRect(0, 0, 1500, 2000)
  disc('#f6f1e7', 620)
  disc('#7a3b16', 520)
  context.strokeStyle = '#f4cf7c'
  context.lineWidth = 46
  for (let y = 780; y <= 1320; y += 90) {
    context.beginPath()
    context.moveTo(400, y)
    context.bezierCurveTo(600, y - 160, 900, y + 160, 1100, y)
    context.stroke()
  }
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', 0.9))
}

definePlugin('Camera', {
  takePhoto: async () => {
    const { next, delay } = camera
    await new Promise((done) => setTimeout(done, delay))
    if (next !== 'photo') {
      const [code, message] = PROBLEMS[next]
      throw Object.assign(new Error(message), { code })
    }
    const photo = await drawPhoto()
    return { type: 0, saved: false, webPath: photo ? URL.createObjectURL(photo) : undefined }
  },
  checkPermissions: () => {
    const permission = camera.next === 'denied' ? 'denied' : 'granted'
    return { camera: permission, photos: permission }
  },
})

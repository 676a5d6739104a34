import type { Page } from '@playwright/test'
import sharp from 'sharp'
import { expect, speak, test } from './shop'

interface Point {
  x: number
  y: number
}
interface SentAd {
  coverUrl: string
  contentData: { canvasEditor: { doc: { layers: { role: string }[] } } }
}

/** Where the whole canvas lies on the screen. */
async function shownCanvas(page: Page, padding: number) {
  const stage = await page.locator('canvas').first().boundingBox()
  if (!stage) throw new Error('no canvas')
  const scale = Math.min((stage.width - 2 * padding) / 1080, (stage.height - 2 * padding) / 1920)
  const [width, height] = [1080 * scale, 1920 * scale]
  return {
    scale,
    width,
    height,
    x: stage.x + (stage.width - width) / 2,
    y: stage.y + (stage.height - height) / 2,
  }
}

async function fingers(page: Page) {
  const phone = await page.context().newCDPSession(page)
  const canvas = await shownCanvas(page, 20)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: Point[]) => {
    const touchPoints = points.map(({ x, y }, id) => ({
      id,
      x: canvas.x + x * canvas.scale,
      y: canvas.y + y * canvas.scale,
    }))
    return phone.send('Input.dispatchTouchEvent', { type, touchPoints })
  }
  return {
    touch,
    async tap(point: Point) {
      await touch('touchStart', point)
      await touch('touchEnd')
    },
    async pull(from: Point, by: Point, steps: number) {
      await touch('touchStart', from)
      for (let step = 1; step <= steps; step++)
        await touch('touchMove', { x: from.x + (by.x * step) / steps, y: from.y + (by.y * step) / steps })
    },
  }
}

/** How far two pictures differ on average, of 255. */
async function difference(...pictures: Buffer[]): Promise<number> {
  const [a = Buffer.of(), b = Buffer.of()] = await Promise.all(
    pictures.map((picture) =>
      sharp(picture).removeAlpha().resize(270, 480, { fit: 'fill' }).raw().toBuffer(),
    ),
  )
  return a.reduce((sum, value, place) => sum + Math.abs(value - (b[place] ?? 0)), 0) / a.length
}

test('an Arabic poster is laid out by finger and saved as it looked in the hand', async ({ page, shop }) => {
  await speak(page, 'ar')
  await shop.signedIn('/create/canvas?templateId=5')
  await expect(page.locator('canvas').first()).toBeVisible()
  const { touch, tap, pull } = await fingers(page)
  const undo = page.getByRole('button', { name: 'تراجع' })
  const headline = { x: 540, y: 427 }
  await tap(headline)

  // A second finger puts back what the first has begun to move.
  await pull(headline, { x: 200, y: 300 }, 5)
  await touch('touchStart', { x: 740, y: 727 }, { x: 300, y: 1200 })
  await touch('touchMove', { x: 780, y: 767 }, { x: 340, y: 1240 })
  await touch('touchEnd')
  await expect(undo).toBeDisabled()

  await pull({ x: 994, y: 582 }, { x: -454, y: -155 }, 60)
  await touch('touchEnd')
  await pull({ x: 313, y: 350 }, { x: 222, y: 0 }, 10)
  await touch('touchEnd')
  await tap({ x: 540, y: 350 })
  await page.getByRole('textbox', { name: 'تحرير النص' }).fill('اليوم فقط!')
  await undo.click()
  await page.getByRole('button', { name: 'إعادة' }).click()

  await page.getByRole('button', { name: 'معاينة' }).click()
  const clip = await shownCanvas(page, 12)
  const seen = await page.screenshot({ clip })
  const sent = page.waitForRequest((request) => request.method() === 'POST' && /\/ads$/.test(request.url()))
  await page.getByRole('button', { name: 'حفظ', exact: true }).click()
  const { coverUrl, contentData } = (await sent).postDataJSON() as SentAd
  const saved = contentData.canvasEditor.doc.layers.find(({ role }) => role === 'headline')
  // Held by the middle of the canvas, or by that of the price, half a pixel beside it.
  expect(saved).toMatchObject({ text: 'اليوم فقط!', fontSize: 64, x: expect.closeTo(312.8, 0) })
  const picture = await page.request.get(coverUrl)
  expect(await difference(seen, await picture.body())).toBeLessThan(3)
})

test('a finger that doesn’t keep still selects the price beneath the handles of its dish', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/create/canvas?templateId=1')
  await expect(page.locator('canvas').first()).toBeVisible()
  const { touch, tap, pull } = await fingers(page)
  const price = { x: 910, y: 712 }
  await tap({ x: 460, y: 712 })
  await pull(price, { x: 8, y: 4 }, 2)
  await touch('touchEnd')
  await expect(page.getByRole('button', { name: 'Undo' })).toBeDisabled()
  await tap(price)
  const field = page.getByRole('textbox', { name: 'Edit text' })
  await expect(field).toHaveValue('HK$52')

  // Right beside the low field, a finger still means this text.
  await field.fill('HK$58')
  await tap({ ...price, y: price.y + 37 })
  await expect(field).toHaveValue('HK$58')
})

import { fileURLToPath } from 'node:url'
import sharp from 'sharp'
import { findBrowser } from '../../scripts/browser.js'
import { expect, test } from './shop'

// The browser takes this picture for its camera: the QR code of the display "NEW-LANDSCAPE" on a desk.
const camera = fileURLToPath(new URL('./camera.mjpeg', import.meta.url))

test.use({
  permissions: ['camera'],
  launchOptions: {
    executablePath: findBrowser(),
    args: ['--use-fake-device-for-media-stream', `--use-file-for-fake-video-capture=${camera}`],
  },
})

test('a new owner creates a store with a logo, scans the display on the wall and sees it in the list', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/devices', { username: 'new.owner', password: 'sovella-demo-2' })
  await page.getByRole('button', { name: 'Add store' }).click()

  const form = page.getByRole('dialog', { name: 'Add store' })
  const photo = await sharp({ create: { width: 1600, height: 900, channels: 3, background: '#c02626' } })
    .png()
    .toBuffer()
  await form
    .locator('input[type=file]')
    .setInputFiles({ name: 'shop.front.PNG', mimeType: 'image/png', buffer: photo })
  await expect(form.getByRole('button', { name: 'Remove image' })).toBeEnabled()
  const logo = form.locator('img')
  await expect
    .poll(() => logo.evaluate((image: HTMLImageElement) => [image.naturalWidth, image.naturalHeight]))
    .toEqual([240, 240])
  await form.getByRole('button', { name: 'Create store' }).click()
  await expect(form.getByLabel('Store name')).toBeFocused()
  await page.keyboard.type('Harbour Bakery')
  await form.getByRole('button', { name: 'Industry' }).click()
  await page.getByRole('option', { name: 'Food & dining' }).click()
  await form.getByRole('button', { name: 'Create store' }).click()
  await expect(form).toBeHidden()

  await page.getByRole('button', { name: 'Bind device' }).click()
  await page.getByRole('button', { name: 'Scan to add' }).click()
  await expect(page.getByRole('heading', { name: 'Complete device details' })).toBeFocused()
  await expect(page.getByRole('button', { name: 'Orientation' })).toContainText('Landscape')
  await page.getByLabel('Device name').fill('Front window')
  await page.getByRole('button', { name: 'Confirm binding' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Confirm binding' }).click()
  await expect(page).toHaveURL(/\/stores\/\d+\/manage\?tab=devices$/)

  await page.goto('/devices')
  await expect(page.getByText('Front window', { exact: true })).toBeVisible()
})

test('a display is bound by its ID where there is no camera, even when the last answer gets lost', async ({
  page,
  context,
  shop,
}) => {
  await context.clearPermissions()
  await shop.signedIn('/devices/bind')
  await page.getByRole('button', { name: 'Scan to add' }).click()
  await expect(page.getByRole('alert')).toContainText('Unable to open the camera')
  await page.getByRole('button', { name: 'Enter manually' }).click()
  await expect(page.getByLabel('Device ID')).toBeFocused()
  await page.keyboard.type('HM-1001')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('alert')).toContainText('bound to another account')
  await page.getByLabel('Device ID').fill('NEW-PLAIN')
  await page.keyboard.press('Enter')

  await page.getByLabel('Device name').fill('Counter')
  await page.keyboard.press('Enter')
  await page.route('**/devices/bind', async (route) => {
    await route.fetch()
    await route.abort()
  })
  await page.getByRole('dialog').getByRole('button', { name: 'Confirm binding' }).click()
  await expect(page).toHaveURL(/\/stores\/\d+\/manage\?tab=devices$/)
})

test('half-filled details are not lost without a question', async ({ page, shop }) => {
  await shop.signedIn('/devices')
  await page.getByRole('button', { name: 'Add device' }).click()
  await page.getByRole('button', { name: 'Scan to add' }).waitFor()
  await page.getByLabel('Device ID').fill('NEW-PORTRAIT')
  await page.keyboard.press('Enter')
  await page.getByLabel('Device name').fill('Entrance')
  await page.goBack()
  const question = page.getByRole('dialog', { name: 'Discard unsaved changes?' })
  await question.getByRole('button', { name: 'Keep editing' }).click()
  await expect(page.getByLabel('Device name')).toHaveValue('Entrance')
  await page.getByRole('button', { name: 'Choose another device' }).click()
  await page.getByRole('button', { name: 'Discard and choose another' }).click()
  await expect(page.getByRole('button', { name: 'Scan to add' })).toBeFocused()
})

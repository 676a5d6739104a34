import sharp from 'sharp'
import { expect, test } from './shop'

const photo = async (name: string) => ({
  name,
  mimeType: 'image/png',
  buffer: await sharp({ create: { width: 30, height: 40, channels: 3, background: 'orange' } })
    .png()
    .toBuffer(),
})

test('a character is made from a photo and a suggestion, and opens in the studio wherever its merchant was', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/characters/create')
  await page
    .locator('input[type=file]')
    .first()
    .setInputFiles(await photo('cat.png'))
  await expect(page.getByRole('button', { name: 'Preview photo 1' })).toBeVisible()
  await page.getByRole('button', { name: 'Next' }).click()
  await page.getByText('Anime').click()
  await page.getByRole('button', { name: 'Suggest' }).click()
  await page.getByRole('button', { name: 'Use description' }).click()
  await page.reload()
  await expect(page.getByLabel('Description')).toHaveValue(/^Anime style/)

  await page.getByRole('button', { name: 'Create character' }).click()
  await expect(page.getByRole('heading', { name: 'Creating your character' })).toBeVisible()
  await page.getByRole('button', { name: 'Back', exact: true }).click()
  await expect(page).toHaveURL('/characters')
  await page.goto('/characters/create')
  await expect(page.getByText('Anime', { exact: true })).toBeVisible()
  await shop.forward(11)
  await expect(page).toHaveURL(/ip-studio\?character=personal:\d+/)
})

test('a finished picture becomes a character under its own name, and is not given up by accident', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/characters/create')
  await page.getByRole('button', { name: 'Import' }).click()
  const sheet = page.getByRole('dialog', { name: 'Import a character' })
  await sheet.locator('input[type=file]').setInputFiles(await photo('shop.cat.png'))
  await expect(sheet.getByLabel('Name')).toHaveValue('shop.cat')
  await expect(sheet.getByRole('button', { name: 'Replace character image' })).toBeVisible()
  await sheet.getByRole('button', { name: 'Close' }).click()
  await page.getByRole('button', { name: 'Keep editing' }).click()
  await sheet.getByRole('button', { name: 'Save character' }).click()
  await expect(page).toHaveURL('/characters')
})

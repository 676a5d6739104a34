/*
 * Puts files through the upload page and checks which works come of them, what a task receives
 * after an artwork is replaced, and how unusable files are refused. Ready films are read by a path
 * relative to the working directory, while pictures and an overlong film are made here as buffers.
 * Works are counted at the service itself, so that a doubled one cannot go unnoticed on the page.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import sharp from 'sharp'
import { expect, test } from './shop'

const films = 'service/media/films'
const notice = (page: Page) => page.getByRole('alert')

/**
 * Uses the token that the page keeps in its local storage, so the page must be signed in before
 * this is called.
 */
async function countWorks(page: Page): Promise<number> {
  const headers = {
    Authorization: `Bearer ${await page.evaluate(() => localStorage.getItem('access_token'))}`,
  }
  const { data } = await (await page.request.get('/api/v1/ads', { headers })).json()
  return data.total
}

test('a film from the phone becomes one ad, although the connection fails twice', async ({ page, shop }) => {
  await shop.signedIn('/create?tab=works&storeId=12')
  // Comparing with this number at the end keeps the test independent of the works the shop starts
  // with.
  const before = await countWorks(page)
  // `setInputFiles` does not wait for the input to be visible, so the button serves as the sign
  // that the page is ready.
  await page.getByRole('button', { name: /Upload work/ }).waitFor()
  await page.locator('input[type=file]').setInputFiles(`${films}/icedTea-portrait.mp4`)
  await expect(page).toHaveURL(/\/create\/upload\?storeId=12&draft=/)
  await expect(page.getByLabel('Work name')).toHaveValue('icedTea-portrait')
  await page.getByLabel('Work name').fill('凍檸茶')

  const save = page.getByRole('button', { name: 'Save work' })
  // The first failure hits the upload of the film itself; `times: 1` lets the next try through.
  await page.route('**/upload/video', (route) => route.abort(), { times: 1 })
  await save.click()
  await expect(notice(page)).toContainText('please retry')

  // The second failure comes later: the ad is made, but the answer is lost. Save is pressed only
  // once after this, so the app has to get over it alone, and the total may still grow by just
  // one.
  await shop.answer('/ads', 'unanswered', 'POST', 1)
  await save.click()
  await expect(page).toHaveURL(/adId=/)
  await expect(page.getByRole('heading', { name: '凍檸茶' })).toBeVisible()
  expect(await countWorks(page)).toBe(before + 1)
})

test('a task gets the newest artwork, whichever page of the upload returns to it', async ({ page, shop }) => {
  await shop.signedIn('/devices/21/new-task')
  const takeFilm = (name: string) =>
    page.locator('input[type=file]').first().setInputFiles(`${films}/${name}.mp4`)
  await page.getByRole('button', { name: '+ Choose ad media' }).click()
  await page.getByRole('button', { name: /Upload work/ }).waitFor()
  await takeFilm('icedTea-portrait')
  await page.getByRole('button', { name: 'Save work' }).click()
  await page.getByRole('button', { name: 'Keep editing' }).click()
  await page.getByRole('button', { name: 'Replace artwork' }).click()
  await page.getByText('Current artwork').waitFor()
  await takeFilm('gift-landscape')
  await page.getByRole('button', { name: 'Save as new version' }).click()
  await expect(page.getByRole('button', { name: 'Return to task' })).toBeVisible()

  await page.goBack()
  // Waiting for the earlier page keeps the second step back from starting before the first has
  // arrived.
  await page.getByRole('button', { name: 'Replace artwork' }).waitFor()
  await page.goBack()
  // This page was opened with the portrait film, yet it must show the landscape one now, or the
  // task would get the old artwork.
  await expect(page.getByText(/Landscape .*1280/)).toBeVisible()
  await page.getByRole('button', { name: 'Return to task' }).click()
  await expect(page).toHaveURL(/\/devices\/21\/new-task/)
  await expect(page.getByText('1 selected')).toBeVisible()
})

/** The same film on a slower clock: its five seconds last thirteen times as long. */
async function longFilm(): Promise<Buffer> {
  const film = await readFile(`${films}/icedTea-portrait.mp4`)
  for (const clock of ['mvhd', 'mdhd']) {
    // The name is followed by 4 bytes of version and flags and two times of 4 bytes each; with the
    // name's own 4 bytes, the clock rate lies 16 bytes on. This holds for version 0 of these
    // boxes.
    const at = film.indexOf(clock) + 16
    // Fewer ticks to the second make the same ticks last longer: 5 seconds become about 65, just
    // over the limit of 60.
    film.writeUInt32BE(Math.round(film.readUInt32BE(at) / 13), at)
  }
  return film
}

test('what cannot become an ad says what to do, and leaves the picked picture as it is', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/create/upload')
  const picture = (width: number, height: number) =>
    sharp({ create: { width, height, channels: 3, background: 'teal' } })
      .jpeg()
      .toBuffer()
  const pick = (name: string, mimeType: string, buffer: Buffer) =>
    page.locator('input[type=file]').setInputFiles({ name, mimeType, buffer })
  const poster = await picture(1080, 1920)
  await pick('Lunch.jpg', 'image/jpeg', poster)
  await expect(page.getByText('1080 × 1920')).toBeVisible()

  await pick('long.mp4', 'video/mp4', await longFilm())
  await expect(notice(page)).toContainText('longer than 60 seconds. Trim it')
  // Name, type and beginning are those of a real picture; only reading it through shows that half
  // is missing.
  await pick('broken.jpg', 'image/jpeg', poster.subarray(0, poster.length / 2))
  await expect(notice(page)).toContainText('can’t be read. Choose another one')
  // 101 million pixels, though one plain colour keeps the file itself light.
  await pick('large.jpg', 'image/jpeg', await picture(10_100, 10_000))
  await expect(notice(page)).toContainText('too large. Resize it')
  // After three refusals, both the name and the size still belong to the first picture.
  await expect(page.getByLabel('Work name')).toHaveValue('Lunch')
  await expect(page.getByText('1080 × 1920')).toBeVisible()
})

/*
 * Edits products with pictures, a film and an AI photo, and checks that the result survives
 * saving, reloads, a second tab and a lost session. Tiles are counted, and the film is recognised
 * by its image source, through locators that look the page up afresh at each use. Uploaded
 * pictures come from pictures, and touch drags from carry.
 */
import type { Page } from '@playwright/test'
import { pictures } from './pictures'
import { expect, speak, tap, test } from './shop'

const tiles = (page: Page) => page.locator('button:has(> .media-thumb)')
const pictureOf = (page: Page, place: number) => tiles(page).nth(place).locator('img').getAttribute('src')

/**
 * Drags one tile onto another with raw touch events over the Chrome DevTools Protocol, so it needs
 * a Chromium browser. Places count from zero.
 */
async function carry(page: Page, from: number, to: number): Promise<void> {
  const phone = await page.context().newCDPSession(page)
  const middle = async (place: number) => {
    const box = await tiles(page).nth(place).boundingBox()
    if (!box) throw new Error('no such picture')
    return { x: box.x + box.width / 2, y: box.y + box.height / 2 }
  }
  // Both centres are measured before the first touch, because tiles may shift once a drag has
  // begun.
  const [start, end] = [await middle(from), await middle(to)]
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    phone.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', start)
  // The finger is on the target's row from the first move and crosses in four steps: from x 300 to
  // 100 it passes 260, 200, 140 and 100.
  for (const part of [0.2, 0.5, 0.8, 1])
    await touch('touchMove', { x: start.x + (end.x - start.x) * part, y: end.y })
  // The protocol wants an empty list of points when the finger lifts.
  await touch('touchEnd')
}

test('a new product gets pictures and a film, sorted by finger in Arabic', async ({ page, shop }) => {
  await speak(page, 'ar')
  await shop.signedIn('/product/create?storeId=11')
  const [photos, films] = [page.locator('input[type=file]').first(), page.locator('input[type=file]').last()]
  await photos.setInputFiles(await pictures('red', 'green', 'blue', 'gold'))
  await expect(tiles(page)).toHaveCount(4)
  await films.setInputFiles('service/media/films/icedTea-portrait.mp4')
  await expect(tiles(page)).toHaveCount(5)

  // Four pictures and one film make five tiles, so the film sits at place 4; its source identifies
  // it after the move and after saving.
  const film = await pictureOf(page, 4)
  await carry(page, 4, 0)
  await expect.poll(() => pictureOf(page, 0)).toBe(film)
  await page.getByLabel('اسم المنتج').fill('شاي بالليمون')
  await page.getByRole('button', { name: 'حفظ المنتج' }).click()
  await expect(page).toHaveURL(/\/products\?storeId=11/)

  await page.getByText('شاي بالليمون').first().click()
  await expect(tiles(page)).toHaveCount(5)
  expect(await pictureOf(page, 0)).toBe(film)
})

test('an AI photo whose answer is lost is made once, found after a reload, and overwritten by no other tab', async ({
  page,
  shop,
  context,
}) => {
  await shop.signedIn('/product/318')
  const name = (tab: Page) => tab.getByRole('textbox', { name: 'Product name' })
  await expect(name(page)).toHaveValue('凍檸茶')
  const other = await context.newPage()
  await other.goto('/product/318')
  // Typed before the photo is made, so this tab later saves from an older state of the product.
  await name(other).fill('Iced lemon tea')

  const before = await tiles(page).count()
  const askForPhoto = async () => {
    await page.getByRole('button', { name: 'Add photos, videos or AI creations' }).click()
    await page.getByRole('button', { name: 'AI creation', exact: true }).click()
  }
  await shop.answer('/ai/product-image', 'unanswered', 'POST', 1)
  await askForPhoto()
  await expect(page.getByText('The result could not be confirmed')).toBeVisible()
  await page.reload()
  await expect(name(page)).toBeEnabled()
  // Waiting starts before the click and is awaited after it, or a quick request could pass unseen.
  const isFollowed = page.waitForRequest('**/ads/tasks/*')
  await askForPhoto()
  await isFollowed
  await page.reload()
  await expect(name(page)).toBeDisabled()
  await shop.forward(11)
  // A photo was asked for twice, yet only one more tile is expected, since the second ask follows
  // a task instead of adding another.
  await expect(tiles(page)).toHaveCount(before + 1)

  await other.getByRole('button', { name: 'Save product' }).click()
  await other.getByRole('button', { name: 'Save my changes anyway' }).click()
  await expect(other).toHaveURL(/\/products/)
  await page.reload()
  await expect(name(page)).toHaveValue('Iced lemon tea')
  await expect(tiles(page)).toHaveCount(before + 1)
})

test('a new price and photo outlive the session that ended at their save', async ({
  page,
  request,
  shop,
}) => {
  await shop.signedIn('/product/318')
  const price = page.getByLabel('Price', { exact: true })
  await expect(tiles(page)).toHaveCount(2)
  await page
    .locator('input[type=file]')
    .first()
    .setInputFiles(await pictures('gold'))
  await expect(tiles(page)).toHaveCount(3)
  await price.fill('33')

  const account = { username: 'mei.noodles', password: 'sovella-demo-1' }
  // This login runs outside the page's own session, and the next save there is then told of
  // another device.
  await request.post('/api/v1/auth/login', { data: account })
  await page.getByRole('button', { name: 'Save product' }).click()
  await page.getByText('signed in on another device').waitFor()
  await tap(page.getByRole('button', { name: 'Sign in with username and password' }))
  await page.getByLabel('Email or username').fill(account.username)
  await page.getByLabel('Password', { exact: true }).fill(account.password)
  await page.getByRole('button', { name: 'Log in' }).click()
  await expect(page.getByText(/^Unsaved changes/)).toBeVisible()
  await expect(tiles(page)).toHaveCount(3)

  await page.getByRole('button', { name: 'Save product' }).click()
  await expect(page).toHaveURL(/\/products/)
  await page.goto('/product/318')
  await expect(price).toHaveValue('33')
  await expect(tiles(page)).toHaveCount(3)
  await expect(page.getByText(/^Unsaved changes/)).toBeHidden()
})

/*
 * Walks through the profile page twice, once over its ads and once over its products. The first
 * road changes the store filter, searches, deletes and switches tabs, and checks after it what was
 * kept and what was reset. The second goes from a new, empty category straight to the form for its
 * first product.
 */
import { expect, speak, tap, test } from './shop'

test('a merchant tidies up the ads of all stores and is still with all stores', async ({ page, shop }) => {
  await shop.signedIn('/profile')
  const store = page.getByRole('button', { name: 'Select store' })
  await expect(store).toHaveText('Nathan Road')
  await store.click()
  await tap(page.getByRole('option', { name: 'All stores' }))
  // Matches the plural only, so the single hit of the search below needs a locator of its own.
  const total = page.getByText(/^\d+ items$/)
  await expect(total).toHaveText('31 items')

  await page.getByRole('button', { name: 'Search by name' }).click()
  await page.getByRole('searchbox').fill('weekend')
  await page.getByRole('searchbox').press('Enter')
  await expect(page.getByText('1 item', { exact: true })).toBeVisible()
  await page.getByRole('button', { name: 'Manage Weekend menu' }).click()
  await tap(page.getByRole('menuitem', { name: 'Delete ad' }))
  await tap(page.getByRole('dialog').getByRole('button', { name: 'Move to recycle bin' }))
  await expect(page.getByRole('heading', { name: 'No matching ads yet' })).toBeVisible()
  // The row whose menu was used has gone with the ad, so the focus needs another place to go.
  await expect(page.getByRole('button', { name: 'Recycle bin', exact: true })).toBeFocused()

  await page.getByRole('tab', { name: 'Products' }).click()
  await expect(page.getByRole('searchbox')).toHaveValue('')
  await page.getByRole('tab', { name: 'Products' }).press('ArrowLeft')
  // The search has been cleared by the change of tab, so the whole list counts again: 31 less the
  // deleted one.
  await expect(total).toHaveText('30 items')
  await expect(store).toHaveText('All stores')
})

test('a new category of a store takes its first product, by touch in Arabic', async ({ page, shop }) => {
  await speak(page, 'ar')
  await shop.signedIn('/profile?tab=products')
  await page.getByRole('button', { name: 'إضافة فئة' }).click()
  const sheet = page.getByRole('dialog', { name: 'إضافة فئة' })
  await sheet.getByRole('textbox').fill('甜品')
  await tap(sheet.getByRole('button', { name: 'إضافة فئة' }))
  await expect(page.getByRole('button', { name: '甜品 0' })).toHaveAttribute('aria-pressed', 'true')
  // The name may fit more than one button, and Playwright refuses to act on several.
  await tap(page.getByRole('button', { name: 'إضافة منتج' }).last())
  await expect(page).toHaveURL(/\/product\/create\?storeId=\d+&categoryId=\d+/)
})

/*
 * Takes a list of products through search, a new category, a bulk move with one failure, and
 * deletion. Each step builds on the last: the three search results are the ones moved, and one of
 * them is deleted.
 */
import { expect, test } from './shop'

/** A step that follows at once on an opened sheet counts as a double tap. */
const PAUSE = 500

test('products are searched, sorted into a new category and deleted', async ({ page, shop }) => {
  await shop.signedIn('/products')
  const card = (name: string) => page.getByRole('article').filter({ hasText: name })
  const press = async (name: string) => {
    await page.getByRole('button', { name, exact: true }).click()
    await page.waitForTimeout(PAUSE)
  }

  await press('Search product names')
  await page.getByRole('searchbox').fill('牛')
  await page.keyboard.press('Enter')
  await expect(page.getByText('3 products')).toBeVisible()

  await press('New category')
  await page.getByLabel('Category name').fill('牛肉')
  await page.keyboard.press('Enter')
  const sheet = page.getByRole('dialog', { name: 'Manage categories' })
  await expect(sheet.getByRole('button', { name: 'Delete category: 牛肉' })).toBeEnabled()
  await expect(sheet.getByRole('button', { name: 'Delete category: 麵食' })).toBeDisabled()
  await press('Close')

  await press('Bulk actions')
  await page.getByLabel('Select loaded products').check()
  // One of the three updates fails, so 2 are reported complete and the remaining 1 stays selected.
  await shop.answer('/products/303', 'fail', 'PUT')
  await press('Move category')
  await page.getByRole('button', { name: 'Categories' }).last().click()
  await page.getByRole('option', { name: '牛肉' }).click()
  await press('Confirm')
  await expect(page.getByText('2 completed; 1 not confirmed yet.')).toBeVisible()
  await expect(page.getByText('1 selected')).toBeVisible()
  await press('Done')

  await press('Manage “招牌牛肉麵”')
  await press('Delete product')
  await page.getByRole('dialog').getByRole('button', { name: 'Delete product' }).click()
  // 3 found less 1 deleted leaves 2, and the same count must come back after a visit to a product.
  await expect(page.getByText('2 products')).toBeVisible()
  await expect(card('招牌牛肉麵')).toHaveCount(0)
  await card('咖喱牛腩飯').getByRole('button').first().click()
  await expect(page).toHaveURL(/\/product\/\d+$/)
  await page.goBack()
  await expect(page.getByText('2 products')).toBeVisible()
  await page.getByRole('searchbox').fill('')
  // The keys go to whatever has the focus, so this fails if emptying the box moved it elsewhere.
  await page.keyboard.type('飯')
  await expect(page.getByRole('searchbox')).toHaveValue('飯')
})

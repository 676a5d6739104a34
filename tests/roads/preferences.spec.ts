/*
 * Changes settings through the page and checks that they show at once and last. The first test
 * compares the rows before and after a switch to Arabic, then goes back during a save; the second
 * turns off one notice and reloads.
 */
import { expect, tap, test } from './shop'

test('the language changes at once and back, and a change that is being saved is not left', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/settings')
  await page.getByRole('link', { name: /^General/ }).click()
  const rows = page.getByRole('main').getByRole('button')
  await page.getByRole('button', { name: /^Interface language/ }).click()
  const before = await rows.allTextContents()
  await tap(page.getByRole('radio', { name: 'العربية' }))
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl')
  // The row now has its Arabic name, so finding it proves that the text changed along with the
  // direction.
  await page.getByRole('button', { name: /^لغة الواجهة/ }).click()
  await tap(page.getByRole('radio', { name: 'لغة النظام' }))
  await expect(page.locator('html')).toHaveAttribute('dir', 'ltr')
  await expect(rows).toHaveText(before)

  await shop.answer('/auth/profile', 'hang', 'PUT')
  await page.getByRole('button', { name: /^Account time zone/ }).click()
  await page.getByRole('radio', { name: /^Sydney/ }).press('Enter')
  await expect(page.getByText('Processing. Please wait…')).toBeVisible()
  // Going back while the PUT is pending must still end on the general settings, so the hold is
  // lifted only after the address is checked.
  await page.goBack()
  await expect(page).toHaveURL('/settings/general')
  await shop.answer('/auth/profile', 'off', 'PUT')
  await expect(page.getByRole('button', { name: /^Account time zone/ })).toContainText('Sydney, Australia')
  await page.getByRole('button', { name: /^Account time zone/ }).click()
  await expect(page.getByRole('radio', { checked: true })).toBeInViewport()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog', { name: 'Time zone' })).toBeHidden()
  await page.goBack()
  await expect(page).toHaveURL('/settings')
})

test('notices that are turned off stay off', async ({ page, shop }) => {
  await shop.signedIn('/settings/notifications')
  const device = page.getByRole('switch', { name: /^Device issues/ })
  await device.press('Space')
  await expect(page.getByRole('status').getByText('Saved')).toBeAttached()
  await expect(device).toBeFocused()
  await page.reload()
  await expect(device).not.toBeChecked()
  // Four others must still be on, so turning one off changed nothing else.
  await expect(page.getByRole('switch', { checked: true })).toHaveCount(4)
})

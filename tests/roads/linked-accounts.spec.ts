/*
 * Takes an account that began with Google through linking and unlinking, and keeps to one rule:
 * the last way of signing in cannot be removed. Google is refused at first, Apple is linked and
 * unlinked again, and then a password is set. With that password in place Google can go.
 */
import { expect, tap, test } from './shop'

test('who came with Google links Apple, sets a password and can then do without Google', async ({
  page,
  shop,
}) => {
  // Naming the fixture makes Playwright set it up, although this road signs in through the page
  // and does not call it.
  void shop
  await page.goto('/login?redirect=/settings/security')
  await page.getByRole('button', { name: 'Continue with Google' }).click()
  await tap(page.getByRole('button', { name: 'Continue with mock credential' }))

  const linked = page.locator('[data-section=linked-accounts]')
  const google = linked.getByRole('button', { name: /^Google/ })
  const apple = linked.getByRole('button', { name: /^Apple/ })
  await expect(google).toContainText('google_shop@example.com')
  await google.click()
  // Google is the sole way in at this point, so pressing it brings advice instead of the question
  // about unlinking.
  await expect(linked.getByRole('alert')).toContainText('Set a login password or link another account')

  await tap(apple)
  await tap(page.getByRole('dialog').getByRole('button', { name: 'Confirm' }))
  await expect(apple).toContainText('Apple Shop')
  await tap(apple)
  await tap(page.getByRole('dialog').getByRole('button', { name: 'Unlink' }))
  // With Apple gone again, the password set next is what will allow Google to be unlinked.
  await expect(apple).toContainText('Not linked')

  await tap(page.getByRole('button', { name: 'Set login password' }))
  await page.getByLabel('New Password', { exact: true }).fill('noodles-2026')
  await page.getByLabel('Confirm new password').fill('noodles-2026')
  await page.getByRole('button', { name: 'Save' }).click()
  // The dialog closing shows that the password was accepted, and the next step depends on it.
  await expect(page.getByRole('dialog', { name: 'Set login password' })).toBeHidden()
  await tap(google)
  await tap(page.getByRole('dialog').getByRole('button', { name: 'Unlink' }))
  await expect(google).toContainText('Not linked')
})

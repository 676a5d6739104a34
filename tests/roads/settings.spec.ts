/*
 * Checks when a merchant may leave: a refused log-out keeps the session while a lost answer ends
 * it, and the security page holds on to its visitor while a password is being saved. `shop.answer`
 * switches an endpoint's behaviour just before the step that meets it, and "off" brings the normal
 * answer back.
 */
import { expect, tap, test } from './shop'

/**
 * Runs inside the browser through `page.evaluate`, so it can use nothing else from this module.
 */
const isSignedIn = () => localStorage.getItem('access_token') !== null

test('who may not log out stays signed in, and who did is signed out though the answer is lost', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/settings/xyz')
  await expect(page.getByRole('heading', { name: 'Settings', exact: true })).toBeVisible()
  // The refusal comes with HTTP status 200 and shows in the body's code alone. Its message is
  // empty, so the text expected in the alert has to be the app's own.
  await shop.answer('/auth/logout', { code: 429, message: '', data: {}, status: 200 })
  await page.getByRole('button', { name: 'Log out' }).click()
  const question = page.getByRole('dialog', { name: 'Log out?' })
  const confirm = question.getByRole('button', { name: 'Log out' })
  await tap(confirm)
  await expect(question.getByRole('alert')).toHaveText('Unable to log out. Please try again.')
  expect(await page.evaluate(isSignedIn)).toBe(true)

  // The dialog is still open after the refusal, so the same button serves for the second try.
  await shop.answer('/auth/logout', 'unanswered')
  await confirm.click()
  await expect(page).toHaveURL('/login')
  expect(await page.evaluate(isSignedIn)).toBe(false)
})

test('the account shows how safe it is, and is left only when nothing is being saved', async ({
  page,
  shop,
}) => {
  await shop.answer('/auth/profile', 'fail')
  await shop.signedIn('/settings')
  await page.getByRole('link', { name: 'Account & security' }).click()
  await expect(page.getByRole('alert')).toContainText('Unable to load account details')
  await shop.answer('/auth/profile', 'off')
  await page.getByRole('button', { name: 'Reload' }).click()
  await expect(page.getByText('Verified', { exact: true })).toBeVisible()

  await page.getByRole('button', { name: 'Login password' }).click()
  const sheet = page.getByRole('dialog', { name: 'Change password' })
  await sheet.getByLabel('Current Password', { exact: true }).fill('sovella-demo-1')
  await sheet.getByLabel('New Password', { exact: true }).fill('sovella-demo-9')
  await sheet.getByLabel('Confirm new password', { exact: true }).fill('sovella-demo-9')
  await shop.answer('/auth/password', 'hang')
  await sheet.getByRole('button', { name: 'Save' }).click()
  await page.goBack()
  // `toHaveURL` passes at the first match, so without this pause it would succeed before a wrong
  // step back had time to happen.
  await page.waitForTimeout(500)
  await expect(page).toHaveURL('/settings/security')
  // Ends the hanging save. The sheet has to close before the next step back, which is then free to
  // leave the page.
  await shop.answer('/auth/password', 'off')
  await expect(sheet).toBeHidden()
  await page.goBack()
  await expect(page).toHaveURL('/settings')
})

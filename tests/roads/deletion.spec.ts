/*
 * Follows one account through its deletion and back: from the public page through sign-in, an
 * emailed code and the final confirmation, then a second sign-in that cancels the request. The
 * order is fixed, as each step opens the next. The test signs in through the form itself, because
 * the story begins with a visitor who is not signed in.
 */
import { expect, lastCode, tap, test } from './shop'

const mei = { username: 'mei.noodles', password: 'sovella-demo-1' }

// shop is named but not used: Playwright sets up such a fixture when a test asks for it.
test('a visitor follows a plain link, deletes the account, and takes it back within the week', async ({
  page,
  request,
  shop: _,
}) => {
  // exact matters here: names otherwise match as substrings regardless of case, so "Delete
  // account" would also fit "Sign in to delete account".
  const press = (name: string) => tap(page.getByRole('button', { name, exact: true }))
  const signIn = async () => {
    await press('Sign in with username and password')
    await page.getByLabel('Email or username').fill(mei.username)
    await page.getByLabel('Password', { exact: true }).fill(mei.password)
    await press('Log in')
  }

  await page.goto('/legal/account-deletion?fb_code=AB-12')
  await expect(page.getByText('Meta confirmation code: AB-12')).toBeVisible()
  await expect(page.getByRole('link', { name: 'Call: Phone' })).toBeVisible()
  await press('Sign in to delete account')
  await signIn()

  await expect(page.getByText('You are the last member of this merchant')).toBeVisible()
  await press('Continue to verification')
  await expect(page.getByRole('heading', { name: 'Verify it is you' })).toBeVisible()
  await page.getByLabel('6-digit code').fill(await lastCode(request))
  await press('Verify and continue')
  await expect(page.getByText('Verified by email')).toBeVisible()

  // What proved the owner does not outlive the page.
  await page.reload()
  await expect(page).toHaveURL('/settings/deletion-verify')
  await page.getByLabel('6-digit code').fill(await lastCode(request))
  await press('Verify and continue')
  await page.getByLabel('I understand the consequences').check()
  await press('Submit request')
  await press('Delete account')

  await expect(page.getByText('Your account will be deleted on')).toBeVisible()
  // Submitting the request ends the session. Signing in again must lead straight to the pending
  // request, where it can still be cancelled.
  await signIn()
  await expect(page).toHaveURL('/settings/deletion-pending')
  await press('Cancel deletion request')
  await expect(page.getByRole('heading', { name: 'Deletion request cancelled' })).toBeVisible()
  // None of the steps is left to go back to.
  await page.getByRole('button', { name: 'Back', exact: true }).click()
  await expect(page).toHaveURL('/legal/account-deletion?fb_code=AB-12')
  await page.goto('/settings')
  await expect(page.getByText('Can be cancelled within 7 days')).toBeVisible()
})

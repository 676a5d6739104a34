/*
 * Edits the profile and checks what becomes of typed values when a second tab saves first, when
 * the address changes during verification, and when a phone's back button is pressed. In the name
 * test, Confirm only puts the value into a draft, and Save changes is the step that stores it.
 */
import type { Page } from '@playwright/test'
import { expect, lastCode, tap, test } from './shop'

/**
 * Stops at the confirmed draft; callers press Save changes themselves.
 */
async function rename(page: Page, name: string): Promise<void> {
  await tap(page.getByRole('button', { name: 'Display name' }))
  await page.getByRole('textbox', { name: 'Display name' }).fill(name)
  await tap(page.getByRole('button', { name: 'Confirm' }))
}

test('a name that another tab changed meanwhile is told, and what was typed stays', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/settings/profile')
  const other = await page.context().newPage()
  // Session storage belongs to one tab, so the new one needs its own flag, set before the page's
  // scripts run.
  await other.addInitScript(() => sessionStorage.setItem('tarvo-splash-shown', '1'))
  await other.goto('/settings/profile')
  await rename(other, 'Auntie Mei')
  await tap(other.getByRole('button', { name: 'Save changes' }))
  await expect(other.getByText('Changes saved')).toBeVisible()

  // This tab loaded before the other one saved, so its save starts from an outdated name and is
  // refused.
  await rename(page, 'Mei from Nathan Road')
  await tap(page.getByRole('button', { name: 'Save changes' }))
  await expect(page.getByRole('alert')).toContainText('Your draft is kept')
  await page.reload()
  await expect(page.getByText('Your unsaved changes have been restored')).toBeVisible()
  await expect(page.getByText('Mei from Nathan Road')).toBeVisible()

  // The second attempt goes through the menu that Back opens, and now succeeds with the typed
  // name.
  await page.getByRole('button', { name: 'Back' }).click()
  await tap(page.getByRole('menuitem', { name: 'Save and return' }))
  await expect(page.getByRole('heading', { name: 'Settings' })).toBeVisible()
  await expect(page.getByText('Mei from Nathan Road')).toBeVisible()
})

test('an address that changes while a code is under way is verified with a code of its own', async ({
  page,
  request,
  shop,
}) => {
  await shop.signedIn('/settings/profile')
  const email = page.locator('[data-row=email]')
  async function changeTo(address: string): Promise<void> {
    await tap(page.getByRole('button', { name: 'Change email' }))
    await page.getByRole('textbox', { name: 'New email address' }).fill(address)
    await tap(page.getByRole('button', { name: 'Confirm' }))
    await expect(email).toContainText(address)
  }
  await changeTo('tea@noodles.example')
  await tap(email)
  await tap(page.getByRole('button', { name: 'Send code' }))
  // The wait for a resend is running for the first address; the second must still be able to get a
  // code at once.
  await expect(page.getByRole('button', { name: 'Resend in' })).toBeDisabled()
  await tap(page.getByRole('button', { name: 'Close' }))

  await changeTo('shop@noodles.example')
  await tap(email)
  await tap(page.getByRole('button', { name: 'Send code' }))
  await page.getByRole('textbox', { name: 'Verification code' }).fill(await lastCode(request))
  await tap(page.getByRole('button', { name: 'Verify', exact: true }))
  await expect(email).toContainText('Verified')
})

test('the phone’s back button asks before it closes a sheet with something typed', async ({ page, shop }) => {
  await shop.signedIn('/settings/profile?phone=android')
  // A string is evaluated inside the page, where phone is a global that TypeScript does not check
  // here.
  const back = () => page.evaluate('phone.back()')
  for (const [row, field] of [
    ['Display name', 'Display name'],
    ['Change email', 'New email address'],
  ] as const) {
    const input = page.getByRole('textbox', { name: field })
    await tap(page.getByRole('button', { name: row }))
    await input.fill('mei@tea.example')
    // The first Back ends in Keep editing, which must leave the text, the second in Discard, which
    // must close the sheet.
    await back()
    await tap(page.getByRole('button', { name: 'Keep editing' }))
    await expect(input).toHaveValue('mei@tea.example')
    await back()
    await tap(page.getByRole('button', { name: 'Discard' }))
    await expect(input).toBeHidden()
  }
})

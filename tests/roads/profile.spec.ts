import type { Page } from '@playwright/test'
import { expect, lastCode, test } from './shop'

// A second tap within 400 ms counts as a slip of the finger.
const settle = (page: Page) => page.waitForTimeout(500)

async function rename(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: 'Display name' }).click()
  await page.getByRole('textbox', { name: 'Display name' }).fill(name)
  await settle(page)
  await page.getByRole('button', { name: 'Confirm' }).click()
  await settle(page)
}

test('a name that another tab changed meanwhile is told, and what was typed stays', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/settings/profile')
  const other = await page.context().newPage()
  await other.addInitScript(() => sessionStorage.setItem('tarvo-splash-shown', '1'))
  await other.goto('/settings/profile')
  await rename(other, 'Auntie Mei')
  await other.getByRole('button', { name: 'Save changes' }).click()
  await expect(other.getByText('Changes saved')).toBeVisible()

  await rename(page, 'Mei from Nathan Road')
  await page.getByRole('button', { name: 'Save changes' }).click()
  await expect(page.getByRole('alert')).toContainText('Your draft is kept')
  await page.reload()
  await expect(page.getByText('Your unsaved changes have been restored')).toBeVisible()
  await expect(page.getByText('Mei from Nathan Road')).toBeVisible()

  await page.getByRole('button', { name: 'Back' }).click()
  await settle(page)
  await page.getByRole('menuitem', { name: 'Save and return' }).click()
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
    await page.getByRole('button', { name: 'Change email' }).click()
    await page.getByRole('textbox', { name: 'New email address' }).fill(address)
    await settle(page)
    await page.getByRole('button', { name: 'Confirm' }).click()
    await expect(email).toContainText(address)
    await settle(page)
  }
  await changeTo('tea@noodles.example')
  await email.click()
  await settle(page)
  await page.getByRole('button', { name: 'Send code' }).click()
  await expect(page.getByRole('button', { name: 'Resend in' })).toBeDisabled()
  await settle(page)
  await page.getByRole('button', { name: 'Close' }).click()
  await settle(page)

  await changeTo('shop@noodles.example')
  await email.click()
  await settle(page)
  await page.getByRole('button', { name: 'Send code' }).click()
  await page.getByRole('textbox', { name: 'Verification code' }).fill(await lastCode(request))
  await settle(page)
  await page.getByRole('button', { name: 'Verify', exact: true }).click()
  await expect(email).toContainText('Verified')
})

test('the phone’s back button asks before it closes a sheet with something typed', async ({ page, shop }) => {
  await shop.signedIn('/settings/profile?phone=android')
  const back = () => page.evaluate('phone.back()')
  for (const [row, field] of [
    ['Display name', 'Display name'],
    ['Change email', 'New email address'],
  ] as const) {
    const input = page.getByRole('textbox', { name: field })
    await page.getByRole('button', { name: row }).click()
    await input.fill('mei@tea.example')
    await settle(page)
    await back()
    await settle(page)
    await page.getByRole('button', { name: 'Keep editing' }).click()
    await expect(input).toHaveValue('mei@tea.example')
    await settle(page)
    await back()
    await settle(page)
    await page.getByRole('button', { name: 'Discard' }).click()
    await expect(input).toBeHidden()
    await settle(page)
  }
})

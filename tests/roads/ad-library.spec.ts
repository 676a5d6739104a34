/*
 * Follows an ad into the recycle bin and back, then lets two tabs save the same ad. In the second
 * road the order matters: both tabs load the ad before either saves, so the later save rests on
 * outdated details.
 */
import type { Page } from '@playwright/test'
import { expect, tap, test } from './shop'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })

test('an ad that was thrown away comes back from the recycle bin', async ({ page, shop }) => {
  await shop.signedIn('/profile?tab=ads')
  await button(page, /^Manage.*Pineapple bun/).click()
  await page.getByRole('menuitem', { name: 'Delete ad' }).click()
  await button(page, 'Move to recycle bin').click()
  // Waits until the deletion shows; loading the next page at once could cut it off.
  await expect(button(page, /^Manage.*Pineapple bun/)).toHaveCount(0)

  await page.goto('/ad/trash')
  const rows = button(page, /^Restore ad:/)
  await expect(rows).toHaveCount(20)
  await button(page, /^Restore ad: Pineapple bun/).click()
  // The restored row goes and no other moves up. Loading more then adds six: 19 + 6 = 25.
  await expect(rows).toHaveCount(19)
  await button(page, 'Load more').click()
  await expect(rows).toHaveCount(25)

  await page.getByRole('button', { name: 'Back to my ads', exact: true }).click()
  await expect(button(page, /^Manage.*Pineapple bun/)).toBeVisible()
})

test('a name that another tab changed meanwhile is told, and what was typed stays', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/ad/130/info')
  const other = await page.context().newPage()
  // Tabs of one context share the sign-in but not the session storage, so the new one needs this
  // mark before its scripts run.
  await other.addInitScript(() => sessionStorage.setItem('tarvo-splash-shown', '1'))
  await other.goto('/ad/130/info')
  await other.getByRole('textbox').fill('Twelve dumplings')
  await button(other, 'Save').click()
  await expect(other.getByText('Details saved')).toBeVisible()

  await page.getByRole('textbox').fill('Fried dumplings')
  await button(page, 'Save').click()
  const conflict = page.getByRole('alert').filter({ hasText: 'updated on another page' })
  await expect(conflict).toHaveCount(1)
  await button(page, /^Back/).click()
  await tap(page.getByRole('menuitem', { name: 'Save and return' }))
  // Saving from the menu meets the same conflict and tells it again, beside the first message.
  await expect(conflict).toHaveCount(2)
  await page.keyboard.press('Escape')
  await expect(page.getByRole('textbox')).toHaveValue('Fried dumplings')
  await button(page, 'Reload').click()
  // Only the reload gives up the typed name for the one that the other tab saved.
  await expect(page.getByRole('textbox')).toHaveValue('Twelve dumplings')
})

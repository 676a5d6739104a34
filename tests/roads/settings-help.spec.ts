/*
 * Takes a signed-in merchant through two errands in the settings: clearing the phone's cache, and
 * finding out whom to ask for help. Buttons that have just come up are pressed with `tap`,
 * steadier ones with a plain click.
 */
import { expect, tap, test } from './shop'

test('a merchant clears the cache of the phone and stays signed in', async ({ page, shop }) => {
  await shop.signedIn('/settings?phone=android')
  await page.getByRole('link', { name: 'Storage & cache' }).click()
  await expect(page.getByText('Cache found: ')).toBeVisible()
  await tap(page.getByRole('button', { name: 'Clear cache' }))
  await page.getByRole('checkbox', { name: 'Temporary files' }).uncheck()
  await page.getByRole('button', { name: 'Clear now' }).click()
  // `last()` settles on one element should more than one heading bear this name, as an assertion
  // on focus needs a single match.
  await expect(page.getByRole('heading', { name: 'Cache cleared' }).last()).toBeFocused()
  await tap(page.getByRole('button', { name: 'Done' }))
  await expect(page).toHaveURL('/settings/storage')
  await expect(page.getByRole('button', { name: 'Clear cache' })).toBeEnabled()
  // The reload drops what the page held in memory, so the text below has to come from a fresh look
  // at the cache.
  await page.reload()
  await expect(page.getByText('Cache found: ')).toBeVisible()
})

test('a merchant finds who helps, and what others ask', async ({ page, shop }) => {
  await shop.signedIn('/profile')
  await page.getByRole('link', { name: 'Settings' }).click()
  await page.getByRole('link', { name: 'Support & feedback' }).click()
  await tap(page.getByRole('link', { name: 'Contact support' }))
  // The host is left open, but the address must end in digits that begin with 852: ".../8521234"
  // passes, ".../8521234?text=hi" does not.
  await expect(page.getByRole('link', { name: 'Open: WhatsApp' })).toHaveAttribute(
    'href',
    /^https:.*\/852\d+$/,
  )
  await expect(page.getByRole('link', { name: 'Call: Phone' })).toHaveAttribute('href', 'tel:+85225550100')
  await page.getByRole('button', { name: 'More questions' }).click()
  await page.getByText('Where is my saved data?').click()
  await expect(page.getByText('are saved to your Sovella account')).toBeVisible()
})

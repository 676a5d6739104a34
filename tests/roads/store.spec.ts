/*
 * Follows a store to its end and through its edit form. Deletion is tried on a store with devices,
 * on one with an ad and on an empty one, where the last two are made directly through the API to
 * save the way through the forms. The second test tries to leave an edited form by a tab, by the
 * browser's way back and by the page's own button, and expects to be asked.
 */
import type { Route } from '@playwright/test'
import { aiAd, shopNamed } from '../../service/testBodies'
import { expect, tap, test } from './shop'

test('a store goes only when nothing is left in it', async ({ page, request, shop }) => {
  await shop.signedIn('/devices')
  // The page's own token lets `make` create things for the same merchant.
  const token = await page.evaluate(() => localStorage.getItem('access_token'))
  const make = async (path: string, data: object) => {
    const answer = await request.post(`/api/v1${path}`, {
      data,
      headers: { Authorization: `Bearer ${token}` },
    })
    return ((await answer.json()) as { data: { id: number } }).data.id
  }
  // Expects the store's page to be open. What follows differs: a refusal at once, or a field for
  // the name.
  const askToDelete = async () => {
    await page.getByRole('button', { name: 'More store actions' }).click()
    await tap(page.getByRole('menuitem', { name: 'Delete store' }))
  }
  const blocked = page.getByRole('dialog', { name: 'Cannot delete store yet' })

  await page.getByRole('link', { name: 'Manage' }).click()
  await expect(page.getByText('Beef noodles, lunch').first()).toBeVisible()
  await askToDelete()
  // Devices block the deletion before any name is asked for.
  await expect(blocked).toContainText('This store still has 3 devices')
  await tap(blocked.getByRole('button', { name: 'Got it' }))

  const storeId = await make('/stores', shopNamed('Pop-up'))
  await make('/ads', aiAd({ storeId }))
  await page.goto(`/stores/${storeId}/manage`)
  await askToDelete()
  // A small first letter is enough to be turned down, so the comparison heeds case.
  await page.getByLabel('Enter “Pop-up” to confirm').fill('pop-up')
  await page.keyboard.press('Enter')
  await expect(page.getByText('The name doesn’t match.')).toBeVisible()
  await page.getByLabel('Enter “Pop-up” to confirm').fill('Pop-up')
  await page.keyboard.press('Enter')
  // The ad is found only after the right name has been sent, unlike the devices, which were
  // reported straight away.
  await expect(blocked).toContainText('Ads: 1 (including the recycle bin) · Products: 0')

  await page.goto(`/stores/${await make('/stores', shopNamed('Empty'))}/manage`)
  await askToDelete()
  await page.getByLabel('Enter “Empty” to confirm').fill('Empty')
  const loseAnswer = async (route: Route) => {
    // The request reaches the service and the store is really deleted. Only then is the answer
    // dropped, so the app sees a failed connection.
    await route.fetch()
    await route.abort()
  }
  // `times: 1` loses one answer and lets later requests through, so the app can find out that the
  // store is gone. The pattern ends with the number: "/stores/12" matches, "/stores/12/manage"
  // does not.
  await page.route(/\/stores\/\d+$/, loseAnswer, { times: 1 })
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(/\/devices/)
  await expect(page.getByRole('status').getByText('Store deleted')).toBeAttached()
})

test('what was typed about a store is never lost unasked', async ({ page, shop }) => {
  await shop.signedIn('/devices')
  await page.getByRole('link', { name: 'Manage' }).click()
  await page.getByRole('button', { name: 'Edit store', exact: true }).click()
  // Opening the form scrolls the page. Polling waits for that movement to begin before anything is
  // typed.
  await expect.poll(() => page.evaluate(() => scrollY), 'the form is in sight').toBeGreaterThan(0)
  const name = page.getByLabel('Store name')
  await name.fill('Nathan Road, corner')

  await page.getByRole('button', { name: 'Devices & tasks' }).click()
  await tap(page.getByRole('button', { name: 'Keep editing' }))
  await page.goBack()
  await tap(page.getByRole('button', { name: 'Keep editing' }))
  // Both attempts to leave were declined, and the words must still be there.
  await expect(name).toHaveValue('Nathan Road, corner')

  await page.getByRole('button', { name: 'Back', exact: true }).click()
  await tap(page.getByRole('menuitem', { name: 'Save and return' }))
  await expect(page).toHaveURL(/\/devices/)
  await expect(page.getByRole('button', { name: /Nathan Road, corner/ })).toBeVisible()
})

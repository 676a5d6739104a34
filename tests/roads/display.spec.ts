/*
 * Tests the page of a single display: renaming it while readings go on in the background, and
 * unbinding it. Routes stand in for another person's edit and for an answer that gets lost, yet
 * the requests still reach the service. Unbinding goes through a check for active tasks, the typed
 * name and the deletion, in that order.
 */
import { expect, tap, test } from './shop'

test('a display is renamed while its page goes on reading, and unsaved input is asked about', async ({
  page,
  shop,
}) => {
  await page.clock.install()
  await shop.signedIn('/devices/23')
  const name = page.getByLabel('Device name')
  const location = page.getByLabel('Location')
  await name.fill('Till')

  // Somebody else says where it stands; the next reading brings it, and leaves the name alone.
  await page.route('**/api/v1/devices/23', async (route) => {
    // Only readings are altered. Saving the new name has to pass unchanged, or the list would not
    // show it.
    if (route.request().method() !== 'GET') return route.continue()
    const answer = await route.fetch()
    const { data, ...rest } = (await answer.json()) as { data: object }
    await route.fulfill({
      response: answer,
      json: { ...rest, data: { ...data, placement: 'Beside the door' } },
    })
  })
  await page.clock.runFor(16_000)
  await expect(location).toHaveValue('Beside the door')
  await expect(name).toHaveValue('Till')

  // With an unsaved name, going back opens a menu first instead of leaving at once.
  await page.getByRole('button', { name: 'Back to My devices' }).click()
  await page.getByRole('menuitem', { name: 'Save and return' }).click()
  await expect(page).toHaveURL('/devices?storeId=11')
  await expect(page.getByRole('heading', { name: 'Till' })).toBeVisible()
})

test('a display is let go once nothing plays on it, and its name is typed', async ({ page, shop }) => {
  await shop.signedIn('/devices/21')
  const sheet = page.getByRole('dialog')
  await page.getByRole('button', { name: 'Unbind device' }).click()
  await expect(sheet).toContainText('This device still has 2 active tasks.')
  await tap(sheet.getByRole('button', { name: 'View tasks' }))
  await expect(page.getByRole('button', { name: /Beef noodles, lunch/ })).toContainText('Playing')

  await page.goto('/devices/25')
  // Whoever has moved on to the tasks meanwhile is not asked on the way back.
  await shop.answer('/devices/25/unbind-check', 'hang')
  await page.getByRole('button', { name: 'Unbind device' }).click()
  await page.getByRole('link', { name: 'Playback tasks' }).click()
  // Listening starts before the answer is released, so that it cannot slip by. Awaiting it ensures
  // that the late answer has arrived before the sheet is expected to stay hidden.
  const checked = page.waitForResponse('**/unbind-check')
  await shop.answer('/devices/25/unbind-check', 'off')
  await checked
  await page.getByRole('button', { name: 'Edit info' }).click()
  await expect(page.getByLabel('Device name')).toBeEnabled()
  await expect(sheet).toBeHidden()

  await page.getByRole('button', { name: 'Unbind device' }).click()
  await expect(sheet.getByRole('textbox')).toBeFocused()
  // Differs from "Back wall" in one capital letter, which is enough to be refused.
  await sheet.getByRole('textbox').fill('back wall')
  await tap(sheet.getByRole('button', { name: 'Confirm unbind' }))
  await expect(sheet).toContainText('The name doesn’t match.')
  await sheet.getByRole('textbox').fill('Back wall')
  // The service lets it go, and its answer is lost on the way.
  await page.route('**/api/v1/devices/25', async (route) => {
    if (route.request().method() !== 'DELETE') return route.continue()
    // The fetch carries out the deletion, and the abort makes the page see a network failure. The
    // page must still find out that the display is gone and report it once, without an error.
    await route.fetch()
    await route.abort()
  })
  await sheet.getByRole('button', { name: 'Confirm unbind' }).click()
  await expect(page).toHaveURL('/stores/12/manage?tab=devices')
  await expect(page.getByRole('status').filter({ hasText: 'Device unbound' })).toHaveCount(1)
})

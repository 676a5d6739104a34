import { expect, test } from './shop'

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

  await page.getByRole('button', { name: 'Back to My devices' }).click()
  await page.getByRole('menuitem', { name: 'Save and return' }).click()
  await expect(page).toHaveURL('/devices?storeId=11')
  await expect(page.getByRole('heading', { name: 'Till' })).toBeVisible()
})

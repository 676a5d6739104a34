/*
 * Selects many displays, visits the schedule of one and returns, and expects the choice and the
 * scroll position to have been kept.
 */
import { expect, test } from './shop'

const mall = { username: 'harbour.mall', password: 'sovella-demo-3' }

test('a look at one display’s tasks keeps the choice among fifty, and the place in the list', async ({
  page,
  shop,
  request,
}) => {
  await shop.signedIn('/devices/schedule', mall)
  const dark = page.getByRole('button', { name: /No tasks$/ })
  await dark.click()
  await page.getByLabel('Select all listed').check()
  // The number comes from the filter itself, so the test does not depend on how many displays lack
  // tasks.
  const chosen = Number(await dark.locator('strong').innerText())
  await expect(page.getByText(`${chosen} selected`)).toBeVisible()

  await page.getByRole('button', { name: /All$/ }).click()
  const schedule = page.getByRole('button', { name: 'View the schedule of “Level 3, screen 25”' })
  await schedule.scrollIntoViewIfNeeded()
  const place = await page.evaluate(() => scrollY)
  await schedule.click()
  await expect(page).toHaveURL(/\/devices\/525\?view=tasks$/)
  // One display changes store meanwhile, so the selection must shrink by 1: 20 chosen would become
  // 19.
  await request.post('/service/displays', { data: { id: 505, storeId: 14 } })

  await page.goBack()
  await expect(page.getByText('Some selected devices changed store')).toBeVisible()
  await expect(page.getByText(`${chosen - 1} selected`)).toBeVisible()
  // Polled, since the scroll position may return only after the list is drawn.
  await expect.poll(() => page.evaluate(() => scrollY)).toBe(place)
})

/*
 * Tests the list of displays: what its cards say, troubleshooting, the address as a store of
 * filters, outages, the first store of a newcomer, and long lists. Addresses are checked along
 * with the content, because store, search and filter live in them. Outages are staged with
 * shop.answer, and time is moved by Playwright's clock where the page has to read again by itself.
 * Larger and empty merchants come from other accounts passed to shop.signedIn.
 */
import { expect, speak, test } from './shop'

test('a merchant sees what plays, what comes next and which display needs help', async ({ page, shop }) => {
  await shop.signedIn('/devices')
  // Finds a card by the heading inside it, so that the texts checked are known to belong to that
  // display.
  const card = (name: string) =>
    page.getByRole('article').filter({ has: page.getByRole('heading', { name }) })
  await expect(card('Window left')).toContainText('Beef noodles, lunch')
  await expect(card('Window left').getByRole('button', { name: /^Next plan .* Tea time set/ })).toBeVisible()

  await card('Counter').getByRole('button', { name: 'Troubleshoot' }).click()
  const help = page.getByRole('dialog', { name: 'Troubleshoot Counter connection' })
  await expect(help).toContainText('Device offline · last heartbeat 2 hr ago')
  await help.getByRole('button', { name: 'Manage device' }).click()
  await expect(page).toHaveURL('/devices/23')
  await expect(help).toBeHidden()
})

test('troubleshooting stays open when the display comes back, though it leaves the offline ones', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/devices?filter=offline')
  // The real answer is fetched and passed on with only the status changed. The display thereby
  // leaves the offline filter and its list becomes empty, while the dialog opened from its card
  // has to stay.
  await page.route('**/api/v1/devices/23', async (route) => {
    const answer = await route.fetch()
    const { data, ...rest } = (await answer.json()) as { data: object }
    await route.fulfill({ response: answer, json: { ...rest, data: { ...data, status: 'online' } } })
  })
  await page.getByRole('button', { name: 'Troubleshoot' }).click()
  await expect(page.getByText('No matching devices')).toBeVisible()
  await expect(page.getByRole('dialog')).toContainText('Device online')
})

test('an address opens a store, a search and a filter, and asks for something once', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/devices?store=12&q=que&filter=online&add=1')
  // store=12 is turned into storeId=12, and add=1 opens the binding page.
  await expect(page).toHaveURL('/devices/bind?storeId=12')
  await page.goBack()
  // add is gone from the address on the way back; if it were still there, the binding page would
  // open again.
  await expect(page).toHaveURL('/devices?storeId=12&q=que&filter=online')
  await expect(page.getByRole('article')).toHaveCount(1)
  await expect(page.getByRole('heading', { name: 'Queue' })).toBeVisible()

  await page.getByRole('button', { name: /Switch store/ }).click()
  await page.getByRole('option', { name: /Nathan Road/ }).click()
  await expect(page.getByRole('article')).toHaveCount(3)
  // Choosing another store drops the search and the filter too, which is why its three displays
  // appear.
  await expect(page).toHaveURL('/devices?storeId=11')
})

test('a store that does not exist is said to be gone until another is chosen', async ({ page, shop }) => {
  await shop.signedIn('/devices?storeId=99')
  await page.getByRole('button', { name: 'Choose store' }).click()
  // Merely opening the chooser must not replace the unknown store 99.
  await expect(page).toHaveURL('/devices?storeId=99')
  await page.getByRole('option', { name: /Tseung Kwan O/ }).click()
  await expect(page.getByRole('heading', { name: 'Back wall' })).toBeVisible()
  await expect(page).toHaveURL('/devices?storeId=12')
})

test('while the service is away the last state stays, marked, and recovers by itself', async ({
  page,
  shop,
}) => {
  // The clock has to be installed before the page loads, so that the page's timers run on it.
  await page.clock.install()
  await shop.signedIn('/devices')
  const playing = page.getByRole('article').getByText('Playing', { exact: true })
  await expect(playing).toHaveCount(2)

  await shop.answer('/**', 'fail')
  // Sixteen seconds are enough for the page's next reading, which now fails.
  await page.clock.runFor(16_000)
  await expect(page.getByText('Status is unavailable.')).toBeVisible()
  await expect(page.getByRole('article')).toHaveCount(3)
  await expect(page.getByText('Beef noodles, lunch')).toHaveCount(2)
  // Cards and plan names stay, but nothing is called "Playing" any more: without a fresh reading
  // that would be a claim about the present.
  await expect(playing).toHaveCount(0)

  await shop.answer('/**', 'off')
  // No click and no reload: the next reading alone has to bring the normal state back.
  await page.clock.runFor(16_000)
  await expect(playing).toHaveCount(2)
  await expect(page.getByText('Status is unavailable.')).toBeHidden()
})

test('a newcomer adds a store and goes on to the first display', async ({ page, shop }) => {
  await shop.signedIn('/devices', { username: 'new.owner', password: 'sovella-demo-2' })
  await page.getByRole('button', { name: 'Bind device' }).click()
  const form = page.getByRole('dialog')
  await form.getByLabel('Store name').fill('Corner shop')
  await form.getByText('Choose an industry').click()
  await page.getByRole('option', { name: 'Retail' }).click()
  // Only POST fails. The form is then sent a second time without being filled again, so its input
  // must survive the failure.
  await shop.answer('/stores', 'fail', 'POST')
  await form.getByRole('button', { name: 'Create store' }).click()
  await expect(form.getByRole('alert')).toBeInViewport()
  await shop.answer('/stores', 'off')
  await form.getByRole('button', { name: 'Create store' }).click()
  await expect(page).toHaveURL(/\/devices\/bind\?storeId=\d+$/)
})

test('fifty displays fit any width in Arabic', async ({ page, shop }) => {
  await speak(page, 'ar')
  await page.setViewportSize({ width: 340, height: 844 })
  await shop.signedIn('/devices', { username: 'harbour.mall', password: 'sovella-demo-3' })
  const rows = page.getByRole('main').getByRole('listitem')
  await expect(rows).toHaveCount(50)
  // Equal to the viewport's width, so nothing sticks out sideways.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(340)
  await rows.last().scrollIntoViewIfNeeded()
  await expect(rows.last().getByRole('button')).toHaveCount(4)
})

test('the way back leads to the place in the list that one came from', async ({ page, shop }) => {
  await shop.signedIn('/devices', { username: 'harbour.mall', password: 'sovella-demo-3' })
  const rows = page.getByRole('main').getByRole('listitem')
  const display = rows.nth(30)
  await expect(display).toBeAttached()
  // Row by row, as a hand does it: only what was seen has its own height.
  for (let row = 0; row <= 30; row += 2) await rows.nth(row).scrollIntoViewIfNeeded()
  const tasks = display.getByRole('button', { name: /^Tasks/ })
  await tasks.scrollIntoViewIfNeeded()
  // Rounded, so that fractions of a pixel do not count as a different place.
  const top = () => display.evaluate((card) => Math.round(card.getBoundingClientRect().top))
  const before = await top()
  await tasks.click()
  await expect(page).toHaveURL(/view=tasks$/)
  await page.goBack()
  // Polled, since the list must load and scroll before the row is back at its old height on the
  // screen.
  await expect.poll(top).toBe(before)
})

/*
 * Covers the gallery of works and the player for a playlist: picking works for a display,
 * returning to the gallery from a work, leaving it without a connection, and playing items in
 * turn. The gallery keeps its search, tab and filter in the address, and a picked work stays
 * picked when the list changes. Locators are looked up anew at each use, and the picking loops
 * rely on that.
 */
import { expect, test } from './shop'

test('a merchant picks works for a display in order, and no more than a task holds', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/create?pick=1&storeId=11&deviceId=21')
  // The text keeps out other buttons that can be pressed in, since only works carry their kind in
  // front of a dot.
  const works = page.locator('button[aria-pressed]', { hasText: /Image ·|Video ·/ })
  const search = page.getByRole('searchbox', { name: 'Search ads' })
  await search.fill('tea')
  await expect(works).toHaveCount(3)
  await expect(page).toHaveURL(/wq=tea/)
  await page.getByRole('button', { name: 'Iced lemon tea, not selected' }).click()

  await search.fill('')
  // Waits for the full list to return, so that the loop below finds enough works to pick.
  await expect(works).not.toHaveCount(3)
  await expect(page.getByRole('button', { name: 'Iced lemon tea, selected as item 1' })).toBeVisible()
  // One work is picked already, so this adds eleven: 1 + 11 = 12. Each press takes the work out of
  // the unpicked ones, and `first()` moves on to the next.
  for (let count = 1; count < 12; count++)
    await works.and(page.locator('[aria-pressed=false]')).first().click()
  // The thirteenth press has to be refused: a message comes and the count stays at 12.
  await works.and(page.locator('[aria-pressed=false]')).first().click()
  await expect(page.getByRole('status').filter({ hasText: 'Select up to 12 works' })).toBeAttached()
  await expect(page.getByText('12 selected')).toBeVisible()

  const tray = page.getByRole('list', { name: 'Selected ad items' })
  // Removing from the end leaves the first two picks in their order, which the address below
  // expects as 103 and 121.
  while ((await tray.getByRole('listitem').count()) > 2) await tray.getByRole('button').last().click()
  // The page soon gives itself another address.
  const arrival = page.waitForURL('/devices/21/new-task?adIds=103,121&intent=auto', { waitUntil: 'commit' })
  await page.getByRole('button', { name: 'Confirm selection' }).click()
  await arrival
})

test('coming back from a work finds the gallery where it was left', async ({ page, shop }) => {
  await shop.signedIn('/create?storeId=11')
  await page.getByRole('button', { name: 'Existing works' }).click()
  await page.getByRole('button', { name: 'Videos', exact: true }).click()
  const film = page.getByRole('button', { name: 'Edit work: Welcome, portrait' })
  await film.scrollIntoViewIfNeeded()
  await film.click()
  await expect(page).toHaveURL('/ad/144/info?storeId=11')
  await page.goBack()
  // The tab and the film filter were only pressed, not opened by address, so they must have been
  // written into it for the way back.
  await expect(page).toHaveURL('/create?storeId=11&tab=works&wf=video')
  await expect(film).toBeInViewport()
})

test('who cannot leave the gallery for want of a connection can do so later', async ({ page, shop }) => {
  await shop.signedIn('/create')
  // The gallery has to be loaded before the assets are cut off, or it would fail itself instead of
  // the way out of it.
  await expect(page.getByRole('button', { name: /Create with AI/ })).toBeVisible()
  await page.route('/assets/**', (route) => route.abort())
  const close = page.getByRole('button', { name: 'Close' })
  await close.click()
  await expect(page.getByRole('status').filter({ hasText: /network/i })).toBeAttached()
  await page.unroute('/assets/**')
  // The same button has to work without a reload, so the failed load must not stand in the way of
  // a new try.
  await close.click()
  await expect(page).toHaveURL('/')
})

test('a playlist plays its pictures and films in turn, and rests while nobody looks', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/kit')
  await page.locator('#PlaylistPlayer').getByRole('button').first().click()
  const player = page.getByRole('dialog')
  // The items change at their own pace, so each number gets up to 15 seconds to appear.
  const isOn = (count: string) =>
    expect(player.getByText(count, { exact: true })).toBeVisible({ timeout: 15_000 })
  await isOn('1 / 5')
  await isOn('2 / 5')
  await expect(player.getByRole('button', { name: 'Turn sound on' })).toBeVisible()

  const slider = player.getByRole('slider')
  await expect(slider).toBeEnabled()
  await slider.focus()
  // The slider spans the whole playlist, not a single item: its start is item 1, and 30 falls into
  // item 5.
  await page.keyboard.press('Home')
  await isOn('1 / 5')
  await slider.fill('30')
  await isOn('5 / 5')
  // From the last item, "Next ad" goes round to the first.
  await player.getByRole('button', { name: 'Next ad' }).tap()
  await isOn('1 / 5')

  await page.evaluate(() => {
    // `hidden` is read-only, so a property of the document's own is laid over it. The event has to
    // follow, because changing the value alone tells no listener.
    Object.defineProperty(document, 'hidden', { value: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await expect(player.getByText('Paused')).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(player).toBeHidden()
})

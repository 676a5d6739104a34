/*
 * Tests what surrounds the pages: where a visitor is sent, the tab bar and its history, titles,
 * language, the splash, and what appears when a script does not arrive. Routes, init scripts and
 * stored values are put in place before the navigation that should meet them. The tests that leave
 * out the `shop` fixture are the ones that want the splash.
 */
import { expect, speak, test } from './shop'

test('a first visitor meets the guide, a known one the sign-in page, with the page asked for', async ({
  page,
  shop: _,
}) => {
  // Asking for `shop` without using it still runs its setup, which marks the splash as shown and
  // the terms as accepted.
  await page.goto('/devices/7?x=1')
  await expect(page).toHaveURL('/welcome?redirect=/devices/7?x=1')
  // This list of names is all that turns the first visitor into a known one.
  await page.evaluate(() => localStorage.setItem('login-recent-accounts', '["mei.noodles"]'))
  await page.goto('/devices/7?x=1')
  await expect(page).toHaveURL('/login?redirect=/devices/7?x=1')
})

test('Arabic mirrors the tab bar', async ({ page, shop }) => {
  // The locale is written by an init script, so it has to be registered before `signedIn` opens
  // the page.
  await speak(page, 'ar')
  await shop.signedIn('/templates')
  await expect(page.locator('html')).toHaveAttribute('dir', 'rtl')
  const tabs = page.getByRole('navigation').getByRole('link')
  const places = await tabs.evaluateAll((links) => links.map((link) => link.getBoundingClientRect().x))
  // Mirrored tabs run from right to left, so x falls in document order: [240, 160, 80, 0] passes,
  // [0, 80, 160, 240] fails. The copy matters because `sort` works in place, and the list would
  // otherwise be compared with itself.
  expect(places).toEqual([...places].sort((a, b) => b - a))
})

test('moving between tabs adds no steps to the way back', async ({ page, shop }) => {
  await shop.signedIn('/')
  const steps = () => page.evaluate(() => history.length)
  // A pushed entry would make `history.length` grow, while a replaced one leaves it as it was.
  const before = await steps()
  const tabs = page.getByRole('navigation', { name: 'Main navigation' })
  for (const tab of ['Templates', 'Devices', 'My account'])
    await tabs.getByRole('link', { name: tab }).click()
  // Waits for the last tab to have opened, so that the count is not taken too early.
  await expect(page).toHaveURL('/profile')
  expect(await steps()).toBe(before)
})

test("a page's name stands in the browser's tab, and a screen reader hears it", async ({ page, shop }) => {
  await shop.signedIn('/settings')
  await expect(page).toHaveTitle('Settings · Sovella')
  await page.getByRole('link', { name: 'General' }).click()
  await expect(page).toHaveTitle('General · Sovella')
  await expect(page.getByRole('status').getByText('General')).toBeAttached()
})

test('a change of language brings the texts of the pages that were left, too', async ({ page, shop }) => {
  await shop.signedIn('/devices')
  await expect(page.getByRole('heading', { name: 'My devices' })).toBeVisible()
  // In Arabic, "Devices" stands where "Templates" was: so quick a tap there would be a second one.
  await page.getByRole('link', { name: 'My account' }).click()
  // The new value lies on `navigator` itself and hides the inherited one. The browser does not
  // announce such a change, so the event is sent by hand.
  await page.evaluate(() => {
    Object.defineProperty(navigator, 'language', { value: 'ar' })
    dispatchEvent(new Event('languagechange'))
  })
  await page.getByRole('link', { name: 'الأجهزة', exact: true }).click()
  await expect(page.getByRole('heading', { name: 'أجهزتي' })).toBeVisible()
  // Looks for keys that stand where a text should be: "devices.pageTitle" would be caught by its
  // dot and inner capital, while "devices.title" would pass unnoticed.
  await expect(page.locator('body')).not.toContainText(/\b[a-z]+\.[a-z]+[A-Z]/)
})

test('a page that cannot be fetched says so, and the first one offers to reload', async ({ page, shop }) => {
  await page.route(/TemplatesPage.*\.js/, (route) => route.abort())
  await shop.signedIn('/templates')
  const reload = page.getByRole('button', { name: 'Reload' })
  await expect(reload).toBeVisible()
  // Lifted before the click, as the reload would otherwise lose the same script again.
  await page.unroute(/TemplatesPage.*\.js/)
  await reload.click()
  await expect(page.getByRole('link', { name: 'Templates' })).toHaveAttribute('aria-current', 'page')
})

test('texts that never arrive are offered to be loaded again', async ({ page, shop: _ }) => {
  // Installed before the page opens, so that the page's timers follow the test's clock.
  await page.clock.install()
  // An empty handler never answers, so the script neither arrives nor fails. That also keeps the
  // load event away, which is why the navigation below waits for "commit" alone.
  await page.route(/assets\/start-.*\.js/, () => {})
  await page.goto('/login', { waitUntil: 'commit' })
  // The page may not have set its timer when the clock first jumps. Repeating the jump of 30
  // seconds reaches it whenever it is set.
  await expect(async () => {
    await page.clock.fastForward(30_000)
    await expect(page.getByRole('button', { name: 'Reload' })).toBeVisible({ timeout: 500 })
  }).toPass()
})

test('the splash covers the app once a launch', async ({ page }) => {
  await page.goto('/login')
  await expect(page.getByRole('status', { name: 'Sovella is starting' })).toBeVisible()
  await expect(page.locator('#app')).toHaveAttribute('inert')
  await expect(page.locator('#app')).not.toHaveAttribute('inert', { timeout: 5000 })
  // A reload keeps sessionStorage, where the mark for a splash already shown lives, so it counts
  // as the same launch.
  await page.reload()
  // Waits until the app has drawn something. On a page still empty, the count of zero below would
  // prove nothing.
  await expect(page.locator('#app > *').first()).toBeAttached()
  await expect(page.getByRole('status', { name: 'Sovella is starting' })).toHaveCount(0)
})

test('the start picture makes way for a failed start and for the window of a social sign-in', async ({
  page,
}) => {
  const picture = page.locator('#start-picture')
  const isStart = /assets\/start-.*\.js/
  await page.route(isStart, (route) => route.abort())
  await page.goto('/login')
  await expect(page.getByRole('button', { name: 'Reload' })).toBeVisible()
  await expect(picture).toHaveCount(0)

  await page.unroute(isStart)
  await page.evaluate(() => localStorage.setItem('social_login_oauth_pending', '{}'))
  await page.goto('/login', { waitUntil: 'commit' })
  await expect(page.locator('#app')).toBeAttached()
  // Read once, without retrying: the picture must be absent as soon as `#app` exists, not merely
  // removed a moment later.
  expect(await picture.count()).toBe(0)
})

/*
 * Checks the ways through the app: signing in and out, the browser's history, slow page scripts
 * and the terms on a small screen. Several tests hold back a script with a promise, act while it
 * is missing and then let it through. Others build up a known history first, so that a step back
 * or forward has one definite place to lead to.
 */
import { type Page } from '@playwright/test'
import { expect, tap, test } from './shop'

const MEI = { username: 'mei.noodles', password: 'sovella-demo-1' }
const NEWCOMER = { username: 'new.owner', password: 'sovella-demo-2' }

async function signInByHand(page: Page, { username, password }: typeof MEI) {
  // The sign-in page may open with the form or with a button that leads to it. isVisible does not
  // wait, so one of the two has to be there before it is asked.
  const usePassword = page.getByRole('button', { name: 'Sign in with username and password' })
  const name = page.getByLabel('Email or username')
  await usePassword.or(name).first().waitFor()
  if (await usePassword.isVisible()) await usePassword.click()
  await name.fill(username)
  await page.getByLabel('Password', { exact: true }).fill(password)
  await page.getByRole('button', { name: 'Log in' }).click()
}

test('the next merchant starts at home, and finds nothing of the one before', async ({
  page,
  request,
  shop,
}) => {
  await shop.signedIn('/devices')
  // Leaves a filter in the address, which must not be there for the next merchant.
  await page.getByRole('button', { name: /^Offline/ }).click()
  await expect(page).toHaveURL(/filter=offline/)
  // The same account signs in outside the page, which ends the session held by the page.
  await request.post('/api/v1/auth/login', { data: MEI })
  // The sign-in page takes its time, and the merchant taps on.
  let arrive = () => {}
  // A promise runs its function at once, so arrive already holds the real release before the route
  // is set.
  const arrived = new Promise<void>((done) => (arrive = done))
  await page.route(/LoginPage.*\.js/, async (route) => {
    await arrived
    await route.continue()
  })
  // Plays the return to the tab, on which the app looks at its session again. The missing token
  // shows that it has noticed the end.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await page.waitForFunction(() => !localStorage.getItem('access_token'))
  await page.getByRole('link', { name: 'Templates' }).click()
  arrive()
  await expect(page.getByText('signed in on another device')).toBeVisible()
  // The tap made during the wait is remembered as the place to return to.
  await expect(page).toHaveURL(/redirect=\/templates/)

  await signInByHand(page, NEWCOMER)
  // Another merchant begins at home although the address asked for the templates.
  await expect(page).toHaveURL('/')
  await page.getByRole('button', { name: 'Close subscription promotion' }).click()
  await page.getByRole('navigation', { name: 'Main navigation' }).getByText('Devices').click()
  await expect(page.getByRole('button', { name: 'Bind device' })).toBeVisible()
  // The plain address shows that the "offline" filter of the merchant before is gone.
  await expect(page).toHaveURL('/devices')
})

test('a typed store is not lost to a step in the history, nor to a double tap', async ({ page, shop }) => {
  await shop.signedIn('/devices')
  await page.getByRole('button', { name: 'Add device' }).click()
  // Opening this page and going back leaves an entry ahead in the history, which goForward needs
  // below.
  await page.getByLabel('Device ID').waitFor()
  await page.goBack()
  await page.getByRole('button', { name: /Switch store/ }).click()
  // The second tap must neither open another form nor close the first.
  await page.getByRole('button', { name: 'Add store' }).dblclick()
  const form = page.getByRole('dialog', { name: 'Add store' })
  await form.getByLabel('Store name').fill('Corner shop')
  await page.goForward()
  await page.getByRole('button', { name: 'Keep editing' }).click()
  await expect(form.getByLabel('Store name')).toHaveValue('Corner shop')
  await expect(page).toHaveURL(/\/devices\?/)

  // One step further back the app itself would be left.
  const question = page.waitForEvent('dialog')
  void page.goBack().catch(() => {})
  await (await question).dismiss()
  await expect(form.getByLabel('Store name')).toHaveValue('Corner shop')
})

test('after the guide and signing in, a step back leaves the app', async ({ page, shop: _ }) => {
  // Puts a page outside the app into the history first, so that a step back at the end has
  // somewhere to go.
  await page.goto('/service')
  await page.goto('/')
  await page.getByRole('button', { name: 'Next' }).click()
  // The double tap must not run past the "Device management" step, which is checked next.
  await page.getByRole('button', { name: 'Next' }).dblclick()
  await expect(page.getByRole('heading', { name: 'Device management' })).toBeVisible()
  await tap(page.getByRole('button', { name: 'Get started' }))
  await signInByHand(page, MEI)
  await expect(page).toHaveURL('/')
  await page.goBack()
  // Neither the guide nor the sign-in page is left in between: one step from home leads out of the
  // app.
  await expect(page).toHaveURL('/service')
})

test('a tapped tab is lit while its page is on the way', async ({ page, shop }) => {
  await shop.signedIn('/profile')
  let arrive = () => {}
  const arrived = new Promise<void>((done) => (arrive = done))
  await page.route(/DevicesPage.*\.js/, async (route) => {
    await arrived
    await route.continue()
  })
  const tab = page.getByRole('link', { name: 'Devices', exact: true })
  await tab.click()
  // Both signs are checked while the script is still held back, so they answer the tap and not the
  // arrival of the page.
  await expect(tab).toHaveAttribute('aria-current', 'page')
  await expect(page.locator('.top-progress')).toBeVisible()
  arrive()
  await expect(page).toHaveURL(/\/devices/)
  await expect(page.locator('.top-progress')).toBeHidden()
})

test.describe('with the largest letters on the smallest phone', () => {
  test.use({ termsAccepted: false, viewport: { width: 320, height: 568 } })

  test('the terms can be read and accepted', async ({ page, shop }) => {
    // Runs ahead of the page's own scripts on each load. The size is set once the document has
    // been parsed, and 200% doubles whatever is measured in rem.
    await page.addInitScript(() => {
      document.addEventListener('DOMContentLoaded', () => (document.documentElement.style.fontSize = '200%'))
    })
    await shop.signedIn('/')
    const terms = page.getByRole('dialog')
    const last = terms.getByText(/logged out/)
    await last.scrollIntoViewIfNeeded()
    // A ratio of 1 asks for the whole passage to be in view, so a line half hidden under the
    // buttons would fail.
    await expect(last).toBeInViewport({ ratio: 1 })
    await terms.getByRole('checkbox').check()
    await terms.getByRole('button', { name: 'Agree and continue' }).click()
    await expect(terms).toBeHidden()
  })
})

test('a long step back leads from one ad to the other', async ({ page, shop }) => {
  await shop.signedIn('/ad/101')
  await page.getByRole('button', { name: 'View versions' }).click()
  await page.getByRole('button', { name: 'View details' }).last().click()
  await expect(page.getByText('Version 1 of 3')).toBeVisible()
  // Jumps over two entries at once, from version 1 to version 3. The page has to show the ad of
  // the new address without passing the stop in between.
  await page.evaluate(() => history.go(-2))
  await expect(page.getByText('Version 3 of 3')).toBeVisible()
})

/*
 * Shows that the app can live without the browser's storage, whether writing fails or the storage
 * cannot be reached at all. The loop runs both tests once for either state: signing in and
 * renewing the session, and registering with the terms accepted. `fillStorage` and `blockStorage`
 * are carried into the page as init scripts, so they stand on their own and take effect before the
 * app starts.
 */
import { expect, lastCode, test } from './shop'

function fillStorage(): void {
  // Replacing the method on the prototype covers localStorage and sessionStorage alike. Reading
  // still works.
  Storage.prototype.setItem = () => {
    throw new DOMException('The quota has been exceeded.', 'QuotaExceededError')
  }
}

function blockStorage(): void {
  for (const name of ['localStorage', 'sessionStorage']) {
    // The getter throws as soon as the name is read, so even a test such as `if
    // (window.localStorage)` fails unless it is guarded.
    Object.defineProperty(window, name, {
      get() {
        throw new DOMException('The operation is insecure.', 'SecurityError')
      },
    })
  }
}

// `as const` keeps the pairs as tuples, so `spoil` is known to be a function and not a string or a
// function.
for (const [state, spoil] of [
  ['full', fillStorage],
  ['blocked', blockStorage],
] as const) {
  test(`where storage is ${state}, a merchant signs in and goes on after an hour`, async ({ page, shop }) => {
    await page.clock.install()
    await page.addInitScript(spoil)
    await page.goto('/login?view=password&redirect=/devices')
    await page.getByLabel('Email or username').fill('mei.noodles')
    await page.getByLabel('Password', { exact: true }).fill('sovella-demo-1')
    await page.getByRole('button', { name: 'Log in' }).click()
    await expect(page.getByText('Window left', { exact: true })).toBeVisible()

    // There are two clocks. The service moves on by an hour, while the browser jumps 15 seconds to
    // set off the timers that bring on the renewal.
    await shop.forward(3600)
    const renewal = page.waitForResponse('**/auth/refresh')
    await page.clock.fastForward(15_000)
    await renewal
    await expect(page.getByText('Window left', { exact: true })).toBeVisible()
  })

  test(`where storage is ${state}, a new owner registers and accepts the terms`, async ({
    page,
    request,
  }) => {
    await page.addInitScript(spoil)
    // Without the `shop` fixture nobody has accepted the terms beforehand, which is why their
    // dialog appears at the end.
    await page.goto('/login?mode=register')
    await page.getByLabel('Username').fill('kam.lee')
    await page.getByLabel('Password', { exact: true }).fill('noodles-77')
    await page.getByLabel('Confirm password', { exact: true }).fill('noodles-77')
    await page.getByLabel('Recovery email').fill('kam@bakery.example')
    await page.getByRole('checkbox').check()
    await page.getByRole('button', { name: 'Sign up' }).click()
    await page.getByLabel('6-digit code').waitFor()
    // `lastCode` asks once and does not wait. The field for the code, awaited above, is the sign
    // that the code has been sent.
    await page.getByLabel('6-digit code').fill(await lastCode(request))
    await page.getByRole('button', { name: 'Verify and sign up' }).click()
    await expect(page).toHaveURL((url) => url.pathname === '/')

    const terms = page.getByRole('dialog', { name: 'Terms of Service and Privacy Policy' })
    await terms.getByRole('checkbox').check()
    const report = page.waitForRequest('**/legal/consents')
    await terms.getByRole('button', { name: 'Agree and continue' }).click()
    await report
    await expect(terms).toBeHidden()
  })
}

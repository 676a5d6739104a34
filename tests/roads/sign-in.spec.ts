/*
 * Covers the ways into the app and back to the page first asked for: by keyboard, by password, by
 * social account, after a session has ended, offline, with large letters and on an old browser.
 * `signIn` fills in the password form and leaves it to its caller to check where that leads.
 * `known` makes the visitor a returning one, so that the sign-in page opens instead of the guide.
 * Sessions that should exist beforehand come from `shop.signedIn`, which writes its tokens once
 * per tab, so a later sign-in or removal survives a reload.
 */
import type { Page } from '@playwright/test'
import { expect, speak, tap, test } from './shop'

/**
 * Handed to `addInitScript`, it runs in the browser before the app's own code and must be
 * registered before `goto`.
 */
const known = () => localStorage.setItem('login-recent-accounts', '["mei.noodles"]')

/**
 * Starts from the list of ways to sign in, since its first step is the button that opens the
 * password form.
 */
const signIn = async (page: Page, username: string, password: string) => {
  await page.getByRole('button', { name: 'Sign in with username and password' }).click()
  await page.getByLabel('Email or username').fill(username)
  await page.getByLabel('Password', { exact: true }).fill(password)
  await page.getByRole('button', { name: 'Log in' }).click()
}

test('the keyboard alone leads to the page first asked for', async ({ page, shop: _ }) => {
  await page.addInitScript(known)
  await page.goto('/devices/bind?storeId=1')
  const press = async (name: string) => {
    // Moves the focus on until the named button has it. The limit of 20 keeps a button that is out
    // of reach from turning this into an endless loop.
    for (let turns = 0; turns < 20; turns++) {
      await page.keyboard.press('Tab')
      if (
        await page
          .getByRole('button', { name, exact: true })
          .evaluate((button) => button === document.activeElement)
      )
        break
    }
    await page.keyboard.press('Enter')
  }
  // The focus is known to start at the heading, so the tabbing begins from a settled page.
  await expect(page.getByRole('heading', { name: 'Welcome back' })).toBeFocused()
  await press('Sign in with username and password')
  await expect(page.getByRole('heading', { name: 'Welcome back' })).toBeFocused()

  // The chosen name already stands in its field; its button goes straight on to the password.
  await press('mei.noodles')
  await expect(page.getByLabel('Password', { exact: true })).toBeFocused()
  await page.keyboard.type('wrong-password-1')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('alert')).toBeVisible()
  await expect(page.getByLabel('Password', { exact: true })).toBeFocused()
  // `type` adds to what stands in the field unless that is selected. The wrong password must
  // therefore have been cleared or selected, or "wrong-password-1sovella-demo-1" would be sent.
  await page.keyboard.type('sovella-demo-1')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL('/devices/bind?storeId=1')
})

test('a merchant who signs in elsewhere is told here why the session ended, and comes back to the same page', async ({
  page,
  request,
  shop,
}) => {
  await shop.signedIn('/devices')
  await expect(page.getByText('Window left', { exact: true })).toBeVisible()
  const account = { username: 'mei.noodles', password: 'sovella-demo-1' }
  // A second session for the same account, opened without the page. The `request` fixture sends
  // the same `x-world` header, so it meets the same shop.
  await request.post('/api/v1/auth/login', { data: account })
  await page.reload()
  await expect(page.getByText('signed in on another device')).toBeVisible()

  await signIn(page, account.username, account.password)
  // The path itself must hold "/devices". In "/login?redirect=/devices" it comes after the
  // question mark, where `[^?]*` cannot reach.
  await expect(page).toHaveURL(/^[^?]*\/devices/)
  await expect(page.getByText('Window left', { exact: true })).toBeVisible()
})

test('the way back finds no page twice after a new sign-in, and leaves the sign-in page', async ({
  page,
  shop,
}) => {
  // Gives the history an entry that lies before the app, for the last step back to land on.
  await page.goto('/favicon.svg')
  await shop.signedIn('/settings')
  await page.getByRole('link', { name: /^General/ }).click()
  await expect(page).toHaveURL('/settings/general')
  // Refuses the profile a single time, so the check below fails while the new sign-in gets its
  // normal answer.
  await shop.answer('/auth/profile', { code: 401, message: '', data: {}, status: 401 }, 'GET', 1)
  // Browsers send this event to other documents, not to the one that wrote. Sending it by hand
  // imitates another tab changing the token, upon which the app is expected to ask for the profile
  // again.
  await page.evaluate(() => dispatchEvent(new StorageEvent('storage', { key: 'access_token' })))
  await signIn(page, 'mei.noodles', 'sovella-demo-1')
  await expect(page).toHaveURL('/settings/general')
  // One step back must reach the settings. Had the sign-in page or a second copy of "General"
  // stayed in the history, it would show here.
  await page.goBack()
  await expect(page).toHaveURL('/settings')

  await page.getByRole('button', { name: 'Log out' }).click()
  await tap(page.getByRole('dialog').getByRole('button', { name: 'Log out' }))
  await expect(page).toHaveURL('/login')
  // After logging out, the pages of the session must no longer lie behind the sign-in page.
  await page.goBack()
  await expect(page).toHaveURL('/favicon.svg')
})

test('a page that was taken from one merchant opens for no other, also after a reload', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/devices/21')
  await expect(page.getByRole('heading', { name: 'Window left' })).toBeVisible()
  // The refresh token and the stored user stay behind. The init script does not put the access
  // token back, because its mark in sessionStorage outlives the reload.
  await page.evaluate(() => localStorage.removeItem('access_token'))
  await page.reload()
  await expect(page).toHaveURL('/login?redirect=/devices/21')
  await signIn(page, 'harbour.mall', 'sovella-demo-3')
  // The address still asked for device 21, but that page was left by another merchant, so this one
  // starts at home.
  await expect(page).toHaveURL('/')
})

test('a social account signs in, and one whose address is taken leads to the password', async ({
  page,
  shop: _,
}) => {
  await page.addInitScript(known)
  await page.goto('/login?redirect=/templates')
  await page.getByRole('button', { name: 'Continue with Google' }).click()
  // This address belongs to an account with a password, so the social sign-in must lead there,
  // with the username already filled in instead of the address.
  await page.getByLabel('Email (optional)').fill('mei.noodles@example.com')
  await page.getByRole('button', { name: 'Continue with mock credential' }).click()
  await page.getByRole('button', { name: 'Sign in with password instead' }).click()
  await expect(page.getByLabel('Email or username')).toHaveValue('mei.noodles')

  await page.getByRole('button', { name: 'Use Google, Apple, or Facebook' }).click()
  await page.getByRole('button', { name: 'Continue with Apple' }).click()
  await page.getByRole('button', { name: 'Continue with mock credential' }).click()
  await expect(page).toHaveURL('/templates')
  // Signing in with Apple must not add a name to the recent accounts, which are kept for the
  // password form.
  expect(await page.evaluate(() => localStorage.getItem('login-recent-accounts'))).toBe('["mei.noodles"]')
})

test("Google's window can be closed, and its answer signs in", async ({ page, context, shop: _ }) => {
  // With a client id configured, the button opens Google's window. In the test above it led to a
  // form for a mock credential.
  const config = { enabled: true, providers: { google: { enabled: true, webClientId: 'sovella' } } }
  await context.route('**/auth/oauth/config', (route) =>
    route.fulfill({ json: { code: 0, message: '', data: config } }),
  )
  // Answers for Google on the whole context, so that the popup is covered too and nothing leaves
  // the machine.
  await context.route('https://accounts.google.com/**', (route) => route.fulfill({ body: 'Who are you?' }))
  const askGoogle = async () => {
    // The wait begins before the click, as the popup could open before a later wait was listening.
    const popup = page.waitForEvent('popup')
    await page.getByRole('button', { name: 'Continue with Google' }).click()
    return popup
  }
  await page.goto('/login?redirect=/templates')
  await (await askGoogle()).close()
  // Closing the window is a change of mind and not an error: the button works again and no alert
  // appears.
  await expect(page.getByRole('button', { name: 'Continue with Google' })).toBeEnabled()
  await expect(page.getByRole('alert')).toHaveCount(0)
  await page.reload()

  const popup = await askGoogle()
  // A popup can open blank and move on afterwards, so its address is read only once it has reached
  // Google.
  await popup.waitForURL(/accounts\.google\.com/)
  const nonce = new URL(popup.url()).searchParams.get('nonce')
  const part = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url')
  // Has the shape of a JWT, header.payload.signature, with the first two parts as base64url JSON.
  // The name "Mei" in the payload is what comes back below as `displayName`.
  const idToken = `${part({ alg: 'none' })}.${part({ sub: '1', name: 'Mei' })}.signature`
  const proof = page.waitForRequest('**/auth/oauth/login')
  // Both run together because the popup closes by itself after reading the answer from the
  // fragment. A wait begun after the assignment could miss that.
  await Promise.all([
    popup.waitForEvent('close'),
    popup.evaluate(
      (answer) => location.assign(answer),
      `${new URL(page.url()).origin}/login#access_token=a&id_token=${idToken}`,
    ),
  ])
  // The nonce must be the very one that the app gave to Google, so that the token can be matched
  // to this attempt.
  expect((await proof).postDataJSON()).toEqual({
    provider: 'google',
    platform: 'web',
    idToken,
    nonce,
    displayName: 'Mei',
  })
})

test('where the connection is gone, the form stays and says so', async ({ page, context, shop: _ }) => {
  await page.goto('/login?view=password')
  await page.getByLabel('Email or username').fill('mei.noodles')
  // The page has loaded by now, so it is the step to the other form that meets the missing
  // connection.
  await context.setOffline(true)
  await page.getByRole('button', { name: 'Create account' }).click()
  await expect(page.getByRole('status').filter({ hasText: 'Network error' })).toBeVisible()
  await expect(page.getByLabel('Email or username')).toHaveValue('mei.noodles')
  await context.setOffline(false)
  await page.getByRole('button', { name: 'Create account' }).click()
  await expect(page.getByRole('heading', { name: 'Create your account' })).toBeVisible()
})

for (const locale of ['zh-HK', 'en-US', 'ar']) {
  test(`the largest letters fit the smallest phone in ${locale}`, async ({ page, shop: _ }) => {
    await speak(page, locale)
    await page.addInitScript(known)
    await page.setViewportSize({ width: 340, height: 640 })
    for (const place of ['view=password', 'mode=register', 'mode=forgot']) {
      await page.goto(`/login?reason=elsewhere&${place}`)
      // Added after each `goto`, since a new document does not keep it. Sizes given in rem grow
      // with the root: against the usual 16px, 26px makes them 1.625 times as large.
      await page.addStyleTag({ content: 'html { font-size: 26px }' })
      await expect(page.locator('h2')).toBeVisible()
      // `scrollWidth` is never less than the width of the window. 340 means that nothing sticks
      // out, while 352 would mean 12 pixels too many.
      expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(340)
    }
  })
}

test('the oldest phone that can install the app signs in, and its icons stand beside what is typed', async ({
  page,
  shop: _,
}) => {
  await page.addInitScript(known)
  // Takes newer built-ins away before the app's code runs, so the app must bring its own or do
  // without them.
  await page.addInitScript(() => {
    const missing: [object, string[]][] = [
      [Object, ['hasOwn', 'groupBy']],
      [String.prototype, ['at']],
      [Array.prototype, ['at', 'findLast', 'findLastIndex', 'toReversed', 'toSorted', 'toSpliced', 'with']],
      [AbortSignal.prototype, ['throwIfAborted']],
    ]
    // `Reflect.deleteProperty` also accepts a name that the browser never had, so the list need
    // not match the browser in use.
    for (const [target, names] of missing) for (const name of names) Reflect.deleteProperty(target, name)
  })
  await page.goto('/login')
  await page.getByRole('button', { name: 'Sign in with username and password' }).click()
  await page.getByRole('button', { name: 'mei.noodles', exact: true }).click()
  const password = page.getByLabel('Password', { exact: true })
  await password.fill('sovella-demo-1')
  // The computed padding is a text such as "48px", which `parseFloat` turns into 48. The inline
  // end is the right side here, and would be the left in Arabic.
  const room = await password.evaluate((field) => parseFloat(getComputedStyle(field).paddingInlineEnd))
  expect(room).toBeGreaterThan(44)
  await password.press('Enter')
  await page.getByRole('link', { name: 'Devices', exact: true }).first().click()
  await expect(page.getByText('Window left', { exact: true })).toBeVisible()
  await page.getByRole('link', { name: 'My account', exact: true }).click()
  await expect(page.getByText('@mei.noodles')).toBeVisible()
})

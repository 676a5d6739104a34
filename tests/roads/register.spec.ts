/*
 * Registers, verifies and recovers accounts through the page, with codes read by lastCode once
 * they have been requested. The first test uses the keyboard alone, so its steps rely on where the
 * last one left the focus. The others cover a return from a mail app, a lost answer, an unknown
 * address and an offline page.
 */
import type { Page, Route } from '@playwright/test'
import { expect, lastCode, speak, test } from './shop'

/** Goes on with the keyboard alone until the named control has the focus. */
async function tabTo(page: Page, name: string): Promise<void> {
  // The name may belong to a labelled field or to a button, but must fit one element, since
  // waitFor is strict.
  const control = page.getByLabel(name, { exact: true }).or(page.getByRole('button', { name, exact: true }))
  await control.waitFor()
  // Focus is checked before each Tab, so a control that has it costs no press, and one 24 presses
  // away is still found.
  for (let presses = 0; presses < 25; presses++) {
    if (await control.evaluateAll((found) => found.includes(document.activeElement as HTMLElement))) return
    await page.keyboard.press('Tab')
  }
  throw new Error(`"${name}" cannot be reached with the keyboard`)
}

async function typeInto(page: Page, name: string, text: string): Promise<void> {
  await tabTo(page, name)
  await page.keyboard.type(text)
}

test('a new owner registers by keyboard, gets the code wrong five times and lands where they wanted to go', async ({
  page,
  request,
  shop,
}) => {
  // Installed before the page loads, so that its timers run on the clock that is moved later.
  await page.clock.install()
  await page.goto('/devices')
  await tabTo(page, 'Skip')
  await page.keyboard.press('Enter')
  await tabTo(page, 'Sign in with username and password')
  await page.keyboard.press('Enter')
  await tabTo(page, 'Create account')
  await page.keyboard.press('Enter')

  await typeInto(page, 'Username', 'kam.lee')
  await page.keyboard.press('Enter')
  // Enter with no password moves the focus to that field, so the next text is typed without tabTo.
  await expect(page.getByLabel('Password', { exact: true })).toBeFocused()
  await expect(page.getByText('Enter your password.')).toBeVisible()
  await page.keyboard.type('noodles-77')
  await typeInto(page, 'Confirm password', 'noodles-77')
  await typeInto(page, 'Recovery email (required)', 'kam@bakery.example')
  await tabTo(page, 'I have read and agree to the Terms of Service and Privacy Policy')
  await page.keyboard.press('Space')
  await page.keyboard.press('Enter')

  await expect(page.getByRole('heading', { name: 'Verify recovery email' })).toBeFocused()
  await expect(page.getByText('k***@bakery.example')).toBeVisible()
  const right = await lastCode(request)
  // The wrong code must differ from the right one even if that happens to be all zeros.
  const wrong = right === '000000' ? '111111' : '000000'
  await tabTo(page, '6-digit code')
  // Five tries in all: four count down from 4 to 1, and the fifth below pauses verification. The
  // focus check matters, as the next code is typed wherever the focus is.
  for (const left of [4, 3, 2, 1]) {
    await page.keyboard.type(wrong)
    await page.keyboard.press('Enter')
    await expect(page.getByRole('alert')).toContainText(`Attempts remaining: ${left}`)
    await expect(page.getByLabel('6-digit code')).toBeFocused()
  }
  await page.keyboard.type(wrong)
  await page.keyboard.press('Enter')
  await expect(page.getByRole('heading', { name: 'Verification paused' })).toBeFocused()
  await expect(page.getByRole('button', { name: /^Get a new code in \d+s$/ })).toBeDisabled()

  await shop.forward(61)
  // Fires the page's timers for 61 seconds without a real wait, so its countdown ends.
  await page.clock.runFor(61_000)
  await tabTo(page, 'Resend verification email')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('heading', { name: 'Verify recovery email' })).toBeFocused()
  await typeInto(page, '6-digit code', await lastCode(request))
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(/\/devices$/)
})

test('whoever fetches the code from the mail app finds the step as it was, also when the answer gets lost', async ({
  page,
  request,
}) => {
  await page.goto('/login?mode=register')
  await page.getByLabel('Username').fill('kam.lee')
  await page.getByLabel('Password', { exact: true }).fill('noodles-77')
  await page.getByLabel('Confirm password', { exact: true }).fill('noodles-77')
  await page.getByLabel('Recovery email').fill('kam@bakery.example')
  await page.getByRole('checkbox').check()
  await page.getByRole('button', { name: 'Sign up' }).click()

  const field = page.getByLabel('6-digit code')
  await field.waitFor()
  const code = await lastCode(request)
  await field.fill(code.slice(0, 3))
  await page.evaluate(() => {
    // An own property hides the browser's value, and configurable lets the delete below bring it
    // back. The two events thus report leaving and returning.
    Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
    Reflect.deleteProperty(document, 'visibilityState')
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await expect(field).toHaveValue(code.slice(0, 3))

  // Pagehide must empty the field, while a mere change of visibility must not.
  await page.evaluate(() => window.dispatchEvent(new PageTransitionEvent('pagehide')))
  await expect(field).toHaveValue('')
  // Arabic-Indic digits start at 0x660, so 7 becomes 0x667. The field has to turn them into plain
  // digits and drop the space.
  const inArabicDigits = code.replace(/\d/g, (digit) => String.fromCharCode(0x660 + Number(digit)))
  await field.fill(`${inArabicDigits.slice(0, 3)} ${inArabicDigits.slice(3)}`)
  await expect(field).toHaveValue(code)

  // The request reaches the service before its answer is withheld, so the second submit repeats a
  // verification that was already sent. With times set to 1, that repeat passes untouched.
  const loseAnswer = async (route: Route) => {
    await route.fetch()
    await route.abort()
  }
  await page.route('**/auth/register/verify', loseAnswer, { times: 1 })
  const submit = page.getByRole('button', { name: 'Verify and sign up' })
  await submit.click()
  await expect(page.getByRole('alert')).toBeVisible()
  await submit.click()
  await expect(page).toHaveURL((url) => url.pathname === '/')
})

test('a forgotten password is replaced for an address with an account, and an unknown one learns nothing', async ({
  page,
  request,
}) => {
  await page.goto('/login?mode=forgot')
  await page.getByRole('button', { name: /^Recover by email/ }).click()
  await expect(page).toHaveURL(/step=identify/)
  await page.getByLabel('Linked email address').fill('nobody@example.com')
  await page.getByRole('button', { name: 'Send code' }).click()
  await expect(page.getByRole('heading', { name: 'Check your email' })).toBeVisible()
  // The page goes on to the code step as if a code had been sent; lastCode returns this text when
  // there is none.
  expect(await lastCode(request)).toBe('no code was sent')

  await page.goto('/login?mode=forgot&step=identify')
  await page.getByLabel('Linked email address').fill('mei.noodles@example.com')
  await page.getByRole('button', { name: 'Send code' }).click()
  await page.getByLabel('6-digit code').waitFor()
  await page.getByLabel('6-digit code').fill(await lastCode(request))
  await page.getByRole('button', { name: 'Verify and continue' }).click()
  await page.getByLabel('New password', { exact: true }).fill('new-noodles-1')
  await page.getByLabel('Confirm new password', { exact: true }).fill('new-noodles-1')
  await page.getByRole('button', { name: 'Confirm reset' }).click()
  await expect(page.getByRole('heading', { name: 'Password set' })).toBeFocused()

  // A login outside the page proves that the new password was stored.
  const answer = await request.post('/api/v1/auth/login', {
    data: { username: 'mei.noodles', password: 'new-noodles-1' },
  })
  expect(await answer.json()).toMatchObject({ code: 0 })
})

test('without the service the recovery says so and keeps the address', async ({ page, context }) => {
  await speak(page, 'ar')
  await page.goto('/login?mode=forgot&step=identify')
  // The page is in Arabic, so the field and the button are found by type, not by an English name.
  const email = page.locator('input[type=email]')
  await email.fill('mei.noodles@example.com')
  await context.setOffline(true)
  await page.locator('form button[type=submit]').click()
  await expect(page.getByRole('alert')).toBeVisible()
  await expect(email).toHaveValue('mei.noodles@example.com')
})

/*
 * Checks the dialogs that stand between a merchant and the app: the terms on a new phone, a
 * refusal for lack of credits, and a refusal for missing AI consent. The service's behaviour is
 * set with shop.answer, which makes a path refuse, fail or hang until "off" restores it. What
 * counts is where the merchant ends up and whether the access token is still in the browser's
 * storage. The phone parameter in the address selects Android or iOS behaviour.
 */
import { type Page } from '@playwright/test'
import { expect, test } from './shop'

const terms = (page: Page) => page.getByRole('dialog', { name: 'Terms of Service and Privacy Policy' })

/**
 * The refusal travels in the body, as code 403 under status 200. data.reason decides which dialog
 * opens: "quota_exceeded" brings the one about credits, "ai_consent_required" the one about AI
 * features.
 */
const refusal = (data: object) => ({ code: 403, message: 'Not allowed', data, status: 200 })

test.describe('on a new phone', () => {
  // Applies to this group alone; the tests below it keep the fixture's own setting.
  test.use({ termsAccepted: false })

  test('a merchant accepts the terms once, and the service hears of it', async ({ page, shop }) => {
    await shop.signedIn('/devices')
    await expect(page.getByRole('article').first()).toBeVisible()
    // The card is awaited first, since a hidden dialog proves nothing while the page is still
    // empty.
    await expect(terms(page)).toBeHidden()

    await page.getByRole('link', { name: 'Home' }).click()
    await expect(terms(page)).toBeVisible()
    // Escape must not get round the question: the dialog's button is looked for right after it.
    await page.keyboard.press('Escape')
    const accept = terms(page).getByRole('button', { name: 'Agree and continue' })
    await expect(accept).toBeDisabled()

    await terms(page).getByRole('checkbox').check()
    // Waiting starts before the click, or the request could be over before anybody listens. The
    // promise is awaited further down, once the dialog has closed.
    const report = page.waitForRequest('**/legal/consents')
    await accept.click()
    await expect(terms(page)).toBeHidden()
    expect((await report).postDataJSON()).toMatchObject({ version: 'HK-1.2', platform: 'web' })
    await page.reload()
    await expect(page.getByRole('link', { name: 'Home' })).toBeVisible()
    await expect(terms(page)).toBeHidden()
  })

  test('who disagrees in a browser is signed out, even when the service does not answer', async ({
    page,
    shop,
  }) => {
    await shop.signedIn('/')
    // The logout request gets no answer, yet the token has to go and the login page has to appear.
    await shop.answer('/auth/logout', 'hang')
    await terms(page).getByRole('button', { name: 'Disagree and exit' }).click()
    await expect(page).toHaveURL('/login')
    expect(await page.evaluate(() => localStorage.getItem('access_token'))).toBeNull()
  })

  test('who disagrees without a signal is told so, and stays signed in', async ({ page, shop, context }) => {
    await shop.signedIn('/')
    await expect(terms(page)).toBeVisible()
    await context.setOffline(true)
    await terms(page).getByRole('button', { name: 'Disagree and exit' }).click()
    await expect(terms(page).getByRole('alert')).toContainText('Unable to exit right now')
    // Being offline differs from a silent service: here the exit is refused with a message, and
    // the token stays.
    expect(await page.evaluate(() => localStorage.getItem('access_token'))).not.toBeNull()
  })

  test('who disagrees on Android leaves the app, and the back button does not help', async ({
    page,
    shop,
  }) => {
    await shop.signedIn('/?phone=android')
    await expect(terms(page)).toBeVisible()
    // The expression is passed as a string because phone exists as a global in the page, not in
    // the test. Neither the dialog nor the app may give way to the back button.
    await page.evaluate('phone.back()')
    await expect(terms(page)).toBeVisible()
    expect(await page.evaluate('phone.exited')).toBe(false)
    await terms(page).getByRole('button', { name: 'Disagree and exit' }).click()
    // Polled, as the exit may come a little after the click.
    await expect.poll(() => page.evaluate('phone.exited')).toBe(true)
  })
})

test('a plan refusal says why and leads to support, except where nothing may be sold', async ({
  page,
  shop,
}) => {
  await shop.answer('/devices', refusal({ reason: 'quota_exceeded' }))
  await shop.signedIn('/devices')
  const refused = page.getByRole('dialog', { name: 'Not enough credits' })
  await refused.getByRole('button', { name: 'Contact support' }).click()
  await expect(page).toHaveURL('/settings/support')

  // On iOS the same refusal offers just "OK", which closes the dialog and leaves the merchant on
  // the devices page.
  await page.goto('/devices?phone=ios')
  await refused.getByRole('button', { name: 'OK' }).click()
  await expect(refused).toBeHidden()
  await expect(page).toHaveURL(/\/devices\?/)
})

test('a refusal for want of consent asks for it, and agreeing turns AI processing on', async ({
  page,
  shop,
}) => {
  await shop.answer('/devices', refusal({ reason: 'ai_consent_required', state: 'revoked' }))
  await shop.signedIn('/devices')
  const notice = page.getByRole('dialog', { name: 'Before you use AI features' })
  await expect(notice).toContainText('AI processing is off')
  // The devices path is restored first, so that the only failure left is the saving of the
  // consent. That failure must keep the notice open with an alert, and the same button then serves
  // as the retry.
  await shop.answer('/devices', 'off')
  await shop.answer('/legal/ai-consent', 'fail')
  await notice.getByRole('button', { name: 'Agree and continue' }).click()
  await expect(notice.getByRole('alert')).toContainText("We couldn't save your choice")
  await shop.answer('/legal/ai-consent', 'off')
  await notice.getByRole('button', { name: 'Agree and continue' }).click()
  await expect(notice).toBeHidden()
  await expect(page.getByText('AI processing is on. Please try again.').first()).toBeVisible()
})

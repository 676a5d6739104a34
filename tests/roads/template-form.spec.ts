/*
 * Drives the form that turns a template into an ad: products are picked, words are filled in, the
 * rights are confirmed, and the form is left and found again. The helpers build on each other in
 * the order `use`, `pick`, `confirmRights`, since the form must be open before anything is picked
 * and `confirmRights` presses the generate button itself. Tests that need a special answer from
 * the service set it before signing in, so that the first load already gets it.
 */
import type { Page } from '@playwright/test'
import { AI_CONSENT_VERSION } from '../../src/core/http/aiConsentVersion'
import { expect, test } from './shop'

const generate = (page: Page) => page.getByRole('button', { name: 'Generate with AI' })
const headline = (page: Page) => page.getByLabel('Headline')
/**
 * A name given as a string matches any part of a button's name; `exact` keeps out those that
 * merely contain the word.
 */
const back = (page: Page) => page.getByRole('button', { name: 'Back', exact: true })

/**
 * Returns once the headline field is visible, so callers can fill in the form straight away.
 */
async function use(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Use this AI template' }).click()
  await expect(headline(page)).toBeVisible()
}

/** Several picks are shown once more before they are taken. */
async function pick(page: Page, name: string, all = 1): Promise<void> {
  await page.getByRole('button', { name: '+ Add products' }).click()
  const catalogue = page.getByRole('dialog', { name: 'Add products' })
  await catalogue.getByRole('checkbox', { name }).check()
  // `all` counts the products chosen altogether, not those added by this call. A second product
  // for the same layout therefore needs 2, and the button must read "Confirm selection (2)".
  const confirm = page.getByRole('button', { name: `Confirm selection (${all})` })
  await confirm.click()
  // The second sheet has a confirm button of the same name, so it is looked up inside that sheet.
  // With a single product the first press has already taken the choice.
  if (all > 1)
    await page
      .getByRole('dialog', { name: /^Selected/ })
      .locator(confirm)
      .click()
  await expect(catalogue).toBeHidden()
}

/**
 * The statement comes up in answer to the generate button, so the form has to be complete enough
 * for that button to work before this is called.
 */
async function confirmRights(page: Page): Promise<void> {
  await generate(page).click()
  await page.getByRole('checkbox', { name: /I have read this statement/ }).check()
  await page.getByRole('button', { name: 'Confirm and start' }).click()
}

test('a filled layout is generated while the merchant is elsewhere, and goes onto a display', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/templates/layout--2')
  await use(page)
  await pick(page, '招牌牛肉麵')
  // One product is too few for this layout, so the form goes on asking; the next pick brings the
  // total to 2.
  await expect(page.getByText('Required: choose 2 products for the layout')).toBeVisible()
  await pick(page, '擔擔麵', 2)
  await headline(page).fill('Two bowls')
  await confirmRights(page)

  await page.getByRole('button', { name: 'Exit and check later' }).click()
  await expect(page).toHaveURL('/templates/layout--2')
  // The form is closed while this time passes, so the ad has to be finished without it to be found
  // among the works.
  await shop.forward(12)
  await page.goto('/create?tab=works')
  await page.getByRole('button', { name: /Two bowls/ }).click()
  await page.getByRole('button', { name: 'Publish to device' }).click()
  await page.getByRole('button', { name: 'Select device “Entrance”' }).click()
  await page.getByRole('button', { name: 'Next' }).click()
  await expect(page).toHaveURL(/\/devices\/22\/new-task/)
  // A notice may tell of it at the same time.
  await expect(page.getByRole('main').getByText('Two bowls')).toBeVisible()
})

test('an ad that a display’s task waits for comes back to it, and the way back leads on from there', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/devices/21?view=tasks')
  await page.getByRole('button', { name: 'New task' }).click()
  await page.getByRole('button', { name: '+ Choose ad media' }).click()
  await page.getByRole('button', { name: 'New ad' }).click()
  await page
    .getByRole('button', { name: /One good dish/ })
    .first()
    .click()
  await use(page)
  await pick(page, '招牌牛肉麵')
  await headline(page).fill('For the window')
  // The form was reached from the task of display 21, and that origin has to survive the
  // generation for "Return to task" to be offered.
  await confirmRights(page)
  await shop.forward(12)
  await page.getByRole('button', { name: 'Return to task' }).click()
  await expect(page).toHaveURL(/\/devices\/21\/new-task/)
  // The new ad arrives already selected as item 1, so the merchant has only to confirm.
  await expect(page.getByRole('button', { name: /^1 For the window, selected/ })).toBeVisible()
  await page.getByRole('button', { name: 'Confirm selection' }).click()
  // Going back from here must not lead into the finished ad form. It asks about the unsaved task,
  // and then lands on the task list where the test began.
  await page.goBack()
  await page.getByRole('button', { name: 'Discard task' }).click()
  await expect(page).toHaveURL(/\/devices\/21\?view=tasks/)
})

test('words outlive a reload, a step back with a sheet open and a change of mind', async ({ page, shop }) => {
  await shop.signedIn('/templates/image--neutral')
  await use(page)
  await headline(page).fill('First')
  await page.getByRole('button', { name: 'Change template' }).click()
  await expect(page.getByRole('radiogroup')).toBeVisible()
  // The open sheet counts as a step in the history: going back closes it and leaves the form
  // beneath with its words.
  await page.goBack()
  await expect(page.getByRole('radiogroup')).toBeHidden()
  await expect(headline(page)).toHaveValue('First')
  // Nothing is pressed to save these words, so the reload shows whether the form keeps them by
  // itself.
  await headline(page).fill('First words')
  await page.reload()
  await expect(headline(page)).toHaveValue('First words')

  const leave = page.getByRole('dialog', { name: 'Leave this creation?' })
  await back(page).click()
  // Closing the question means staying: the form can still be filled in on the next line.
  await leave.getByRole('button', { name: 'Close' }).click()
  await headline(page).fill('Second words')
  await back(page).click()
  await leave.getByRole('button', { name: 'Save and leave' }).click()
  await expect(page).toHaveURL('/templates/image--neutral')

  // Going forward opens the same form again, so its headline tells what was kept when it was left.
  await page.goForward()
  await expect(headline(page)).toHaveValue('Second words')
  // These words are given up on leaving. The form has to fall back to the last saved ones, "Second
  // words", and neither to "First words" nor to an empty field.
  await headline(page).fill('Third words')
  await back(page).click()
  await leave.getByRole('button', { name: 'Leave without saving' }).click()
  await expect(page).toHaveURL('/templates/image--neutral')
  await page.goForward()
  await expect(headline(page)).toHaveValue('Second words')
})

test('who starts again on another store’s unfinished form begins an ad of the store that is chosen now', async ({
  page,
  context,
  shop,
}) => {
  const form = '/create/template?key=image--neutral&phone=android'
  await shop.signedIn(form)
  await headline(page).fill('Two bowls')

  // Pages of one context share their local storage, so this one is signed in too and can switch
  // the store while the first form stays open.
  const next = await context.newPage()
  await next.goto('/?phone=android')
  await next.getByRole('button', { name: /Switch store/ }).click()
  await next.getByRole('option', { name: /Tseung Kwan O/ }).click()
  await next.goto(form)
  // Switching the store does not drop the unfinished form: its words are still here until "Start
  // again" is confirmed.
  await expect(headline(next)).toHaveValue('Two bowls')
  await next.getByRole('button', { name: 'Start again' }).last().click()
  await next.getByRole('button', { name: 'Discard' }).click()
  await expect(headline(next)).toHaveValue('')
  // The catalogue names the store whose products it offers, which shows the store that the fresh
  // form belongs to.
  await next.getByRole('button', { name: '+ Add products' }).click()
  await expect(next.getByRole('dialog').getByRole('button', { name: 'Store' })).toHaveText('Tseung Kwan O')
})

test('a template’s own character gives way to another one', async ({ page, shop }) => {
  await shop.signedIn('/create/template?key=image--festive')
  await page.getByRole('button', { name: 'More ›' }).click()
  const sheet = page.getByRole('dialog', { name: 'Choose characters' })
  await sheet.getByRole('button', { name: 'Lucky' }).click()
  await sheet.getByRole('button', { name: 'Bamboo' }).click()
  // After both presses the button must count one character, and the form must then show Bamboo as
  // the chosen one.
  await sheet.getByRole('button', { name: 'Done (1)' }).click()
  await expect(page.getByRole('radio', { name: 'Bamboo' })).toBeChecked()
})

test('who declines AI processing twice keeps the draft, and nothing has gone to the AI', async ({
  page,
  shop,
}) => {
  // Listening starts before the page is opened, so a request sent ahead of the question would be
  // caught as well.
  const toAI: string[] = []
  page.on('request', (request) => {
    // Counts addresses below `/api/` that contain `generate` or a whole path part `ai`. The
    // question of consent itself, `/legal/ai-consent`, does not match, because a hyphen follows
    // its `ai`.
    if (/\/api\/.*(generate|\/ai\/)/.test(request.url())) toAI.push(request.url())
  })
  // The current version without any decision, so that the app has to ask before it generates.
  const unasked = { version: AI_CONSENT_VERSION, state: 'none', decision: null }
  await shop.answer('/legal/ai-consent', { code: 0, message: '', data: unasked, status: 200 }, 'GET')
  await shop.signedIn('/templates/image--neutral')
  await use(page)
  await pick(page, '招牌牛肉麵')
  await headline(page).fill('New on the menu')
  await confirmRights(page)
  const decline = page.getByRole('button', { name: "Don't agree" })
  await decline.click()
  await expect(decline).toBeHidden()
  // The rights are not confirmed a second time: this press leads straight to the question about
  // AI.
  await generate(page).click()
  await decline.click()
  // After the second refusal the address carries an `adId`, so the draft is now kept as an ad and
  // can be left without a question.
  await expect(page).toHaveURL(/adId=/)
  await back(page).click()
  await expect(page).toHaveURL('/templates/image--neutral')
  expect(toAI).toEqual([])
})

test('who has no plan finds the way to the support from a refused ad', async ({ page, shop }) => {
  const none = { canUseImage: false, canUseVideo: false, status: 'none' }
  await shop.answer('/billing/summary', { code: 0, message: '', data: none, status: 200 }, 'GET')
  await shop.signedIn('/templates/image--neutral')
  await use(page)
  await pick(page, '招牌牛肉麵')
  await expect(page.getByRole('status').filter({ hasText: 'No plan yet' })).toBeVisible()
  await generate(page).click()
  await page.getByRole('button', { name: 'Contact support' }).click()
  // The picked product is not saved yet, so even the way to the support passes through the
  // question about leaving.
  await page.getByRole('button', { name: 'Leave without saving' }).click()
  await expect(page).toHaveURL('/settings/support')
})

test('an ad goes on with its template where another region no longer lists it', async ({ page, shop }) => {
  // Runs on each load before the page's own scripts, so the region is set by the time the app
  // reads it.
  await page.addInitScript(() => localStorage.setItem('template_region', 'mena'))
  await shop.signedIn('/templates/image--mena_cafe')
  await use(page)
  await pick(page, '招牌牛肉麵')
  // The first script stays in place and would overwrite a value written straight to the storage on
  // reload, so the new region has to come from a script too.
  await page.addInitScript(() => localStorage.setItem('template_region', 'hk'))
  await page.reload()
  await expect(page.getByRole('region', { name: 'Reference template' })).toContainText('Gulf café')
  // The template is still named and the form still works, although the region is now another one.
  await expect(generate(page)).toBeEnabled()
})

test('an ad that was deleted meanwhile leads to the recycle bin', async ({ page, shop }) => {
  await shop.signedIn('/create/template?adId=987654')
  await page.getByRole('button', { name: 'View recycle bin' }).click()
  await expect(page).toHaveURL('/ad/trash')
})

test('a menu of all products leads to the way to leave their photos out, and is ready then', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/templates/menu--chinese')
  await use(page)
  await page.getByRole('button', { name: '+ Add products' }).click()
  const catalogue = page.getByRole('dialog', { name: 'Add products' })
  await catalogue.getByRole('checkbox').first().check()
  // The number of products is not fixed here, so a pattern stands in for the exact count that
  // `pick` needs.
  const confirm = page.getByRole('button', { name: /^Confirm selection/ })
  await confirm.click()
  await page
    .getByRole('dialog', { name: /^Selected/ })
    .locator(confirm)
    .click()
  await expect(catalogue).toBeHidden()
  // The keyboard shows where the focus goes: a press that cannot generate yet moves it to the
  // button that solves the problem, so a second Enter is enough.
  await generate(page).press('Enter')
  await expect(page.getByRole('button', { name: 'Leave out product photos' })).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(generate(page)).toBeEnabled()
})

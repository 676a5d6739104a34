/*
 * Publishes ads to displays and checks that a retry after a lost answer makes no second task, even
 * once the app was closed. Tests that publish go on with Next and then pass through confirm, which
 * ends in the impact dialog. The last two check that a draft survives a reload and a detour, and
 * that the Arabic layout fits the width.
 */
import type { Page } from '@playwright/test'
import { expect, speak, tap, test } from './shop'

/**
 * Playwright ignores exact when the name is a regular expression, so such patterns anchor
 * themselves with ^.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })

/** From the preview of a new task to whatever follows its confirmation. */
async function confirm(page: Page, words: string): Promise<void> {
  // Right after it came up, a step or a sheet takes a tap for the second half of a double tap.
  await expect(button(page, 'Confirm')).toBeVisible()
  await tap(button(page, 'Confirm'))
  const impact = page.getByRole('dialog', { name: 'Change impact preview' })
  await expect(impact).toBeVisible()
  await tap(impact.getByRole('button', { name: words }))
}

test('an ad that takes the place of others plays on the display', async ({ page, shop }) => {
  await shop.signedIn('/create?storeId=11&deviceId=21&pick=1')
  await button(page, /^Pineapple bun/).click()
  await button(page, 'Confirm selection').click()
  // Force skips the check that nothing covers the target, which a radio lying under its own label
  // would not pass.
  await page.getByRole('radio', { name: /Add task/ }).check({ force: true })
  await page.getByLabel('Task name').fill('Fresh buns')
  await button(page, 'Next').click()
  await expect(page.getByRole('alert')).toContainText('Choose a playback option')
  // No option may be chosen in advance; the alert above has already shown that the step is ready.
  await expect(page.getByRole('radio', { name: /^(Timed|Queue|Replace)/, checked: true })).toHaveCount(0)

  await page.getByRole('radio', { name: /^Replace permanently/ }).check()
  await button(page, 'Next').click()
  await confirm(page, 'Confirm replacement')
  await expect(page).toHaveURL(/\/devices\/21\/changes\//)
  await page.goto('/devices')
  await expect(page.getByRole('article').filter({ hasText: 'Window left' })).toContainText('Fresh buns')
})

test('a submission that got lost is sent again by one tap, and makes one task', async ({ page, shop }) => {
  await shop.signedIn('/devices/25/new-task?adIds=122&name=lost')
  await button(page, 'Next').click()
  await confirm(page, 'Confirm publishing')
  await expect(page.getByRole('heading', { name: 'Submission result pending' })).toBeVisible()

  // Whoever comes back to the display is asked about it before anything else can be published.
  await page.goto('/devices/25/new-task')
  await button(page, 'Retry submission').click()
  await expect(page).toHaveURL(/\/devices\/25\/changes\//)
  await page.goto('/devices/25/new-task?intent=existing')
  // One entry of this name means that the retry did not add a second.
  await expect(page.getByRole('radio', { name: /^lost/ })).toHaveCount(1)
  await expect(button(page, 'Retry submission')).toBeHidden()
})

test('a publication without an answer is told of after the app was closed, until it is settled', async ({
  page,
  context,
  shop,
}) => {
  await shop.signedIn('/devices/25/new-task?adIds=122&name=Tea&phone=android')
  await button(page, 'Next').click()
  // Set after Next and before the confirmation, because the confirmation sends this POST.
  await shop.answer('/devices/*/tasks', 'fail', 'POST', 1)
  await confirm(page, 'Confirm publishing')
  await expect(page).toHaveURL(/\/changes\//)
  await page.close()

  // A new page in the same context shares cookies and local storage with the closed one, but not
  // its session storage.
  const next = await context.newPage()
  await next.goto('/?phone=android')
  const notice = next.getByRole('status').filter({ hasText: 'Tea · Back wall' })
  await notice.getByRole('button', { name: 'Check result' }).click()
  await button(next, 'Retry change').click()
  await expect(next).toHaveURL(/\/changes\/op-/)
  await next.goto('/devices/25?view=tasks')
  await expect(next.getByRole('button', { name: /Tea/ })).toHaveCount(1)
  await expect(button(next, 'Check result')).toBeHidden()
})

test('what was set for a task outlives a reload, and the way to make one more ad', async ({ page, shop }) => {
  await shop.signedIn('/devices/21/new-task?adIds=122,130')
  await page.getByLabel('Task name').fill('Dinner')
  await page.getByLabel('Seconds to show item 2').fill('25')
  // The ads are no longer listed in the address: only flow remains, and the reload must still
  // bring back the 25.
  await expect(page).toHaveURL(/new-task\?flow=[\w-]+$/)
  await page.reload()
  await expect(page.getByLabel('Seconds to show item 2')).toHaveValue('25')

  await button(page, 'Edit playback content').click()
  await button(page, 'New ad').click()
  await button(page, /^Create with AI/).click()
  // The flow goes along to the AI page, and the way back must find the same draft.
  await expect(page).toHaveURL(/\/create\/ai\?.*flow=/)
  await page.goBack()
  await expect(page.getByRole('dialog', { name: 'Create an ad' })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByLabel('Task name')).toHaveValue('Dinner')
  await expect(page.getByLabel('Seconds to show item 2')).toHaveValue('25')
})

test('in Arabic the tasks of a display do not push the page aside', async ({ page, shop }) => {
  await speak(page, 'ar')
  await shop.signedIn('/devices/21/new-task?adIds=122')
  await expect(page.getByRole('radio', { name: /Tea time set/ })).toBeAttached()
  // Measured once without retries, so the task list has to be there first; sideways overflow would
  // make this width exceed the viewport.
  const width = await page.evaluate(() => document.documentElement.scrollWidth)
  expect(width).toBe(page.viewportSize()?.width)
})

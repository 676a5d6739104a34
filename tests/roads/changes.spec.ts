import type { Page } from '@playwright/test'
import { expect, tap, test } from './shop'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const heading = (page: Page, name: string) => page.getByRole('heading', { name })

async function confirm(page: Page, sheet: string, words: string): Promise<void> {
  const impact = page.getByRole('dialog', { name: sheet })
  await expect(impact).toBeVisible()
  await tap(impact.getByRole('button', { name: words }))
}

/** From the settings to the preview, and on: a tap right after the step changed counts as a second half, too. */
async function preview(page: Page): Promise<void> {
  await button(page, 'Next').click()
  await heading(page, 'Device preview').waitFor()
  await tap(button(page, 'Confirm'))
}

/** Publishes the new task on screen, to a display with nothing in its way. */
async function publish(page: Page): Promise<void> {
  await preview(page)
  await confirm(page, 'Change impact preview', 'Confirm publishing')
}

test('a change is found by itself when its answer got lost', async ({ page, shop }) => {
  await shop.signedIn('/devices/25/new-task?adIds=122&name=timeout')
  await publish(page)
  await expect(heading(page, 'Saved, waiting for the device')).toBeVisible()
  await page.goto('/devices/25/new-task')
  await expect(page.getByRole('radio', { name: /^timeout/ })).toHaveCount(1)
})

test('a change that arrives late is no failure, and is not made twice', async ({ page, shop }) => {
  await shop.signedIn('/devices/25/new-task?adIds=122&name=Late')
  await shop.answer('/devices/*/tasks', 'late', 'POST', 1)
  await publish(page)
  await expect(heading(page, 'Submission result pending')).toBeVisible()
  await tap(button(page, 'Back to review'))
  await expect(page.getByLabel('Task name')).toHaveValue('Late')
  // Nothing else can be sent, and the page finds it by itself.
  await expect(heading(page, 'Saved, waiting for the device')).toBeVisible()
  await page.goto('/devices/25/new-task')
  await expect(page.getByRole('radio', { name: /^Late/ })).toHaveCount(1)
  await expect(button(page, 'Retry submission')).toBeHidden()
})

test('a change that was not saved is made once, however often it is sent', async ({ page, shop }) => {
  await page.clock.install()
  await shop.signedIn('/devices/25/new-task?adIds=122&name=lost')
  await publish(page)
  await expect(heading(page, 'Submission result pending')).toBeVisible()
  await page.clock.fastForward('01:05')
  await expect(heading(page, 'Change not saved')).toBeVisible()
  await page.reload()
  await shop.answer('/devices/*/tasks', 'fail', 'POST')
  await button(page, 'Retry change').click()
  await expect(page.getByText('The result still can’t be confirmed.').first()).toBeVisible()
  await shop.answer('/devices/*/tasks', 'off', 'POST')
  await button(page, 'Retry change').dblclick()
  await expect(heading(page, 'Saved, waiting for the device')).toBeVisible()
  await page.goto('/devices/25/new-task')
  await expect(page.getByRole('radio', { name: /^lost/ })).toHaveCount(1)
})

test('what a change replaced comes back', async ({ page, shop }) => {
  await shop.signedIn('/devices/21/new-task?adIds=122&name=Fresh%20buns')
  await page.getByRole('radio', { name: /Add task/ }).check({ force: true })
  await button(page, 'Next').click()
  await page.getByRole('radio', { name: /^Replace permanently/ }).check()
  await preview(page)
  await confirm(page, 'Change impact preview', 'Confirm replacement')
  await button(page, 'Preview restoring schedule').click()
  await confirm(page, 'Restore impact preview', 'Confirm restore')
  await expect(heading(page, 'Restored tasks')).toBeVisible()
  await page.goto('/devices')
  const display = page.getByRole('article').filter({ hasText: 'Window left' })
  await expect(display).toContainText('Beef noodles, lunch')
})

test('a submission whose answer got lost leads to the review that holds it', async ({
  page,
  request,
  shop,
}) => {
  await request.post('/service/switches', { data: { feature: 'reviewPublishing', value: true } })
  await shop.signedIn('/devices/25/new-task?adIds=122&name=timeout')
  await publish(page)
  await expect(heading(page, 'Review submission unconfirmed')).toBeVisible()
  await tap(button(page, 'Retry submission'))
  await expect(page).toHaveURL(/\/publish-reviews\//)
  await expect(heading(page, 'timeout')).toBeVisible()
})

test('an appeal lets a rejected change through', async ({ page, shop }) => {
  await shop.signedIn('/devices/25/new-task?adIds=122&name=reject')
  await publish(page)
  await expect(page).toHaveURL(/\/publish-reviews\//)
  await shop.forward(11)
  await page.reload()
  await button(page, /^Resolve failed publishing/).click()
  await page.getByRole('menuitem', { name: 'Appeal' }).click()
  await page.getByLabel('Appeal note').fill('The picture is our own.')
  await button(page, 'Submit appeal').click()
  await expect(page.getByText('Appeal in progress').first()).toBeVisible()
  await shop.forward(41)
  await page.reload()
  await button(page, 'View change details').click()
  await expect(heading(page, 'Saved, waiting for the device')).toBeVisible()
})

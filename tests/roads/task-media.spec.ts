/*
 * Changes what a device plays: adding an ad, replacing one, and putting a corrected version in its
 * predecessor's place. `pick` chooses the ad, the page's own button proposes the change, and
 * `confirm` agrees to it in the preview, after which the address leads to a change. The first test
 * keeps a second page open on the same task to see how it takes a change made elsewhere.
 */
import type { Page } from '@playwright/test'
import { expect, tap, test } from './shop'

/**
 * `exact` counts for strings and is ignored for patterns, which is why the patterns here begin
 * with `^`.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true })
const entries = (page: Page) => page.getByRole('button', { name: /^Replace item/ })

async function confirm(page: Page, words: string): Promise<void> {
  const impact = page.getByRole('dialog', { name: 'Change impact preview' })
  await expect(impact).toBeVisible()
  await tap(impact.getByRole('button', { name: words }))
}

async function pick(page: Page, work: RegExp): Promise<void> {
  await button(page, '+ Choose ad media').click()
  await tap(page.getByRole('dialog').getByRole('button', { name: work }))
  await button(page, 'Confirm selection').click()
}

test('a film that plays three times gives way to one ad, and the task as it was takes no more', async ({
  page,
  context,
  shop,
}) => {
  // Triples the time allowed, as two pages go through several changes.
  test.slow()
  const task = '/devices/21/tasks/41/media'
  await shop.signedIn(task)
  await pick(page, /^Noodles from the wok/)
  await page.getByLabel(/^Times to play/).fill('3')
  await button(page, 'Add ad').click()
  await confirm(page, 'Confirm adding')
  await expect(page).toHaveURL(/\/devices\/21\/changes\//)

  // A page of the same context shares localStorage and so the session. sessionStorage belongs to a
  // single tab, so the splash has to be marked as shown again.
  const other = await context.newPage()
  await other.addInitScript(() => sessionStorage.setItem('tarvo-splash-shown', '1'))
  await other.goto(task)
  await pick(other, /^Pineapple bun/)

  await page.goto(`${task}?replace=1`)
  // Three plays of the film and the one item that was there before make 4.
  await expect(entries(page)).toHaveCount(4)
  // Counted from zero, this is the second item, one of the film's three plays.
  await entries(page).nth(1).click()
  await pick(page, /^Pineapple bun/)
  await button(page, 'Replace ad').click()
  await confirm(page, 'Confirm replacement')
  await expect(page).toHaveURL(/\/devices\/21\/changes\//)

  await button(other, 'Add ad').click()
  // This page still holds the task with 4 items. Replacing the film took away three plays and
  // added one ad, 4 - 3 + 1 = 2, so the addition is refused until the task is loaded again.
  await expect(other.getByRole('alert')).toContainText('The task content changed: 4 → 2 items')
  await button(other, 'Reload task').click()
  await other.getByText('Replace ad').click()
  await expect(entries(other)).toHaveCount(2)
})

test('a corrected ad takes the place of its earlier version, on whatever way it comes', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/devices/23/new-task?adId=101&intent=existing')
  await expect(button(page, 'Play this version')).toBeVisible()

  await page.goto('/devices/23/tasks/44/media')
  await pick(page, /^Beef noodles, lunch/)
  await button(page, 'Play this version').click()
  // No item was picked here, so the button being enabled shows that the earlier version's place is
  // already chosen.
  await expect(button(page, 'Replace ad')).toBeEnabled()

  await page.goto('/ad/101?play=1')
  await button(page, /^Select device “Counter”/).click()
  await tap(page.getByRole('dialog').getByRole('button', { name: 'Play this version' }))
  await expect(page).toHaveURL(/\/devices\/23\/tasks\/44\/media/)
  await button(page, 'Replace ad').click()
  await confirm(page, 'Confirm replacement')
  await expect(page).toHaveURL(/\/devices\/23\/changes\//)

  await page.goto('/devices/23/new-task?adId=101')
  // Waits for the page to be drawn, because `toBeHidden` also passes while nothing is there yet.
  // The task now holds the corrected ad, so the offer must be gone.
  await expect(button(page, 'Next')).toBeVisible()
  await expect(button(page, 'Play this version')).toBeHidden()
})

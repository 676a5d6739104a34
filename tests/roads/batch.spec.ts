/*
 * Publishes one task to several displays at once and checks that each gets it once or not at all.
 * The roads share the way to the review step and, where the result matters, count the tasks on
 * single displays afterwards. In between they disturb the batch: a display changes store, answers
 * fail or get lost, the merchant leaves halfway, or the phone is in another time zone.
 */
import type { Page } from '@playwright/test'
import { expect, tap, test } from './shop'

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })

/** From the displays of the shop to the review of one task for those named. */
async function review(page: Page, task: string, displays: readonly string[]): Promise<void> {
  for (const name of displays) await page.getByLabel(`Select device “${name}”`).press('Space')
  await button(page, 'Add ads').click()
  await page.getByLabel('Task name').fill(task)
  await button(page, '+ Choose ad media').click()
  await button(page, /^Pineapple bun/).click()
  await button(page, 'Confirm selection').click()
  await tap(button(page, 'Next'))
  // Callers go on only when the review stands, so they can look for its choices at once.
  await expect(page.getByRole('heading', { name: 'Review what you’re publishing' })).toBeFocused()
}

/** How many tasks of this name a display has. */
async function count(page: Page, task: string, displayId: number): Promise<number> {
  // Leaves the page the test was on, so it belongs at the end of a road.
  await page.goto(`/devices/${displayId}/new-task?intent=existing`)
  // `count()` does not wait: without this, a page still loading would give 0.
  await expect(page.getByRole('radio', { name: /Add task/ })).toBeAttached()
  // Compares the beginning only, since the label of a radio may go on after the name.
  return page.getByRole('radio', { name: new RegExp(`^${task}`) }).count()
}

/** A colleague takes the display down and binds it in the other store. */
async function moveBackWall(page: Page): Promise<void> {
  // Requests made beside the page do not carry what it keeps in local storage, so the token is
  // handed over by hand. The page must be signed in by then.
  const token = await page.evaluate(() => localStorage.getItem('access_token'))
  const headers = { Authorization: `Bearer ${token}` }
  // Unbound first, because the same display is bound anew below, with its code and another store.
  await page.request.delete('/api/v1/devices/25', { headers })
  const data = {
    uniqueCode: 'SV-2H6N4E',
    name: 'Back wall',
    placement: '',
    storeId: 11,
    orientation: 'landscape',
  }
  await page.request.post('/api/v1/devices/bind', { headers, data })
}

test('one task goes to all displays or to none', async ({ page, shop }) => {
  await shop.signedIn('/devices/schedule')
  await review(page, 'Fresh buns', ['Entrance', 'Counter', 'Back wall'])

  // The button leads to what is still to be decided.
  const publish = button(page, 'Publish to all 3 devices')
  // Marked as disabled but still open to a tap, which is how it can lead to the open choices.
  await expect(publish).toHaveAttribute('aria-disabled', 'true')
  for (const name of ['Entrance', 'Counter']) {
    // Playwright counts `aria-disabled` as disabled and would wait for it to end; `force` taps all
    // the same.
    await tap(publish, { force: true })
    const display = page.getByRole('article').filter({ has: button(page, new RegExp(`^${name}`)) })
    await display.getByRole('radio', { name: /^Replace/ }).check()
  }
  await expect(page.getByText('it receives the task when it’s back online')).toBeVisible()

  // Only now, after the review has loaded, so that the page still believes the display is in this
  // store and the refusal comes from the service.
  await moveBackWall(page)
  await tap(publish)
  await expect(page.getByRole('heading', { name: 'This batch wasn’t submitted' })).toBeFocused()
  expect(await page.getByRole('status').filter({ hasText: 'moved to another store' }).innerText()).toContain(
    'Back wall',
  )
  // Three displays less the one that moved. Nothing was submitted before, so both of them still
  // need the task.
  await tap(button(page, 'Retry 2 devices'))
  await expect(page.getByRole('heading', { name: 'Submitted to 2 devices' })).toBeVisible()

  // The reload has to ask for the result anew and cannot get it. The page must say so and not
  // report a failed batch, as the later check finds the same two displays.
  await shop.answer('/**', 'fail')
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Can’t check the result right now' })).toBeVisible()
  await shop.answer('/**', 'off')
  await button(page, 'Check result').click()
  await expect(page.getByRole('heading', { name: 'Submitted to 2 devices' })).toBeVisible()
  await button(page, 'Done').click()
  await expect(page).toHaveURL(/\/devices\/schedule$/)
  // One for a display that stayed, so the refused first attempt left nothing behind, and none for
  // the one that moved.
  expect([await count(page, 'Fresh buns', 23), await count(page, 'Fresh buns', 25)]).toEqual([1, 0])
})

test('who left a batch at its last step begins at the settings, and sees what it will end', async ({
  page,
  shop,
}) => {
  const replace = page.getByRole('radio', { name: /^Replace/ })
  await shop.signedIn('/devices/schedule')
  await review(page, 'Fresh buns', ['Counter'])
  await tap(replace)

  // Loads the page afresh, so whatever comes back must have been stored and not just held in
  // memory.
  await page.goto('/devices/schedule')
  await page.getByLabel('Select device “Counter”').press('Space')
  await button(page, 'Add ads').click()
  await expect(page.getByLabel('Task name')).toHaveValue('Fresh buns')
  // Goes straight on without choosing media, so the draft has kept the ad as well as the name.
  await tap(button(page, 'Next'))
  await expect(replace).toBeChecked()
  await page.reload()
  await expect(replace).toBeChecked()

  // A tap, and be it a double one, shows what an old choice ends, and only the next one publishes.
  await button(page, 'Publish to 1 device').dblclick()
  await expect(page.getByText('Interrupts a running task')).toBeInViewport()
  await tap(button(page, 'Publish to 1 device'))
  await expect(page.getByText('Submitted to 1 device')).toBeVisible()
})

// In the first two rows the name of the task is what brings about the trouble, while the last has
// an ordinary name and spoils the answer through `shop.answer`.
for (const [task, breaks] of [
  ['timeout', false],
  ['lost', false],
  ['Late buns', true],
] as const) {
  test(`a batch whose answer is lost makes one task for each display: ${task}`, async ({ page, shop }) => {
    await shop.signedIn('/devices/schedule')
    await review(page, task, ['Queue', 'Back wall'])
    const conflict = page.getByRole('radio', { name: /^Replace/ })
    // The choice is there only when a display has something running, and a check without waiting
    // is enough because the review has already loaded.
    if (await conflict.count()) await tap(conflict)
    // Limited to one POST, so that the later check of the result gets a proper answer.
    if (breaks) await shop.answer('/task-batches', 'late', 'POST', 1)
    await tap(button(page, 'Publish to all 2 devices'))
    await button(page, 'Check result').click()
    // Here the check alone does not settle it. Sending the same content again must still not make
    // a second task.
    if (task === 'lost') await button(page, 'Resubmit the same content').click()
    await expect(page.getByRole('heading', { name: 'Submitted to 2 devices' })).toBeVisible({
      timeout: 15_000,
    })
    // Two would mean that a repeated request was taken for a new batch, none that it was lost.
    expect([await count(page, task, 24), await count(page, task, 25)]).toEqual([1, 1])
  })
}

test.describe('on a phone in another time zone', () => {
  // Applies to the browser of this group only; the zone is then expected by name at the review.
  test.use({ timezoneId: 'Europe/London' })

  test('a task can still become an insert at the review, whose times name their zone', async ({
    page,
    shop,
  }) => {
    await shop.signedIn('/devices/schedule')
    await review(page, 'Fresh buns', ['Counter'])
    await expect(page.getByText('Europe/London')).toBeVisible()
    await tap(button(page, 'End at a set time'))
    // The button leads from the review back to the settings, right to the field that is missing.
    await expect(page.getByLabel('Choose the end date and time')).toBeFocused()
    await tap(button(page, 'Next'))
    await expect(page.getByRole('heading', { name: 'Review what you’re publishing' })).toBeFocused()
    // Offered once the task has an end, which is why the road goes back for one first.
    await tap(page.getByRole('radio', { name: /^Timed insert/ }))
    await button(page, 'Publish to 1 device').click()
    await expect(page.getByRole('heading', { name: 'Submitted to 1 device' })).toBeVisible()
  })
})

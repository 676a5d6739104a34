/*
 * Starts both roads at the same ad and follows its links to displays and tasks. The first opens a
 * task and returns, withdraws a schedule and picks a further display. The second makes an earlier
 * version the current one and goes from there to the task that should play it. Addresses are
 * checked along the way, because they show which display and task a button chose.
 */
import { expect, tap, test } from './shop'

test('a merchant sees where an ad plays, takes back what has not begun, and sends it to one more display', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/ad/101')
  const tasks = page.getByRole('button', { name: /^View details for/ })
  await expect(page.getByText('On 1 screen · 1 screen still uses an earlier version')).toBeVisible()
  await expect(tasks).toHaveCount(3)

  await tasks.first().click()
  await expect(page).toHaveURL(/\/devices\/21\/tasks\/41$/)
  await page.goBack()
  // Coming back must also restore the scroll position; being on the page is not enough.
  await expect(tasks.first()).toBeInViewport()

  await page.getByRole('button', { name: 'Withdraw schedule' }).click()
  const question = page.getByRole('dialog', { name: 'Withdraw this schedule?' })
  await expect(question).toContainText('Withdraw 1 schedule')
  await question.getByRole('button', { name: 'Confirm withdrawal' }).click()
  await expect(page.getByText('Recently ended tasks')).toBeVisible()

  await tap(page.getByRole('button', { name: 'Set playback' }))
  const displays = page.getByRole('dialog', { name: 'Choose a device' })
  await displays.getByRole('button', { name: 'Select device “Back wall”' }).click()
  await displays.getByRole('button', { name: 'Next' }).click()
  await expect(page).toHaveURL(/\/devices\/25\/new-task/)
  // The ad has to come along to the new task, so that nobody chooses it a second time.
  await expect(page.getByText('Beef noodles, lunch')).toBeVisible()
})

test('an ad that was corrected says that its earlier version plays, and leads to the task that waits for it', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/ad/101')
  await page.getByRole('button', { name: 'View versions' }).click()
  await page.getByRole('button', { name: 'Use this version' }).first().click()
  await page.getByRole('dialog').getByRole('button', { name: 'Use this version' }).click()
  await expect(page.getByText('Version 4')).toBeVisible()
  await page.goBack()
  // Choosing a version changes the ad but not what the display shows, hence the notice after going
  // back.
  await expect(page.getByText('Earlier version playing')).toBeVisible()

  await page.getByRole('button', { name: 'Play this version' }).click()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /Window left/ })
    .click()
  // Leads to the media of task 41 on display 21, a task that exists already, and not to a new one.
  await expect(page).toHaveURL(/\/devices\/21\/tasks\/41\/media/)
})

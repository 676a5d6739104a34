/*
 * Follows one task on display 24 from waiting, through playing, to being stopped by hand. Two
 * kinds of time are moved on: `shop.forward` for the shop and `page.clock` for the page. The shop
 * goes first each time, so that the new state is already there when the page's timers come due.
 */
import { expect, test } from './shop'

test('a task is followed to a display that was off line for a while, and stopped there', async ({
  page,
  request,
  shop,
}) => {
  const connect = (online: boolean) => request.post('/service/displays', { data: { id: 24, online } })
  // Comes before the page is opened, so that the page's timers are made on the clock that `runFor`
  // moves.
  await page.clock.install()
  await connect(false)
  await shop.forward(90)
  await shop.signedIn('/devices/24?view=tasks')
  await page
    .getByRole('button', { name: /^View details for/ })
    .first()
    .click()
  const steps = page.getByRole('listitem')
  await expect(steps.filter({ hasText: 'Waiting to play' })).toBeVisible()
  await expect(page.getByText('The device is offline.').first()).toBeVisible()

  await connect(true)
  await shop.forward(30)
  await page.clock.runFor(16_000)
  await expect(page.locator('[aria-current=step]')).toContainText('Playing')
  await expect(page.getByRole('button', { name: 'Retry sending' })).toBeHidden()

  await page.getByRole('button', { name: 'More task actions' }).click()
  await page.getByRole('menuitem', { name: 'Stop playback' }).click()
  await page.clock.runFor(500)
  await page.getByRole('dialog').getByRole('button', { name: 'Confirm stop' }).click()
  await expect(page.getByText('This task has ended.')).toBeVisible()
  await shop.forward(10)
  await page.clock.runFor(16_000)
  // The page said at once that the task had ended; this step appears only after both times have
  // moved on.
  await expect(steps.filter({ hasText: /^Stopped/ })).toBeVisible()
})

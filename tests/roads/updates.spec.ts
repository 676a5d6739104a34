/*
 * Updates the app on displays in three ways: one at once with a broken connection, one planned and
 * withdrawn, and several in a batch. The tests steer the service through `request` and `shop`,
 * then read from the page what it makes of that. Presses that might come too often are made with
 * `tapOnAndOn`, and the lines after them check that the extra taps did nothing.
 */
import type { Locator } from '@playwright/test'
import { expect, tap, test } from './shop'

/** As people do while nothing seems to happen. */
async function tapOnAndOn(button: Locator): Promise<void> {
  // The place is measured once, so later taps fall on whatever lies there by then, as a finger
  // would, even on something that opened in between.
  const { x, y, width, height } = (await button.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 }
  const taps: Promise<void>[] = []
  // Without waiting for each: a busy machine would make pauses of 400 ms, after which a tap is meant.
  while (taps.length < 10) {
    taps.push(button.page().touchscreen.tap(x + width / 2, y + height / 2))
    await button.page().waitForTimeout(100)
  }
  // Taps may still be under way when the loop ends; waiting here keeps them out of the caller's
  // next step.
  await Promise.all(taps)
}

test('the app of a display is updated to its end, with the connection lost in between', async ({
  page,
  shop,
  request,
}) => {
  // Has to come before the page is opened, so that the app's timers run on the clock moved below.
  await page.clock.install()
  const connect = (online: boolean) => request.post('/service/displays', { data: { id: 21, online } })
  const state = page.getByRole('main').getByRole('status')
  await shop.signedIn('/devices/21/update')
  // The service hears of it, and its answer is lost.
  await shop.answer('/devices/21/app-update', 'unanswered', 'POST')
  await page.getByRole('button', { name: 'Start update' }).click()
  await page.clock.runFor(500)
  await page.getByRole('dialog').getByRole('button', { name: 'Update' }).click()
  await expect(state.getByRole('heading', { name: 'Waiting for device response' })).toBeVisible()

  // Lets the download begin before the connection goes, so that there is a last report with a
  // percentage to show.
  await shop.forward(10)
  await connect(false)
  // Brings the page's timers due without a real wait of five seconds.
  await page.clock.runFor(5000)
  await expect(state.getByRole('heading', { name: 'Update connection lost' })).toBeVisible()
  await expect(page.getByText(/Last report · Downloading \d+%/)).toBeVisible()
  await connect(true)
  // The shop finishes the update first; only then is the page's clock moved, so that it finds the
  // final state.
  await shop.forward(60)
  await page.clock.runFor(5000)
  await expect(state.getByRole('heading', { name: 'Up to date' })).toBeVisible()
  await page.getByRole('link', { name: 'View all device updates' }).click()
  await expect(page.getByRole('listitem').filter({ hasText: 'Window left' })).toContainText(
    'Current version 3.9.0',
  )
})

test('an update is planned for the night, and called off', async ({ page, shop }) => {
  await shop.signedIn('/devices/23/update')
  await page.getByLabel('Schedule update').check()
  // Pressed before a time is filled in, to see the message about the allowed range.
  await page.getByRole('button', { name: 'Schedule update' }).click()
  await expect(page.getByRole('alert')).toContainText('Choose a time between 1 minute and 30 days')
  // In two days: where the shop stands, tomorrow may have begun already.
  const date = new Date(Date.now() + 2 * 86_400_000).toISOString().slice(0, 10)
  // The time carries no zone, but two days leave room for any: even at UTC+14 it is 13:00 UTC on
  // the following day, still ahead and far below 30 days.
  await page.getByLabel('Update time').fill(`${date}T03:00`)
  await page.getByRole('button', { name: 'Schedule update' }).click()
  await tap(page.getByRole('dialog').getByRole('button', { name: 'Schedule' }))
  await expect(page.getByRole('heading', { name: 'Update scheduled' })).toBeVisible()
  await tap(page.getByRole('button', { name: 'Cancel schedule' }))
  await tap(page.getByRole('dialog').getByRole('button', { name: 'Confirm withdrawal' }))
  // The button for an immediate update is back, which shows that the plan is gone.
  await expect(page.getByRole('button', { name: 'Start update' })).toBeVisible()
})

test('many displays are updated in one run, and the page tells what became of each', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/devices/updates?filter=available')
  await tapOnAndOn(page.getByRole('button', { name: 'Batch update' }))
  // The extra taps must not have chosen any display behind the first one, hence the 0.
  await expect(page.getByRole('button', { name: 'Update 0 devices' })).toBeVisible()
  await tap(page.getByRole('button', { name: 'Select all' }))
  // Only display 23 is refused, so one batch holds a failure and two successes.
  await shop.answer('/devices/23/app-update', 'fail', 'POST')
  await tap(page.getByRole('button', { name: 'Update 3 devices' }))
  const sheet = page.getByRole('dialog', { name: 'Update these 3 devices?' })
  await expect(sheet).toContainText('1 device is offline and will wait for reconnection.')
  await tapOnAndOn(sheet.getByRole('button', { name: 'Confirm batch update' }))
  const results = page.getByRole('list', { name: 'Batch update results' })
  // Given as an array, the texts must agree in number and order, so repeated taps may not add a
  // line.
  await expect(results.getByRole('listitem')).toHaveText([
    'Counter: Something went wrong. Try again',
    'Window left: submitted, waiting for the device',
    'Queue: submitted, waiting for the device',
  ])
  // The refused display is not counted: 3 sent, 1 failed, 2 updating.
  await expect(page.getByRole('button', { name: 'Updating (2)' })).toBeVisible()
})

/*
 * Covers the home page at two moments: a new owner's first steps, and an outage while an ad is
 * playing. The first test goes from store to device to ad, each step offered by home once the one
 * before is done. The second drives the page's clock so that its regular refresh meets a failing
 * service and then a working one.
 */
import { expect, test } from './shop'

const owner = { username: 'new.owner', password: 'sovella-demo-2' }

test('a new owner is led from the first store to its display and its first ad', async ({ page, shop }) => {
  await shop.signedIn('/', owner)
  // The promotion greets this owner first and has to go before the page beneath can be used.
  await page.getByRole('button', { name: 'Close subscription promotion' }).click()
  const main = page.getByRole('main')
  await main.getByRole('button', { name: 'Add store' }).click()
  const form = page.getByRole('dialog', { name: 'Add store' })
  await form.getByLabel('Store name').fill('Harbour Bakery')
  await form.getByRole('button', { name: 'Industry' }).click()
  await page.getByRole('option', { name: 'Food & dining' }).click()
  await form.getByRole('button', { name: 'Create store' }).click()

  await expect(main.getByText('Add the first device to “Harbour Bakery”')).toBeVisible()
  await main.getByRole('button', { name: 'Add your first device' }).click()
  await page.getByLabel('Device ID').fill('NEW-PORTRAIT')
  // Enter stands in for the button of each step, so the binding can be walked through from the
  // keyboard.
  await page.keyboard.press('Enter')
  await page.getByLabel('Device name').fill('Front window')
  await page.keyboard.press('Enter')
  await page.getByRole('dialog').getByRole('button', { name: 'Confirm binding' }).click()
  await expect(page).toHaveURL(/\/manage/)

  await page.goto('/')
  await expect(main.getByRole('heading', { name: 'No ads on this device' })).toBeVisible()
  const create = main.getByRole('button', { name: 'Create an ad' })
  await create.click()
  // Home hands over both the store and the device, so the new ad knows where it belongs.
  await expect(page).toHaveURL(/\/create\?storeId=\d+&deviceId=\d+/)
  await page.goBack()
  // Coming back puts the focus on the button that was left, so a keyboard user does not start
  // again at the top.
  await expect(create).toBeFocused()
})

test('while the service is away the last ad stays, with a word on it, and all recovers by itself', async ({
  page,
  shop,
}) => {
  // Has to come before the page is opened, or its refresh timer would run on real time and runFor
  // could not reach it.
  await page.clock.install()
  await shop.signedIn('/')
  const ad = page.getByRole('region', { name: 'Beef noodles, lunch' })
  await expect(ad.getByText('Now playing')).toBeVisible()

  // The pattern covers all paths, so the whole service fails from here until it is switched off.
  await shop.answer('/**', 'fail')
  await page.clock.runFor(15_000)
  await expect(page.getByText("Couldn't refresh the home page.")).toBeVisible()
  // The ad keeps its place, but home no longer claims that it is playing.
  await expect(ad.getByText('Status unknown')).toBeVisible()

  await shop.answer('/**', 'off')
  // Nothing is pressed: the next refresh within these 15 seconds brings the status back and
  // removes the message.
  await page.clock.runFor(15_000)
  await expect(ad.getByText('Now playing')).toBeVisible()
  await expect(page.getByText("Couldn't refresh the home page.")).toBeHidden()
})

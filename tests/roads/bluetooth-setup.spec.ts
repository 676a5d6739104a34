import {
  confirmPairingCode,
  dropLink,
  enterPassword,
  pairNearest,
  press,
  readResult,
  setPace,
  switchBluetoothOff,
} from './bluetooth'
import { expect, test } from './shop'

test('a new display gets on the Wi-Fi of the shop and is bound', async ({ page, shop }) => {
  await shop.signedIn('/devices/bind?phone=android')
  await switchBluetoothOff(page)
  await setPace(page, 200)
  await press(page, 'Add after Bluetooth setup')
  await press(page, 'Turn on Bluetooth')
  await pairNearest(page)

  await press(page, 'MeiNoodles 5 GHz')
  await enterPassword(page, 'wonton-2025')
  await expect(page.getByRole('alert')).toContainText('Incorrect Wi-Fi password')
  await press(page, 'Re-enter password')
  await enterPassword(page, 'wonton-2026')
  await expect(page.getByRole('heading', { name: 'Network connected' })).toBeVisible()

  await page.getByRole('button', { name: 'Continue to device details' }).dblclick()
  await page.getByLabel('Device name').fill('Shop window')
  await page.keyboard.press('Enter')
  await page.getByRole('dialog').getByRole('button', { name: 'Confirm binding' }).click()
  await expect(page).toHaveURL(/\/stores\/11\/manage\?tab=devices$/)
  await expect(page.getByText('Shop window')).toBeVisible()
})

test('the result of a connection that was cut off is read after a reload', async ({ page, shop }) => {
  await shop.signedIn('/devices/network?storeId=11&phone=android')
  await pairNearest(page)
  await press(page, 'MeiNoodles 5 GHz')
  await enterPassword(page, 'wonton-2026')
  await expect(page.getByRole('heading', { name: 'Connecting to Wi-Fi' })).toBeVisible()
  await dropLink(page)
  await expect(page.getByText('The Bluetooth connection dropped.')).toBeVisible()

  await page.reload()
  await expect(page.getByText('The page was reopened.')).toBeVisible()
  await readResult(page, 'Network connected')
})

test('while one display joins its Wi-Fi, the next is set up', async ({ page, shop }) => {
  await shop.signedIn('/devices/network?storeId=11&phone=android')
  await pairNearest(page)
  await press(page, 'MeiNoodles 5 GHz')
  await enterPassword(page, 'wonton-2026')
  await expect(page.getByRole('heading', { name: 'Connecting to Wi-Fi' })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByText('You left the connection screen.')).toBeVisible()
  await press(page, 'Choose another device')

  // The second new one is on the neighbour's Wi-Fi already.
  await press(page, 'TARVO-NE2C28')
  await press(page, 'Bluetooth ID matches, connect')
  await confirmPairingCode(page)
  await press(page, 'Continue to device details')
  await expect(page).toHaveURL(/code=NEW-LANDSCAPE/)
})

/*
 * Tests changing a display's Wi-Fi over Bluetooth from an Android phone. The path is the same each
 * time: read the network status, confirm the pairing code, then give an order and wait for the
 * display's result. The Bluetooth helpers press the buttons, set the pace and cut the link, while
 * the tests check what the merchant is told. They cover a failed switch, an interrupted one and a
 * repair.
 */
import { confirmPairingCode, dropLink, press, readResult, setPace } from './bluetooth'
import { expect, test } from './shop'

test('a display goes back to its old Wi-Fi when the new one leads nowhere, and leaves it when asked', async ({
  page,
  shop,
}) => {
  const heading = (name: string) => page.getByRole('heading', { name })
  await shop.signedIn('/devices/21?phone=android')
  await page.getByRole('link', { name: /Change network/ }).click()
  await press(page, 'Read network status')
  await confirmPairingCode(page)
  await setPace(page, 100)

  await press(page, 'Change Wi-Fi')
  await press(page, 'MeiNoodles-Guest')
  await press(page, 'Connect to network')
  await expect(heading('Network switch failed')).toBeVisible()
  // A failed switch must not leave the display stranded: it returns to the network it had before.
  await expect(page.getByText('The device has reconnected to MeiNoodles.')).toBeVisible()

  await press(page, 'Back to network settings')
  // Pressed twice, as the button that confirms bears the same name as the one that asks. "Forget
  // network" below works alike.
  await press(page, 'Disconnect Wi-Fi')
  await press(page, 'Disconnect Wi-Fi')
  await press(page, 'Reconnect Wi-Fi')
  // No password is entered here, as disconnecting keeps the saved network. Forgetting it, further
  // down, leaves the display offline.
  await press(page, 'Reconnect to saved Wi-Fi')
  await expect(heading('Network connected')).toBeVisible()

  await press(page, 'Back to network settings')
  await press(page, 'Forget network')
  await press(page, 'Forget network')
  await expect(heading('Network forgotten')).toBeVisible()
  await press(page, 'Back to device management')
  await expect(page).toHaveURL(/\/devices\/21/)
  await expect(page.getByText('Offline').first()).toBeVisible()
})

test('the result of a switch that was cut off is read after a reload', async ({ page, shop }) => {
  await shop.signedIn('/devices/network?deviceId=21&mode=network&phone=android')
  await press(page, 'Read network status')
  await confirmPairingCode(page)
  await press(page, 'Change Wi-Fi')
  await press(page, 'Nathan Road Free Wi-Fi')
  await press(page, 'Connect to network')
  // The link may be cut only once the switch is under way; earlier there would be no result to
  // read afterwards.
  await expect(page.getByRole('heading', { name: 'Switching network' })).toBeVisible()
  await dropLink(page)
  await expect(page.getByText('The Bluetooth connection dropped.')).toBeVisible()

  // The reload takes away what the page knew, so the outcome has to come from the display itself.
  await page.reload()
  await expect(page.getByText('The page was reopened.')).toBeVisible()
  await readResult(page, 'Network switched')
})

test('a display that lost its Wi-Fi is repaired from its troubleshooting', async ({ page, shop }) => {
  await shop.signedIn('/devices?phone=android')
  await press(page, 'Troubleshoot')
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /network/i })
    .click()
  await press(page, 'Read network status')
  await confirmPairingCode(page)
  await setPace(page, 100)
  // The network is still saved on the display, so the repair needs no choice of Wi-Fi.
  await expect(page.getByText('You can reconnect to the saved network.')).toBeVisible()
  await press(page, 'Reconnect to saved Wi-Fi')
  await press(page, 'Done, back to device')
  await expect(page.getByRole('article').filter({ hasText: 'Counter' })).toContainText('Connection: online')
})

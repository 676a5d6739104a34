import type { Page } from '@playwright/test'
import { expect, test } from './shop'

interface PhoneBluetooth {
  on: boolean
  permission: 'granted' | 'denied'
  displays: { pace: number }
  dropLink: () => void
  screens: () => { main: string }[]
}
declare const phone: { bluetooth: PhoneBluetooth }

const press = (page: Page, name: string) => page.getByRole('button', { name }).click()

/** From the list of displays to the Wi-Fi that the nearest one receives, comparing both codes with its screen. */
async function pairNearest(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Start connection' }).first().click()
  const bluetoothId = await page.evaluate(() => phone.bluetooth.screens()[0]?.main ?? '')
  await expect(page.getByRole('main').getByText(bluetoothId, { exact: true })).toBeAttached()
  await press(page, 'Bluetooth ID matches, connect')
  await confirmPairingCode(page)
}

async function confirmPairingCode(page: Page): Promise<void> {
  await expect(page.getByRole('heading', { name: 'Check pairing code' })).toBeVisible()
  const pairingCode = await page.evaluate(() => phone.bluetooth.screens()[0]?.main ?? '')
  await expect(page.getByText(pairingCode, { exact: true })).toBeAttached()
  await press(page, 'Codes match, continue')
}

async function enterPassword(page: Page, password: string): Promise<void> {
  await page.getByLabel('Wi-Fi password').fill(password)
  await page.keyboard.press('Enter')
}

test('a new display gets on the Wi-Fi of the shop and is bound', async ({ page, shop }) => {
  await shop.signedIn('/devices/bind?phone=android')
  await page.evaluate(() => (Object.assign(phone.bluetooth, { on: false }).displays.pace = 200))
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
  await page.evaluate(() => phone.bluetooth.dropLink())
  await expect(page.getByText('The Bluetooth connection dropped.')).toBeVisible()

  await page.reload()
  await expect(page.getByText('The page was reopened.')).toBeVisible()
  await press(page, 'Reconnect Bluetooth and read the result')
  await confirmPairingCode(page)
  // The display may still be at it.
  await expect(async () => {
    const again = page.getByRole('button', { name: 'Read the result again' })
    if (await again.isVisible()) await again.click()
    await expect(page.getByRole('heading', { name: 'Network connected' })).toBeVisible({ timeout: 2000 })
  }).toPass()
})

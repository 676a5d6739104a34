import { expect, type Page } from '@playwright/test'

interface PhoneBluetooth {
  on: boolean
  permission: 'granted' | 'denied'
  displays: { pace: number }
  dropLink: () => void
  screens: () => { main: string }[]
}
declare const phone: { bluetooth: PhoneBluetooth }

/** How many milliseconds the displays take for each step of joining a network. */
export const setPace = (page: Page, pace: number) =>
  page.evaluate((time) => void (phone.bluetooth.displays.pace = time), pace)

export const switchBluetoothOff = (page: Page) => page.evaluate(() => void (phone.bluetooth.on = false))
export const dropLink = (page: Page) => page.evaluate(() => phone.bluetooth.dropLink())

/** The largest words on the display that the phone talks to, or on the nearest one. */
const shownOnDisplay = (page: Page) => page.evaluate(() => phone.bluetooth.screens()[0]?.main ?? '')

/** By keyboard: a tap where the last one was, with something new under it, would count only after a moment. */
export const press = (page: Page, name: string) => page.getByRole('button', { name }).press('Enter')

export async function confirmPairingCode(page: Page): Promise<void> {
  await expect(page.getByRole('heading', { name: 'Check pairing code' })).toBeVisible()
  await expect(page.getByText(await shownOnDisplay(page), { exact: true })).toBeAttached()
  await press(page, 'Codes match, continue')
}

/** From the list of displays to what the nearest new one says, comparing both codes with its screen. */
export async function pairNearest(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Start connection' }).first().click()
  const bluetoothId = await shownOnDisplay(page)
  await expect(page.getByRole('main').getByText(bluetoothId, { exact: true })).toBeAttached()
  await press(page, 'Bluetooth ID matches, connect')
  await confirmPairingCode(page)
}

export async function enterPassword(page: Page, password: string): Promise<void> {
  await page.getByLabel('Wi-Fi password').fill(password)
  await page.keyboard.press('Enter')
}

/** Asks the display until it is done with its change of Wi-Fi; it may still be at it. */
export async function readResult(page: Page, heading: string): Promise<void> {
  await press(page, 'Reconnect Bluetooth and read the result')
  await confirmPairingCode(page)
  await expect(async () => {
    const again = page.getByRole('button', { name: 'Read the result again' })
    if (await again.isVisible()) await again.click()
    await expect(page.getByRole('heading', { name: heading })).toBeVisible({ timeout: 2000 })
  }).toPass()
}

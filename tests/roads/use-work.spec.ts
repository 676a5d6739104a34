/*
 * Takes a saved work from its page to a display, either into a new task or towards an existing
 * one. Both tests begin with `saveFilm`, which uploads a film from the works list and stops on the
 * page of the saved ad. From there a sheet offers stores and devices, and the tests check that
 * going back closes or restores it as it was.
 */
import type { Page } from '@playwright/test'
import { shopNamed } from '../../service/testBodies'
import { expect, test } from './shop'

const film = 'service/media/films/icedTea-portrait.mp4'
const sheet = (page: Page) => page.getByRole('dialog')
const device = (page: Page, name: string) =>
  sheet(page).getByRole('button', { name: `Select device “${name}”` })

/**
 * Expects the page to show the works already, or to be about to; it does not open them itself.
 */
async function saveFilm(page: Page): Promise<void> {
  await page.getByRole('button', { name: /Upload work/ }).waitFor()
  await page.locator('input[type=file]').setInputFiles(film)
  await page.getByRole('button', { name: 'Save work' }).click()
  await expect(page.getByText('Ad saved · Video · Portrait')).toBeVisible()
}

test('a saved work is on its way to a display in three taps', async ({ page, shop }) => {
  await shop.signedIn('/create?tab=works&storeId=11')
  await saveFilm(page)
  // Going back with the sheet open must close only the sheet, so the address has to be the same
  // afterwards.
  const saved = page.url()
  const publish = page.getByRole('button', { name: 'Publish to device' })
  await publish.click()
  await expect(device(page, 'Window left')).toBeVisible()
  await page.goBack()
  await expect(sheet(page)).toBeHidden()
  await expect(page).toHaveURL(saved)

  await publish.click()
  await device(page, 'Window left').click()
  // The borders are only a warning: "Next" still leads on to the task.
  await expect(sheet(page)).toContainText('may show borders')
  await sheet(page).getByRole('button', { name: 'Next' }).click()
  await expect(page).toHaveURL(/\/devices\/\d+\/new-task/)
  await expect(page.getByText('icedTea-portrait')).toBeVisible()
  await page.goBack()
  await page.getByRole('button', { name: 'Discard task' }).click()
  // After the task is discarded the work is shown again, this time without the sheet that led away
  // from it.
  await expect(publish).toBeVisible()
  await expect(sheet(page)).toBeHidden()
})

test('who looks after the displays first finds the choice as it was', async ({ page, shop }) => {
  await shop.signedIn('/create?tab=works&storeId=11')
  const token = await page.evaluate(() => localStorage.getItem('access_token'))
  // The store is made directly at the service, and before the sheet is opened, so that it is among
  // the choices there.
  await page.request.post('/api/v1/stores', {
    headers: { Authorization: `Bearer ${token}` },
    data: shopNamed('Ferry pier'),
  })
  await saveFilm(page)
  await page.getByRole('button', { name: 'Add to an existing task' }).click()
  const store = sheet(page).getByRole('button', { name: 'Store' })
  await store.click()
  await page.getByRole('option', { name: 'Ferry pier' }).click()
  // The new store offers the way to its devices instead of a task to add to, and following it
  // leaves the sheet behind.
  await sheet(page).getByRole('button', { name: 'Go to device management' }).click()
  await expect(page).toHaveURL(/\/stores\/\d+\/manage$/)
  await page.goBack()
  // Coming back must open the sheet again with the store chosen before, not with the one the works
  // were opened for.
  await expect(store).toHaveText('Ferry pier')
  await store.click()
  await page.getByRole('option', { name: 'Nathan Road' }).click()
  await expect(sheet(page)).toContainText("one of this device's running tasks")
})

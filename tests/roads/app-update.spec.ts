/*
 * Sets the update switch on the service before a page loads, then steers the phone's updater
 * through expressions run in the page. A required update must outlast the back key, Escape, a
 * double tap and a broken download. An offered one may be put off, and a cancelled one must not
 * reach the installer.
 */
import { expect, tap, test } from './shop'

test('a required update stands before the sign-in and stays until it is installed', async ({
  page,
  request,
  shop,
}) => {
  // Naming the fixture is what makes Playwright set it up; nothing else is needed of it here.
  void shop
  await request.post('/service/switches', { data: { feature: 'appUpdate', value: 'required' } })
  await page.goto('/login?phone=android')
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText('Update required')
  await page.evaluate('phone.updater.duration = 500; phone.updater.next = "broken"; phone.back()')
  await page.keyboard.press('Escape')
  // With a list, the check also fails when there is a second button, such as one to close.
  await expect(dialog.getByRole('button')).toHaveText(['Update now'])

  // The second tap lands on "Cancel download".
  await dialog.getByRole('button', { name: 'Update now' }).dblclick()
  await expect(dialog.getByRole('alert')).toContainText('failed verification')
  await page.evaluate('phone.updater.next = "complete"')
  await tap(dialog.getByRole('button', { name: 'Try again' }))
  await expect.poll(() => page.evaluate('phone.updater.installerOpened')).toBe(1)
  await expect(dialog).toContainText('Update required')
  // The back key pressed earlier must not have left the app either.
  expect(await page.evaluate('phone.exited')).toBe(false)
})

test('an update that can wait does, and a cancelled download is not installed', async ({
  page,
  request,
  shop,
}) => {
  await request.post('/service/switches', { data: { feature: 'appUpdate', value: 'offered' } })
  await shop.signedIn('/?phone=android')
  const dialog = page.getByRole('dialog', { name: 'New version available' })
  await expect(dialog).toBeVisible()
  // The download runs on in spite of the cancelling, so the app itself has to ignore its end.
  await page.evaluate('phone.updater.duration = 2000; phone.updater.refusesCancel = true')
  await dialog.getByRole('button', { name: 'Update now' }).click()
  await tap(page.getByRole('button', { name: 'Cancel download' }))
  await expect(dialog).toBeVisible()
  // Longer than the 2000 ms of the download, so that it has ended before the installer is checked.
  await page.waitForTimeout(2500)
  expect(await page.evaluate('phone.updater.installerOpened')).toBe(0)

  await page.evaluate('phone.back()')
  await expect(dialog).toBeHidden()
  await page.reload()
  await expect(page.getByRole('link', { name: 'Home' })).toBeVisible()
  // Right after loading, a hidden dialog proves nothing; this gives it time to come up.
  await page.waitForTimeout(500)
  await expect(dialog).toBeHidden()
})

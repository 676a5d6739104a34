/*
 * Follows two ways of sharing: a merchant's film that is downloaded while a platform's page opens,
 * and a template's picture that goes to the phone's album. Both tests first meet an interruption,
 * a cancelled fetch or a refused permission, and then go through the same sheet to success.
 */
import { expect, test } from './shop'

test('a saved film goes to a platform’s page as a download, and closing the sheet ends the fetching', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/create/upload?storeId=12')
  await page.locator('input[type=file]').setInputFiles('service/media/films/icedTea-portrait.mp4')
  await page.getByLabel('Work name').fill('Iced / tea')
  await page.getByRole('button', { name: 'Save work' }).click()

  const button = page.getByRole('button', { name: 'Share ad' })
  const sheet = page.getByRole('dialog', { name: 'Share' })
  // The page may also load the film to play it. The resource type tells the share's own fetch from
  // those requests.
  const isFetched = (request: { resourceType(): string; url(): string }) =>
    request.resourceType() === 'fetch' && request.url().endsWith('.mp4')
  // A handler that neither continues nor fulfils leaves its request waiting. The fetch is
  // therefore still under way when the sheet is cancelled, however small the film.
  await page.route('**/media/**/*.mp4', (route) =>
    isFetched(route.request()) ? undefined : route.continue(),
  )
  const begun = page.waitForRequest(isFetched)
  await button.click()
  await begun
  // An aborted fetch is reported as a failed request. The wait starts before the click so that the
  // event cannot slip past.
  const ended = page.waitForEvent('requestfailed', isFetched)
  await sheet.getByRole('button', { name: 'Cancel' }).click()
  await ended
  await expect(button).toBeFocused()

  // Without this the second share would wait for ever on the stalled film.
  await page.unrouteAll()
  // Set on the context, because a route of `page` does not reach the popup, which is a page of its
  // own.
  await page.context().route('https://www.youtube.com/**', (route) => route.fulfill({ body: 'Upload' }))
  await button.click()
  const window = page.waitForEvent('popup')
  const download = page.waitForEvent('download')
  await sheet.getByRole('button', { name: 'YouTube' }).click()
  await expect(await window).toHaveURL('https://www.youtube.com/upload')
  // The work is called "Iced / tea". The slash goes and a single space is left, giving "Iced tea".
  expect((await download).suggestedFilename()).toBe('Iced tea.mp4')
  await expect(sheet).toBeHidden()
})

test('a template’s picture is saved to the album, although the phone refused first', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/templates/image--auto?phone=android')
  await page.getByRole('button', { name: 'Share template' }).click()
  // Passed as a string because `phone` is a global of the page and is not declared here.
  await page.evaluate("phone.share.next = 'PERMISSION_DENIED'")
  await page.getByRole('button', { name: 'Share image' }).click()
  const sheet = page.getByRole('dialog', { name: 'Share image' })
  await expect(sheet.getByRole('alert')).toContainText('Photo access isn’t allowed')

  await page.evaluate("phone.share.next = 'arrives'")
  await sheet.getByRole('button', { name: 'Try again' }).click()
  await expect(sheet.getByText('Saved to photos')).toBeVisible()
  await sheet.getByRole('button', { name: 'Back' }).click()
  await expect(page.getByRole('button', { name: 'Share image' })).toBeFocused()
})

/*
 * Reads, reopens and clears notices in the in-app tab. The first test follows one notice to its
 * task and back and watches the unread count go from 5 to 4 and up to 5 again. The second empties
 * the tab and checks what remains for the eye and for the keyboard.
 */
import { expect, test } from './shop'

test('a notice leads to what it is about, and stays unread if the merchant wants', async ({ page, shop }) => {
  await shop.signedIn('/notifications?notice=inbox')
  const inbox = page.getByRole('tab', { name: 'In-app notifications' })
  // The label begins with the state, so the same notice needs two locators, and finding one of
  // them also tells whether it has been read.
  const unread = page.getByRole('button', { name: /^Unread, “學生優惠” did not pass/ })
  const read = page.getByRole('button', { name: /^Read, “學生優惠” did not pass/ })
  await expect(inbox).toHaveText(/5 unread/)
  await unread.click()
  await page.getByRole('button', { name: 'View publishing task' }).click()
  await expect(page).toHaveURL('/publish-reviews/72')

  // The first step back returns to the open notice, the second to the list.
  await page.goBack()
  await page.getByRole('button', { name: 'Back' }).click()
  await expect(inbox).toHaveText(/4 unread/)
  await read.click()
  await page.getByRole('button', { name: 'Mark as unread' }).click()
  await expect(unread).toBeVisible()
  await expect(inbox).toHaveText(/5 unread/)
})

test('whoever clears the notices finds a friendly end', async ({ page, shop }) => {
  await shop.signedIn('/notifications?notice=inbox')
  // Loading to the end first means that older notices are on the page too when everything is
  // cleared.
  await page.getByRole('button', { name: 'Load more' }).click()
  await expect(page.getByText('No more')).toBeVisible()
  await page.getByRole('button', { name: 'Clear' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  await expect(page.getByText('Nothing in In-app notifications yet')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Mark all read' })).toBeDisabled()
  // The arrow key moves the focus and also opens the tab, as the address shows.
  await page.getByRole('tab', { name: 'In-app notifications' }).press('ArrowRight')
  await expect(page.getByRole('tab', { name: 'Promotions' })).toBeFocused()
  await expect(page).toHaveURL('/notifications?notice=activity')
})

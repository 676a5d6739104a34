/*
 * Checks the amounts a membership page shows as the choice on it changes, and that none shows at
 * an iOS address. The first test carries one session from the profile through plans, device
 * settings and support, so its steps depend on what earlier ones left. The second turns billing
 * requests to failure and back with shop.answer, around one reload and one retry.
 */
import { expect, test } from './shop'

test('Mei sees what a larger plan or two more devices would cost today, and turns to support', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/profile')
  await page.getByRole('link', { name: /Sovella Membership/ }).click()
  const told = (text: string) => page.getByRole('status').filter({ hasText: text })
  await expect(page.getByRole('radio', { name: 'Plus · Current' })).toBeChecked()
  await expect(told('HK$3,830.40')).toBeVisible()

  const plans = page.getByRole('group', { name: 'Choose a membership plan' })
  await plans.getByText('Super', { exact: true }).click()
  await expect(page.getByText('remaining 7 month(s)')).toBeVisible()
  await expect(told('HK$2,240')).toBeVisible()

  await plans.getByText('Plus', { exact: true }).click()
  await page.getByRole('button', { name: 'Full benefits & device settings' }).click()
  const devices = page.getByRole('textbox', { name: 'Extra devices' })
  await devices.fill('6')
  await expect(page.getByRole('alert')).toHaveText(
    'Enter a whole number from 0 to 5. Contact sales for more devices.',
  )
  await expect(page.getByRole('button', { name: 'Finish setup' })).toBeDisabled()
  // Filling 1 and then adding one gives 1 + 1 = 2, the value expected after the reload.
  await devices.fill('1')
  await page.getByRole('button', { name: 'Add one extra device' }).click()
  await expect(told('HK$280')).toBeVisible()

  await page.reload()
  await expect(devices).toHaveValue('2')
  await page.getByRole('button', { name: 'Back', exact: true }).click()
  await expect(told('difference · +2 extra devices')).toBeVisible()
  await page.getByRole('button', { name: 'Contact support' }).click()
  await expect(page).toHaveURL('/settings/support')
  await page.goBack()
  await expect(told('HK$280')).toBeVisible()
})

test('where the app sells nothing, an address with a plan opens the overview without a price', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/billing?phone=ios&view=plans&plan=diamond')
  await expect(page.getByRole('region', { name: 'Current subscription' })).toContainText('1,010')
  await expect(page).toHaveURL('/billing?phone=ios')
  // A count of zero also holds on a page that is still empty, so this comes after the region and
  // the address have settled.
  await expect(page.getByText('HK$')).toHaveCount(0)

  await shop.answer('/billing/**', 'fail')
  await page.reload()
  await page.getByRole('button', { name: 'View again' }).waitFor()
  // The failure has to end before the click, or the retry would meet it again.
  await shop.answer('/billing/**', 'off')
  await page.getByRole('button', { name: 'View again' }).click()
  await expect(page.getByText('Room for every idea')).toBeVisible()
})

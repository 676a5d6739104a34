/*
 * Follows one unpaid order from doubt to payment, then to a refund form and back to the plans.
 * Each check of the payment changes the message, so the clicks and expectations have to keep their
 * order. The end steps through the history to see that an old choice of plan gives way to the one
 * just paid for.
 */
import { expect, test } from './shop'

test('Mei has a payment checked until it has come, and asks for a refund', async ({ page, shop }) => {
  await shop.signedIn('/billing?view=plans')
  // Picks another plan than the one about to be paid, to leave a choice behind that must not come
  // back.
  await page
    .getByRole('group', { name: 'Choose a membership plan' })
    .getByText('Basic', { exact: true })
    .click()
  await page.getByRole('button', { name: 'Records' }).click()
  await page.getByRole('button', { name: /Super · Yearly/ }).click()
  const check = page.getByRole('button', { name: 'Check payment result' })
  // The page may hold several status messages, so they are told apart by their text.
  const told = (text: string) => page.getByRole('status').filter({ hasText: text })

  // Whoever reads of a failure now pays a second time.
  await shop.answer('/billing/orders/*/sync', 'fail')
  await check.click()
  await expect(told('We can’t get the payment result yet')).toBeVisible()
  await shop.answer('/billing/orders/*/sync', 'off')
  // With the failure switched off, three more checks follow: the first still ends without a
  // result, the second says that payment is awaited, and the third completes it.
  await check.click()
  await expect(told('We can’t get the payment result yet')).toBeVisible()
  await check.click()
  await expect(told('this order is still awaiting payment')).toBeVisible()
  await check.click()
  await expect(page.getByRole('heading', { name: 'Payment completed' })).toBeVisible()

  await page.getByRole('button', { name: 'Request a refund' }).click()
  await expect(page.getByLabel('Order number (optional)')).toHaveValue(/^SV-/)
  await page.goBack()
  await page.getByRole('button', { name: 'View membership plans' }).click()
  const current = page.getByRole('radio', { name: 'Super · Current' })
  await expect(current).toBeChecked()
  // What was chosen before the payment does not count any more.
  for (let steps = 0; steps < 3; steps++) {
    await page.goBack()
    await expect(current).toHaveCount(steps < 2 ? 0 : 1)
  }
  // "Super" is checked and not the "Basic" picked at the start.
  await expect(current).toBeChecked()
})

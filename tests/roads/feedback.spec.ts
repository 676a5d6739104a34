/*
 * Walks feedback from a refund request to its answer, and from a template's share sheet and back.
 * The refund road first shows that a typed draft outlives a reload, then sends twice because the
 * first answer is withheld, and reads both texts in the list of feedback. The second road leaves
 * the form with Back and opens it again to find the same words.
 */
import { expect, tap, test } from './shop'

test('a refund is asked for from its order, and the answer reads beside both texts that were sent', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/billing/orders/896')
  await page.getByRole('button', { name: 'Request a refund' }).click()
  const orderNo = page.getByLabel('Order number')
  const description = page.getByLabel('Description')
  // Waiting for the number taken from the order comes first, so that it cannot land on top of the
  // text filled in next.
  await expect(orderNo).toHaveValue(/^SV-\d+-\d+$/)

  // What the merchant types stands, whatever the order filled in.
  await orderNo.fill('SV-20261222-0417')
  await description.fill('I paid for this upgrade twice by mistake.')
  await page.reload()
  await expect(orderNo).toHaveValue('SV-20261222-0417')
  await expect(description).toHaveValue('I paid for this upgrade twice by mistake.')

  const send = page.getByRole('button', { name: 'Submit feedback' })
  // The next POST gets no answer, just once. The list later holds both texts, so the first had
  // arrived although the page could not tell.
  await shop.answer('/feedback', 'unanswered', 'POST', 1)
  await send.click()
  await expect(page.getByRole('alert')).toContainText('We don’t know yet')
  await description.fill('Please refund one of the two payments.')
  await send.click()
  await expect(page.getByRole('heading', { name: 'Feedback submitted' })).toBeVisible()
  await tap(page.getByRole('button', { name: 'View my feedback' }))
  const tickets = page.getByRole('article')
  // The newest feedback stands first, so the second text is at index 0 and the first at index 1.
  await expect(tickets.nth(0)).toContainText('Please refund one of the two payments.')
  await expect(tickets.nth(1)).toContainText('I paid for this upgrade twice by mistake.')

  // The reply is looked for after the service's time has moved on, first through its notice and
  // then in the list.
  await shop.forward(3601)
  await page.goto('/notifications?notice=system')
  await page.getByRole('button', { name: /refund one of the two/ }).click()
  await page.getByRole('button', { name: 'View my feedback' }).click()
  await expect(tickets.first()).toContainText('Please refund one of the two payments.')
  await expect(tickets.first()).toContainText('Thank you for your feedback.')
})

test('feedback on a template leaves from its share sheet and comes back to it', async ({ page, shop }) => {
  await shop.signedIn('/templates/image--festive')
  await page.getByRole('button', { name: 'Share template' }).click()
  const toFeedback = page.getByRole('dialog').getByRole('button', { name: /feedback/i })
  await tap(toFeedback)
  await page.getByLabel('Description').fill('The price is cut off.')
  await expect(page.getByRole('group', { name: 'Linked template' })).toContainText('Red and gold')
  await page.getByRole('button', { name: 'Back', exact: true }).click()
  // The same locator serves again because Back returns to the open share sheet.
  await tap(toFeedback)
  await expect(page.getByLabel('Description')).toHaveValue('The price is cut off.')
})

/*
 * Takes the ad conversation through whole stories: answering by taps or by typing, losing the
 * signal, leaving and returning, refused versions, changed prices and a small screen. Answers go
 * in through press, say and idea, which lead to a brief that is confirmed with a checkbox and a
 * button. Orders for versions then go to the service, and shop.forward(11) comes before the checks
 * on finished ads. Refusals are arranged before the order they are meant for, since they have to
 * be in place when the request arrives.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './shop'
import { heading, idea, press, say } from './talk'

/** Waits for the answers to all orders, which go out one after another. */
async function order(page: Page, count: number, ...names: string[]) {
  // The listener is attached before the press, so that an early answer is not missed. Each call
  // has its own counter: a second call in the same test starts from zero, although the earlier
  // listener is still attached.
  let answered = 0
  page.on('response', (response) => (answered += Number(response.url().includes('/generate?'))))
  await press(page, ...names)
  await expect.poll(() => answered).toBe(count)
}

test('a greeting is made by taps alone for a task that waits for it, which leads back to its display', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/devices/21?view=tasks')
  await page.getByRole('button', { name: 'New task' }).tap()
  await page.getByLabel('Task name').fill('Evening')
  await press(page, 'Choose ad media')
  await page.getByRole('button', { name: 'New ad', exact: true }).tap()
  await press(page, 'Create with AI', 'Create image ad')
  await press(page, 'Holiday poster', 'Mid-Autumn reunion', 'Holiday greetings')
  await press(page, 'Use the suggested greeting', 'Warm and natural', 'No product images needed')
  await page.getByRole('checkbox').check()
  await press(page, 'Confirm and generate')
  await expect(heading(page, 'Generating your ad')).toBeVisible()
  await shop.forward(11)

  // The task form was left half-filled for the chat. "Evening" has to be there on return, beside
  // the ad that was just made.
  await press(page, 'Return to task', 'Confirm selection')
  await expect(page.getByLabel('Task name')).toHaveValue('Evening')
  await expect(page.locator('#nt-settings')).toContainText('Mid-Autumn reunion')
  // Back must lead to the display's tasks, not through the chat pages visited in between.
  await page.locator('[data-app-back]').tap()
  await expect(page).toHaveURL('/devices/21?view=tasks')
})

test('a talk outlives a lost signal and its page, and is finished in typed words', async ({
  page,
  shop,
  context,
}) => {
  await shop.signedIn('/create')
  await press(page, 'Create with AI')
  await say(page, 'Two for one on lemon tea', 'What is the theme')
  await say(page, 'Iced lemon tea', 'what content should appear')

  // The connection is cut with an unsent word in the field, so that leaving cannot save the talk.
  // Once the signal is back, Retry must both save it and complete the leaving.
  await context.setOffline(true)
  await idea(page).fill('Fresh')
  await page.goBack()
  const sheet = page.getByRole('dialog', { name: 'Conversation not saved' })
  await expect(sheet).toContainText('offline')
  await context.setOffline(false)
  await sheet.getByRole('button', { name: 'Retry' }).tap()
  await expect(page.getByRole('button', { name: 'Create with AI' })).toBeVisible()

  await page.goto('/profile?tab=ads')
  await page.getByText('Iced lemon tea').first().tap()
  await press(page, 'Edit brief and regenerate')
  // Answers the question about content that was open when the talk was left, so the conversation
  // resumes there instead of starting over.
  await say(page, 'Freshly pressed', 'How should event dates')
  await say(page, 'Until Sunday', 'What visual style')
  await say(page, 'Fresh and green', 'Are your materials ready')
  // An offered answer can be named by its place in the list as well as tapped.
  await say(page, 'the second', 'Here is your brief')
  await expect(page.getByRole('region', { name: 'Here is your brief' })).toContainText('Two for one')
})

test('four versions are made while the merchant is elsewhere, and a refused one in the end, too', async ({
  page,
  shop,
  request,
}) => {
  const refusal = { code: 400, message: 'No such style', data: {}, status: 200 }
  // after: 1 and times: 1 let the first order pass and refuse the next one. Four orders with one
  // refusal leave three versions, the count expected in the history. The refusal stands in the
  // body as code 400 under an HTTP status of 200.
  const second = { path: '/ads/*/generate', method: 'POST', answer: refusal, after: 1, times: 1 }
  await request.post('/service/switches', { data: second })
  await shop.signedIn('/create')
  await press(page, 'Create with AI', 'Create image ad')
  await press(page, 'Holiday poster', 'Mid-Autumn reunion', 'Holiday greetings')
  await press(page, 'Use the suggested greeting', 'Warm and natural', 'No product images needed')
  await press(page, 'Tap to change', '4 images', 'Close')
  await page.getByRole('checkbox').check()
  // The refused order is answered too, so four answers are due. Waiting for them matters because
  // the merchant leaves the chat while orders are still going out.
  await order(page, 4, 'Confirm and generate', 'Exit and check later')
  await expect(page).toHaveURL(/\/create$/)
  await shop.forward(11)

  await press(page, 'Create with AI', 'More conversation actions')
  await page.getByRole('menuitem', { name: 'History' }).tap()
  await page.getByRole('dialog').getByRole('button', { name: '3 generations' }).tap()
  const made = page.getByRole('article').getByRole('button', { name: 'Publish to device' })
  await expect(made).toHaveCount(3)
  // Only the missing version is ordered again, hence one answer. The reload right after it checks
  // that the new version arrives even though the page that ordered it is gone.
  await order(page, 1, 'Regenerate')
  await page.reload()
  await shop.forward(11)
  await expect(made).toHaveCount(4)
  // Ten for each, of 1,010.
  await expect(page.getByText('Credits available')).toContainText('970')
})

test('a failed version is not ordered again with a price that the shop no longer asks', async ({
  page,
  shop,
  request,
}) => {
  const refusal = { code: 400, message: 'No such style', data: {}, status: 200 }
  await shop.answer('/ads/*/generate', refusal, 'POST', 1)
  await shop.signedIn('/create/ai')
  await press(page, 'Add product media', 'Choose store products')
  await page.getByRole('checkbox', { name: '雲吞麵' }).first().check()
  await press(page, 'Add to message (1)')
  await say(page, 'Three bowls at lunch', 'For “Three bowls at lunch”')
  await press(page, 'Product promotion', 'Use store prices', 'Confirm and continue')
  await press(page, 'Choose a style for me', 'Use the added materials')
  await press(page, 'Image ad · Portrait', '2 images', 'Close')
  await page.getByRole('checkbox').check()
  await order(page, 2, 'Confirm and generate')
  await shop.forward(11)
  const regenerate = page.getByRole('button', { name: 'Regenerate' })
  await expect(regenerate).toBeVisible()

  // Changes the price directly at the service, with the page's own token, so that the open chat
  // still holds the old price when "Regenerate" is tapped.
  const authorization = `Bearer ${await page.evaluate(() => localStorage.getItem('access_token'))}`
  const prices = { price: 49, discountPrice: 0, memberPrice: 0, portions: [], priceOnRequest: false }
  await request.put('/api/v1/products/302', { headers: { authorization }, data: prices })
  await regenerate.tap()
  await expect(page.getByText('Product details changed: 雲吞麵')).toBeInViewport()
  // One finished version at ten credits leaves 1,000 of 1,010. The figure must not drop after the
  // tap, as no new order may go out.
  await expect(page.getByText('Credits available')).toContainText('1,000')
  await expect(regenerate).toBeVisible()
})

test('above the keyboard a question stands in sight with all its answers, and keeps still', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/create/ai')
  await press(page, 'Create image ad')
  // A height of 480 stands for the room that is left above an open keyboard.
  await page.setViewportSize({ width: 390, height: 480 })
  await idea(page).tap()
  const lastAnswer = page.getByRole('button', { name: 'Other topic' })
  const place = async () => (await lastAnswer.boundingBox())?.y
  // What is covered would be scrolled to.
  await lastAnswer.tap({ trial: true })
  // The trial tap performs the checks of a tap, scrolling included, without tapping. If the
  // heading is still fully in view after it, question and last answer fit on the screen together.
  await expect(heading(page, 'What kind of ad')).toBeInViewport({ ratio: 1 })
  const before = await place()
  // Typing key by key gives the layout a chance to shift at each letter; the answer's vertical
  // position has to be the same before and after.
  await idea(page).pressSequentially('New noodles')
  expect(await place()).toBe(before)
})

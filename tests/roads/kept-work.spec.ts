/*
 * Checks what survives when a page is closed or a second one is opened, for uploads, canvas,
 * talks, templates, tasks, products and stores. Most tests type in one page and then open another
 * in the same browser context, which shares local storage but has a session storage of its own.
 * The address with phone=android stands for the phone's app, where drafts are expected to outlive
 * their page. Tests also give drafts up, and check that nothing of them returns.
 */
import type { Page } from '@playwright/test'
import { expect, tap, test } from './shop'
import { heading, say } from './talk'

test('an upload that was cut off is offered beside the next one, and gone once it was given up', async ({
  page,
  context,
  shop,
}) => {
  const film = 'service/media/films/icedTea-portrait.mp4'
  await shop.signedIn('/create/upload?phone=android')
  await page.locator('input[type=file]').setInputFiles(film)
  await page.getByLabel('Work name').fill('Iced lemon tea')

  // A second page in the same context plays the app opened anew, while the first one is left with
  // its upload unsaved.
  const next = await context.newPage()
  const name = next.getByLabel('Work name')
  await next.goto('/create?tab=works&phone=android')
  const upload = next.getByRole('button', { name: /Upload work/ })
  await upload.waitFor()
  await next.locator('input[type=file]').setInputFiles(film)
  // The new file first suggests its own name. "Continue" then brings back the earlier work, whose
  // typed name replaces it.
  await expect(name).toHaveValue('icedTea-portrait')
  await next.getByRole('button', { name: 'Continue' }).click()
  await expect(name).toHaveValue('Iced lemon tea')

  // The handler neither answers nor passes the request on, so the upload hangs and can be stopped
  // midway.
  await next.route('**/upload/video', () => {})
  await next.getByRole('button', { name: 'Save work' }).click()
  await next.getByText('Uploading…').waitFor()
  await next.goBack()
  await tap(next.getByRole('button', { name: 'Stop and leave' }))
  await upload.waitFor()
  await next.goto('/create/upload?phone=android')
  // An empty name shows that stopping gave up the kept work as well, not just the request.
  await expect(name).toHaveValue('')
})

test('what was drawn on the canvas is there again, until it is saved or given up', async ({
  page,
  context,
  shop,
}) => {
  // Exact names keep "Text" or "Back" from matching longer labels. The page can be left out for
  // the first page and is passed for the second.
  const button = (name: string, within = page) => within.getByRole('button', { name, exact: true })
  // Matched by its beginning, because the button's label also carries the text that was typed.
  const headline = (within: Page) => within.getByRole('button', { name: /^Headline/ })
  const canvas = '/create/canvas?templateId=5&phone=android'
  await shop.signedIn(canvas)
  await button('Text').click()
  await headline(page).click()
  await page.getByRole('dialog').getByRole('textbox').fill('Today only')
  // It is kept once the hand rests.
  await page.waitForTimeout(500)

  const next = await context.newPage()
  await next.goto(canvas)
  await expect(next.getByText(/^Unfinished work/)).toBeVisible()
  await button('Text', next).click()
  await expect(headline(next)).toContainText('Today only')
  await next.keyboard.press('Escape')
  // Starting again can itself be undone: "Unsaved" disappears with the empty canvas and returns
  // with Undo.
  await button('Start again', next).click()
  await expect(next.getByText('Unsaved')).toBeHidden()
  await button('Undo', next).click()
  await expect(next.getByText('Unsaved')).toBeVisible()

  await next.getByRole('button', { name: 'Back', exact: true }).click()
  // This is the real giving up. The same address afterwards shows the hint of a fresh canvas
  // instead of the unfinished work.
  await tap(button('Leave without saving', next))
  await expect(next).toHaveURL(/templates/)
  await next.goto(canvas)
  await expect(next.getByText(/^Tap an element/)).toBeVisible()
})

test('who starts again on the canvas makes an ad of its own, though the answer to the one before was lost', async ({
  page,
  context,
  shop,
}) => {
  const save = async (within: Page, name: string) => {
    await within.getByLabel('Ad name').fill(name)
    await within.getByRole('button', { name: 'Save', exact: true }).click()
  }
  // Waiting for the unfinished work makes sure that the draft has been restored before a test goes
  // on typing.
  const openAgain = async () => {
    const next = await context.newPage()
    await next.goto('/create/canvas?phone=android')
    await expect(next.getByText(/^Unfinished work/)).toBeVisible()
    return next
  }
  await shop.signedIn('/create/canvas?phone=android')
  // One POST goes unanswered, so the page cannot know whether "Friday prices" was made. The list
  // at the end shows that it was.
  await shop.answer('/ads', 'unanswered', 'POST', 1)
  await save(page, 'Friday prices')
  await expect(page.getByText(/^We don’t know yet/).last()).toBeVisible()
  await page.close()

  const second = await openAgain()
  // From here on it is another ad. If it were still tied to the lost request, the next save could
  // end up as "Friday prices" again.
  await second.getByRole('button', { name: 'Start again' }).click()
  await second.getByLabel('Ad name').fill('Sunday')
  // It is kept once the hand rests.
  await second.waitForTimeout(500)
  await second.close()

  const third = await openAgain()
  await save(third, 'Sunday brunch')
  await expect(third).toHaveURL(/ad\//)
  await third.goto('/profile?tab=ads&phone=android')
  // Both names must be there: the lost answer left an ad behind, and the new save did not
  // overwrite or repeat it. The exact match keeps the draft's "Sunday" from passing for "Sunday
  // brunch".
  for (const name of ['Sunday brunch', 'Friday prices'])
    await expect(third.getByText(name, { exact: true })).toBeVisible()
})

test('what was typed waits in the phone’s app until it is opened again, and in a browser with its tab', async ({
  page,
  context,
  shop,
}) => {
  await shop.signedIn()
  const words = 'The display in the window stays dark.'
  const field = (within: Page) => within.getByRole('textbox').first()
  // Each form comes twice, without and with the phone's address. The second value is what another
  // page should find: nothing in a browser, the typed words in the app.
  for (const [address, kept] of [
    ['/settings/feedback', ''],
    ['/settings/feedback?phone=android', words],
    ['/create/ai', ''],
    ['/create/ai?phone=android', words],
  ] as const) {
    await page.goto(address)
    await field(page).fill(words)
    // The first page stays open, so the empty field in a browser is due to the separate tab and
    // not to a draft that was cleared.
    const next = await context.newPage()
    await next.goto(address)
    await expect(field(next)).toHaveValue(kept)
  }
  // The last page opened belongs to the last row, the talk in the phone's app, which is the one
  // that has found its words again. The fallback is there for the type, as at() may return
  // undefined.
  const idea = context.pages().at(-1) ?? page
  await idea.getByRole('status').getByRole('button', { name: 'New conversation' }).click()
  await expect(field(idea)).toHaveValue('')
})

test('a talk that was answered goes on when the phone has closed the app, until another one is begun', async ({
  page,
  context,
  shop,
}) => {
  const talk = '/create/ai?phone=android'
  const words = 'Happy hour until 6pm'
  await shop.signedIn(talk)
  // The answer is awaited before the next page opens, so it is an answered talk that is picked up
  // and not a half-sent one.
  await say(page, words, 'What kind of ad would you like to create?')

  const next = await context.newPage()
  await next.goto(talk)
  await expect(next.getByText(words)).toBeVisible()
  await next.getByRole('button', { name: 'New conversation' }).last().click()
  await expect(heading(next, 'What shall we create?')).toBeVisible()
  // Loading the address once more shows that the old talk stays closed, and was not merely hidden
  // on that page.
  await next.goto(talk)
  await expect(heading(next, 'What shall we create?')).toBeVisible()
})

test('a finished ad’s next version waits at that ad, and a new ad from the same template is empty', async ({
  page,
  context,
  shop,
}) => {
  const headline = (within: Page) => within.getByLabel('Headline', { exact: true })
  // The address with adId edits an ad that exists, and the one with key begins a new ad. Each has
  // to keep its draft apart from the other.
  const finished = '/create/template?adId=127&phone=android'
  await shop.signedIn(finished)
  await page.getByRole('button', { name: 'Keep editing' }).click()
  await headline(page).fill('Wonton day')

  const next = await context.newPage()
  await next.goto('/create/template?key=layout--5&phone=android')
  // The new ad is opened first, while the other draft is waiting, to show that the draft does not
  // leak into it.
  await expect(headline(next)).toHaveValue('')
  await next.goto(finished)
  await expect(headline(next)).toHaveValue('Wonton day')
})

test('a task that the phone closed the app on waits for its display, and makes room for another', async ({
  page,
  context,
  shop,
}) => {
  await shop.signedIn('/devices/21/new-task?adIds=122&phone=android')
  await page.getByLabel('Task name').fill('Dinner')
  // The page is closed after the address has taken on its flow, so the task is under way and not
  // still being set up.
  await expect(page).toHaveURL(/flow=/)
  await page.close()

  const next = await context.newPage()
  // The next page comes in through the device's task list with no ids in its address. The name and
  // the "1 ad" chosen through adIds=122 must therefore come from what was kept.
  await next.goto('/devices/21?view=tasks&phone=android')
  await next.getByRole('button', { name: 'New task' }).click()
  await expect(next.getByLabel('Task name')).toHaveValue('Dinner')
  await expect(next.getByText('1 ad', { exact: true })).toBeVisible()
  await next.getByRole('button', { name: 'Start again' }).click()
  await next.getByRole('dialog').getByRole('button', { name: 'Discard' }).click()
  // "New ad task" is the name a fresh task begins with, so the discarded one has made room.
  await expect(next.getByLabel('Task name')).toHaveValue('New ad task')
})

test('a product whose answer was lost when the phone closed the app stands, and the next one beside it', async ({
  page,
  context,
  shop,
  request,
}) => {
  const add = '/product/create?storeId=11&phone=android'
  const save = async (within: Page, name: string) => {
    await within.getByLabel('Product name').fill(name)
    await within.locator('input[type=file]').first().setInputFiles('service/media/films/icedTea-portrait.mp4')
    await within.getByRole('button', { name: 'Save product' }).click()
  }
  await shop.signedIn(add)
  // The product is stored but its answer is lost, which sets up the doubt that the next page has
  // to clear.
  await shop.answer('/products', 'unanswered', 'POST', 1)
  // The first question is about what stands already.
  const noList = { path: '/stores/*/products', method: 'GET', answer: 'fail', after: 1, times: 1 }
  await request.post('/service/switches', { data: noList })
  await save(page, 'Plum tea')
  await expect(page.getByText(/^Could not confirm/)).toBeVisible()

  const next = await context.newPage()
  await next.goto(add)
  // Opening the form again settles the question before anything new is typed, so "Plum tea" is not
  // sent a second time.
  await expect(next.getByText('“Plum tea” has been saved').last()).toBeVisible()
  await save(next, 'Ginger soup')
  await expect(next.getByText('Ginger soup')).toBeVisible()
  // Both products stand side by side, so the second save did not take the place of the first.
  await expect(next.getByText('Plum tea')).toBeVisible()
})

test('a new store that was being typed is there again, and makes room for another', async ({
  page,
  context,
  shop,
}) => {
  const address = '/devices?newStore=1&phone=android'
  await shop.signedIn(address)
  await page.getByLabel('Store name').fill('Mei’s East')
  // The first page is neither saved nor closed. What was typed has to be kept while the form is
  // still open.
  const next = await context.newPage()
  await next.goto(address)
  await expect(next.getByLabel('Store name')).toHaveValue('Mei’s East')
  await next.getByRole('button', { name: 'Start again' }).click()
  await next.getByRole('button', { name: 'Discard' }).click()
  // Discarding leaves the form open and empty, ready for another store.
  await expect(next.getByLabel('Store name')).toHaveValue('')
})

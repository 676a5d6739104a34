/*
 * Goes through the list of templates by word, filter and favorite, opens some and comes back. The
 * choices are expected in the address, for example `keyword`, `kind` and `orientation`, so the
 * tests check the address along with the posters. Where a list has to narrow down first, the
 * expected count also serves as the wait before the next press.
 */
import { expect, speak, test } from './shop'

test('a template found by a word is found again on the way back', async ({ page, shop }) => {
  await shop.signedIn('/templates')
  const posters = page.getByRole('region', { name: 'Templates' }).getByRole('button')
  await expect(posters.first()).toBeVisible()
  // In another language than the app's.
  await page.getByRole('searchbox').fill('一道好菜')
  // Waits for the search to take effect; otherwise `first()` below could open a poster of the full
  // list.
  await expect(posters).toHaveCount(2)
  await posters.first().click()
  await expect(page).toHaveURL('/templates/image--neutral?ratio=16:9')
  await expect(page.getByText('10 credits per generation')).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL(/keyword=/)
  await expect(posters).toHaveCount(2)

  await page.getByRole('link', { name: 'Devices' }).click()
  await expect(page).toHaveURL(/\/devices/)
  // This return goes by the link and not by the history, so the word has to be remembered apart
  // from the browser's own steps.
  await page.getByRole('link', { name: 'Templates' }).click()
  await expect(page).toHaveURL(/keyword=/)
  await expect(page.getByRole('searchbox')).toHaveValue('一道好菜')
})

test('the way back leads to the same place in a filtered list', async ({ page, shop }) => {
  await shop.signedIn('/templates?kind=layout')
  const poster = page.getByRole('button', { name: /9-product layout/ }).last()
  // One turn of the wheel may not reach the last poster, so scrolling and looking are repeated
  // together. The short wait of 200 ms lets a failed try give way to the next turn quickly.
  await expect(async () => {
    await page.mouse.wheel(0, 1000)
    await expect(poster).toBeInViewport({ timeout: 200 })
  }).toPass()
  await poster.click()
  await expect(page).toHaveURL(/layout--/)
  await page.goBack()
  await expect(poster).toBeInViewport()
})

test('filters lead to a portrait layout with three products, by touch and by keyboard', async ({
  page,
  shop,
}) => {
  // The labels below are Arabic, so this way is also tried in a language written from right to
  // left.
  await speak(page, 'ar')
  await shop.signedIn('/templates')
  await page.getByRole('button', { name: 'الطريقة' }).click()
  await page.getByRole('button', { name: 'تخطيط منتجات' }).click()
  await page.getByRole('button', { name: 'تأكيد' }).click()
  // Without `exact`, a longer name that contains this one, such as a 13 before the same word,
  // would match too.
  await page.getByRole('button', { name: '3 منتجات', exact: true }).click()
  await expect(page).toHaveURL('/templates?kind=layout&products=3')

  const screen = page.getByRole('button', { name: 'الاتجاه' })
  await screen.press('Enter')
  await expect(page.getByRole('button', { name: 'كل الاتجاهات' })).toBeFocused()
  // Closing with Escape has to give the focus back to the button that opened the sheet, or a
  // keyboard user would lose the place.
  await page.keyboard.press('Escape')
  await expect(screen).toBeFocused()
  await screen.press('Enter')
  // The focus starts on the choice for all orientations; one Tab leads to the next choice, which
  // the address later shows as `vertical`.
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: 'تأكيد' }).press('Enter')
  await expect(page).toHaveURL(/orientation=vertical/)
  await expect(page.getByRole('region', { name: 'القوالب' }).getByRole('button')).toHaveCount(1)
})

test('what loads is there while some templates do not, and a heart outlives a reload', async ({
  page,
  shop,
}) => {
  // Only this one kind fails: the notice has to name it while templates of other kinds are still
  // listed.
  await shop.answer('/video-script-templates', 'fail')
  await shop.signedIn('/templates')
  const notice = page.getByText('Could not update: Video script')
  await expect(notice).toBeVisible()
  await expect(page.getByRole('button', { name: /Price board/ })).toBeVisible()
  await shop.answer('/video-script-templates', 'off')
  await page.getByRole('button', { name: 'Reload' }).click()
  await expect(notice).toBeHidden()

  await page.getByRole('button', { name: /Price board/ }).click()
  // Two quick presses must count as one wish. If each of them switched the heart, it would end up
  // where it began.
  await page.getByRole('button', { name: 'Add Price board to favorites' }).dblclick()
  await expect(page.getByRole('button', { name: 'Remove Price board from favorites' })).toBeVisible()
  // Loads the app anew, so the favorite must have been kept outside the page's memory.
  await page.goto('/templates?favorites=1')
  await expect(page.getByRole('region', { name: 'Templates' }).getByRole('button')).toHaveCount(1)
})

import type { Page } from '@playwright/test'
import { expect, test } from './shop'

const save = (page: Page) => page.getByRole('button', { name: 'Save', exact: true })
const told = (page: Page, text: string) =>
  expect(page.getByRole('status').filter({ hasText: text })).toBeAttached()
const adName = (page: Page) => page.getByRole('textbox', { name: 'Ad name' })

test('a template becomes an ad of the merchant’s own, once, though the first answer was lost', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/templates/canvas--1')
  await page.getByRole('button', { name: 'Edit on canvas' }).click()
  await page.getByRole('button', { name: 'Products' }).click()
  const catalogue = page.getByRole('dialog', { name: 'Choose store products' })
  await catalogue.getByRole('checkbox', { name: '招牌牛肉麵' }).check()
  await catalogue.getByRole('button', { name: /\(1\)/ }).click()
  await told(page, 'Filled template slots with your products')

  await page.getByRole('button', { name: 'Text', exact: true }).click()
  await page.getByRole('button', { name: 'Headline 招牌牛肉麵' }).click()
  await page.getByRole('dialog', { name: 'Edit text' }).getByRole('textbox').fill('Beef noodles all day')
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Undo' }).click()
  await page.getByRole('button', { name: 'Redo' }).click()
  await adName(page).fill('All day')

  await shop.answer('/ads', 'unanswered', 'POST', 1)
  await save(page).click()
  await told(page, 'You can safely try again.')
  await save(page).click()
  await expect(page.getByRole('heading', { name: 'All day' })).toBeVisible()
  await expect(page.getByText('Version 1 of 1')).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL('/templates/canvas--1')
})

test('a typed text is one step to undo, and so is a pull at a slider', async ({ page, shop }) => {
  await shop.signedIn('/create/canvas?templateId=5')
  await page.getByRole('button', { name: 'Text', exact: true }).click()
  await page.getByRole('button', { name: /^Headline/ }).click()
  await page.getByRole('dialog').getByRole('textbox').pressSequentially('Today only')
  await page.keyboard.press('Escape')
  await page.getByRole('button', { name: 'Layout' }).click()
  const slider = page.getByRole('slider', { name: 'Font size' })
  await slider.hover()
  await page.mouse.down()
  const { x = 0, y = 0 } = (await slider.boundingBox()) ?? {}
  await page.mouse.move(x + 20, y + 20, { steps: 10 })
  await page.mouse.up()
  await page.keyboard.press('Escape')

  const undo = page.getByRole('button', { name: 'Undo' })
  await undo.click()
  await expect(page.getByText('Unsaved')).toBeVisible()
  await undo.click()
  await expect(page.getByText('Unsaved')).toBeHidden()
  await expect(undo).toBeDisabled()
})

test('what was saved on the way out takes the place of the ad that was opened', async ({ page, shop }) => {
  await shop.signedIn('/profile?tab=ads')
  await page.getByRole('button', { name: /^珍珠奶茶/ }).click()
  await page.getByRole('button', { name: 'Edit ad' }).click()
  await adName(page).fill('Milk tea')
  await page.goBack()
  await page.getByRole('button', { name: 'Save and leave' }).click()
  await expect(page.getByRole('heading', { name: 'Milk tea' })).toBeVisible()
  await expect(page.getByText('Version 2 of 2')).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL(/\/profile/)
})

test('the canvas leads to what its ad was made of, and that leads back to it', async ({ page, shop }) => {
  await shop.signedIn('/profile?tab=ads')
  await page.getByRole('button', { name: /^招牌雲吞麵/ }).click()
  await page.getByRole('button', { name: 'Edit ad' }).click()
  await page.getByRole('button', { name: 'AI edit' }).click()
  await page.getByRole('button', { name: 'Edit brief and regenerate' }).click()
  await expect(page.getByRole('heading', { name: 'Here is your brief' })).toBeVisible()
  await page.getByRole('button', { name: 'Keep previous version and return' }).click()
  await expect(page.getByRole('heading', { name: '招牌雲吞麵' })).toBeVisible()
  await page.getByRole('button', { name: 'Back', exact: true }).click()
  await expect(page).toHaveURL(/\/create\/canvas\?adId=/)
})

test('one picture of several becomes an ad of its own, and the others stay together', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/profile?tab=ads')
  await page.getByRole('button', { name: /^咖喱魚蛋/ }).click()
  await page.getByRole('button', { name: 'Edit ad' }).click()
  await page.getByRole('button', { name: 'Image 3' }).click()
  await adName(page).fill('Fish balls')
  await save(page).click()
  await told(page, 'Saved as a new ad')
  await expect(page.getByText('Version 1 of 1')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('heading', { name: '咖喱魚蛋' })).toBeVisible()
  await expect(page.getByText('Version 1 of 1')).toBeVisible()
})

test('what is drawn for a display’s task belongs to its store and comes back to it', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/devices/24/new-task')
  await page.getByRole('button', { name: '+ Choose ad media' }).click()
  await page.getByRole('button', { name: 'New ad' }).click()
  await page.getByRole('button', { name: /Price board/ }).click()
  await page.getByRole('button', { name: 'Edit on canvas' }).click()
  await expect(page.getByText('Tseung Kwan O')).toBeVisible()
  await save(page).click()
  await page.getByRole('button', { name: 'Edit ad' }).click()
  await adName(page).fill('In the queue')
  await save(page).click()
  await page.getByRole('button', { name: 'Return to task' }).click()
  await expect(page).toHaveURL(/\/devices\/24\/new-task/)
  await expect(page.getByText('1. In the queue')).toBeVisible()
})

test('whoever taps "Save" on while the ad’s page is on its way has made one version', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/create/canvas?templateId=5')
  await expect(save(page)).toBeEnabled()
  await page.route('**/assets/*.js', async (route) => {
    await new Promise((wait) => setTimeout(wait, 1500))
    await route.continue()
  })
  await save(page).click()
  await told(page, 'Saved as a new version')
  await page.locator('.save').click({ force: true })
  await expect(page.getByText('Version 1 of 1')).toBeVisible()
})

test('an iPhone’s keyboard, which covers the page, leaves the ad its place above the text that is typed', async ({
  page,
  shop,
}) => {
  // It glides there.
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  await page.addInitScript(() => {
    const covered = () => (document.activeElement instanceof HTMLTextAreaElement ? 336 : 0)
    Object.defineProperty(VisualViewport.prototype, 'height', { get: () => window.innerHeight - covered() })
    window.addEventListener('focusin', () => visualViewport?.dispatchEvent(new Event('resize')))
  })
  await shop.signedIn('/create/canvas?templateId=5')
  await page.getByRole('button', { name: 'Text', exact: true }).click()
  await page.getByRole('button', { name: /^Headline/ }).click()
  await page.getByRole('dialog', { name: 'Edit text' }).getByRole('textbox').focus()
  await expect(async () => {
    const { height = 0 } = (await page.locator('canvas').first().boundingBox()) ?? {}
    expect(height).toBeLessThan(200)
    expect(height).toBeGreaterThan(90)
  }).toPass({ timeout: 5000 })
})

test('what was drawn waits at its ad while the merchant looks at the film that a colleague made of it', async ({
  page,
  context,
  shop,
}) => {
  await shop.signedIn('/create/canvas?adId=130')
  await adName(page).fill('Dumplings all day')

  const colleague = await context.newPage()
  await colleague.goto('/ad/130')
  await colleague.getByRole('button', { name: 'Edit work' }).click()
  await colleague.getByRole('button', { name: 'Replace artwork' }).click()
  await colleague
    .locator('input[type=file]')
    .first()
    .setInputFiles('service/media/films/icedTea-portrait.mp4')
  await colleague.getByRole('button', { name: 'Save as new version' }).click()
  await colleague.getByRole('button', { name: 'Publish later' }).waitFor()

  await save(page).click()
  await page.getByRole('button', { name: 'Use version 2' }).click()
  await expect(page.getByText('Version 2 of 2')).toBeVisible()
  await page.goBack()
  await page.getByRole('button', { name: 'Continue' }).click()
  await expect(adName(page)).toHaveValue('Dumplings all day')
})

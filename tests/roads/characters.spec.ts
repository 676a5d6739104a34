/*
 * Drives the character pages in a real browser: making a character from a photo or from text,
 * importing a finished picture, choosing a default, deleting, and taking a character into an ad.
 * The tests sign in through the shop fixture at the page where their story starts, then find
 * controls by role, label and text as a person would. Where a character is generated, the test
 * first waits for the "Creating your character" heading and then calls shop.forward(11) before it
 * expects the result. Upload pictures are built in memory, so the tests depend on no image files.
 */
import sharp from 'sharp'
import { expect, test } from './shop'

/**
 * Builds the payload that setInputFiles accepts in place of a path. The picture is the same 30 by
 * 40 orange PNG for any name, so only the name can make a difference to the page.
 */
const photo = async (name: string) => ({
  name,
  mimeType: 'image/png',
  buffer: await sharp({ create: { width: 30, height: 40, channels: 3, background: 'orange' } })
    .png()
    .toBuffer(),
})

test('a character is made from a photo and a suggestion, and opens in the studio wherever its merchant was', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/characters/create')
  await page
    .locator('input[type=file]')
    .first()
    .setInputFiles(await photo('cat.png'))
  await expect(page.getByRole('button', { name: 'Preview photo 1' })).toBeVisible()
  await page.getByRole('button', { name: 'Next' }).click()
  await page.getByText('Anime').click()
  await page.getByRole('button', { name: 'Suggest' }).click()
  await page.getByRole('button', { name: 'Use description' }).click()
  // The reload comes before anything is submitted, so the description can only return if the draft
  // outlives the page. The pattern fixes just the beginning, because the rest of the suggestion is
  // free to vary.
  await page.reload()
  await expect(page.getByLabel('Description')).toHaveValue(/^Anime style/)

  await page.getByRole('button', { name: 'Create character' }).click()
  await expect(page.getByRole('heading', { name: 'Creating your character' })).toBeVisible()
  // Leaves while the character is still in the making. exact keeps "Back" from matching longer
  // button names that contain it.
  await page.getByRole('button', { name: 'Back', exact: true }).click()
  await expect(page).toHaveURL(/\/characters(\?|$)/)
  await page.goto('/characters/create')
  await expect(page.getByText('Anime', { exact: true })).toBeVisible()
  await shop.forward(11)
  // The service assigns the id, hence any digits will do. The studio has to open from the create
  // page without another click.
  await expect(page).toHaveURL(/ip-studio\?character=personal:\d+/)
})

test('a character that is made for a half-filled form plays in its ad', async ({ page, shop }) => {
  await shop.signedIn('/templates/image--neutral')
  await page.getByRole('button', { name: 'Use this AI template' }).click()
  await page.getByLabel('Headline').fill('Soup of the day')
  await page.getByRole('switch', { name: 'Add my character' }).click()
  // The character is ordered from inside the ad form, so the headline typed above has to survive
  // the whole detour and the character must come back selected.
  await page.getByRole('button', { name: 'Create with AI' }).click()
  await page.getByRole('button', { name: 'Create from text' }).click()
  await page.getByLabel('Description').fill('A cook with a ladle')
  await page.getByRole('button', { name: 'Create character' }).click()
  await expect(page.getByRole('heading', { name: 'Creating your character' })).toBeVisible()
  await shop.forward(11)
  await expect(page.getByLabel('Headline')).toHaveValue('Soup of the day')
  await expect(page.getByRole('radio', { name: 'My character' })).toBeChecked()
})

test('a finished picture becomes a character under its own name, and is not given up by accident', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/characters/create')
  await page.getByRole('button', { name: 'Import' }).click()
  const sheet = page.getByRole('dialog', { name: 'Import a character' })
  // The name has two dots on purpose: only the last extension is dropped, which gives "shop.cat".
  // Cutting at the first dot would give "shop".
  await sheet.locator('input[type=file]').setInputFiles(await photo('shop.cat.png'))
  await expect(sheet.getByLabel('Name')).toHaveValue('shop.cat')
  await expect(sheet.getByRole('button', { name: 'Replace character image' })).toBeVisible()
  // Closing with an unsaved import raises a question, and "Keep editing" withdraws the closing.
  // The reload after it then checks that the import is also kept across page loads.
  await sheet.getByRole('button', { name: 'Close' }).click()
  await page.getByRole('button', { name: 'Keep editing' }).click()
  await page.reload()
  await page.getByRole('button', { name: 'Import' }).click()
  await expect(sheet.getByLabel('Name')).toHaveValue('shop.cat')
  await sheet.getByRole('button', { name: 'Save character' }).click()
  await expect(page).toHaveURL(/\/characters(\?|$)/)
})

test('a merchant chooses a default character, deletes it, and takes another one to the next ad', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/profile')
  await page.getByRole('link', { name: 'My characters' }).click()
  await page.getByRole('button', { name: 'Set 麵麵 as default character' }).click()
  await expect(page.getByText('Default character', { exact: true })).toBeVisible()
  const bin = page.getByRole('button', { name: 'Delete 麵麵' })
  await bin.click()
  const question = page.getByRole('dialog', { name: 'Delete “麵麵”?' })
  await expect(question).toContainText('the platform default character will be used')
  // The browser's back button must close just the question. The same bin is pressed again right
  // after, which works only if the page beneath is still there.
  await page.goBack()
  await expect(question).toBeHidden()
  await bin.click()
  await question.getByRole('button', { name: 'Delete character' }).click()
  await expect(bin).toBeHidden()

  await page.getByRole('button', { name: 'Next featured slide' }).click()
  await page.getByRole('button', { name: 'Yan, view official character' }).click()
  await expect(page.getByRole('heading', { name: 'Yan' })).toBeVisible()
  await page.getByRole('tab', { name: 'My characters' }).click()
  await page.getByRole('button', { name: 'Character 1' }).click()
  await page.getByRole('button', { name: 'Create an ad with this character' }).click()
  await expect(page).toHaveURL(/\/create\/ai/)
  await expect(page.getByRole('region', { name: 'Selected characters' })).toContainText('My personal')
})

/*
 * Tests how materials enter the ad conversation: a price list pasted as text, and pictures, store
 * products and a logo attached to a message. Both tests answer the chat's questions with press for
 * buttons and say for typed words, until the materials show up in the summary or the brief. The
 * second one goes on to generation, after taking the logo out again.
 */
import { pictures } from './pictures'
import { expect, test } from './shop'
import { heading, press, say } from './talk'

/**
 * Ten items, written in many ways: with and without a currency, with a decimal comma, with
 * Arabic-Indic digits, with columns. "Dumplings | 38,5 | six | Snacks" has to end as "Snacks ·
 * Dumplings · six · HK$38.5".
 */
const PRICE_LIST = `Beef noodles 48
Wonton noodles HK$42
Dumplings | 38,5 | six | Snacks
Lemon tea 18
Milk tea ١٨
Soya milk | 12
Rice | 8 | bowl
Greens 22
Abalone | from 300
Soup of the day`

test('a pasted price list becomes a menu, with one word about the prices that it left open', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/create/ai')
  await press(page, 'Create image ad', 'Menu and price list')
  await say(page, 'Our noodles', 'Which items should appear')
  await press(page, 'Edit items and prices')
  const sheet = page.getByRole('dialog', { name: 'Edit items and prices' })
  await sheet.getByLabel('Import menu items').fill(PRICE_LIST)
  // Beside the sheet.
  await page.touchscreen.tap(195, 12)
  await press(page, 'Keep editing', 'Preview items')
  // Two of the ten have no definite price: "from 300" for the abalone, and nothing at all for the
  // soup.
  await expect(sheet.getByRole('listitem').filter({ hasText: 'Not confirmed' })).toHaveCount(2)
  await press(page, 'Use items and continue')

  await expect(heading(page, 'How should prices')).toBeVisible()
  // One sentence settles both open prices, so the conversation can move on to the style.
  await say(page, 'Abalone HK$300, soup free with noodles', 'What visual style')
  await press(page, 'Choose a style for me', 'Use the added materials')
  await expect(page.getByText('10 products on one complete menu image')).toBeVisible()
  await expect(page.getByText('Snacks · Dumplings · six · HK$38.5')).toBeVisible()
})

test('pictures, products and a logo go along with a message, and the logo leaves with another', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/create/ai')
  await press(page, 'Add product media')
  const sheet = page.getByRole('dialog')
  const files = sheet.locator('input[type=file]')
  // Seven pictures at once exceed the limit of six. Two are accepted further down, and the count
  // of 2 shows that none of the seven stayed behind.
  await files.first().setInputFiles(await pictures('red', 'green', 'blue', 'gold', 'pink', 'lime', 'teal'))
  await expect(sheet.getByRole('alert')).toContainText('Upload up to 6 images')
  // The sheet has separate file inputs: the first takes product pictures, the last takes the logo.
  await files.last().setInputFiles(await pictures('navy'))
  await expect(sheet.getByRole('img', { name: 'Store logo' })).toBeVisible()
  await files.first().setInputFiles(await pictures('red', 'green'))
  await expect(page.getByText('2 images added')).toBeVisible()

  await press(page, 'Add product media', 'Choose store products')
  for (const name of ['招牌牛肉麵', '雲吞麵', '時令海鮮麵']) {
    await sheet.getByRole('searchbox').fill(name)
    await sheet.getByRole('checkbox', { name }).check()
  }
  await press(page, 'Add to message (3)')
  await say(page, 'Three bowls at lunch', 'For “Three bowls at lunch”')
  // Two pictures, one logo and three products make six entries.
  await expect(page.getByRole('list', { name: 'Sent materials' }).getByRole('listitem')).toHaveCount(6)

  await press(page, 'Product promotion')
  await expect(heading(page, 'How should prices')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Use store prices' })).toBeDisabled()
  await say(page, 'All three for HK$120', 'Which prices should the ad show')
  await press(page, 'Only what’s new', 'Choose a style for me', 'Use the added materials')

  const brief = page.getByRole('region', { name: 'Here is your brief' })
  await expect(brief.getByRole('button', { name: 'Remove Store logo' })).toBeVisible()
  // Nothing is typed here: the changed choice of logo is sent by itself, and the brief that
  // already stands must follow it.
  await press(page, 'Add product media', 'No logo', 'Close', 'Send ad idea')
  await expect(brief.getByRole('button', { name: 'Remove Store logo' })).toBeHidden()
  await page.getByRole('checkbox').check()
  await press(page, 'Confirm and generate')
  await expect(heading(page, 'Generating your ad')).toBeVisible()
})

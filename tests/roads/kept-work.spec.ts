import { expect, test } from './shop'

test('what was typed waits in the phone’s app until it is opened again, and in a browser with its tab', async ({
  page,
  context,
  shop,
}) => {
  const typedIn = async (address: string) => {
    const next = await context.newPage()
    await next.goto(address)
    return next.getByLabel('Description')
  }
  for (const [address, kept] of [
    ['/settings/feedback', ''],
    ['/settings/feedback?phone=android', 'The display in the window stays dark.'],
  ] as const) {
    await shop.signedIn(address)
    await page.getByLabel('Description').fill('The display in the window stays dark.')
    await expect(await typedIn(address)).toHaveValue(kept)
  }
})

/*
 * Changes the passcode of one display or several, through wrong guesses, lost answers and offline
 * devices. The helpers field and type fill the form by its exact labels, and shop.answer and
 * shop.forward decide what the service replies and when a device confirms. The tests watch which
 * fields are emptied, which are kept and what is sent again, because a passcode must not be lost
 * or sent twice without need.
 */
import type { Page } from '@playwright/test'
import { expect, tap, test } from './shop'

/**
 * Exact names are needed, since the labels share the word "passcode".
 */
const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })

/**
 * Without a current passcode that field is left alone. The new one is typed twice, as the form
 * asks for it.
 */
async function type(page: Page, passcode: string, current = ''): Promise<void> {
  if (current) await field(page, 'Current passcode').fill(current)
  await field(page, 'New passcode').fill(passcode)
  await field(page, 'Confirm passcode').fill(passcode)
}

test('a forgotten passcode locks the guesser out, and the account’s password sets another', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/devices/21/security')
  const save = page.getByRole('button', { name: 'Save new passcode' })
  await type(page, '445566', '000000')
  await save.click()
  await expect(page.getByText('Incorrect passcode. Try again')).toBeVisible()
  // Just the wrong entry is emptied. The new passcode stays, so it need not be typed again after
  // each guess.
  await expect(field(page, 'Current passcode')).toHaveValue('')
  await expect(field(page, 'New passcode')).toHaveValue('445566')
  // With the first attempt these four make five wrong guesses, and the fifth brings the lock.
  for (const guess of ['111111', '222222', '333333', '444444']) {
    // The focus returns once a refusal has been handled. Waiting for it keeps the next guess from
    // being typed too early.
    await expect(field(page, 'Current passcode')).toBeFocused()
    await field(page, 'Current passcode').fill(guess)
    await save.click()
    await expect(field(page, 'Current passcode')).toHaveValue('')
  }
  // A count of one also rules out the same message being shown twice.
  await expect(page.getByText(/Too many incorrect attempts. Try again after \d\d:\d\d/)).toHaveCount(1)

  await page.getByRole('button', { name: 'Forgot the current passcode?' }).click()
  // The lock concerns guesses at the passcode, and the account's password still gets through.
  await field(page, 'Account password').fill('sovella-demo-1')
  await save.click()
  await expect(page.getByText('New passcode submitted, waiting for the device to confirm.')).toBeVisible()
  await shop.forward(5)
  // The field for the current passcode is back once the display has had time to confirm.
  await expect(field(page, 'Current passcode')).toBeVisible()
})

test('who signs in without a password is led to set one for a forgotten passcode', async ({ page, shop }) => {
  await shop.signedIn('/devices/21/security')
  // Changes the stored user so that the app takes the account for one without a password. The
  // other fields are kept, and the reload makes the app read them.
  await page.evaluate(() => {
    const user = JSON.parse(localStorage.getItem('user_info') ?? '{}') as object
    localStorage.setItem('user_info', JSON.stringify({ ...user, hasPassword: false }))
  })
  await page.reload()
  await page.getByRole('button', { name: 'Forgot the current passcode?' }).click()
  await expect(field(page, 'Account password')).toBeHidden()
  await page.getByRole('button', { name: 'Set login password' }).click()
  await expect(page).toHaveURL('/settings/security')
})

test('a change whose answer got lost is found by the next reading, and can be withdrawn', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/devices/23/security')
  // The change arrives but its answer does not. The page finds it by reading the lock again and
  // shows it as submitted.
  await shop.answer('/devices/23/settings-lock/password', 'unanswered', 'PUT', 1)
  // An Arabic keyboard has digits of its own.
  await type(page, '٤٤٥٥٦٦', '٢٥٨٠٣٦')
  await page.getByRole('button', { name: 'Save new passcode' }).click()
  await expect(page.getByText('Submitted, waiting for the device to confirm').first()).toBeVisible()
  await expect(page.getByText('The device is offline; it applies once it’s back online.')).toBeVisible()

  await page.getByRole('button', { name: 'Withdraw pending change' }).click()
  await tap(page.getByRole('dialog').getByRole('button', { name: 'Withdraw' }))
  // Withdrawing brings back an empty form, so the single digit typed next is the one thing left to
  // discard.
  await expect(field(page, 'New passcode')).toHaveValue('')
  await field(page, 'New passcode').fill('1')
  await page.getByRole('button', { name: /^Back/ }).click()
  await expect(page.getByRole('dialog')).toContainText('Discard the passcode you entered?')
})

test('three displays get one passcode, each once, although one was refused and one did not answer', async ({
  page,
  shop,
}) => {
  await shop.signedIn('/devices/security')
  for (const name of ['Window left', 'Entrance', 'Queue'])
    await page.getByRole('checkbox', { name: `Select ${name}` }).check()
  await shop.answer('/devices/22/settings-lock/password', 'unanswered', 'PUT', 1)
  // Reading the lock of display 22 fails twice, so the page cannot find out whether the unanswered
  // change arrived.
  await shop.answer('/devices/22/settings-lock', 'fail', 'GET', 2)
  // Notes the device number of each PUT, such as "22" from a path with devices/22. The listener
  // has to be in place before the first submit.
  const sent: string[] = []
  page.on('request', (request) => {
    if (request.method() === 'PUT') sent.push(/devices\/(\d+)/.exec(request.url())?.[1] ?? '')
  })
  await page.getByRole('button', { name: 'Set in bulk', exact: true }).click()
  const sheet = page.getByRole('dialog')
  await type(page, '778899', '000000')
  await tap(sheet.getByRole('button', { name: 'Set passcode' }))
  await expect(sheet).toContainText('We don’t know yet whether this went through.')
  // The new passcode is locked for the retry. Otherwise the remaining displays could end up with
  // another one than those already done.
  await expect(field(page, 'New passcode')).toBeDisabled()

  // Meanwhile the display has confirmed the change that nobody heard of.
  await shop.forward(5)
  await field(page, 'Current passcode').fill('258036')
  await sheet.getByRole('button', { name: 'Retry remaining (2)' }).click()
  await expect(sheet).toContainText('Submitted to 3 devices.')
  // The first round goes to 21, 22 and 24. The retry sends to 21 alone, which had refused 000000,
  // while 22 turns out to have the change already.
  expect(sent).toEqual(['21', '22', '24', '21'])
  await sheet.getByRole('button', { name: 'Done' }).click()
  await expect(page.getByText(/\d selected/)).toBeHidden()
})

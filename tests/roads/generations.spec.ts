/*
 * Follows generations that run on the service while the merchant is on other pages.
 * startGenerations creates the ads or characters through the API, writes them into the tab's
 * session storage and reloads, so that the app takes them up as work already begun. The tests then
 * move the service's time with shop.forward and look at notices, ad lists, the picker and saved
 * characters. A page must be signed in before startGenerations is called, since it borrows the
 * page's token.
 */
import { type Page } from '@playwright/test'
import { aiAd, aiBrief, characterAd, characterBrief } from '../../service/testBodies'
import { expect, test } from './shop'

/**
 * Part of the storage keys below, which must name the signed-in merchant for the app to find the
 * entries.
 */
const MEI = 1

/** Starts generations as pages do that the merchant has left since: known to the service and to this tab. */
async function startGenerations(page: Page, wishes: { name: string; kind: string; customText: string }[]) {
  // The calls go out beside the page's own code, so the token has to be taken from its local
  // storage. Before signing in this would read "Bearer null".
  const headers = {
    authorization: `Bearer ${await page.evaluate(() => localStorage.getItem('access_token'))}`,
  }
  const create = async (path: string, data: object) => {
    const answer = await page.request.post(`/api/v1${path}`, { headers, data })
    return ((await answer.json()) as { data: { id: number } }).data.id
  }
  const tasks = []
  // One after another, so that the returned tasks keep the order of the wishes and the callers can
  // pick them by position.
  for (const { name, kind, customText } of wishes) {
    const isCharacter = kind === 'character'
    const adId = await create('/ads', isCharacter ? characterAd(name, customText) : aiAd({ name }))
    const brief = isCharacter ? characterBrief(customText) : aiBrief({ customText })
    const taskId = await create(`/ads/${adId}/generate?aiConsent=1`, brief)
    const startedAt = new Date().toISOString()
    // Two clocks are noted on purpose: startedAt comes from the test's process, followedSince from
    // the page. With a page clock that is 11 minutes ahead they differ by about 660,000 ms.
    const followedSince = await page.evaluate(() => Date.now())
    tasks.push({ taskId, adId, adName: name, kind, status: 'pending', startedAt, followedSince })
  }
  // This replaces the whole list under the key, so a second call in the same tab leaves just its
  // own tasks there.
  await page.evaluate(([key, value]) => sessionStorage.setItem(key, value), [
    `tarvo-gen-tasks:${MEI}`,
    JSON.stringify(tasks),
  ] as const)
  // The entry was written behind the app's back, and a fresh start makes it read the list.
  await page.reload()
  return tasks
}

test('on a phone whose clock is ahead, a generation is followed to another page and its notice leads to the ad', async ({
  page,
  shop,
}) => {
  // Installed before the first page opens, so that the app sees no other time. 11 * 60_000 is
  // 660,000 ms, or eleven minutes.
  await page.clock.install({ time: Date.now() + 11 * 60_000 })
  await shop.signedIn('/templates')
  // The custom text steers the outcome here: "fail: HTTP 429" ends in the notice about too many
  // requests, "Soup" in a finished ad.
  const [lunch] = await startGenerations(page, [
    { name: 'Winter lunch', kind: 'ad', customText: 'Soup' },
    { name: 'Tea time', kind: 'ad', customText: 'fail: HTTP 429' },
  ])
  await page.getByRole('link', { name: 'Devices' }).click()
  // Asked in the middle of its work, the service has nothing to tell yet.
  await shop.forward(3)
  // Moves the page's clock by four seconds, which fires the timers due in that span while the work
  // is still unfinished. The service then goes 8 further, and 3 + 8 makes the 11 that the other
  // tests forward at once.
  await page.clock.runFor(4000)
  await shop.forward(8)

  await expect(page.getByRole('alert').filter({ hasText: 'Tea time' })).toContainText('Too many requests')
  await page.getByRole('button', { name: 'Winter lunch' }).click()
  await expect(page).toHaveURL(`/ad/${lunch?.adId}`)
  // Following a notice also takes it away.
  await expect(page.getByRole('alert').filter({ hasText: 'Winter lunch' })).toHaveCount(0)
})

test('notices take turns and leave the next step free', async ({ page, shop }) => {
  await shop.signedIn('/templates')
  const names = ['Winter lunch', 'Tea time', 'Supper']
  await startGenerations(
    page,
    names.map((name) => ({ name, kind: 'ad', customText: 'Soup' })),
  )
  await shop.forward(11)
  const notices = page.getByRole('alert').filter({ hasText: 'Generation complete' })
  await page.getByRole('link', { name: 'Devices' }).click()
  // Three generations are done but two notices show, and the third waits for a free place.
  await expect(notices).toHaveCount(2)
  await page.getByRole('button', { name: 'Add device' }).click()
  await expect(page).toHaveURL(/\/devices\/bind/)
  // A trial click checks that the button can be reached without pressing it, so a notice lying
  // over it would fail here.
  await page.getByRole('button', { name: 'Scan to add' }).click({ trial: true })

  // Closing one notice frees a place, and the waiting "Supper" moves up.
  await notices.filter({ hasText: 'Winter lunch' }).getByRole('button', { name: 'Close' }).click()
  await expect(notices.filter({ hasText: 'Supper' })).toBeVisible()
})

test('my ads and the picker of a task show what was made while they were open', async ({ page, shop }) => {
  await shop.signedIn('/profile?tab=ads&storeId=all')
  await startGenerations(page, [{ name: 'Winter lunch', kind: 'ad', customText: 'Soup' }])
  const tile = page.getByRole('listitem').filter({ hasText: 'Winter lunch' })
  await expect(tile).toContainText('AI is creating')
  await shop.forward(11)
  await expect(tile).toContainText('Not scheduled')

  await page.goto('/devices/25/new-task')
  await startGenerations(page, [{ name: 'Tea time', kind: 'ad', customText: 'Soup' }])
  await page.getByRole('button', { name: 'Choose ad media' }).click()
  const picker = page.getByRole('dialog')
  // Seeing the older ad first proves that the picker had loaded before the new one was finished.
  // What appears afterwards came in while it was open.
  await expect(picker.getByRole('button', { name: /Winter lunch/ })).toBeVisible()
  await shop.forward(11)
  await expect(picker.getByRole('button', { name: /Tea time/ })).toBeVisible()
})

test('a character is saved wherever the merchant is when it is done', async ({ page, shop }) => {
  await shop.signedIn('/templates')
  const [mascot] = await startGenerations(page, [
    { name: 'Noodle mascot', kind: 'character', customText: 'A smiling cook' },
  ])
  // The later fields win over the spread ones: startedAt turns from an ISO string into
  // milliseconds, and the prompt is added to the task's ids.
  const job = { ...mascot, startedAt: Date.now(), name: 'Noodle mascot', prompt: 'A smiling cook' }
  await page.evaluate(([key, value]) => localStorage.setItem(key, value), [
    `tarvo-character-job-v1:${MEI}`,
    JSON.stringify(job),
  ] as const)
  await shop.forward(11)
  await page.getByRole('button', { name: 'Saved to my favorite characters' }).click()
  await expect(page).toHaveURL(/\/characters\?selected=/)
})

import { randomUUID } from 'node:crypto'
import { expect, test as base, type APIRequestContext, type Locator, type Page } from '@playwright/test'

interface Refusal {
  code: number
  message: string
  data: object
  status: number
}

interface Shop {
  /** Moves the service's clock. */
  forward(seconds: number): Promise<void>
  /** Makes an endpoint fail, hang, answer 404 or refuse, or its connection break; "off" ends it. */
  answer(path: string, answer: string | Refusal, method?: string, times?: number): Promise<void>
  /** Opens a page as the seeded merchant, past the splash. */
  signedIn(address?: string, account?: { username: string; password: string }): Promise<void>
}

/**
 * Each test has a shop of its own on the service, fresh from the seed, and a phone on which the terms have been
 * accepted. `test.use({ termsAccepted: false })` gives a new phone, which asks for them on the home page.
 */
export const test = base.extend<{ termsAccepted: boolean; world: string; shop: Shop }>({
  termsAccepted: [true, { option: true }],
  world: async ({}, use) => use(randomUUID()),
  extraHTTPHeaders: async ({ world }, use) => use({ 'x-world': world }),
  page: async ({ page }, use) => {
    const missing: string[] = []
    page.on('console', (message) => {
      if (message.text().startsWith('No text')) missing.push(message.text())
    })
    await use(page)
    expect(missing).toEqual([])
  },
  shop: async ({ page, request, termsAccepted }, use) => {
    await page.addInitScript(() => sessionStorage.setItem('tarvo-splash-shown', '1'))
    if (termsAccepted) await page.addInitScript(acceptTerms)
    await use({
      forward: async (seconds) => {
        await request.post('/service/clock', { data: { forward: seconds } })
      },
      answer: async (path, answer, method, times) => {
        await request.post('/service/switches', { data: { path, answer, method, times } })
      },
      signedIn: async (address = '/', account = { username: 'mei.noodles', password: 'sovella-demo-1' }) => {
        const answer = await request.post('/api/v1/auth/login', { data: account })
        const { data } = (await answer.json()) as { data: Session }
        await page.addInitScript(keepSession, data)
        await page.goto(address)
      },
    })
  },
})

interface Session {
  accessToken: string
  refreshToken: string
  user: object
}

function keepSession({ accessToken, refreshToken, user }: Session): void {
  if (sessionStorage.getItem('signed-in-by-test')) return
  sessionStorage.setItem('signed-in-by-test', '1')
  localStorage.setItem('access_token', accessToken)
  localStorage.setItem('refresh_token', refreshToken)
  localStorage.setItem('user_info', JSON.stringify(user))
}

function acceptTerms(): void {
  const consent = { version: 'HK-1.2', choice: 'accepted', acceptedAt: '2026-12-01T08:00:00.000Z' }
  localStorage.setItem('tarvo-legal-consent-v1', JSON.stringify(consent))
}

export async function speak(page: Page, locale: string): Promise<void> {
  await page.addInitScript((code) => localStorage.setItem('locale', code), locale)
}

/** What has just come up takes a tap for the second half of a double tap, until somebody can have seen it. */
export async function tap(button: Locator, options?: { force: boolean }): Promise<void> {
  await button.waitFor()
  await button.page().waitForTimeout(500)
  await button.click(options)
}

/** The newest code that the service sent by e-mail. */
export async function lastCode(request: APIRequestContext): Promise<string> {
  const answer = await request.get('/service/codes')
  const { data } = (await answer.json()) as { data: { code: string }[] }
  return data[0]?.code ?? 'no code was sent'
}

export { expect }

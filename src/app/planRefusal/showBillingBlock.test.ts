import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { purchasesHidden } from '@/core/platform/platform'
import { router } from '../router'
import { showBillingBlock } from './showBillingBlock'

vi.mock('@/core/platform/platform', async (original) => ({
  ...(await original<object>()),
  purchasesHidden: vi.fn(() => false),
}))

const dialogs = () => Array.from(document.querySelectorAll<HTMLElement>('.van-dialog'))
const press = (button: string) => document.querySelector<HTMLElement>(`.van-dialog__${button}`)?.click()

beforeEach(() => {
  document.body.innerHTML = ''
  vi.spyOn(apiClient, 'get').mockRejectedValue(new Error('no answer'))
  vi.spyOn(router, 'push').mockReset().mockResolvedValue(undefined)
})

async function refuse(): Promise<void> {
  void showBillingBlock('quota_exceeded')
  await vi.dynamicImportSettled()
  await flushPromises()
}

it('shows one dialog for several refusals, with the way to support', async () => {
  await refuse()
  await refuse()
  expect(dialogs().map((dialog) => dialog.getAttribute('aria-label'))).toEqual(['Not enough credits'])
  press('confirm')
  await flushPromises()
  expect(router.push).toHaveBeenCalledWith('/settings/support')
})

it('can be refused again after a step back closed the dialog', async () => {
  await refuse()
  window.dispatchEvent(new PopStateEvent('popstate'))
  await flushPromises()
  expect(router.push).not.toHaveBeenCalled()
  document.body.innerHTML = ''
  await refuse()
  expect(dialogs()).toHaveLength(1)
  press('cancel')
  await flushPromises()
  expect(router.push).not.toHaveBeenCalled()
})

const points = {
  pointsMonthlyTotal: 0,
  pointsMonthlyUsed: 0,
  pointsMonthlyRemaining: 0,
  pointsExtra: 0,
  pointsAvailable: 0,
  pointsPrices: { image: 10, video720p: 20, video1080p: 32 },
}
it.each([
  [{ ...points, pointsMonthlyTotal: 400 }, 'Not enough credits'],
  [points, 'Your plan has no monthly credits'],
  [{ imageQuotaTotal: 300 }, 'Not enough quota left'],
])('names what a plan with %o has run out of', async (plan, title) => {
  vi.spyOn(apiClient, 'get').mockResolvedValue({ code: 0, message: '', data: plan })
  await refuse()
  expect(dialogs()[0]?.getAttribute('aria-label')).toBe(title)
  press('cancel')
})

it('talks of no purchase where the app sells nothing', async () => {
  vi.mocked(purchasesHidden).mockReturnValue(true)
  await refuse()
  expect(document.querySelector('.van-dialog__footer')?.textContent).toBe('OK')
  press('confirm')
  await flushPromises()
  expect(router.push).not.toHaveBeenCalled()
})

import { expect, test, vi } from 'vitest'
import * as platform from '@/core/platform/platform'
import { signInAs } from '@/core/stores/signInAs'
import { settingsHomeGroups } from './homeGroups'

vi.mock('@/core/platform/platform', { spy: true })

const rows = () => settingsHomeGroups(null, () => {}).flatMap((group) => group.rows)

test.each([
  ['a browser', false, false, { storage: false, billing: '/billing?view=plans' }],
  ['a phone', true, false, { storage: true, billing: '/billing?view=plans' }],
  ['a phone where nothing is sold', true, true, { storage: true, billing: '/billing' }],
])('in %s', (_, isNative, hidesPurchases, expected) => {
  vi.mocked(platform.isNativePlatform).mockReturnValue(isNative)
  vi.mocked(platform.purchasesHidden).mockReturnValue(hidesPurchases)
  expect({
    storage: rows().some(({ key }) => key === 'storage'),
    billing: rows().find(({ key }) => key === 'billing')?.path,
  }).toEqual(expected)
})

test('a deletion that was asked for stands with its date', () => {
  const { userInfo } = signInAs(1, { deletionScheduledAt: '2026-12-30T12:00:00' })
  const hint = settingsHomeGroups(userInfo, () => {}).at(-1)?.rows[0]?.hint
  expect(hint).toContain('12/30/2026')
})

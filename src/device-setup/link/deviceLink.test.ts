/*
 * Checks which link `getBleLink` makes, and that it keeps a link that was made but not a failure.
 */
import { expect, it, vi } from 'vitest'
import { isBleSupported } from '@/core/platform/platform'

vi.mock('@/core/platform/platform', () => ({ isBleSupported: vi.fn(() => true) }))

it('has no link in a browser', async () => {
  vi.mocked(isBleSupported).mockReturnValueOnce(false)
  const { getBleLink } = await import('./deviceLink')
  const link = await getBleLink()
  expect([link.kind, await link.availability(), await link.scan()]).toEqual([
    'unsupported',
    'unsupported',
    [],
  ])
})

it('tries again after the code for Bluetooth could not be loaded', async () => {
  // The module holds its link in a variable, so without a fresh copy the unsupported link of the
  // test above would come back.
  vi.resetModules()
  const createNativeBleAdapter = vi.fn()
  createNativeBleAdapter.mockImplementationOnce(() => {
    throw new Error('Not there.')
  })
  createNativeBleAdapter.mockReturnValue({ simulated: false })
  // Unlike `vi.mock`, this is not hoisted and works for imports that come after it.
  vi.doMock('@/core/platform/bluetooth', () => ({ createNativeBleAdapter }))
  const { getBleLink } = await import('./deviceLink')
  await expect(getBleLink()).rejects.toMatchObject({ code: 'link_failed' })
  const link = await getBleLink()
  expect(link.kind).toBe('native')
  expect(await getBleLink()).toBe(link)
})

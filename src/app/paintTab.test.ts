import { expect, it, vi } from 'vitest'
import { paintTab } from './paintTab'

it.each([
  ['another tab', 'home', 'devices', 'visible', true],
  ['the same tab', 'home', 'home', 'visible', false],
  ['a page without tabs', 'home', undefined, 'visible', false],
  ['another tab, out of sight', 'home', 'devices', 'hidden', false],
] as const)('on the way to %s, waits for the screen: %4$s', async (_, from, to, visibility, waits) => {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(visibility)
  const frame = vi.spyOn(window, 'requestAnimationFrame')
  await paintTab({ meta: { tab: to } }, { meta: { tab: from } })
  expect(frame.mock.calls.length > 0).toBe(waits)
})

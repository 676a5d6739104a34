/*
 * Checks which way a file leaves the phone, whether a share button shows, and why a film is held
 * back. The platform checks are spied on and navigator is stubbed, so each case describes a phone
 * through runOn. That call has to come first, because the functions under test ask the platform
 * anew each time.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import * as platform from '@/core/platform/platform'
import * as plugin from '@/core/platform/sharePlugin'
import { canShareTarget, detectSharePath, SHARE_VIDEO_MAX_BYTES, videoBlockReason } from './paths'

/** A phone whose share sheet takes files of some kinds. */
function runOn(where: 'web' | 'ios' | 'native' | 'none', takes: readonly string[] = []): void {
  vi.spyOn(platform, 'isNativePlatform').mockReturnValue(where !== 'web')
  vi.spyOn(platform, 'isIOS').mockReturnValue(where === 'ios')
  vi.spyOn(plugin, 'nativeShareAvailable').mockReturnValue(where === 'native')
  // Like the real check, it refuses the whole set if one type is not taken. With an empty list
  // navigator has no share function at all, and canShareFile stops at its typeof check.
  const canShare = ({ files = [] }: ShareData) => files.every(({ type }) => takes.includes(type))
  vi.stubGlobal('navigator', takes.length ? { share: () => {}, canShare } : {})
}
// Spies and stubbed globals are undone separately, as restoring mocks leaves navigator stubbed.
beforeEach(() => vi.restoreAllMocks())
afterEach(() => vi.unstubAllGlobals())

it.each([
  ['web', [], true, true],
  ['native', [], true, true],
  ['none', [], false, false],
  ['ios', [], false, false],
  // Of a film that the share sheet refuses there is still the cover.
  ['ios', ['image/png'], true, true],
] as const)('offers to share where the phone can: %s, %j', (where, takes, image, video) => {
  runOn(where, takes)
  expect(detectSharePath()).toBe(where)
  expect(canShareTarget({ kind: 'asset', mediaKind: 'image' })).toBe(image)
  expect(canShareTarget({ kind: 'asset', mediaKind: 'video' })).toBe(video)
  expect(canShareTarget({ kind: 'template' })).toBe(true)
})

// The limit itself still passes and one byte more does not. A size of -1 means unknown and never
// counts as too large, and an empty type is refused on the native path just like a wrong one.
it.each([
  [SHARE_VIDEO_MAX_BYTES, 'video/mp4', 'native', ''],
  [SHARE_VIDEO_MAX_BYTES + 1, 'video/mp4', 'web', 'too_large'],
  [-1, 'video/quicktime', 'native', 'app_format'],
  [-1, '', 'native', 'app_format'],
  [-1, 'video/quicktime', 'web', ''],
] as const)('a film of %d bytes and type "%s" on %s: "%s"', (size, mime, path, reason) => {
  expect(videoBlockReason({ index: 0, type: 'video', url: '', size, mime }, path)).toBe(reason)
})

import { isIOS, isNativePlatform } from '@/core/platform/platform'
import { nativeShareAvailable } from '@/core/platform/sharePlugin'
import type { ShareItem } from './records'
import type { ShareMediaKind } from './target'

/**
 * How a file leaves the app: by the browser and the platforms' own pages, by the system's share sheet, or by the native
 * part of the Android app. "none" is an Android app without it.
 */
export type SharePath = 'web' | 'ios' | 'native' | 'none'

export const SHARE_VIDEO_MAX_BYTES = 300 * 1024 * 1024

export function detectSharePath(): SharePath {
  if (!isNativePlatform()) return 'web'
  if (isIOS()) return 'ios'
  return nativeShareAvailable() ? 'native' : 'none'
}

/** Whether the system's share sheet takes this very file. */
export function canShareFile(file: File): boolean {
  try {
    return typeof navigator.share === 'function' && navigator.canShare({ files: [file] })
  } catch {
    return false
  }
}

const PROBES = { image: ['tarvo.png', 'image/png'], video: ['tarvo.mp4', 'video/mp4'] } as const

function systemShareSupports(kind: ShareMediaKind): boolean {
  const [name, type] = PROBES[kind]
  return canShareFile(new File([new Uint8Array(1)], name, { type }))
}

export function pathSupports(path: SharePath, kind: ShareMediaKind): boolean {
  return path === 'ios' ? systemShareSupports(kind) : path !== 'none'
}

/** Whether to show a share button at all. */
export function canShareTarget(
  target: { kind: 'template' } | { kind: 'asset'; mediaKind: ShareMediaKind },
): boolean {
  if (target.kind === 'template') return true
  const path = detectSharePath()
  // Of a film that cannot go itself there is still the cover.
  return pathSupports(path, target.mediaKind) || pathSupports(path, 'image')
}

export type VideoBlock = 'too_large' | 'app_format'

/** Why a film cannot go out itself; the empty text when it can. */
export function videoBlockReason({ size, mime }: ShareItem, path: SharePath): VideoBlock | '' {
  if (size > SHARE_VIDEO_MAX_BYTES) return 'too_large'
  return path === 'native' && mime !== 'video/mp4' ? 'app_format' : ''
}

/*
 * Names the platforms in tile order and gives the page a browser opens for each. The type comes
 * from the list and the table is keyed by it, so a platform added without its pages does not
 * compile.
 */
import type { ShareMediaKind } from './target'

/** In the order of their tiles. */
export const SHARE_PLATFORMS = ['red', 'facebook', 'x', 'youtube'] as const
export type SharePlatform = (typeof SHARE_PLATFORMS)[number]

/**
 * Only youtube has different pages for the two kinds.
 */
const PUBLISH_PAGES: Readonly<Record<SharePlatform, Readonly<Record<ShareMediaKind, string>>>> = {
  red: {
    image: 'https://creator.xiaohongshu.com/publish/publish',
    video: 'https://creator.xiaohongshu.com/publish/publish',
  },
  facebook: { image: 'https://www.facebook.com/', video: 'https://www.facebook.com/' },
  x: { image: 'https://x.com/intent/post', video: 'https://x.com/intent/post' },
  youtube: { image: 'https://www.youtube.com/', video: 'https://www.youtube.com/upload' },
}

/** Where a browser's user adds the downloaded file. */
export function publishPageUrl(platform: SharePlatform, kind: ShareMediaKind): string {
  return PUBLISH_PAGES[platform][kind]
}

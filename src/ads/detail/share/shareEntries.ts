import type { Ad } from '@/core/api/adRecord'
import { t } from '@/core/messages/catalog'
import { canShareTarget } from '@/sharing/paths'
import type { ShareItem } from '@/sharing/records'
import type { SharedMedium } from '@/sharing/target'

/** One medium of a work that this phone can share. */
export interface ShareEntry {
  type: ShareItem['type']
  url: string
  /** Its number among the work's media; 0 for the only one. */
  number: number
}

export function shareEntries(items: readonly ShareItem[]): ShareEntry[] {
  return items
    .filter(({ type }) => canShareTarget({ kind: 'asset', mediaKind: type }))
    .map(({ type, url, index }) => ({ type, url, number: items.length > 1 ? index + 1 : 0 }))
}

export function sharedMedium({ id, name }: Ad, { type, url, number }: ShareEntry): SharedMedium {
  const title = name || t('adDetail.unnamed')
  return {
    kind: 'asset',
    adId: id,
    mediaKind: type,
    mediaUrl: url,
    title: number ? `${title} · ${t('share.entry.pickItem', { n: number })}` : title,
  }
}

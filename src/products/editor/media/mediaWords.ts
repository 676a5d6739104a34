import { t } from '@/core/messages/catalog'
import type { ProductMediaItem } from '../../productRecord'

/** What a screen reader calls one of the media; the first is the cover. */
export function mediaLabel({ type }: ProductMediaItem, index: number): string {
  const n = index + 1
  if (type === 'video') return t(index === 0 ? 'prod.videoCoverLabel' : 'prod.videoLabel', { n })
  return t(index === 0 ? 'prod.coverLabel' : 'prod.imageLabel', { n })
}

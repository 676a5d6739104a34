import type { Ad } from '@/core/api/adRecord'
import { optimizedImageUrl, type ImagePreset } from '@/core/media/imageUrl'
import { t } from '@/core/messages/catalog'
import { playableMedia } from './playableMedia'

export function workName({ name }: Pick<Ad, 'name'>): string {
  return name || t('adDetail.unnamed')
}

/** The picture that stands for a work; empty when there is none yet. */
export function workCover(work: Ad, size: ImagePreset, media = playableMedia(work)): string {
  return optimizedImageUrl(media?.cover || work.coverUrl, size)
}

import type { Ad } from '@/core/api/adRecord'
import { optimizedImageUrl, type ImagePreset } from '@/core/media/imageUrl'
import type { Translate } from '@/core/messages/catalog'
import { playableMedia } from './playableMedia'

export function workName(translate: Translate, { name }: Pick<Ad, 'name'>): string {
  return name || translate('ad.unnamed')
}

/** The picture that stands for a work; empty when there is none yet. */
export function workCover(work: Ad, size: ImagePreset, media = playableMedia(work)): string {
  return optimizedImageUrl(media?.cover || work.coverUrl, size)
}

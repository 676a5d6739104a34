import { currentLocale, t } from '@/core/messages/catalog'
import { backdropLabel } from '../engine/draft/backdrop'
import type { CreationDraft } from '../engine/draft/creationDraft'
import { joinedNames } from '../joinedNames'

/** What a draft uses that somebody may have rights in. */
export function rightsSummary({ images, items, characters, method, backdrop }: CreationDraft): string {
  const products = joinedNames(items.filter(({ productId }) => productId))
  const faces = joinedNames(characters)
  return [
    images.length > 0 && t('creatorFlow.rightsImages', { n: images.length }),
    products && t('creatorFlow.rightsProducts', { names: products }),
    faces && t('tplForm.summaryCharacters', { names: faces }),
    method === 'template' && t('tplForm.rightsBackdrop', { name: backdropLabel(backdrop, currentLocale()) }),
  ]
    .filter(Boolean)
    .join(t('creatorFlow.listSeparator'))
}

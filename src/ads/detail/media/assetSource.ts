import { parseContentData, type Ad } from '@/core/api/adRecord'
import { t } from '@/core/messages/catalog'
import { asRecord, asTexts } from '@/core/records'

interface AssetSource {
  source: 'template' | 'ai' | 'upload' | 'product' | 'none'
  /** With "none": what the merchant is told. */
  message: string
}

const none = (message: string): AssetSource => ({ source: 'none', message })

/** Where a display gets the media of a work from. */
export function assetSource(work: Ad): AssetSource {
  if (work.adType === 'template_image') {
    const hasPicture = work.assets?.some(({ type }) => type === 'image')
    return hasPicture ? { source: 'template', message: '' } : none(t('misc.assetTemplateEmpty'))
  }
  const { generated, images, refVideos, library, products } = parseContentData(work)
  const { imageUrls, videoUrls } = asRecord(generated)
  const stock = asRecord(library)
  const hasAny = (...lists: unknown[]) => lists.some((list) => asTexts(list).length > 0)
  if (hasAny(imageUrls, videoUrls)) return { source: 'ai', message: '' }
  if (hasAny(images, refVideos, stock.images, stock.videos)) return { source: 'upload', message: '' }
  if (Array.isArray(products) && products.length) return { source: 'product', message: '' }
  return none(t('misc.assetEmpty'))
}

import type { Ad } from '@/core/api/adRecord'
import { asRecord, asText, asTexts, fromJson, isId, isRecord } from '@/core/records'

/** What stands in a layout: its products and the texts around them. */
export interface AdTemplateData {
  /** One for each place for a product, in their order. */
  slots: readonly TemplateSlot[]
  topLabel: string
  bottomText: string
  showLogo: boolean
  imageFit: 'cover' | 'contain'
}

export interface TemplateSlot {
  /** 0 for an empty place. */
  productId: number
  /** Which of the product's pictures, from 0. */
  imageIndex: number
  /** "name", "price" and other fields of a product. */
  showFields: readonly string[]
}

export function adTemplateData({ templateData }: Pick<Ad, 'templateData'>): AdTemplateData | null {
  const data = fromJson(templateData)
  if (!isRecord(data)) return null
  const { slots, topLabel, bottomText, showLogo, imageFit } = data
  return {
    slots: (Array.isArray(slots) ? slots : []).map((slot) => {
      const { productId, imageIndex, showFields } = asRecord(slot)
      return {
        productId: isId(productId) ? productId : 0,
        imageIndex: isId(imageIndex) ? imageIndex : 0,
        showFields: asTexts(showFields),
      }
    }),
    topLabel: asText(topLabel),
    bottomText: asText(bottomText),
    showLogo: showLogo !== false,
    imageFit: imageFit === 'cover' ? 'cover' : 'contain',
  }
}

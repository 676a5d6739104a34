import { computed, shallowRef, watch } from 'vue'
import type { Ad } from '@/core/api/adRecord'
import { latestWins } from '@/core/async/latestWins'
import { useContextStore } from '@/core/stores/context'
import { listProducts } from '@/products/api'
import type { Product } from '@/products/productRecord'
import { getLayoutTemplate } from '@/templates/catalog/api'
import type { LayoutSchema, LayoutTemplate } from '@/templates/catalog/rows'
import type { LayoutPreviewProduct } from '@/templates/views/layoutDrawing'
import { adTemplateData, type AdTemplateData } from '../../adTemplateData'
import { adDetailMedia } from './adDetailMedia'
import { productDisplayLines } from './productDisplayLines'

/** What the drawings of a layout take. */
export interface FilledLayout extends Omit<AdTemplateData, 'slots'> {
  schema: LayoutSchema
  aspectRatio: string
  /** In the order of their places. */
  products: readonly (LayoutPreviewProduct | null)[]
  logoUrl: string
}

/** The layout of a work that has no picture yet, filled with the merchant's products. */
export function useLayout(work: () => Ad | null) {
  const context = useContextStore()
  const template = shallowRef<LayoutTemplate | null>(null)
  const products = shallowRef<readonly Product[]>([])
  const isLoading = shallowRef(false)
  const begin = latestWins()

  const layoutId = () => {
    const ad = work()
    return ad?.adType === 'template_image' && !adDetailMedia(ad).length ? (ad.templateId ?? 0) : 0
  }
  watch(
    layoutId,
    async (id) => {
      const isCurrent = begin()
      template.value = null
      isLoading.value = id > 0
      if (!id) return
      // Without them the places for products stay empty.
      listProducts({ page: 1, pageSize: 200 }, { silent: true }).then(
        ({ data }) => isCurrent() && (products.value = data.list),
        () => {},
      )
      // Without its layout the work shows its cover.
      const found = await getLayoutTemplate(id).catch(() => null)
      if (!isCurrent()) return
      template.value = found?.data ?? null
      isLoading.value = false
    },
    { immediate: true },
  )

  const layout = computed((): FilledLayout | null => {
    const ad = work()
    if (!ad || !template.value) return null
    const { schema, aspectRatios } = template.value
    const { slots = [], ...content } = adTemplateData(ad) ?? {}
    return {
      schema,
      aspectRatio: ad.aspectRatio || aspectRatios?.[0] || '9:16',
      topLabel: '',
      bottomText: '',
      showLogo: true,
      imageFit: 'contain',
      ...content,
      products: productDisplayLines(slots, products.value),
      logoUrl: context.stores[0]?.logoUrl ?? '',
    }
  })

  return { template, layout, isLoading }
}

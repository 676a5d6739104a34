import { computed, ref, shallowRef } from 'vue'
import { t } from '@/core/messages/catalog'
import type { Product } from '../../productRecord'
import type { OpenedProduct } from '../useOpenedProduct'
import { emptyProductForm, productToForm, usesPortions, type ProductForm } from './productForm'

export type ProductFormState = ReturnType<typeof useProductForm>

/** What stands in the form, and the product that it was read from. */
export function useProductForm(opened: OpenedProduct) {
  const form = ref('blank' in opened ? opened.blank : emptyProductForm())
  const usePortions = ref(false)
  /** As the service had it when it was last read or saved. */
  const saved = shallowRef<Product | null>(null)
  /** 0 until the product is saved for the first time. */
  const savedId = computed(() => saved.value?.id ?? 0)
  const savedForm = computed(() => saved.value && productToForm(saved.value))
  /** Goes back to the service with a save, so that nobody else's is overwritten. */
  const version = computed(() => saved.value?.updatedAt ?? '')
  /** Counts the forms that took the place of another: what is shown of one starts afresh with each. */
  const revision = ref(0)

  // A price that was read is a number, and the same one typed again a text.
  const snapshot = computed(() =>
    JSON.stringify([form.value, usePortions.value], (_, value: unknown) =>
      typeof value === 'number' ? String(value) : value,
    ),
  )
  const cleanSnapshot = ref(snapshot.value)
  const isChanged = computed(() => snapshot.value !== cleanSnapshot.value)
  /** From here on, what stands in the form counts as saved. */
  const settle = () => void (cleanSnapshot.value = snapshot.value)

  function replace(next: ProductForm): void {
    form.value = next
    usePortions.value = usesPortions(next)
    revision.value++
  }

  /** Notes what the service holds, whatever stands in the form. */
  const remember = (product: Product) => void (saved.value = product)

  function apply(product: Product): void {
    remember(product)
    replace(productToForm(product))
    settle()
  }

  /** A photo joins the pictures, whatever else is being edited. `stored` is the product as the service has it by now. */
  function addPhoto(url: string, stored: Product): void {
    const isClean = !isChanged.value
    form.value.media.push({ type: 'image', url })
    const now = productToForm(stored)
    const others = now.media.filter((item) => item.url !== url)
    const isOnlyNews = JSON.stringify({ ...now, media: others }) === JSON.stringify(savedForm.value)
    // Where somebody has changed more, the next save asks about it.
    if (others.length === now.media.length || !isOnlyNews) return
    remember(stored)
    if (isClean) settle()
  }

  /** Only food is sold in sizes. */
  function setType(type: string): void {
    form.value.templateType = type
    if (type === 'food') return
    usePortions.value = false
    form.value.portions = []
  }

  /** The sizes are named in the merchant's language, as customers read them. */
  function togglePortions(): void {
    const names = ['portionLarge', 'portionMedium', 'portionSmall'].map((size) => t(`productPage.${size}`))
    const blank = { price: '', discountPrice: '', memberPrice: '' }
    form.value.portions = usePortions.value ? names.map((name) => ({ name, ...blank })) : []
  }

  if ('stored' in opened) apply(opened.stored)
  const unfinished = 'stored' in opened ? opened.changes : opened.unfinished?.kept
  if (unfinished) replace(unfinished.form)
  /** Saves of which nobody knows whether the service heard them. */
  const unanswered = shallowRef(('stored' in opened && opened.changes?.unanswered) || [])
  const savedAtFirst = saved.value
  /** When it was typed, for what was left before it was saved. */
  const unfinishedSince = computed(() =>
    unfinished && isChanged.value && saved.value === savedAtFirst ? unfinished.keptAt : 0,
  )

  return {
    form,
    usePortions,
    saved,
    savedId,
    savedForm,
    version,
    revision,
    isChanged,
    unfinishedSince,
    unanswered,
    settle,
    replace,
    remember,
    apply,
    addPhoto,
    setType,
    togglePortions,
  }
}

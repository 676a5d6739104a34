import { computed, ref, shallowRef } from 'vue'
import type { Product } from '@/core/api/productRecord'
import { emptyProductForm, productToForm, usesPortions, type ProductForm } from '../productForm'

export type ProductFormState = ReturnType<typeof useProductForm>

/** What stands in the form, and the product that it was read from. */
export function useProductForm() {
  const form = ref(emptyProductForm())
  const usePortions = ref(false)
  /** 0 until the product is saved for the first time. */
  const savedId = ref(0)
  const savedForm = shallowRef<ProductForm | null>(null)
  /** Goes back to the service with a save, so that nobody else's is overwritten. */
  const version = ref('')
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

  function start(blank = emptyProductForm()): void {
    replace(blank)
    savedId.value = 0
    savedForm.value = null
    version.value = ''
    settle()
  }

  /** Notes what the service holds, whatever stands in the form. */
  function remember(product: Product): void {
    savedId.value = product.id
    savedForm.value = productToForm(product)
    version.value = product.updatedAt ?? ''
  }

  function apply(product: Product): void {
    remember(product)
    replace(productToForm(product))
    settle()
  }

  return {
    form,
    usePortions,
    savedId,
    savedForm,
    version,
    revision,
    isChanged,
    settle,
    replace,
    start,
    remember,
    apply,
  }
}

import { computed, ref, shallowRef } from 'vue'
import { t } from '@/core/messages/catalog'
import { isProductNotFound } from '../api'
import { productMediaList, type Product } from '../productRecord'
import { isStoredAsSent } from './editorRules'
import type { EditorVisit, SaveIntent } from './editorVisit'
import { changedProductFields, productPatch } from './form/productForm'

/** Somebody else has saved the product since it was read. */
interface ProductConflict {
  latest: Product
  /** What the save was for that ran into it. */
  intent: SaveIntent
}

/** The merchant decides between two versions of a product. */
export function useConflict({ record, sending, isHere, markMissing }: EditorVisit) {
  const { form, usePortions, savedId, savedForm } = record
  const conflict = shallowRef<ProductConflict | null>(null)
  const conflictError = ref('')
  const resolving = ref(false)

  /** Lays what was changed here over the newer version. Gives what the save was for, or null when it failed. */
  async function keepMine(): Promise<SaveIntent | null> {
    if (!conflict.value || !savedForm.value || resolving.value) return null
    const { latest, intent } = conflict.value
    const patch = productPatch(form.value, usePortions.value, savedForm.value)
    resolving.value = true
    conflictError.value = ''
    try {
      const stored = await sending.update(patch, latest.updatedAt)
      if (stored.id !== savedId.value || stored.storeId !== form.value.storeId)
        throw new Error('another product')
      if (!isStoredAsSent(patch, stored)) {
        conflict.value = { latest: stored, intent }
        throw new Error('stored otherwise')
      }
      conflict.value = null
      record.apply(stored)
      return isHere() ? intent : null
    } catch (failure) {
      const newer = sending.conflictWith(failure)
      if (newer) conflict.value = { latest: newer, intent }
      if (isProductNotFound(failure)) markMissing()
      else if (newer) conflictError.value = t('prod.conflictAgain')
      else conflictError.value = sending.problemOf(failure)
      return null
    } finally {
      resolving.value = false
    }
  }

  function closeConflict(): void {
    conflict.value = null
    conflictError.value = ''
  }

  /** Whether pictures and films were changed here, and elsewhere too. */
  const conflictMedia = computed(() => {
    const base = savedForm.value
    const mine =
      conflict.value !== null &&
      base !== null &&
      changedProductFields(form.value, usePortions.value, base).includes('media')
    const latest = conflict.value && productMediaList(conflict.value.latest)
    return { mine, lost: mine && JSON.stringify(latest) !== JSON.stringify(base.media) }
  })

  return { conflict, conflictError, conflictMedia, resolving, keepMine, closeConflict }
}

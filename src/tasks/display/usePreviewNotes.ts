import { computed, type Ref } from 'vue'
import { useI18n } from 'vue-i18n'
import type { Ad } from '@/core/api/adRecord'
import { useContextStore } from '@/core/stores/context'
import { impactDevice } from '../impact/impactTexts'
import type { PlacedDevice } from './useDisplay'
import { isFromOtherStore } from './workNotes'

/** What a preview says about the display, and about works that belong to another store. */
export function usePreviewNotes(
  device: Readonly<Ref<PlacedDevice | null>>,
  works: Readonly<Ref<readonly Ad[]>>,
) {
  const { t } = useI18n()
  const context = useContextStore()

  const storeName = computed(() => {
    const { storeId, store } = device.value ?? {}
    return context.stores.find(({ id }) => id === storeId)?.name ?? store?.name ?? ''
  })
  const copyNote = computed(() => {
    const isCopied = works.value.some((work) => device.value && isFromOtherStore(work, device.value))
    return isCopied ? t('nt.copyNote', { store: storeName.value }) : ''
  })
  const about = (placed: PlacedDevice) => ({
    device: impactDevice(placed, storeName.value),
    notes: copyNote.value ? [copyNote.value] : [],
  })

  return { copyNote, about }
}

import { computed, watch } from 'vue'
import { useI18n } from 'vue-i18n'
import { useRoute } from 'vue-router'
import { deviceName } from '@/core/api/devices'
import { useContextStore } from '@/core/stores/context'
import { joined } from '@/core/text/joined'

/** The store that an ad is for, and the display that waits for it. */
export function useStudioPlace(storeId: () => number, waitingId: () => number | undefined) {
  const { t } = useI18n()
  const route = useRoute()
  const context = useContextStore()
  watch(storeId, (id) => void context.loadDevices(id, false, { silent: true }), { immediate: true })

  const store = computed(() => context.stores.find(({ id }) => id === storeId()))
  return computed(() => {
    if (!store.value) return ''
    const asked = Number(route.query.deviceId) || waitingId()
    const display = context.devicesByStore[store.value.id]?.find(({ id }) => id === asked)
    return joined(store.value.name, deviceName(display) || t('creatorFlow.deviceLater'))
  })
}

import { computed, ref, watch } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { updateDevice } from '../api'
import { deviceEditOf, fieldsOf, followDevice, isEdited } from './deviceEdit'
import type { DeviceRecord } from './useDevice'

export type DeviceForm = ReturnType<typeof useDeviceForm>

/** What the merchant changes of a display while its record goes on being read. */
export function useDeviceForm({ device, act, show, refresh }: DeviceRecord) {
  const { t } = useI18n()
  const fields = ref(fieldsOf(null))
  const problem = ref<'' | 'dev.nameRequired' | 'dev.saveFailed'>('')
  const isSaving = ref(false)
  const isChanged = computed(() => isEdited(fields.value, device.value))

  watch(
    device,
    (now, before) => {
      fields.value = followDevice(fields.value, before, now)
      // The save arrived after all, and only its answer was lost.
      if (!isChanged.value) problem.value = ''
    },
    { flush: 'sync' },
  )

  function reset(): void {
    fields.value = fieldsOf(device.value)
    problem.value = ''
  }

  /** True when it is saved. */
  async function save(): Promise<boolean> {
    const known = device.value
    if (!known) return false
    const edit = deviceEditOf(fields.value)
    problem.value = edit.name ? '' : 'dev.nameRequired'
    if (problem.value) return false

    const isSaved = await act(async (isCurrent) => {
      isSaving.value = true
      try {
        const { data } = await updateDevice(known.id, edit)
        if (!isCurrent()) return false
        show({ ...known, ...(data?.id === known.id ? data : edit) })
        reset()
        showToast(t('dev.saved'))
        return true
      } catch {
        if (isCurrent()) problem.value = 'dev.saveFailed'
        return false
      } finally {
        isSaving.value = false
      }
    })
    void refresh()
    return isSaved ?? false
  }

  return { fields, problem, isChanged, isSaving, reset, save }
}

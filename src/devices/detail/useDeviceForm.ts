import { computed, ref, watch } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import type { Device } from '@/core/api/devices'
import { applyChange } from '@/core/async/applyChange'
import { getDevice, updateDevice } from '../api'
import { deviceEditOf, fieldsOf, followDevice, hasEdit, isEdited } from './deviceEdit'
import type { DeviceRecord } from './useDevice'

export type DeviceForm = ReturnType<typeof useDeviceForm>

/** What the merchant changes of a display while its record goes on being read. */
export function useDeviceForm({ device, act, show, refresh }: DeviceRecord) {
  const { t } = useI18n()
  const fields = ref(fieldsOf(null))
  const nameError = ref('')
  /** Why the last try is not saved. */
  const error = ref('')
  const isSaving = ref(false)
  const isChanged = computed(() => isEdited(fields.value, device.value))

  watch(
    device,
    (now, before) => {
      fields.value = followDevice(fields.value, before, now)
      // The save arrived after all, and only its answer was lost.
      if (!isChanged.value) error.value = ''
    },
    { flush: 'sync' },
  )

  function clearErrors(): void {
    nameError.value = error.value = ''
  }

  function reset(): void {
    fields.value = fieldsOf(device.value)
    clearErrors()
  }

  /** True when it is saved. */
  async function save(): Promise<boolean> {
    const known = device.value
    if (!known) return false
    clearErrors()
    if (!deviceEditOf(fields.value).name) nameError.value = t('dev.nameRequired')
    if (nameError.value) return false

    let saved = known
    const read = async () => (await getDevice(known.id, { silent: true })).data
    const send = (now: Device) => {
      // What nobody has touched here goes back as it is now.
      const edit = deviceEditOf(followDevice(fields.value, known, now))
      return applyChange({
        send: async () => void (saved = (await updateDevice(known.id, edit)).data),
        isDone: async () => hasEdit((saved = await read()), edit),
        refused: t('dev.saveFailed'),
      })
    }
    const isSaved = await act(async (isCurrent) => {
      isSaving.value = true
      const outcome = await read().then(send, () => t('dev.saveFailed'))
      isSaving.value = false
      if (!isCurrent()) return false
      if (outcome !== true) {
        error.value = outcome
        return false
      }
      show({ ...known, ...saved })
      reset()
      showToast(t('dev.saved'))
      return true
    })
    void refresh()
    return isSaved ?? false
  }

  return { fields, nameError, error, isChanged, isSaving, clearErrors, reset, save }
}

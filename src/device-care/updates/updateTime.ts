import { ref, watch, type Ref } from 'vue'
import type { Device } from '@/core/api/devices'
import { pickedMoment } from '@/core/format/pickerTime'
import { asText, isRecord } from '@/core/records'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { useUserStore } from '@/core/stores/user'

const MINUTE = 60_000
export const SOONEST = MINUTE
export const LATEST = 30 * 24 * 60 * MINUTE

export type UpdateMethod = 'now' | 'later'

/** A picked time as the service takes it; null for one that is too near, too far or none. */
export function validScheduledAt(at: string, now = Date.now()): string | null {
  const moment = pickedMoment(at)
  return moment >= now + SOONEST && moment <= now + LATEST ? new Date(moment).toISOString() : null
}

interface UpdateTimeDraft {
  /** Where the display stood then. */
  storeId: number | null
  when: UpdateMethod
  at: string
}

function readDraft(value: unknown): UpdateTimeDraft | null {
  if (!isRecord(value) || (value.when !== 'now' && value.when !== 'later')) return null
  return { storeId: Number(value.storeId) || null, when: value.when, at: asText(value.at) }
}

/** When the merchant wants a display updated. It is kept for this visit, unless the display moves to another store. */
export function useUpdateTime(deviceId: number, device: Readonly<Ref<Device | null>>) {
  const user = useUserStore()
  const when = ref<UpdateMethod>('now')
  const at = ref('')
  const draft = storedRecord({
    key: `${userKey('tarvo:upd-draft', user.userInfo?.id)}:${deviceId}`,
    storage: 'session',
    read: readDraft,
  })
  const storeId = () => device.value?.storeId ?? null
  const isUntouched = () => when.value === 'now' && !at.value

  watch(device, (_, before) => {
    const kept = draft.read()
    if (before || !isUntouched() || kept?.storeId !== storeId()) return
    when.value = kept.when
    at.value = kept.at
  })
  watch([when, at], () => {
    if (isUntouched()) draft.remove()
    else if (device.value) draft.write({ storeId: storeId(), when: when.value, at: at.value })
  })

  function reset(): void {
    when.value = 'now'
    at.value = ''
  }
  return { when, at, reset }
}

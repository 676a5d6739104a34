import { computed, reactive, ref } from 'vue'
import type { Device } from '@/core/api/devices'
import type { Store } from '@/core/api/stores'
import { latestWins } from '@/core/async/latestWins'
import { isNonRetryableError, type ApiError } from '@/core/http/errors'
import type { Orientation } from '@/core/media/orientation'
import { t } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import { trimmed } from '@/core/text/trimmed'
import { bindDevice, lookupDevice } from '../api'
import { bindFailureText, classifyBindError } from './bindFailure'
import { lookupRefusal, type Wording } from './lookup'
import { useBindingAttempt } from './useBindingAttempt'
import type { FoundDevice } from './useFindDevice'

const silent = { silent: true }

/** The details of a display that was found, and its binding to the store. */
export function useBindDevice(
  found: FoundDevice,
  store: () => Store | null,
  onBound: (storeId: number) => void,
) {
  const context = useContextStore()
  const begin = latestWins()
  const attempt = useBindingAttempt()
  if (found.isVerified) void attempt.startBindingAttempt(found.code)

  const initialOrientation: Orientation = found.screen?.orientation ?? 'portrait'
  const details = reactive({ name: '', orientation: initialOrientation, placement: '' })
  const hasChanges = computed(
    () =>
      details.name.trim() !== '' ||
      details.placement.trim() !== '' ||
      details.orientation !== initialOrientation,
  )

  const submitting = ref(false)
  const bindError = ref('')

  async function confirmBind(): Promise<void> {
    const target = store()
    if (!target || submitting.value) return
    const isCurrent = begin()
    submitting.value = true
    bindError.value = ''
    try {
      if (found.isVerified) await attempt.renewBindingAttempt(found.code)
      if (!isCurrent()) return
      const { data } = await bindDevice({
        uniqueCode: found.code,
        name: trimmed(details.name),
        storeId: target.id,
        orientation: details.orientation,
        placement: trimmed(details.placement),
        ...(attempt.held.value && { attemptId: attempt.held.value.id }),
      })
      if (isCurrent()) adopt(target.id, data)
    } catch (error) {
      if (isCurrent()) await explain(error as ApiError, target, isCurrent)
    } finally {
      if (isCurrent()) submitting.value = false
    }
  }

  function adopt(storeId: number, device: Device | undefined): void {
    attempt.endBindingAttempt('bound')
    context.selectStore(storeId)
    if (device) {
      context.upsertDevice(device)
      context.selectDevice(storeId, device.id)
    }
    onBound(storeId)
  }

  async function explain(error: ApiError, target: Store, isCurrent: () => boolean): Promise<void> {
    const kind = classifyBindError(error)
    let text = bindFailureText(kind, error)
    // The display may be bound although the answer that said so was lost; the next try then finds it taken.
    if (kind === 'already_bound' || !isNonRetryableError(error)) {
      const lookup = (await lookupDevice(found.code).catch(() => null))?.data
      if (!isCurrent()) return
      if (lookup?.status === 'bound_to_you') {
        const devices = await context.loadDevices(target.id, true, silent)
        if (!isCurrent()) return
        const isListRead = !context.devicesError[target.id]
        // The lookup names the store only, and two stores may share a name: the store's own list decides.
        const bound = isListRead && devices.find(({ uniqueCode }) => uniqueCode === found.code)
        if (bound) return adopt(target.id, bound)
        const [key, params = {}]: Wording = (isListRead && lookupRefusal(lookup)) || ['dev.bindFailed']
        text = t(key, params)
      }
    }
    if (kind !== 'invalid') attempt.endBindingAttempt('failed')
    bindError.value = text
  }

  return { details, hasChanges, submitting, bindError, terminalNote: attempt.terminalNote, confirmBind }
}

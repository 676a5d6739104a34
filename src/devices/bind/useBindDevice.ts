import { computed, reactive, ref, watch } from 'vue'
import type { Device } from '@/core/api/devices'
import type { Store } from '@/core/api/stores'
import { comebacks } from '@/core/async/comebacks'
import { latestWins } from '@/core/async/latestWins'
import { isNonRetryableError, type ApiError } from '@/core/http/errors'
import type { Orientation } from '@/core/media/orientation'
import { t } from '@/core/messages/catalog'
import { purchasesHidden } from '@/core/platform/platform'
import { useContextStore } from '@/core/stores/context'
import { trimmed } from '@/core/text/trimmed'
import { bindDevice, lookupDevice, updateDevice, type DeviceLookup } from '../api'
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
  /** The plan holds no further display, and support can change that. */
  const needsPlan = ref(false)
  /** An earlier try got no clear answer, and the service may hear of it even later. */
  let hasLostTry = false
  /** By that try. How the display hangs is said with it once and for all. */
  const mayBeBound = ref(false)
  watch(comebacks, () => {
    if (mayBeBound.value && !submitting.value) void lookUp(begin())
  })

  async function lookUp(isCurrent: () => boolean): Promise<DeviceLookup | undefined> {
    const lookup = (await lookupDevice(found.code).catch(() => null))?.data
    if (isCurrent() && lookup?.status === 'bindable') mayBeBound.value = false
    return lookup
  }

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

  function adopt(storeId: number, device: Device): void {
    attempt.endBindingAttempt('bound')
    context.selectStore(storeId)
    context.upsertDevice(device)
    context.selectDevice(storeId, device.id)
    onBound(storeId)
  }

  async function explain(error: ApiError, target: Store, isCurrent: () => boolean): Promise<void> {
    const kind = classifyBindError(error)
    const isUnclear = kind === 'failed' && !isNonRetryableError(error)
    let text = isUnclear ? t('dev.bindUnconfirmed') : bindFailureText(kind, error)
    if (isUnclear) hasLostTry = mayBeBound.value = true
    // The display may be bound although the answer that said so was lost; the next try then finds it taken.
    if (kind === 'already_bound' || mayBeBound.value) {
      const lookup = await lookUp(isCurrent)
      if (!isCurrent()) return
      if (lookup?.status === 'bound_to_you') {
        const devices = await context.loadDevices(target.id, true, silent)
        if (!isCurrent()) return
        const isListRead = !context.devicesError[target.id]
        // The lookup names the store only, and two stores may share a name: the store's own list decides.
        const bound = isListRead && devices.find(({ uniqueCode }) => uniqueCode === found.code)
        const current = hasLostTry && bound && (await withDetails(bound).catch(() => null))
        if (!isCurrent()) return
        if (current) return adopt(target.id, current)
        const isElsewhere = isListRead && !bound
        const isByColleague = bound && !hasLostTry
        const [key, params = {}]: Wording = (isElsewhere && lookupRefusal(lookup)) || [
          isByColleague ? 'dev.lookupBoundToYou' : 'dev.bindUnconfirmed',
        ]
        text = t(key, params)
      }
    }
    const isClear = !isUnclear && kind !== 'already_bound'
    if (kind !== 'invalid') attempt.endBindingAttempt(isClear ? 'failed' : 'unclear')
    needsPlan.value = kind === 'quota_exceeded' && !purchasesHidden()
    bindError.value = text
  }

  /** What was typed since an earlier try bound the display. */
  async function withDetails(bound: Device): Promise<Device> {
    const name = trimmed(details.name)
    const placement = trimmed(details.placement)
    if (bound.name === name && (bound.placement ?? '') === placement) return bound
    return (await updateDevice(bound.id, { name, placement })).data
  }

  return {
    details,
    hasChanges,
    submitting,
    mayBeBound,
    bindError,
    needsPlan,
    terminalNote: attempt.terminalNote,
    confirmBind,
  }
}

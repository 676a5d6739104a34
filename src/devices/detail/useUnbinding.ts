import { reactive, watch } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { useRouter } from 'vue-router'
import type { Device } from '@/core/api/devices'
import { isClientError } from '@/core/http/errors'
import { useContextStore } from '@/core/stores/context'
import { getUnbindCheck, unbindDevice } from '../api'
import {
  readUnbindCheck,
  readUnbindCheckFailure,
  unbindErrorCode,
  type UnbindBlock,
  type UnbindVerdict,
} from './unbindRules'
import type { DeviceRecord } from './useDevice'
import type { DeviceForm } from './useDeviceForm'

export type Unbinding = ReturnType<typeof useUnbinding>

/** Lets a display go, once the service says that nothing plays on it and the merchant has typed its name. */
export function useUnbinding({ id, device, reading, act, refresh }: DeviceRecord, form: DeviceForm) {
  const { t } = useI18n()
  const router = useRouter()
  const context = useContextStore()
  const state = reactive({
    sheet: null as 'confirm' | 'blocked' | null,
    block: { active: 0, scheduled: 0 } as UnbindBlock,
    /** Tasks that an offline display has not heard to stop. */
    owedStops: 0,
    isChecking: false,
    hasCheckFailed: false,
    isConfirming: false,
    /** Why the display is still bound. */
    error: '',
    isUnbound: false,
  })
  /** The display while nobody knows whether the service has let it go. */
  let inDoubt: Device | null = null

  function take(verdict: UnbindVerdict): void {
    if (verdict === 'unknown') state.hasCheckFailed = true
    // A display that is gone shows with the next reading.
    else if (verdict !== 'gone') {
      const sheet = 'block' in verdict ? 'blocked' : 'confirm'
      Object.assign(state, { sheet, error: '', ...verdict })
    }
  }

  async function check(): Promise<void> {
    if (!device.value) return
    const verdict = await act(async (isCurrent) => {
      Object.assign(state, { isChecking: true, hasCheckFailed: false })
      const found = await getUnbindCheck(id).then(({ data }) => readUnbindCheck(data), readUnbindCheckFailure)
      state.isChecking = false
      return isCurrent() ? found : undefined
    })
    // Only now its sheet can take the focus.
    if (verdict) take(verdict)
    void refresh()
  }

  function leave({ storeId }: Device): void {
    inDoubt = null
    Object.assign(state, { isUnbound: true, sheet: null })
    form.reset()
    showToast(t('dev.unbound'))
    const store = { path: `/stores/${storeId}/manage`, query: { tab: 'devices' } }
    void router.replace(storeId ? store : '/devices')
  }

  watch(reading, (now) => {
    if (now === 'gone' && inDoubt) leave(inDoubt)
  })

  async function unbind(known: Device): Promise<void> {
    const outcome = await act(async (isCurrent) => {
      const failure = await unbindDevice(id, { silent: true }).then(
        () => 'none',
        (error: unknown) => unbindErrorCode(error) || (isClientError(error) ? 'refused' : 'unknown'),
      )
      return isCurrent() ? failure : 'left'
    })
    switch (outcome) {
      case 'none':
        context.removeDevice(id)
        return leave(known)
      case 'unbind_blocked':
        state.sheet = null
        return check()
      case 'unbind_stop_pending':
        state.error = t('dev.rc.unbindOfflineOldServer')
        return void refresh()
      case 'left':
      case undefined:
        return
    }
    // It may have worked all the same: then the display is gone with this reading or a later one.
    inDoubt = known
    await refresh()
    if (device.value) state.error = t(outcome === 'unknown' ? 'common.unconfirmed' : 'dev.unbindFailed')
  }

  async function confirm(): Promise<void> {
    if (!device.value || state.isConfirming) return
    Object.assign(state, { isConfirming: true, error: '' })
    await unbind(device.value)
    state.isConfirming = false
  }

  const close = () => void (state.sheet = null)

  return { state, check, confirm, close }
}

/*
 * Restores a task change in two calls to the service: a preview fetches the plan and fills the
 * sheet, and the confirmation sends that plan back by its token. The plan token and the request id
 * live outside the sheet, so closing it loses neither. Both calls go through the shared busy guard
 * and the same latest-wins counter. A plan that went stale leads back to a new preview instead of
 * an error.
 */
import { nextTick, reactive } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { useRouter } from 'vue-router'
import { latestWins } from '@/core/async/latestWins'
import { clientErrorText } from '@/core/http/clientErrorText'
import { newRequestId } from '@/core/requestId'
import type { ImpactView } from '../impact/impactView'
import { buildRestoreImpact } from '../impact/restoreImpact'
import { trackChangeEvent } from '../impact/trackChangeEvent'
import { envelopeErrorCode, hasClientErrorCode } from '../submission/refusal'
import { restoredDevices } from './restoredDevices'
import { getRestorePlan, restoreTaskChange } from './taskChange'
import { taskChangeRoute } from './taskChangeRoute'
import type { Busy } from './useBusy'
import type { ChangeRecord } from './useTaskChange'

/** Brings back what is left of the tasks that a change replaced, once the merchant has seen what that does. */
export function useRestore(deviceId: number, { change, refresh }: ChangeRecord, { run }: Busy) {
  const { t } = useI18n()
  const router = useRouter()
  const begin = latestWins()
  const sheet = reactive({
    isShown: false,
    view: null as ImpactView | null,
    notice: '',
    error: '',
    confirmText: '',
  })
  // Set by the preview and sent by the restore; while it is empty, restore does nothing.
  let planToken = ''
  // The same until it is done, also when the sheet is closed in between: an earlier try may have got through.
  let requestId = ''

  const preview = (notice = t('play.ciRestoreRisk')) =>
    run(async () => {
      const shown = change.value
      if (!shown) return
      const isCurrent = begin()
      try {
        const { data: plan } = await getRestorePlan(shown.operationId)
        // An answer that is no longer current must not touch the sheet or the token.
        if (!isCurrent()) return
        if (!plan.restorable) {
          sheet.isShown = false
          showToast(t('td.chgRestoreNone'))
          return await refresh()
        }
        planToken = plan.token
        // Assigned only while empty, so a second preview after an unclear try keeps the id of that
        // try.
        requestId ||= newRequestId()
        Object.assign(sheet, {
          isShown: true,
          view: buildRestoreImpact(plan, restoredDevices(plan, shown)),
          notice,
          error: '',
          confirmText: '',
        })
      } catch (error) {
        if (isCurrent()) showToast(clientErrorText(error, t('td.chgRestoreFailed')))
      }
    })

  async function restore(): Promise<void> {
    let isStale = false
    await run(async () => {
      const operationId = change.value?.operationId
      if (!operationId || !planToken) return
      const isCurrent = begin()
      const track = (name: string) =>
        trackChangeEvent(name, { operationId, kind: 'restore', mode: 'restore' })
      sheet.error = ''
      try {
        const { data } = await restoreTaskChange(operationId, { planToken, requestId })
        if (!isCurrent()) return
        // Only a confirmed success clears the id; the next preview then makes a new one.
        requestId = ''
        sheet.isShown = false
        showToast(t('td.chgRestoreDone'))
        // Vue applies the closed sheet before the route changes.
        await nextTick()
        void router.push(taskChangeRoute(deviceId, data))
      } catch (error) {
        if (!isCurrent()) return
        isStale =
          hasClientErrorCode(error) && error.code === 409 && envelopeErrorCode(error) === 'restore_stale'
        if (isStale) {
          track('preview_stale')
        } else if (hasClientErrorCode(error)) {
          track('recovery_failed')
          sheet.error = clientErrorText(error, t('td.chgRestoreFailed'))
        } else {
          // No error code from the service means the outcome is unknown. The sheet stays open, and
          // confirming again sends the same token and request id.
          track('change_submit_unknown')
          sheet.error = t('nt.submitUnknownRetry')
          sheet.confirmText = t('nt.retrySubmit')
        }
      }
    })
    // Runs after the first run has ended, because preview calls run itself.
    if (isStale) await preview(t('play.ciRecalculated'))
  }

  return { sheet, preview, restore }
}

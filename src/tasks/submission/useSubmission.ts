import { nextTick, ref, shallowRef, watch } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { loadRouteLocation, useRoute, useRouter, type RouteLocationRaw } from 'vue-router'
import { latestWins } from '@/core/async/latestWins'
import { removeCreationFlow } from '@/core/navigation/creationFlow'
import { previousEntry } from '@/core/navigation/previousEntry'
import { useUserStore } from '@/core/stores/user'
import { submissionOutcome, type SubmissionOutcome } from '../changes/outcome'
import {
  clearPendingChange,
  savePendingChange,
  sendChange,
  type PendingChange,
} from '../changes/pendingChange'
import { taskChangeRoute } from '../changes/taskChangeRoute'
import { trackChangeEvent } from '../impact/trackChangeEvent'
import type { AttemptRecord } from './attemptRecord'
import type { Exit } from './useExit'
import type { Impact } from './useImpact'
import { wayOn } from './wayOn'

export type Refusal = Extract<SubmissionOutcome, { kind: 'moved' | 'stale' | 'gone' | 'refused' }>

/**
 * Sends what the merchant confirmed. When the answer is lost, nobody knows whether the display changes: until that is
 * settled nothing else is sent, only the very same request again.
 */
export function useSubmission(deviceId: number, record: AttemptRecord, impact: Impact, exit: Exit) {
  const { t } = useI18n()
  const route = useRoute()
  const router = useRouter()
  const userId = useUserStore().userInfo?.id
  const begin = latestWins()

  const isSubmitting = ref(false)
  const isUnsettled = ref(record.exists())
  /** Null also for one that can no longer be read. */
  const attempt = shallowRef(record.read())

  // The page that tells what became of it must open even when the connection is lost with the answer.
  watch(impact.isShown, (isAsked) => {
    if (isAsked) loadRouteLocation(router.resolve(taskChangeRoute(deviceId, '0'))).catch(() => {})
  })

  async function leadTo(to: RouteLocationRaw): Promise<void> {
    impact.isShown.value = false
    await nextTick()
    await exit.leave(() => (previousEntry() === router.resolve(to).fullPath ? goBack() : router.replace(to)))
  }

  const goBack = () =>
    new Promise<void>((arrive) => {
      const stop = router.afterEach(() => {
        stop()
        arrive()
      })
      router.back()
    })

  function keep(change: PendingChange): void {
    attempt.value = change
    record.write(change)
    savePendingChange(userId, change.body.requestId, change)
  }

  function settle(): void {
    if (attempt.value) clearPendingChange(userId, attempt.value.body.requestId)
    record.remove()
    attempt.value = null
    isUnsettled.value = false
  }

  /** What the service refused, or that nothing is known; null when the page has done its work or is gone. */
  async function send(change: PendingChange): Promise<Refusal | 'unknown' | null> {
    const isCurrent = begin()
    isSubmitting.value = true
    keep(change)
    try {
      const outcome = await submissionOutcome(sendChange(change))
      if (!isCurrent()) return null
      if (outcome.kind === 'unknown') return 'unknown'
      settle()
      const next = wayOn(outcome, change)
      if (!next) return outcome as Refusal
      removeCreationFlow(userId ?? 0, router.resolve(change.returnTo).query.flow)
      showToast(next.text)
      await leadTo(next.to)
      return null
    } finally {
      isSubmitting.value = false
    }
  }

  /** What was confirmed. The result tells why nothing was done, where the page can do something about it. */
  async function submit(): Promise<Refusal | null> {
    const question = impact.question.value
    if (!question || isSubmitting.value || isUnsettled.value) return null
    const change = { ...question.change, deviceId, returnTo: route.fullPath, legacyKey: record.key }
    const { kind } = change
    const { mode, version: previewVersion } = question.view
    impact.refusal.value = ''
    const refusal = await send(change)
    if (refusal === 'unknown') {
      const { requestId } = change.body
      isUnsettled.value = true
      trackChangeEvent('change_submit_unknown', { operationId: requestId, kind, mode, previewVersion })
      await leadTo(taskChangeRoute(deviceId, requestId, true))
      return null
    }
    if (refusal?.kind === 'stale') trackChangeEvent('preview_stale', { kind, mode, previewVersion })
    if (refusal) impact.refusal.value = refusal.message || t('nt.publishFailed')
    return refusal
  }

  return { isSubmitting, isUnsettled, attempt, submit, send, settle, leadTo }
}

export type Submission = ReturnType<typeof useSubmission>

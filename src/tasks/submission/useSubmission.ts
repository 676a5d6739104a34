import { nextTick, ref, watch } from 'vue'
import { showToast } from 'vant'
import { loadRouteLocation, useRoute, useRouter, type RouteLocationRaw } from 'vue-router'
import { latestWins } from '@/core/async/latestWins'
import { removeCreationFlow } from '@/core/navigation/creationFlow'
import { previousEntry } from '@/core/navigation/previousEntry'
import { useUserStore } from '@/core/stores/user'
import { taskChangeRoute } from '../changes/taskChangeRoute'
import { useBusy } from '../changes/useBusy'
import { missingWorkText } from '../display/workNotes'
import type { Content } from '../form/useContent'
import { trackChangeEvent } from '../impact/trackChangeEvent'
import { afterPublishing } from './afterPublishing'
import { lastChange, type PendingChange, type Publisher } from './pendingChange'
import { publishOnce, type Publication, type PublishOutcome } from './publishOnce'
import { readRefusal, type Refusal } from './refusal'
import type { Exit } from './useExit'
import { useImpact } from './useImpact'

/**
 * Sends what the merchant confirmed, and leads on to what it has become. When the answer is lost, nobody knows whether
 * the display changes: until that is settled nothing else is sent, only the very same request again.
 */
export function useSubmission(page: Publisher, exit: Exit, content: Content) {
  const { deviceId } = page
  const route = useRoute()
  const router = useRouter()
  const userId = useUserStore().userInfo?.id
  const impact = useImpact()
  const last = lastChange(userId, page)
  const once = publishOnce(last)
  const isUnsettled = ref(last.exists())
  const busy = useBusy()
  const begin = latestWins()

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

  /** Null when the page is gone. */
  async function hear(act: () => Promise<PublishOutcome>): Promise<PublishOutcome | null> {
    const isCurrent = begin()
    const outcome = await act()
    if (!isCurrent()) return null
    isUnsettled.value = last.exists()
    return outcome
  }

  /** The page has done its work, and makes room for what the change has become. */
  async function goOn(change: PendingChange, publication: Publication): Promise<void> {
    const { to, text } = afterPublishing(publication, change)
    removeCreationFlow(userId ?? 0, router.resolve(change.returnTo).query.flow)
    showToast(text)
    await leadTo(to)
  }

  /** The merchant knows what became of it, or does not mind. */
  function settle(): void {
    once.settle()
    isUnsettled.value = false
  }

  /** What was confirmed. The result tells why nothing was done, where the page can do something about it. */
  const submit = () =>
    busy.run(async (): Promise<Refusal | null> => {
      const question = impact.question.value
      if (!question || isUnsettled.value) return null
      const { title: name } = question.view
      const change = { ...question.change, name, deviceId, returnTo: route.fullPath, legacyKey: '' }
      const { mode, version: previewVersion } = question.view
      const context = { kind: change.kind, mode, previewVersion }
      impact.refusal.value = ''
      const outcome = await hear(() => once.submit(change))
      if (outcome?.kind === 'done') await goOn(change, outcome.answer)
      if (outcome?.kind === 'unknown') {
        const { requestId } = change.body
        trackChangeEvent('change_submit_unknown', { operationId: requestId, ...context })
        await leadTo(taskChangeRoute(deviceId, requestId, true))
      }
      if (outcome?.kind !== 'refused') return null
      const refusal = readRefusal(outcome.error)
      // The service does not say what is gone.
      const missing = refusal.kind === 'gone' ? await content.dropGone() : undefined
      if (missing) return { kind: 'work', text: missingWorkText(missing) }
      if (refusal.kind === 'stale') trackChangeEvent('preview_stale', context)
      impact.refusal.value = refusal.text
      return refusal
    })

  return { impact, once, busy, isUnsettled, submit, hear, goOn, settle }
}

export type Submission = ReturnType<typeof useSubmission>

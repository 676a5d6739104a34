import { computed, reactive, ref, watch } from 'vue'
import { useRouter } from 'vue-router'
import { sendOrFind } from '@/core/async/applyChange'
import { latestWins } from '@/core/async/latestWins'
import { errorReason, isRefused } from '@/core/http/errors'
import { useUserStore } from '@/core/stores/user'
import { cancelAccountDeletion } from './api'
import {
  readDeletionCancelReceipt,
  saveDeletionCancelReceipt,
  type DeletionCancelReceipt,
} from './deletionNotice'
import { isDue, stepInstead, type DeletionStatus, type DeletionStep } from './deletionStatus'
import { fetchDeletionStatus, SHORT_WAIT } from './fetchDeletionStatus'
import { openNextStep } from './stepsInHistory'
import { useActions } from './useActions'
import { useDeletionRequest } from './useDeletionRequest'
import { useOwnerProof } from './useOwnerProof'

/** Deleting the account of whoever is signed in, step by step, and taking the request back. */
export function useDeletionFlow(step: () => DeletionStep, tellBusy: (isBusy: boolean) => void) {
  const router = useRouter()
  const user = useUserStore()
  const userId = user.userInfo?.id

  const loading = ref<'loading' | 'failed' | 'ready'>('loading')
  const status = ref<DeletionStatus | null>(null)
  const cancelled = ref<DeletionCancelReceipt | null>(null)
  const agrees = ref(false)
  const isTooLate = ref(false)
  const actions = useActions(tellBusy)
  const { running, error, run } = actions
  const proof = useOwnerProof({ userId, status, reload: load }, actions)

  const open = (next: DeletionStep) => openNextStep(router, next)
  const openInstead = (next: DeletionStep) => router.replace(`/settings/${next}`)

  const beginLoad = latestWins()
  async function load(): Promise<void> {
    const isCurrent = beginLoad()
    error.value = null
    loading.value = 'loading'
    cancelled.value = step() === 'deletion-result' ? readDeletionCancelReceipt(userId ?? 0) : null
    if (step() === 'deletion-result' && !cancelled.value) {
      await openInstead('deletion')
      return
    }

    const next = await fetchDeletionStatus()
    if (!isCurrent()) return
    if (!next) {
      loading.value = 'failed'
      return
    }
    status.value = next
    noteSchedule(next.isPending ? next.scheduledAt || user.userInfo?.deletionScheduledAt : undefined)
    if (next.isPending || !proof.hasBegun()) proof.forget()
    const instead = stepInstead(step(), next, { hasBegun: proof.hasBegun(), isProven: proof.grant() !== '' })
    if (instead) {
      await openInstead(instead)
      return
    }
    if (next.method === 'oauth' && step() === 'deletion-verify') await proof.loadProviders()
    if (isCurrent()) loading.value = 'ready'
  }

  /** The settings and the next sign-in read it from the merchant's record. */
  function noteSchedule(scheduledAt: string | undefined): void {
    const info = user.userInfo
    if (info && (info.deletionScheduledAt || undefined) !== scheduledAt) {
      user.setUserInfo({ ...info, deletionScheduledAt: scheduledAt })
    }
  }

  watch(
    step,
    () => {
      proof.startStep()
      agrees.value = false
      isTooLate.value = false
      void load()
    },
    { immediate: true },
  )

  const ask = useDeletionRequest({ userId, status, proof })
  async function submit(): Promise<void> {
    if (running.value || !status.value) return
    error.value = proof.grant() ? null : { key: 'set.deletion.grantExpired' }
    if (!error.value) await ask()
  }

  async function cancel(): Promise<void> {
    const cancelledAt = await run('cancel', takeBack, showUncancelled)
    if (!cancelledAt) return
    saveDeletionCancelReceipt(userId ?? 0, cancelledAt)
    noteSchedule(undefined)
    await openInstead('deletion-result')
  }

  /** When it happened. The answer can get lost: the status then tells that it did. */
  function takeBack(): Promise<string> {
    const now = () => new Date().toISOString()
    return sendOrFind(
      async () => (await cancelAccountDeletion()).data.cancelledAt || now(),
      async () => ((await fetchDeletionStatus(SHORT_WAIT))?.isPending === false ? now() : null),
    )
  }

  function showUncancelled(refusal: unknown): void {
    const reason = errorReason(refusal)
    if (reason !== 'deletion_due' && reason !== 'not_pending') {
      error.value = { key: isRefused(refusal) ? 'set.deletion.cancelFailed' : 'common.unconfirmed' }
      return
    }
    if (reason === 'deletion_due') isTooLate.value = true
    else noteSchedule(undefined)
    void load()
  }

  return reactive({
    loading,
    status,
    cancelled,
    agrees,
    running,
    error,
    proof,
    isDue: computed(
      () => status.value?.isPending === true && (isTooLate.value || isDue(status.value, proof.now)),
    ),
    load,
    prepare: async () => (await proof.prepare()) && open('deletion-verify'),
    verify: async () => (await proof.verify()) && open('deletion-confirm'),
    verifyWith: async (...chosen: Parameters<typeof proof.verifyWith>) =>
      (await proof.verifyWith(...chosen)) && open('deletion-confirm'),
    submit,
    cancel,
    reviewNotice: () => router.push('/settings/deletion'),
  })
}

export type DeletionFlowState = ReturnType<typeof useDeletionFlow>

import { computed, reactive, ref, watch } from 'vue'
import { useRouter } from 'vue-router'
import { cancelAccountDeletion, getAccountDeletion, requestAccountDeletion } from '@/core/api/auth'
import { latestWins } from '@/core/async/latestWins'
import { errorReason } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { useUserStore } from '@/core/stores/user'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import {
  clearDeletionCancelReceipt,
  readDeletionCancelReceipt,
  saveDeletionCancelReceipt,
  saveDeletionReceipt,
  type DeletionCancelReceipt,
} from './deletionNotice'
import {
  isDue,
  readDeletionStatus,
  stepInstead,
  type DeletionStatus,
  type DeletionStep,
} from './deletionStatus'
import { useActions } from './useActions'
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

  const open = (next: DeletionStep) => router.push(`/settings/${next}`)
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

    const answer = await getAccountDeletion().catch(() => null)
    if (!isCurrent()) return
    const next = readDeletionStatus(answer?.data)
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

  async function submit(): Promise<void> {
    if (running.value || !status.value) return
    error.value = proof.grant() ? null : { key: 'set.deletion.grantExpired' }
    if (error.value) return
    await useConfirmSheet({
      title: t('set.deletion.sheetTitle'),
      message: t('set.deletion.sheetMessage', { days: status.value.coolingOffDays }),
      confirmText: t('set.deletion.sheetConfirm'),
      cancelText: t('set.deletion.sheetCancel'),
      danger: true,
      run: request,
    })
  }

  /** The text says why it was not accepted. */
  async function request(): Promise<string | void> {
    const grant = proof.grant()
    if (!grant) return t('set.deletion.grantExpired')
    try {
      const { data } = await requestAccountDeletion(grant)
      void leave(data?.scheduledAt)
    } catch (refusal) {
      const isExpired = errorReason(refusal) === 'verification_expired'
      return t(isExpired ? 'set.deletion.grantExpired' : 'set.deletion.submitFailed')
    }
  }

  /**
   * Follows an accepted request whatever happened meanwhile: every session of the account has ended, and another call
   * may have learnt so first and closed this page.
   */
  async function leave(scheduledAt: string): Promise<void> {
    saveDeletionReceipt(scheduledAt)
    clearDeletionCancelReceipt()
    proof.forget()
    const isSomebodyElse = user.userInfo && user.userInfo.id !== userId
    if (!isSomebodyElse) await router.replace('/login').catch(() => {})
    user.logoutAfterDeletion(userId)
  }

  async function cancel(): Promise<void> {
    const answer = await run('cancel', cancelAccountDeletion, showUncancelled)
    if (!answer) return
    saveDeletionCancelReceipt(userId ?? 0, answer.data?.cancelledAt || new Date().toISOString())
    noteSchedule(undefined)
    await openInstead('deletion-result')
  }

  function showUncancelled(refusal: unknown): void {
    const reason = errorReason(refusal)
    if (reason !== 'deletion_due' && reason !== 'not_pending') {
      error.value = { key: 'set.deletion.cancelFailed' }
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
    reviewNotice: () => open('deletion'),
  })
}

export type DeletionFlowState = ReturnType<typeof useDeletionFlow>

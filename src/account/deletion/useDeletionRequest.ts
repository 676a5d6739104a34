import type { Ref } from 'vue'
import { useRouter } from 'vue-router'
import { deleteLocalConversations } from '@/chat/conversation/conversationDatabase'
import { sendOrFind } from '@/core/async/applyChange'
import { errorReason, isRefused } from '@/core/http/errors'
import { lastForcedSignOut } from '@/core/http/forcedSignOut'
import { t } from '@/core/messages/catalog'
import { replaceWithPrevious } from '@/core/navigation/replaceWithPrevious'
import { useUserStore } from '@/core/stores/user'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import { requestAccountDeletion } from './api'
import { clearDeletionCancelReceipt, saveDeletionReceipt } from './deletionNotice'
import type { DeletionStatus } from './deletionStatus'
import { fetchDeletionStatus, SHORT_WAIT } from './fetchDeletionStatus'
import { distanceToNotice } from './stepsInHistory'
import type { OwnerProof } from './useOwnerProof'

interface Account {
  userId: number | undefined
  status: Readonly<Ref<DeletionStatus | null>>
  proof: OwnerProof
}

/** The last question. What is accepted signs the merchant out. */
export function useDeletionRequest({ userId, status, proof }: Account) {
  const router = useRouter()
  const user = useUserStore()
  const days = () => status.value?.coolingOffDays ?? 0

  async function ask(): Promise<void> {
    await useConfirmSheet({
      title: t('set.deletion.sheetTitle'),
      message: t('set.deletion.sheetMessage', { days: days() }),
      confirmText: t('set.deletion.sheetConfirm'),
      cancelText: t('set.deletion.sheetCancel'),
      danger: true,
      run: send,
    })
  }

  /** The text says why it was not accepted. */
  async function send(): Promise<string | void> {
    const grant = proof.grant()
    if (!grant) return t('set.deletion.grantExpired')
    const stepsBack = distanceToNotice()
    try {
      const scheduledAt = await sendOrFind(() => request(grant), findSchedule)
      void leave(scheduledAt, stepsBack)
    } catch (refusal) {
      if (!isRefused(refusal)) return t('common.unconfirmed')
      const isExpired = errorReason(refusal) === 'verification_expired'
      return t(isExpired ? 'set.deletion.grantExpired' : 'set.deletion.submitFailed')
    }
  }

  let mayBeAccepted = false
  async function request(grant: string): Promise<string> {
    try {
      return (await requestAccountDeletion(grant)).data.scheduledAt
    } catch (refusal) {
      mayBeAccepted ||= !isRefused(refusal)
      throw refusal
    }
  }

  /** An accepted request whose answer got lost shows in the status, or in that it has ended the session. */
  async function findSchedule(): Promise<string | null> {
    const found = user.userInfo?.id === userId ? await fetchDeletionStatus(SHORT_WAIT) : null
    if (found?.isPending) return found.scheduledAt
    if (!mayBeAccepted || lastForcedSignOut()?.reason !== 'expired') return null
    const end = new Date()
    end.setDate(end.getDate() + days())
    return end.toISOString()
  }

  /**
   * Follows an accepted request whatever happened meanwhile: every session of the account has ended, and another call
   * may have learnt so first and closed this page.
   */
  async function leave(scheduledAt: string, stepsBack: () => number): Promise<void> {
    saveDeletionReceipt(scheduledAt)
    clearDeletionCancelReceipt()
    proof.forget()
    const isSomebodyElse = user.userInfo && user.userInfo.id !== userId
    if (!isSomebodyElse) await replaceWithPrevious(router, '/login', stepsBack()).catch(() => {})
    user.logoutAfterDeletion(userId)
    if (userId) deleteLocalConversations(userId)
  }

  return ask
}

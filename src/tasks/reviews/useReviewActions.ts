import { ref } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { latestWins } from '@/core/async/latestWins'
import { errorCode, type ApiEnvelope } from '@/core/http/errors'
import { publishReviewErrorCode } from '@/playback/reviews/heldForReview'
import {
  appealPublishReview,
  removePublishReview,
  restorePublishReview,
  type PublishReview,
} from '@/playback/reviews/publishReview'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import { refusalText } from '../changes/outcome'
import type { ReviewRecord } from './usePublishReview'

type Answer = Promise<ApiEnvelope<PublishReview>>

const isMissing = (error: unknown) => errorCode(error) === 404

/** What the merchant can do about a review that did not pass. The service's answer becomes the record shown. */
export function useReviewActions({ review, refresh, take, lose }: ReviewRecord) {
  const { t } = useI18n()
  const begin = latestWins()
  const running = ref<'appeal' | 'remove' | 'restore' | null>(null)
  const error = ref('')

  /** True when it is done. `send` gives nothing when the merchant thought better of it. */
  async function act(
    action: 'appeal' | 'remove' | 'restore',
    send: (shown: PublishReview) => Promise<Awaited<Answer> | undefined>,
    words: { done: string; failed: string },
  ): Promise<boolean> {
    if (!review.value || running.value) return false
    const isCurrent = begin()
    running.value = action
    error.value = ''
    try {
      const answer = await send(review.value)
      if (!answer || !isCurrent()) return false
      take(answer.data)
      showToast(words.done)
      return true
    } catch (failure) {
      if (isCurrent()) explain(failure, words.failed)
      return false
    } finally {
      running.value = null
    }
  }

  function explain(failure: unknown, words: string): void {
    if (isMissing(failure)) return lose()
    error.value = refusalText(failure) || words
    // The merchant acted on a record that has changed since.
    if (publishReviewErrorCode(failure)) void refresh()
  }

  const appeal = (reason: string) =>
    act('appeal', ({ id, version }) => appealPublishReview(id, { version, reason }), {
      done: t('pr.appealed'),
      failed: t('pr.appealFailed'),
    })

  const restore = () =>
    act('restore', ({ id, version }) => restorePublishReview(id, version), {
      done: t('pr.restored'),
      failed: t('pr.actionFailed'),
    })

  const remove = () => act('remove', askAndRemove, { done: t('pr.removed'), failed: t('pr.actionFailed') })

  async function askAndRemove({ id, version }: PublishReview) {
    let settled = undefined as Answer | undefined
    await useConfirmSheet({
      title: t('pr.removeTitle'),
      message: t('pr.removeMsg'),
      danger: true,
      confirmText: t('pr.removeConfirm'),
      cancelText: t('pr.removeKeep'),
      run: async () => {
        const sent = removePublishReview(id, version)
        try {
          await sent
        } catch (failure) {
          // Only these say that there is no use in another try.
          const isSettled = isMissing(failure) || publishReviewErrorCode(failure)
          if (!isSettled) return refusalText(failure) || t('pr.actionFailed')
        }
        settled = sent
        return true
      },
    })
    return settled
  }

  return { running, error, appeal, remove, restore }
}

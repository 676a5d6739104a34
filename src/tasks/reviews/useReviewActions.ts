import { ref, watch } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { applyChange } from '@/core/async/applyChange'
import { latestWins } from '@/core/async/latestWins'
import type { ApiEnvelope } from '@/core/http/errors'
import {
  appealPublishReview,
  removePublishReview,
  restorePublishReview,
  type PublishReview,
} from '@/playback/reviews/publishReview'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import type { ReviewRecord } from './usePublishReview'

interface ReviewChange {
  send: () => Promise<ApiEnvelope<PublishReview>>
  isDone: (now: PublishReview) => boolean
  done: string
  refused: string
}

/** What the merchant can do about a review that did not pass. The service's answer becomes the record shown. */
export function useReviewActions({ review, refresh, take }: ReviewRecord) {
  const { t } = useI18n()
  const begin = latestWins()
  const running = ref<'appeal' | 'remove' | 'restore' | null>(null)
  const error = ref('')
  watch(
    () => review.value?.version,
    () => {
      // What became of an earlier try shows in the newer record.
      if (!running.value) error.value = ''
    },
    { flush: 'sync' },
  )

  /** True when it is done. `run` tells why not; it says nothing when the merchant thought better of it. */
  async function act(
    action: 'appeal' | 'remove' | 'restore',
    run: (shown: PublishReview) => Promise<true | string>,
  ): Promise<boolean> {
    if (!review.value || running.value) return false
    running.value = action
    error.value = ''
    const outcome = await run(review.value)
    if (outcome !== true) error.value = outcome
    running.value = null
    return outcome === true
  }

  async function apply({ send, isDone, done, refused }: ReviewChange): Promise<true | string> {
    const isCurrent = begin()
    const outcome = await applyChange({
      send: async () => {
        const { data } = await send()
        if (isCurrent()) take(data)
      },
      isDone: async () => {
        await refresh()
        return review.value !== null && isDone(review.value)
      },
      refused,
    })
    if (outcome === true && isCurrent()) showToast(done)
    return outcome
  }

  const appeal = (reason: string) =>
    act('appeal', ({ id, version }) =>
      apply({
        send: () => appealPublishReview(id, { version, reason }),
        isDone: ({ appealReason }) => appealReason === reason,
        done: t('pr.appealed'),
        refused: t('pr.appealFailed'),
      }),
    )

  const restore = () =>
    act('restore', ({ id, version }) =>
      apply({
        send: () => restorePublishReview(id, version),
        isDone: ({ state }) => state !== 'deleted',
        done: t('pr.restored'),
        refused: t('pr.actionFailed'),
      }),
    )

  const remove = () =>
    act('remove', async ({ id, version }) => {
      let outcome: true | string = ''
      const isSettled = await useConfirmSheet({
        title: t('pr.removeTitle'),
        message: t('pr.removeMsg'),
        danger: true,
        confirmText: t('pr.removeConfirm'),
        cancelText: t('pr.removeKeep'),
        run: async () => {
          outcome = await apply({
            send: () => removePublishReview(id, version),
            isDone: ({ state }) => state === 'deleted',
            done: t('pr.removed'),
            refused: t('pr.actionFailed'),
          })
          // The merchant was asked about a record that has changed since: there is no use in another try.
          return review.value?.version !== version || outcome
        },
      })
      return isSettled ? outcome : ''
    })

  return { running, error, appeal, remove, restore }
}

import { ref, shallowRef } from 'vue'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import { errorCode } from '@/core/http/errors'
import { isId } from '@/core/records'
import { getPublishReview, type PublishReview } from '@/playback/reviews/publishReview'
import { isReviewPending } from '@/playback/reviews/reviewTexts'

/** One review, asked for again as long as its outcome is open. */
export function usePublishReview(id: number) {
  const review = shallowRef<PublishReview | null>(null)
  /** It does not exist, or belongs to somebody else. */
  const isGone = ref(!isId(id))
  /** Of the last load. A review that was loaded before stays. */
  const hasFailed = ref(false)

  const refresh = pollWhileSeen(
    async (isCurrent) => {
      if (isGone.value) return
      try {
        const { data } = await getPublishReview(id)
        if (!isCurrent()) return
        review.value = data
        hasFailed.value = false
      } catch (error) {
        if (!isCurrent()) return
        if (errorCode(error) === 404) lose()
        else hasFailed.value = true
      }
    },
    15_000,
    () => review.value !== null && isReviewPending(review.value.state),
  )

  function lose(): void {
    review.value = null
    isGone.value = true
  }

  /** The record as an action left it. A load that still runs may know an older one, so it gives way to another. */
  function take(changed: PublishReview): void {
    review.value = changed
    void refresh()
  }

  return { review, isGone, hasFailed, refresh, take, lose }
}

export type ReviewRecord = ReturnType<typeof usePublishReview>

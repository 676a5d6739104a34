import { useRecord } from '@/core/async/useRecord'
import { getPublishReview } from '@/playback/reviews/publishReview'
import { isReviewPending } from '@/playback/reviews/reviewTexts'

/** One review, asked for again as long as its outcome is open. */
export function usePublishReview(id: number) {
  const { record: review, ...reading } = useRecord({
    id: () => id,
    request: () => getPublishReview(id),
    pause: 15_000,
    isOpen: ({ state }) => isReviewPending(state),
  })
  return { review, ...reading }
}

export type ReviewRecord = ReturnType<typeof usePublishReview>

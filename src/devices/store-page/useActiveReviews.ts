import { shallowRef, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { listPublishReviews, type PublishReview } from '@/playback/reviews/publishReview'

const LEAST_PAUSE = 30_000

/**
 * How many changes are held for review, by display. Read again as `now` moves on, though not as often; null while
 * nobody could count them.
 */
export function useActiveReviews(isNeeded: MaybeRefOrGetter<boolean>, now: MaybeRefOrGetter<number>) {
  const counts = shallowRef<ReadonlyMap<number, number> | null>(null)
  const begin = latestWins()
  let startedAt = -Infinity

  async function loadActiveReviewCounts(): Promise<void> {
    if (!toValue(isNeeded) || Date.now() - startedAt <= LEAST_PAUSE) return
    startedAt = Date.now()
    const isCurrent = begin()
    const read = await listPublishReviews({ scope: 'active' }).then(
      ({ data }) => (data.truncated ? null : countByDisplay(data.list)),
      () => null,
    )
    if (isCurrent()) counts.value = read
  }
  watch([() => toValue(isNeeded), () => toValue(now)], loadActiveReviewCounts, { immediate: true })

  return counts
}

function countByDisplay(reviews: readonly PublishReview[]): ReadonlyMap<number, number> {
  const counts = new Map<number, number>()
  for (const { id } of reviews.flatMap(({ devices }) => devices)) counts.set(id, (counts.get(id) ?? 0) + 1)
  return counts
}

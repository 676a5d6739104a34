/*
 * Describes a batch to the app in one shape, whether its tasks exist or its content is still under
 * review. Both functions take the batch id from the requestId of the record and build their
 * targets through targetOf.
 */
import type { TaskBatch, TaskBatchTarget } from '@/tasks/batch/taskBatch'
import type { World } from '../core/world'
import type { PublishReview } from '../reviews/records'
import { reviewOf } from '../reviews/reviews'
import type { PlaybackChange } from './records'
import { tasksOfChange } from './takingBack'

/**
 * A display or store that is gone leaves the names undefined and the storeId 0, but the target
 * stays in the list.
 */
function targetOf({ state }: World, displayId: number, scheduleId?: number): TaskBatchTarget {
  const display = state.displays.find(({ id }) => id === displayId)
  const store = state.stores.find(({ id }) => id === display?.storeId)
  return {
    deviceId: displayId,
    storeId: store?.id ?? 0,
    deviceName: display?.name,
    storeName: store?.name,
    scheduleId,
  }
}

/** A batch whose tasks are made. */
export function batchOfChange(world: World, change: PlaybackChange): TaskBatch {
  const targets = tasksOfChange(world, change).map(({ id, displayId }) => targetOf(world, displayId, id))
  return { batchId: change.requestId, state: 'submitted', targets }
}

/** A batch that waits for the approval of its content, or did not get it. */
export function batchOfReview(world: World, review: PublishReview): TaskBatch {
  // Every state but 'rejected' and 'deleted' is told as 'reviewing'. The route looks for a
  // finished change first, so an approved batch with tasks does not end up here.
  const { state } = reviewOf(world, review)
  return {
    batchId: review.requestId ?? '',
    state: state === 'rejected' || state === 'deleted' ? state : 'reviewing',
    reviewId: review.id,
    targets: review.displayIds.map((displayId) => targetOf(world, displayId)),
  }
}

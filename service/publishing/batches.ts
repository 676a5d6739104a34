/*
 * Plans a batch of tasks for several displays, makes it, and tells what became of it. Planning
 * hands out a token for each display; sending brings the tokens back, and `check` compares them
 * with a new plan to see whether anything moved in between. If every display passes, the batch is
 * either held for review or made at once and recorded under its batch id. That id lets a client
 * repeat a request or ask for its result after a lost answer.
 */
import type { Hono } from 'hono'
import type { RejectedTarget } from '@/tasks/batch/batchTargets'
import type { BatchPlan } from '@/tasks/batch/taskBatch'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { mine } from '../core/owner'
import { MINUTE } from '../core/time'
import type { Display } from '../displays/records'
import { needsReview } from '../reviews/reviews'
import { batchOfChange, batchOfReview } from './batchRecord'
import { knownChange } from './changes'
import { worksOf } from './content'
import type { BatchWish, TaskWish } from './records'
import { answerAgain, holdForReview, isHeldForReview, recordChange } from './submissions'
import { batchPlan, newBatch, type BatchBody, type BatchPlanBody } from './taskChecks'
import { planOf, spanOf, type Span } from './taskPlan'
import { addTasks } from './tasks'

/** The display as the merchant chose it, or why it can no longer get anything. */
function targetDisplay(
  c: Call,
  { deviceId, expectStoreId }: BatchPlanBody['targets'][number],
): Display | 'device_unavailable' | 'store_changed' {
  // Looks only among the caller's displays, so another merchant's device is as unavailable as one
  // that does not exist.
  const display = mine(c, c.get('world').state.displays).find(({ id }) => id === deviceId)
  if (!display) return 'device_unavailable'
  return display.storeId === expectStoreId ? display : 'store_changed'
}

/** Whether the display is still as it was planned, and how the tasks in the way on it are treated. */
function check(
  c: Call,
  target: BatchBody['targets'][number],
  span: Span,
): RejectedTarget & Pick<TaskWish, 'mode'> {
  const { deviceId, planToken, resolution: mode } = target
  const display = targetDisplay(c, target)
  if (typeof display === 'string') return { deviceId, status: display, mode }
  const { token, conflicts, modes } = planOf(c.get('world'), display, span)
  // A different token means the display's plan is no longer the one the merchant saw, so the
  // chosen resolution may not fit it.
  if (token !== planToken) return { deviceId, status: 'plan_changed', mode }
  // With nothing in the way the resolution is dropped, whatever was sent.
  if (!conflicts.length) return { deviceId, status: 'ok', mode: '' }
  // The resolution has to be one that the plan offers and has enabled; an empty or disabled one
  // asks the merchant to choose again.
  const isOffered = modes?.some(({ value, enabled }) => enabled && value === mode)
  return { deviceId, status: isOffered ? 'ok' : 'resolution_required', mode }
}

export function batchRoutes(api: Hono<ServiceEnv>): void {
  api.post('/task-batches/plan', async (c) => {
    const world = c.get('world')
    const { targets, ...timing } = (await readBody(c)).as<BatchPlanBody>(batchPlan)
    const span = spanOf(c, timing)
    // A display that cannot be used gets a status and no plan, and the others are planned all the
    // same.
    const plan: BatchPlan = {
      targets: targets.map((target) => {
        const display = targetDisplay(c, target)
        return typeof display === 'string'
          ? { deviceId: target.deviceId, status: display, plan: null }
          : { deviceId: display.id, status: 'ok', plan: planOf(world, display, span) }
      }),
      review: { required: needsReview(world) },
    }
    return done(c, plan)
  })

  api.post('/task-batches', async (c) => {
    const world = c.get('world')
    const body = (await readBody(c)).as<BatchBody>(newBatch)
    const {
      batchId: requestId,
      name,
      targets,
      startNow,
      startTime = '',
      openEnded,
      durationMinutes = 0,
    } = body
    // Has to come before the checks: if the first try made its tasks, the tokens are out of date
    // and a repeat would be refused as 'plan_changed'.
    const again = answerAgain(c, requestId, name)
    if (again) return again

    // All or none: every display is asked before the first one gets its task.
    const span = spanOf(c, body)
    const checked = targets.map((target) => check(c, target, span))
    if (checked.some(({ status }) => status !== 'ok')) {
      const rejected: RejectedTarget[] = checked.map(({ deviceId, status }) => ({ deviceId, status }))
      // Lists the displays that passed too, so the client sees the state of each. The code below
      // relies on refuse not returning.
      refuse(409, 'tasksChanged', { errorCode: 'batch_rejected', targets: rejected })
    }
    const works = worksOf(c, body.items)

    // A null start means at once and a null length means open-ended. The modes carry display ids
    // instead of relying on places, because an approval later leaves out displays that are no
    // longer the account's.
    const wish: BatchWish = {
      kind: 'batch',
      start: startNow ? null : span.start,
      lasts: openEnded ? null : durationMinutes * MINUTE,
      modes: checked.map(({ deviceId, mode }) => ({ displayId: deviceId, mode })),
    }
    const displayIds = targets.map(({ deviceId }) => deviceId)
    if (isHeldForReview(world, name, body)) {
      // The review keeps a single flag for the whole batch, true as soon as one display queues;
      // the exact modes stay in `wish`.
      const queue = checked.some(({ mode }) => mode === 'queue')
      const timing = { startTime, startNow, queue, openEnded, durationMinutes }
      return holdForReview(c, { requestId, name, timing, displayIds }, wish, works)
    }
    // Null from addTasks means the tasks could not be made, which is answered as a conflict and
    // not recorded.
    const made = addTasks(world, displayIds, name, wish, works) ?? refuse(409, 'tasksChanged')
    return recordChange(c, { requestId, name }, made)
  })

  api.get('/task-batches/:id', (c) => {
    const world = c.get('world')
    const id = c.req.param('id')
    const change = knownChange(c, id)
    // The change comes before the review, because a review stays on record after its approval and
    // would hide the tasks that were made. Changes of other kinds are passed over.
    if (change?.kind === 'batch') return done(c, batchOfChange(world, change))
    const review = mine(c, world.state.publishReviews).find(
      ({ kind, requestId }) => kind === 'batch' && requestId === id,
    )
    if (review) return done(c, batchOfReview(world, review))
    return refuse(404, 'notFound', { errorCode: 'batch_not_found' })
  })
}

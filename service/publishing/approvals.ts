import { createMiddleware } from 'hono/factory'
import type { ServiceEnv } from '../core/answers'
import { now, worldAt, type World } from '../core/world'
import type { PublishReview } from '../reviews/records'
import { heldWorks } from './content'
import { insertWorks } from './insertion'
import { keepChange, type Done } from './submissions'
import { addTasks } from './tasks'

function apply(world: World, { name, accountId, displayIds, held }: PublishReview): Done | null {
  const works = held && heldWorks(world, held)
  if (!works) return null
  if (held.kind === 'insert') return insertWorks(world, held, works)
  const own = displayIds.filter((id) =>
    world.state.displays.some((display) => display.id === id && display.accountId === accountId),
  )
  return addTasks(world, own, name, held, works)
}

/**
 * Does what reviews have let through since the last call, each at its own time and the earliest first.
 * As every call does this before anything else, it makes no difference which one comes first.
 */
export const dueApprovals = createMiddleware<ServiceEnv>(async (c, next) => {
  const world = c.get('world')
  const due = world.state.publishReviews
    .filter(({ held, operationId }) => held && !operationId)
    .flatMap((review) => {
      const approval = review.events.find(({ action }) => action === 'approve')
      return approval && approval.at <= now(world) ? [{ review, approval }] : []
    })
    .sort((a, b) => a.approval.at - b.approval.at)
  for (const { review, approval } of due) {
    const then = worldAt(world, approval.at)
    const done = apply(then, review)
    const { requestId = '', accountId, name } = review
    if (done) review.operationId = keepChange(then, { requestId, accountId, name }, done).operationId
    // Its work, its display or its time is gone.
    else approval.action = 'reject'
  }
  await next()
})

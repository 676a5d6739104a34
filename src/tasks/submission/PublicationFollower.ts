import { defineComponent, onScopeDispose, watch } from 'vue'
import { useRoute } from 'vue-router'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import type { Outcome } from '@/core/async/sendOnce'
import { useUserStore } from '@/core/stores/user'
import { openPublications, type OpenPublication } from '@/playback/publications/openPublications'
import { batchDrafts, pendingBatch } from '../batch/batchDraft'
import { batchOnce } from '../batch/batchOnce'
import { taskChangeRoute } from '../changes/taskChangeRoute'
import { isOver, pendingChange, pendingChanges } from './pendingChange'
import { publishOnce } from './publishOnce'

/** A publication that the phone keeps, and how to ask what became of it. */
interface KeptPublication extends Omit<OpenPublication, 'state'> {
  /** Looked at by somebody first, perhaps. */
  review?: boolean
  isOver: boolean
  once: { ask: () => Promise<Outcome<unknown, unknown>>; settle: () => void }
}

function openChanges(userId: number): KeptPublication[] {
  return pendingChanges(userId).map((change) => {
    const { deviceId, name = '', review, body } = change
    const { requestId: id } = body
    return {
      id,
      name,
      review,
      deviceIds: [deviceId],
      isOver: isOver(change),
      to: taskChangeRoute(deviceId, id, true),
      once: publishOnce(pendingChange(userId, id)),
    }
  })
}

function openBatches(userId: number): KeptPublication[] {
  return batchDrafts(userId).flatMap(([draft, { pending }]) => {
    if (!pending) return []
    const { batchId: id, name, targets } = pending.body
    return {
      id,
      name,
      deviceIds: targets.map(({ deviceId }) => deviceId),
      isOver: isOver(pending),
      to: { path: '/devices/schedule/batch', query: { draft } },
      once: batchOnce(pendingBatch(userId, draft)),
    }
  })
}

/** Null once it is settled. */
async function ask({ once, isOver, review, ...kept }: KeptPublication): Promise<OpenPublication | null> {
  const { kind } = await once.ask()
  if (kind === 'refused' && isOver) once.settle()
  if (kind === 'done' || isOver) return null
  if (review) return { ...kept, state: 'unreviewed' }
  return { ...kept, state: kind === 'refused' ? 'missing' : 'unknown' }
}

/**
 * Asks about what was published without an answer, also before the app was closed, and tells the pages about displays.
 * Nothing is sent again here, and nothing shown.
 */
export default defineComponent(() => {
  const user = useUserStore()
  const route = useRoute()

  const refresh = pollWhileSeen(
    async (isCurrent) => {
      const userId = user.userInfo?.id ?? 0
      const kept = [...openChanges(userId), ...openBatches(userId)]
      // What a page has settled is told no longer, however slowly the service answers.
      openPublications.value = openPublications.value.filter(({ id }) => kept.some((one) => one.id === id))
      const asked = await Promise.all(kept.map(ask))
      if (isCurrent()) openPublications.value = asked.filter((one) => one !== null)
    },
    15_000,
    () => openPublications.value.length > 0,
  )
  watch([() => route.path, () => user.userInfo?.id], () => void refresh())
  onScopeDispose(() => (openPublications.value = []))
  return () => null
})

import { sameUser } from '@/core/async/sameUser'
import { isId } from '@/core/records'
import { useUserStore } from '@/core/stores/user'
import { generateAd, generateAdFromTemplate, type GenerationTask } from '@/generation/api'
import { useGenTasksStore } from '@/generation/genTasks'
import { saveCharacterJob, type CharacterJob } from './characterJob'
import type { GenTask } from './genTask'

interface GenerationOrder {
  adId: number
  /** What the notice of its end calls it. */
  adName?: string
  templateKey?: string
  /** The display's task that waits for it; empty for none. */
  flow?: string
  /** For the service. Sent again with the same `requestId` in it, it is the same generation and paid once. */
  request: object
  /** The template's own layout is filled, instead of a picture made from a brief. */
  isLayout?: boolean
  /** The picture becomes a character of the merchant's own. */
  character?: Pick<CharacterJob, 'name' | 'style' | 'prompt' | 'photos' | 'official'>
}

/**
 * Begins a generation and follows it to its end, wherever the merchant goes meanwhile. Rejects as the call does; when
 * no answer came, the same order may be given again. Null when somebody else has signed in since.
 */
export async function beginGeneration(order: GenerationOrder): Promise<GenTask | null> {
  const { adId, request, isLayout } = order
  const isSameUser = sameUser()
  const { data } = await (isLayout ? generateAdFromTemplate : generateAd)(adId, request)
  return isSameUser() ? followGeneration(order, data) : null
}

/** Follows what has come of an order, as `beginGeneration` does with the answer that it gets. */
export function followGeneration(
  { adId, adName, templateKey, flow, character }: Omit<GenerationOrder, 'request'>,
  { id: taskId, status, stage, errorMsg }: GenerationTask,
): GenTask | null {
  if (!isId(taskId)) throw new Error('Missing task ID')
  if (character) {
    const job = { ...character, taskId, adId, startedAt: Date.now() }
    saveCharacterJob(useUserStore().userInfo?.id, job)
  }

  const store = useGenTasksStore()
  // An order that was given before may be over by now.
  const isOver = status === 'done' || status === 'failed'
  const kind = character ? 'character' : 'ad'
  store.track({
    taskId,
    adId,
    adName,
    templateKey,
    flow,
    stage,
    kind,
    status: isOver ? undefined : status,
  })
  if (isOver) store.settle(taskId, status, errorMsg)
  return store.getTask(taskId) ?? null
}

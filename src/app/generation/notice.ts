import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import { classifyAiError } from '@/generation/aiErrors'
import type { GenTask } from '@/generation/genTask'

export type Outcome = GenTask & { notifyAt: number }

/** A generation that ended, and that the merchant is to hear of. */
export function isOutcome(task: GenTask): task is Outcome {
  return (task.status === 'done' || task.status === 'failed') && task.notifyAt !== undefined
}

export function noticeText({ status, errorMsg }: GenTask, isSavedCharacter: boolean): string {
  if (status === 'done') return t(isSavedCharacter ? 'misc.characterDone' : 'misc.genDone')
  const { friendly, hint, technical } = classifyAiError(errorMsg)
  return joined(friendly, hint || technical)
}

/** Where the merchant finds what was generated, and takes it to the task that waits for it. */
export function resultRoute({ kind, adId, flow }: GenTask) {
  return kind === 'character' ? { path: '/characters' } : { path: `/ad/${adId}`, query: { flow } }
}

import { t } from '@/core/messages/catalog'
import { generationErrorKey } from '@/creation/engine/rules/generationError'
import type { Badge } from '@/ui/tone'
import type { CreatorTaskEntry } from '../conversation/taskCard'

/** What the merchant can do with a card follows from it. */
export type CardState = 'running' | 'finished' | 'failed' | 'unconfirmed'

export function cardState({ status, media }: CreatorTaskEntry): CardState {
  if (status === 'failed') return 'failed'
  if (status === 'unknown' || status === 'timedOut') return 'unconfirmed'
  return status === 'done' && media.length > 0 ? 'finished' : 'running'
}

function runningStep({ status, stage }: CreatorTaskEntry) {
  if (status === 'submitting') return status
  // What is done has its pictures a moment later.
  return status === 'done' ? 'saving' : stage
}

export function cardBadge(card: CreatorTaskEntry): Badge {
  const state = cardState(card)
  if (state === 'finished') return { tone: 'success', label: t('creatorFlow.taskCardStatusDone') }
  if (state === 'failed') return { tone: 'danger', label: t('creatorFlow.taskCardStatusFailed') }
  if (state === 'unconfirmed') return { tone: 'warning', label: t('creatorFlow.taskCardStatusUnknown') }
  const labels = {
    submitting: 'creatorFlow.taskCardStatusSubmitting',
    queued: 'creatorFlow.taskCardStatusQueued',
    saving: 'creatorFlow.taskCardStatusSaving',
    generating: 'creatorFlow.taskCardStatusRunning',
  } as const
  return { tone: 'brand', label: t(labels[runningStep(card) || 'generating']) }
}

function failureText({ errorMsg, notSubmitted }: CreatorTaskEntry): string {
  if (errorMsg === 'price_changed') return t('creatorFlow.priceChanged')
  if (errorMsg === 'product_unavailable') return t('creatorFlow.productUnavailable')
  if (notSubmitted && !errorMsg) return t('creatorFlow.taskCardNotSubmitted')
  return t(generationErrorKey(errorMsg))
}

/** What a card says as long as it has no picture to show. */
export function cardMessage(card: CreatorTaskEntry): string {
  const state = cardState(card)
  if (state === 'finished') return ''
  if (state === 'failed') return failureText(card)
  if (state === 'unconfirmed') return t('creatorFlow.taskCardUnknownHint')
  const step = runningStep(card)
  if (step === 'submitting') return t('creatorFlow.submitting')
  if (step === 'queued') return t('creatorFlow.stageQueued')
  if (step === 'saving') return t('creatorFlow.stageSaving')
  return t(card.outputType === 'video' ? 'creatorFlow.stageVideo' : 'creatorFlow.stageImage')
}

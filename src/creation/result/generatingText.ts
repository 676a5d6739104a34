import { t } from '@/core/messages/catalog'
import type { GenStage, GenTaskStatus } from '@/generation/api'
import type { OutputType } from '../engine/draft/creationDraft'

/** "unknown" while nobody can say whether the service has heard of the order. */
export type FollowedStatus = GenTaskStatus | 'none' | 'unknown'

/** How far a generation has come, and what the merchant may do meanwhile. */
export function generatingText(status: FollowedStatus, stage: GenStage, outputType: OutputType): string {
  if (status === 'unknown') return t('aic.submissionUnknownRecover')
  if (status === 'timedOut') return t('creatorFlow.timeoutHint')
  if (stage === 'queued') return t('creatorFlow.stageQueued')
  if (stage === 'saving') return t('creatorFlow.stageSaving')
  if (stage === 'generating')
    return t(outputType === 'video' ? 'creatorFlow.stageVideo' : 'creatorFlow.stageImage')
  return t('creator.generatingHint')
}

import { formatPoints } from '@/billing/points'
import { t } from '@/core/messages/catalog'
import type { CreationDraft } from '../engine/draft/creationDraft'
import type { AiTemplateItem } from '../engine/draft/draftTemplate'
import type { PlanTerms } from '../engine/session/planTerms'
import type { TemplateApplyReport } from './applyTemplate'
import type { TemplateBlocker } from './templateProblems'

type Film = Pick<CreationDraft, 'outputType' | 'videoDuration'>

/** What a generation takes of the plan. Until the plan is known, its own words stand for it. */
export function costText(terms: PlanTerms | null, { outputType, videoDuration }: Film): string {
  if (terms?.cost) return t('creatorFlow.costPoints', { n: formatPoints(terms.cost.points) })
  return outputType === 'video' ? t('tplForm.costVideo', { n: videoDuration }) : t('tplForm.costImage')
}

export function remainingText(terms: PlanTerms | null, { outputType }: Film): string {
  if (!terms || terms.remaining === null) return ''
  const n = terms.remaining
  if (terms.cost) return t('creator.remainingPoints', { n: formatPoints(n) })
  return outputType === 'video' ? t('creator.remainingVideo', { n }) : t('creator.remaining', { n })
}

/** What the merchant is still to do. */
export function blockerText({ code, count }: TemplateBlocker): string {
  return count === undefined ? t(`tplForm.missing_${code}`) : t('tplForm.missing_layoutCount', count)
}

/** What another template has changed besides the look. */
export function changeText(
  { media }: AiTemplateItem,
  { mediaChanged, durationChanged }: TemplateApplyReport,
  { videoDuration }: Pick<CreationDraft, 'videoDuration'>,
  hasLostCharacter: boolean,
): string {
  const isOtherFilm = media === 'video' && (mediaChanged || durationChanged)
  const parts = [
    t('tplForm.changedNotice'),
    isOtherFilm && t('tplForm.changedDuration', { n: videoDuration }),
    media === 'image' && mediaChanged && t('tplForm.changedToImage'),
    hasLostCharacter && t('tplForm.changedCharacters'),
  ]
  return t('tplForm.noticeEnd', { text: parts.filter(Boolean).join(t('tplForm.noticeJoin')) })
}

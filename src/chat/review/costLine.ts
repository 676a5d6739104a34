import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { expectedImageCount } from '@/creation/engine/draft/outputs'
import type { PlanTerms } from '@/creation/engine/session/planTerms'
import { costText, remainingText } from '@/creation/template/formTexts'

function exactCostText(terms: PlanTerms, draft: CreationDraft): string {
  if (terms.cost) return costText(terms, draft)
  if (draft.outputType === 'video') return t('creatorFlow.costVideo', { n: draft.videoDuration })
  const n = expectedImageCount(draft)
  return t('creatorFlow.costImages', { n }, n)
}

/** What the generation takes of the merchant's plan, and what is there. */
export const costLine = (terms: PlanTerms, draft: CreationDraft) =>
  joined(exactCostText(terms, draft), remainingText(terms, draft))

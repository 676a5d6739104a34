import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import { generationLanguageLabel } from '@/generation/generationLanguages'
import type { Fact } from '@/ui/UiFacts.vue'
import { backdropLabel } from '../engine/draft/backdrop'
import type { CreationDraft } from '../engine/draft/creationDraft'
import { filmText, marketLabel, orientationLabel } from '../engine/draft/outputTexts'
import { draftHeadline } from '../engine/request/briefTexts'
import { joinedNames } from '../joinedNames'
import { legacyContent } from '../template/legacy/legacyContent'

/** The name and logo that an ad shows; either may be empty. */
export interface ShownBrand {
  name: string
  logo: string
}

export interface BriefFact extends Fact {
  picture?: string
}

function settingsText(draft: CreationDraft): string {
  const { ratio, market, language, characters, outputType } = draft
  const faces = joinedNames(characters)
  const settings = joined(
    orientationLabel(ratio),
    ratio,
    market && marketLabel(market),
    generationLanguageLabel(language),
    faces && t('tplForm.summaryCharacters', { names: faces }),
  )
  if (outputType === 'image') return settings
  return `${settings}\n${filmText(draft)}`
}

/** What the merchant filled a template with. */
export function templateBrief(draft: CreationDraft, brand: ShownBrand | null = null): BriefFact[] {
  const others = legacyContent(draft).fields.map(({ key, value }) =>
    t('tplForm.labelValue', { label: t(`tplForm.legacy_${key}`), value }),
  )
  const rows: BriefFact[] = [
    { label: t('tplForm.summaryProducts'), value: joinedNames(draft.items) },
    { label: t('tplForm.summarySettings'), value: settingsText(draft) },
    { label: t('tplForm.headline'), value: draftHeadline(draft) },
    { label: t('tplForm.sellingPoints'), value: draft.facts },
    { label: t('tplForm.backdropTitle'), value: backdropLabel(draft.backdrop) },
    { label: t('tplForm.summaryBrand'), value: brand?.name ?? '', picture: brand?.logo },
    { label: t('tplForm.otherRequirements'), value: others.join('\n') },
  ]
  return rows.filter(({ value, picture }) => value.trim() || picture)
}

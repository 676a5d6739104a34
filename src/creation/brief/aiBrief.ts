import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import { generationLanguageLabel } from '@/generation/generationLanguages'
import type { Fact } from '@/ui/UiFacts.vue'
import type { CreationDraft } from '../engine/draft/creationDraft'
import { marketLabel, orientationLabel, outputTypeLabel, videoSizeLabel } from '../engine/draft/outputTexts'

function priceText({ dialogue }: CreationDraft): string {
  const { priceDecision, priceText = '' } = dialogue ?? {}
  if (priceDecision !== 'hidden') return priceText
  return [t('creatorFlow.hidePrice'), priceText.trim()].filter(Boolean).join(t('creatorFlow.listSeparator'))
}

/** "Portrait 9:16", and a square by its ratio alone. */
const shapeText = (ratio: string) => `${orientationLabel(ratio)} ${ratio}`.trim()

function outputText(draft: CreationDraft): string {
  const { outputType, ratio, videoDuration, generateAudio } = draft
  if (outputType === 'image') return joined(outputTypeLabel(outputType), shapeText(ratio))
  return joined(
    outputTypeLabel(outputType),
    t('creator.videoSeconds', { n: videoDuration }),
    videoSizeLabel(draft),
    shapeText(ratio),
    t(generateAudio ? 'creatorFlow.audioOn' : 'creatorFlow.audioOff'),
  )
}

const IMAGE_ROLES = ['material', 'product', 'logo', 'style'] as const

function materialsText({ items, images, imageRoles }: CreationDraft): string {
  const named = items.filter(({ productId, name }) => productId || name)
  return [
    ...named.map(({ productId, name }) => (productId ? t('creatorFlow.materialProduct', { name }) : name)),
    ...images.map((url, index) => {
      const role = IMAGE_ROLES.find((known) => known === imageRoles[url]) ?? 'material'
      return t('creatorFlow.materialImage', { n: index + 1, role: t(`creatorFlow.role_${role}`) })
    }),
  ].join('\n')
}

interface AiBriefFact extends Fact {
  /** Chosen in the output settings, not talked about. */
  isSetting?: boolean
}

/** What the merchant told the assistant, in the order of its questions; what was left open is left out. */
export function aiBrief(draft: CreationDraft, storeName = ''): AiBriefFact[] {
  const { scene, theme, facts, timing, style, template, dialogue, market, language, safeInset } = draft
  const assets = dialogue?.assetsChoice
  const languageName = generationLanguageLabel(language)
  const rows: AiBriefFact[] = [
    { label: t('creatorFlow.summary_scene'), value: t(`creatorFlow.scene_${scene}`) },
    { label: t('creatorFlow.summary_theme'), value: theme },
    { label: t('creatorFlow.summary_content'), value: facts },
    { label: t('creatorFlow.summary_price'), value: priceText(draft) },
    { label: t('creatorFlow.summary_timing'), value: timing },
    {
      label: t('creatorFlow.summary_style'),
      value: style || (template ? t('creatorFlow.templateStyle', { name: template.name }) : ''),
    },
    { label: t('creatorFlow.summary_assets'), value: assets ? t(`creatorFlow.assets_${assets}`) : '' },
    { label: t('creatorFlow.summary_output'), value: outputText(draft), isSetting: true },
    { label: t('creatorFlow.summary_store'), value: storeName },
    market
      ? {
          label: t('creatorFlow.summaryMarketLanguage'),
          value: joined(marketLabel(market), languageName),
          isSetting: true,
        }
      : { label: t('creator.language'), value: languageName, isSetting: true },
    {
      label: t('creatorFlow.summarySafeArea'),
      value: safeInset === undefined ? '' : joined(`${safeInset}%`, shapeText(draft.ratio)),
      isSetting: true,
    },
    { label: t('creator.currency'), value: draft.currency, isSetting: true },
    { label: t('creatorFlow.summaryBrief'), value: draft.requirements },
    { label: t('creatorFlow.summary_materials'), value: materialsText(draft) },
  ]
  return rows.filter(({ value }) => value.trim())
}

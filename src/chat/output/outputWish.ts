import { t } from '@/core/messages/catalog'
import { plainDigits } from '@/core/text/digits'
import { joined, joinedSentences } from '@/core/text/joined'
import type { CreationDraft, DraftMessage } from '@/creation/engine/draft/creationDraft'
import { VIDEO_DURATIONS } from '@/creation/engine/draft/draftOptions'
import { setRatio, templateVideoDuration } from '@/creation/engine/draft/draftTemplate'
import { outputTypeLabel, ratioLabel } from '@/creation/engine/draft/outputTexts'
import { availableRatios } from '@/creation/engine/draft/templateRatios'
import type { TemplateCatalogItem } from '@/templates/catalog/item'
import { readOutput, type SaidOutput } from './readOutput'

/** Whoever taps a kind of ad or another size has chosen anew. */
const isChoice = ({ key = '' }: DraftMessage) =>
  /^creator\.intent/.test(key) || key === 'creatorFlow.derivedMessage'

function saidOutput({ messages, dialogue }: CreationDraft): SaidOutput {
  return messages
    .slice(dialogue?.outputChosenAt ?? 0)
    .filter(({ role }) => role === 'user' || role === 'assistant')
    .reduce<SaidOutput>((wish, message) => {
      if (isChoice(message)) return {}
      return message.role === 'user' && !message.key
        ? { ...wish, ...readOutput(plainDigits(message.text)) }
        : wish
    }, {})
}

type Settings = Partial<Pick<CreationDraft, 'outputType' | 'ratio' | 'videoDuration' | 'generateAudio'>>

export interface OutputWish {
  text: string
  /** What can be had of it. */
  settings: Settings
}

const labelOf = ({ outputType, videoDuration, ratio, generateAudio }: Settings) =>
  joined(
    outputType && outputTypeLabel(outputType),
    videoDuration && t('creator.videoSeconds', { n: videoDuration }),
    ratio && ratioLabel(ratio),
    generateAudio !== undefined && t(generateAudio ? 'creatorPanels.audioOn' : 'creatorPanels.audioOff'),
  )

/** What the merchant has asked for in the talk and the output settings don't have; null where they agree. */
export function outputWish(
  draft: CreationDraft,
  template: TemplateCatalogItem | null,
  isSpecLocked: boolean,
): OutputWish | null {
  const said = saidOutput(draft)
  const settings: Settings = {}
  const fixed: Settings = {}
  const limits: string[] = []
  const differs = <Key extends keyof Settings>(key: Key, value: Settings[Key]) =>
    value !== undefined && value !== draft[key]

  const hasOtherMedium = differs('outputType', said.outputType)
  const hasOtherShape = differs('ratio', said.ratio)
  if (isSpecLocked && (hasOtherMedium || hasOtherShape)) limits.push(t('creatorFlow.specLockedHint'))
  if (!isSpecLocked && hasOtherMedium) settings.outputType = said.outputType
  if (!isSpecLocked && hasOtherShape && said.ratio) {
    const isOffered = availableRatios(draft.ratio, template).includes(said.ratio)
    ;(isOffered ? settings : fixed).ratio = said.ratio
  }

  if ((settings.outputType ?? draft.outputType) === 'video') {
    const duration = VIDEO_DURATIONS.find((seconds) => seconds === said.seconds)
    const isFixed = template && templateVideoDuration(template, settings.ratio ?? draft.ratio) !== undefined
    if (said.seconds && !duration) limits.push(t('creatorFlow.outputLengths'))
    else if (differs('videoDuration', duration)) (isFixed ? fixed : settings).videoDuration = duration
    if (differs('generateAudio', said.generateAudio)) settings.generateAudio = said.generateAudio
  }

  const [asked, refused] = [labelOf(settings), labelOf(fixed)]
  const text = joinedSentences(
    asked && t('creatorFlow.outputAsked', { wish: asked }),
    refused && t('creatorFlow.outputFixed', { wish: refused }),
    ...limits,
  )
  return text ? { text, settings } : null
}

export function takeOutput(
  draft: CreationDraft,
  { ratio, ...settings }: Settings,
  template: TemplateCatalogItem | null,
): void {
  if (ratio) setRatio(draft, ratio, template)
  Object.assign(draft, settings)
}

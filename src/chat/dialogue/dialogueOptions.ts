import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import type { DialogueStep, PriceDraft } from '@/creation/engine/dialogue/dialogueState'
import { materialCount, type Materials } from '@/creation/engine/dialogue/pendingMaterials'
import { SCENE_OPTIONS, sceneLabelKey, sceneVariant } from '@/creation/engine/dialogue/questions'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { CREATION_SCENES } from '@/creation/engine/draft/draftOptions'
import { itemPriceLabel } from '@/creation/engine/draft/itemPrices'
import { isTypedMenu } from '@/creation/engine/prices/pastedItems'
import { mentionsPrice } from '@/creation/engine/prices/priceWords'
import { shownPrices } from '@/creation/engine/prices/priceTexts'
import { decidePrices, priceChoices } from '@/creation/engine/prices/saidPrices'
import { answerProblem } from './answers'
import { greetingFor, itemNames } from './filledWords'

/** One answer that the merchant can tap. */
export interface DialogueOption {
  /** What the draft keeps of it. */
  value: string
  label: string
  /** Of the label's text, so that the talk reads in whatever language the app speaks later. */
  key?: string
  /** The key's text has a form of its own for ads with a theme. */
  variant?: 'theme'
  /** Other names that a typed reply may use. */
  aliases?: readonly string[]
  /** Why it cannot be chosen yet. */
  obstacle?: string
  /** What the short label stands for, in full. */
  preview?: string
  /** Fills the price form in, for the merchant to check. */
  prefill?: PriceDraft
  /** The style is the template's, and the draft's own stays as it is. */
  fromTemplate?: boolean
  /** An idea of the assistant's for this very ad. */
  suggestion?: boolean
}

const lines = (texts: readonly string[]) => texts.filter(Boolean).join('\n')

/** Labels that are kept by their keys. */
const keyed = (value: string, key: string): DialogueOption => ({ value, label: t(key), key })
/** Labels that are the answer, too. */
const said = (key: string): DialogueOption => ({ value: t(key), label: t(key), key })

function scenes({ theme }: Pick<CreationDraft, 'theme'>): DialogueOption[] {
  const order = theme.trim() ? SCENE_OPTIONS : CREATION_SCENES
  return order.map((scene) => {
    const key = `creatorFlow.scene_${scene}`
    const option = { value: scene, label: t(sceneLabelKey(scene, theme)), key }
    const variant = sceneVariant(scene, theme)
    return variant ? { ...option, variant, aliases: [t(key)] } : option
  })
}

function themes({ theme, scene }: CreationDraft): DialogueOption[] {
  const known = theme.trim() ? [{ value: theme, label: t('creatorFlow.reuseTheme', { theme }) }] : []
  return [...known, said(`creatorFlow.theme_${scene}1`), said(`creatorFlow.theme_${scene}2`)]
}

function contents({ theme, facts, dialogue }: CreationDraft, { items }: Materials): DialogueOption[] {
  const options: DialogueOption[] = []
  const offer = (key: string, value: string) => options.push({ ...keyed(value, key), preview: value })
  const greeting = dialogue?.holidayMode === 'blessing' && greetingFor(theme)
  if (greeting) offer('creatorFlow.useBlessing', greeting)
  const named = itemNames(items)
  if (named) offer('creatorFlow.useProducts', named)
  if (facts.trim()) offer('creatorFlow.reuseContent', facts)
  return options
}

/** Something new stands beside something older, and the ad says either one of them or both. */
function newOrBoth(draft: CreationDraft, { items }: Materials): DialogueOption[] | null {
  const { dialogue } = draft
  if (!dialogue?.pricedTwice) return null
  const { latest, both } = priceChoices({ ...draft, items }, dialogue)
  return [
    { ...keyed(latest, 'creatorFlow.onlyNewPrice'), preview: latest, aliases: [latest] },
    { ...keyed(both, 'creatorFlow.bothPrices'), preview: both, aliases: [both] },
  ]
}

function prices(draft: CreationDraft, materials: Materials): DialogueOption[] {
  const { facts, dialogue } = draft
  const { priceText = '', priceDecision = '', gaveWay } = dialogue ?? {}
  const { items } = materials
  const options: DialogueOption[] = []
  function choice(value: 'store' | 'items' | 'content', key: string): DialogueOption {
    const problem = answerProblem(draft, 'price', value, materials)
    return { ...keyed(value, key), ...(problem && { obstacle: t(problem.key, problem.params ?? {}) }) }
  }
  function dishPrices(preset: 'store' | 'items'): PriceDraft {
    const after = { ...draft, items: items.map((item) => ({ ...item, price: { ...item.price } })) }
    const said = { priceText, priceDecision, gaveWay }
    decidePrices(after, said, preset)
    return { mode: 'custom', text: shownPrices(after, said.priceText), preset }
  }
  if (items.length > 0) {
    const store = lines(items.map((item) => joined(item.name, itemPriceLabel(item, draft.currency))))
    options.push(
      { ...choice('store', 'creatorFlow.useStorePrice'), preview: store, prefill: dishPrices('store') },
      { ...choice('items', 'creatorFlow.useItemPrices'), prefill: dishPrices('items') },
    )
  }
  if (priceText.trim()) {
    const isHidden = priceDecision === 'hidden'
    const text = isHidden ? priceText : shownPrices({ ...draft, items }, priceText)
    const prefill: PriceDraft = { mode: isHidden ? 'hidden' : 'custom', text, preset: '' }
    options.push({ ...keyed(text, 'creatorFlow.keepPrice'), preview: text, prefill })
  }
  if (mentionsPrice(facts) || isTypedMenu(draft, facts)) {
    options.push({
      ...choice('content', 'creatorFlow.useContentPrice'),
      prefill: { mode: 'custom', text: facts, preset: 'content' },
    })
  }
  return options
}

function styles({ template, style }: CreationDraft): DialogueOption[] {
  const options: DialogueOption[] = []
  if (template) {
    const label = t('creatorFlow.templateStyle', { name: template.name })
    options.push({ value: `template:${template.key}`, label, fromTemplate: true })
  }
  if (style.trim()) options.push({ value: style, label: t('creatorFlow.keepStyle') })
  return [
    ...options,
    said('creatorFlow.style1'),
    said('creatorFlow.style2'),
    said('creatorFlow.style3'),
    keyed(t('creatorFlow.style4'), 'creatorFlow.style4Label'),
  ]
}

/** The assistant's ideas for this very ad. */
function ideas({ theme, dialogue }: CreationDraft, step: DialogueStep): DialogueOption[] {
  const { advice } = dialogue ?? {}
  if (advice?.step !== step || advice.intent !== 'consult') return []
  const known = step === 'scene' ? scenes({ theme }) : []
  return [
    ...advice.suggestions.map(
      ({ value, label = value }) => known.find((scene) => scene.value === value) ?? { value, label },
    ),
    ...advice.styles.map((style) => ({ value: style, label: style })),
  ].map((option) => ({ ...option, suggestion: true }))
}

function choicesFor(draft: CreationDraft, step: DialogueStep, materials: Materials): DialogueOption[] {
  switch (step) {
    case 'scene':
      return scenes(draft)
    case 'theme':
      return themes(draft)
    case 'holidayMode':
      return [keyed('blessing', 'creatorFlow.blessing'), keyed('promotion', 'creatorFlow.holidayPromotion')]
    case 'content':
      return contents(draft, materials)
    case 'price':
      return newOrBoth(draft, materials) ?? prices(draft, materials)
    case 'timing':
      return [keyed('omit', 'creatorFlow.omitTiming')]
    case 'style':
      return styles(draft)
    case 'assets':
      return materialCount(materials) > 0
        ? [keyed('provided', 'creatorFlow.useMaterials')]
        : [keyed('later', 'creatorFlow.laterMaterials'), keyed('none', 'creatorFlow.noImages')]
  }
}

/** The answers that a question offers, with what the draft has and what is picked for the next message. */
export function dialogueOptions(
  draft: CreationDraft,
  step: DialogueStep,
  materials: Materials,
): DialogueOption[] {
  const options = [...ideas(draft, step), ...choicesFor(draft, step, materials)]
  return options.filter(({ value }, place) => options.findIndex((one) => one.value === value) === place)
}

import { isRecord, plainCopy } from '@/core/records'
import { createDialogueState, type DialogueState } from '@/creation/engine/dialogue/dialogueState'
import { applyPendingMaterials, materialCount } from '@/creation/engine/dialogue/pendingMaterials'
import { noteLater } from '@/creation/engine/dialogue/laterWishes'
import { isPromotion } from '@/creation/engine/dialogue/steps'
import { otherLines } from '@/creation/engine/dialogue/textLines'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { CREATION_SCENES, isCreationScene } from '@/creation/engine/draft/draftOptions'
import { checkPriceAnswer } from '@/creation/engine/prices/priceAnswer'
import { gistOf, hasPriceRule, mentionsPrice } from '@/creation/engine/prices/priceWords'
import { priceReader } from '@/creation/engine/prices/priceLines'
import { offersIn, shownPrices } from '@/creation/engine/prices/priceTexts'
import { changeDishes, decidePrices, takeWords, wordsBesidePrices } from '@/creation/engine/prices/saidPrices'
import { changeContent, changeScene, requirementProblem, withRequirement } from '../dialogue/answers'
import { semanticBrief, type SemanticRequest, type SemanticStep } from './semanticRequest'

/** The longest text of each field, and what it may be where that is not free. */
const RULES = {
  scene: [20, ['', ...CREATION_SCENES]],
  theme: [120],
  content: [4000],
  holidayMode: [20, ['', 'blessing', 'promotion']],
  priceMode: [20, ['', 'hidden', 'store', 'custom', 'na']],
  priceText: [4000],
  timing: [1000],
  style: [1000],
  assetsChoice: [20, ['', 'provided', 'later', 'none']],
} as const satisfies Record<string, readonly [limit: number, choices?: readonly string[]]>

export type SemanticField = keyof typeof RULES
const FIELDS = Object.keys(RULES) as SemanticField[]
type SemanticPatch = Partial<Record<SemanticField, string>>

/** What the service would change. Null when any of it is not as it must be. */
function readPatch(value: unknown): SemanticPatch | null {
  if (!isRecord(value)) return null
  const patch: SemanticPatch = {}
  for (const [name, text] of Object.entries(value)) {
    const field = FIELDS.find((known) => known === name)
    if (!field) return null
    if (text === null) continue
    const [limit, choices]: readonly [number, (readonly string[])?] = RULES[field]
    if (typeof text !== 'string' || text.length > limit || text.includes('\0')) return null
    if (choices && !choices.includes(text)) return null
    patch[field] = text.trim()
  }
  return patch
}

/** Whether the service gives the brief back as it was sent, or nothing of it. */
export function proposesNothing({ currentBrief: brief }: SemanticRequest, value: unknown): boolean {
  const patch = readPatch(value ?? {})
  return patch !== null && FIELDS.every((field) => (patch[field] ?? brief[field]) === brief[field])
}

export interface SemanticChange {
  field: SemanticField
  before: string
  after: string
}

export interface SemanticProposal {
  /** As it would be with the changes. */
  draft: CreationDraft
  changes: SemanticChange[]
}

const TIME = '活動時間|活动时间|日期|時間|时间'
const leavesTimeOff = [
  new RegExp(`(?:不展示|不顯示|不显示|不要|唔好|唔使|隱藏|隐藏).{0,8}(?:${TIME})`),
  /\b(?:hide|omit|no|without)\b.{0,16}(?:time|date)/i,
  new RegExp(`(?:${TIME}).{0,8}(?:唔好|唔使|不要|不用).{0,4}(?:寫|写|放|展示)`),
  /(?:don['’]?t|do not).{0,4}(?:show|display|write|include).{0,16}(?:time|date)/i,
  /(?:بدون|دون|لا\s*(?:تعرض|تظهر|تكتب)|[أا]خف).{0,16}(?:تاريخ|وقت|موعد|مواعيد)/,
]

function takePrices(
  draft: CreationDraft,
  dialogue: DialogueState,
  { priceMode, priceText }: SemanticPatch,
): void {
  const before = dialogue.priceText
  // It may give lines back as a list in one.
  const text = priceText?.replace(/\s*[；;؛]\s*/g, '\n') ?? before
  // The service may also give back what was decided before. Of "content" it isn't told.
  const decided = dialogue.priceDecision === 'content' ? '' : dialogue.priceDecision
  const isEcho = priceMode === undefined || priceMode === decided
  const isSame = gistOf(text) === gistOf(before)
  if (isEcho && isSame) return
  const isHidden = dialogue.priceDecision === 'hidden' || dialogue.priceDraft?.mode === 'hidden'
  // Another offer without an amount leaves hidden prices hidden.
  const implied = isHidden && !checkPriceAnswer('hidden', text, draft) ? 'hidden' : 'custom'
  switch (isEcho ? implied : priceMode) {
    case '':
      decidePrices(draft, dialogue, 'items')
      Object.assign(dialogue, { priceDecision: '', priceText: '' })
      break
    case 'hidden': {
      const offer = priceText === undefined ? offersIn(draft, before, true) : text
      if (!checkPriceAnswer('hidden', offer, draft)) decidePrices(draft, dialogue, 'hidden', offer)
      // What is in the way is told where prices are asked for.
      else {
        const priceDraft = { mode: 'hidden', text: offer, preset: '' }
        Object.assign(dialogue, { priceDecision: '', priceText: text, priceDraft })
      }
      break
    }
    case 'store': {
      const hasAll =
        draft.items.length > 0 && draft.items.every(({ price }) => (price.storeAmount ?? -1) >= 0)
      if (!hasAll) return
      decidePrices(draft, dialogue, 'store')
      // What else the ad is to say, such as "30% off".
      if (priceText !== undefined && !isSame) dialogue.priceText = wordsBesidePrices(draft, text)
      break
    }
    case 'custom': {
      // Where nothing new is said, hidden prices are to be seen again.
      if (isHidden && isSame) decidePrices(draft, dialogue, 'items')
      else takeWords(draft, dialogue, text)
      const shown = shownPrices(draft, dialogue.priceText)
      // "Market price" is a price, and no offer.
      const isPrice = shown && !isPromotion(draft)
      if (!isPrice && !hasPriceRule(`${shown}\n${draft.facts}`)) dialogue.priceDecision = ''
    }
  }
}

/** Right before a dish, or right behind it. "No free tea" and "don't only tell of the tea" leave the tea. */
const callsOff = [
  /(?:唔[要好想使]|不[要想]|[唔不停][賣卖]|取消|[刪删][掉走除]?|去掉|[拿拎移換换][掉走]|冇|沽清|售罄|[賣卖][晒光完]|\b(?:no|not|without|drop|remove|cancel|delete|skip|forget|(?:take|leave) (?:out|off)|(?:don['’]?t|do not|no longer) (?:want|need|sell|have)|(?:sold|run|ran) out of)\b|بدون|دون|لا [نأا]ريد|احذف|[أا]لغ)[\s要賣卖放個嗰款咗埋]*(?:\b(?:the|our|any|more|about)\s+)*(?:ال)?$/i,
  /^[\s,，都已經经今日天]*(?:唔[要賣卖]|不[要賣卖]|取消|[刪删]|去掉|冇|沽清|停售|售罄|[賣卖][晒光完]|(?:is |are )?(?:sold )?out\b|(?:is |are )?off\b)/i,
] as const

/** Picked dishes that the merchant calls off. */
export function calledOff(draft: CreationDraft, said: string) {
  const [before, behind] = callsOff
  return priceReader(draft)
    .mentionsIn(said)
    .filter((one) => before.test(one.before) || behind.test(one.behind))
    .flatMap(({ dishes }) => dishes)
}

/**
 * The changes one after the other, as if the merchant had answered the questions. What nobody was asked for leaves all else
 * as it was settled: the purpose is a guess then.
 */
function take(
  draft: CreationDraft,
  dialogue: DialogueState,
  patch: SemanticPatch,
  said: string,
  isUnasked: boolean,
): void {
  const { scene, theme, content, holidayMode, timing, style, assetsChoice } = patch
  if (scene !== undefined) {
    const purpose = isCreationScene(scene) ? scene : 'custom'
    if (isUnasked) draft.scene = purpose
    else changeScene(draft, dialogue, purpose)
    dialogue.sceneConfirmed = scene !== ''
  }
  if (content !== undefined) {
    // Those go that the texts tell nothing of beside others.
    const left = priceReader(draft).dishesIn(`${theme ?? draft.theme}\n${content}`)
    const gone = calledOff(draft, said).filter((dish) => left.length > 0 && !left.includes(dish))
    if (gone.length > 0)
      changeDishes(draft, dialogue, () => {
        draft.items = draft.items.filter((dish) => !gone.includes(dish))
      })
    const saysPrices = mentionsPrice(`${draft.facts}\n${content}`)
    if (isUnasked && !saysPrices) draft.facts = content
    else changeContent(draft, dialogue, content)
  }
  noteLater(dialogue, theme, content, style)
  if (theme !== undefined) draft.theme = theme
  if (style !== undefined) draft.style = style
  if (holidayMode !== undefined && draft.scene === 'holiday' && holidayMode !== dialogue.holidayMode) {
    dialogue.holidayMode = holidayMode as DialogueState['holidayMode']
    if (!isUnasked) {
      dialogue.priceDecision = ''
      dialogue.omitTiming = false
      draft.timing = ''
    }
  }
  if (timing !== undefined) {
    draft.timing = timing
    dialogue.omitTiming = timing === '' && leavesTimeOff.some((words) => words.test(said))
  }
  takePrices(draft, dialogue, patch)
  if (assetsChoice !== undefined && (assetsChoice !== 'provided' || materialCount(draft) > 0))
    dialogue.assetsChoice = assetsChoice as DialogueState['assetsChoice']
}

function briefOf(draft: CreationDraft): Record<SemanticField, string> {
  const brief = semanticBrief(draft)
  return {
    ...brief,
    priceText: shownPrices(draft, brief.priceText),
    timing: draft.dialogue?.omitTiming ? 'omit' : brief.timing,
  }
}

/** Of many prices, those that differ; where some only go, all. */
function changeOf(field: SemanticField, before: string, after: string): SemanticChange {
  const news = otherLines(after, before)
  return field === 'priceText' && news
    ? { field, before: otherLines(before, after), after: news }
    : { field, before, after }
}

/** The draft with what the service proposes, or why nothing can be made of it. */
export function applySemanticPatch(
  current: CreationDraft,
  value: unknown,
  said: string,
  step: SemanticStep,
): SemanticProposal | 'tooLong' | 'empty' {
  const patch = readPatch(value)
  if (!patch) return 'empty'
  const draft = plainCopy(current)
  const dialogue = (draft.dialogue = createDialogueState(draft))
  const before = briefOf(draft)
  const isBeginning = step === 'welcome' && !dialogue.sceneConfirmed
  if (isBeginning || step === 'scene') {
    if (requirementProblem(draft.requirements, said)) return 'tooLong'
    draft.requirements = withRequirement(draft.requirements, said)
  }
  if (dialogue.pending) applyPendingMaterials(draft, dialogue.pending)
  take(draft, dialogue, patch, said, step === 'welcome')
  const after = briefOf(draft)
  const changes = FIELDS.map((field) => changeOf(field, before[field], after[field])).filter(
    (change) => change.before !== change.after,
  )
  return changes.length > 0 ? { draft, changes } : 'empty'
}

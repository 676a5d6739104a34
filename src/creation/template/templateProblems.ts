import type { CreationDraft } from '../engine/draft/creationDraft'
import { hasBrand } from '../engine/draft/brand'
import { creationProblems, type CreationRule } from '../engine/rules/creationRules'

/** What the form knows besides the draft. */
export interface FormState {
  templateReady: boolean
  /** The template's own character could not be loaded. */
  characterFailed: boolean
  allowCharacters: boolean
  /** Pictures or films are being read or uploaded. */
  mediaBusy: boolean
  /** The merchant wants a character in the ad. */
  characterOn: boolean
  /** Of the merchant's stores, where they are known. */
  storeIds?: readonly number[]
  backdropUnavailable: boolean
}

/** When each thing is missing, in the order in which the form tells them. */
const blockers = {
  templateUnavailable: ({ template }, { templateReady, characterFailed }) =>
    !template || !templateReady || characterFailed || template.officialCharacterAvailable === false,
  unsent: 'unsent',
  layoutProducts: ({ template, items }) =>
    template?.kind === 'layout'
      ? items.length !== template.count
      : template?.kind === 'menu' && items.length === 0,
  brand(draft, { storeIds }) {
    const id = draft.brandStoreId || draft.storeId
    return hasBrand(draft) && (!id || storeIds?.includes(id) === false)
  },
  imageNotes: 'imageNoteRequired',
  mediaBusy: (_, { mediaBusy }) => mediaBusy,
  source: ({ template, items, images }) =>
    template?.kind !== 'menu' && template?.kind !== 'layout' && items.length + images.length === 0,
  character: ({ characters }, { characterOn, allowCharacters }) =>
    characterOn && allowCharacters && characters.length === 0,
  price: 'priceRequired',
  itemName: 'itemNameRequired',
  imageLimit: 'imageLimit',
  pageLimit: 'pageLimit',
  characterUnavailable: ({ characters }) => characters.some(({ available }) => !available),
  backdropUnavailable: (_, { backdropUnavailable }) => backdropUnavailable,
  settings: 'invalidSettings',
  reference: 'referenceRequired',
} satisfies Record<string, CreationRule | ((draft: CreationDraft, form: FormState) => boolean)>

export type TemplateBlockerCode = keyof typeof blockers

export interface TemplateBlocker {
  code: TemplateBlockerCode
  /** How many products a layout has places for. */
  count?: number
}

/** Everything that is missing before an ad can be generated from its template. */
export function templateProblems(draft: CreationDraft, form: FormState): TemplateBlocker[] {
  const broken = creationProblems(draft)
  const codes = Object.keys(blockers) as TemplateBlockerCode[]
  return codes
    .filter((code) => {
      const rule = blockers[code]
      return typeof rule === 'string' ? broken.includes(rule) : rule(draft, form)
    })
    .map((code) => {
      const isCounted = code === 'layoutProducts' && draft.template?.kind === 'layout'
      return isCounted ? { code, count: draft.template?.count } : { code }
    })
}

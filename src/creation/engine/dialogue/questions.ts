import type { CreationDraft } from '../draft/creationDraft'
import type { CreationScene } from '../draft/draftOptions'
import type { DialogueStep } from './dialogueState'

export interface QuestionKeys {
  title: string
  hint: string
  params?: { theme: string }
  /** The title has a form of its own for ads with a theme, where there is one. */
  variant?: 'theme'
}

/** The texts of a question. They are kept in the transcript by their keys. */
export function questionKeys(draft: CreationDraft, step: DialogueStep): QuestionKeys {
  const { scene, dialogue } = draft
  const theme = draft.theme.trim()
  if (step === 'content' && scene === 'menu') {
    return { title: 'creatorFlow.q_content_menu', hint: 'creatorFlow.h_content_menu' }
  }
  if (step === 'content' && scene === 'holiday' && dialogue?.holidayMode === 'blessing') {
    return { title: 'creatorFlow.q_content_blessing', hint: 'creatorFlow.h_content' }
  }
  if (step === 'price' && dialogue?.pricedTwice) {
    return { title: 'creatorFlow.q_olderPrice', hint: 'creatorFlow.h_olderPrice' }
  }
  const keys = { title: `creatorFlow.q_${step}`, hint: `creatorFlow.h_${step}` }
  const asksAboutTheme = theme !== '' && (step === 'scene' || step === 'content')
  return asksAboutTheme ? { ...keys, params: { theme }, variant: 'theme' } : keys
}

/** In the order in which the merchant is offered them. */
export const SCENE_OPTIONS: readonly CreationScene[] = [
  'custom',
  'product',
  'promotion',
  'launch',
  'holiday',
  'menu',
  'notice',
]

/** With a theme, two of the scenes read differently. */
export function sceneVariant(scene: CreationScene, theme = ''): 'theme' | undefined {
  return theme.trim() !== '' && (scene === 'custom' || scene === 'product') ? 'theme' : undefined
}

export function sceneLabelKey(scene: CreationScene, theme = ''): string {
  return sceneVariant(scene, theme) ? `creatorFlow.scene_${scene}_theme` : `creatorFlow.scene_${scene}`
}

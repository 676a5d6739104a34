import { t } from '@/core/messages/catalog'
import {
  applyPendingMaterials,
  dropSentMaterials,
  type PendingMaterials,
} from '@/creation/engine/dialogue/pendingMaterials'
import type { DraftMessage } from '@/creation/engine/draft/creationDraft'
import type { Creator } from '@/creation/engine/session/useCreatorDraft'
import { sentMaterials, type SentMaterials } from './messageMaterials'

/** The forms that these texts have for ads with a theme. */
const themed: Partial<Record<string, string>> = {
  'creatorFlow.q_scene': 'creatorFlow.q_scene_theme',
  'creatorFlow.q_content': 'creatorFlow.q_content_theme',
  'creatorFlow.scene_custom': 'creatorFlow.scene_custom_theme',
  'creatorFlow.scene_product': 'creatorFlow.scene_product_theme',
}

/** A message that is one of the app's own texts. */
export type Keyed = Pick<DraftMessage, 'key' | 'params' | 'variant'>

/** A message in the language that the app speaks now, where it is one of its own texts. */
export function messageText({ text = '', key, params = {}, variant }: Keyed & { text?: string }): string {
  if (!key) return text
  return t((variant && themed[key]) || key, params)
}

/** Writes down what was said, with the materials that went along. */
export function useTranscript({ work, generation }: Creator) {
  const { draft } = work

  function record(text: string, { role = 'user', ...more }: Partial<DraftMessage> = {}): void {
    draft.value.messages.push({ text, role, at: new Date().toISOString(), ...more })
  }

  /** What the assistant has said. */
  function say({ key, params, variant }: Keyed): void {
    record('', { role: 'assistant', key, ...(params && { params }), ...(variant && { variant }) })
  }

  /** Puts what was picked into the draft. Null when there is nothing. */
  function commitMaterials(
    pending: PendingMaterials | null = draft.value.dialogue?.pending ?? null,
  ): SentMaterials | null {
    const { dialogue } = draft.value
    if (!pending || !dialogue) return null
    applyPendingMaterials(draft.value, pending)
    const sent = new Set(pending.mode === 'message' ? Object.values(pending.tokens) : [])
    dialogue.pending = dropSentMaterials(dialogue.pending, sent, draft.value)
    generation.accepted.value = false
    return sentMaterials(pending)
  }

  /** The materials alone, as a message. False when there are none. */
  function sendMaterials(): boolean {
    const sent = commitMaterials()
    // What only takes something out adds nothing to tell of.
    if (sent?.materials) record('', { key: 'creatorFlow.materialsSent', ...sent })
    return sent !== null
  }

  return { record, say, commitMaterials, sendMaterials }
}

export type Transcript = ReturnType<typeof useTranscript>

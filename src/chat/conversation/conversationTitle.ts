import { trimmed } from '@/core/text/trimmed'
import { isDefaultName } from '@/creation/engine/draft/adName'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'

const MAX_LENGTH = 60

/** What a conversation is about, in the merchant's own words; empty while they have said nothing. */
export function conversationTitle(name: string, { theme, messages }: CreationDraft): string {
  const ownName = isDefaultName(name) ? '' : trimmed(name)
  if (ownName || trimmed(theme)) return ownName || trimmed(theme)
  const said = messages.find(({ role, key, text }) => role !== 'assistant' && !key && trimmed(text))
  const line = [...(said?.text.trim().split('\n')[0]?.trim() ?? '')]
  return line.length > MAX_LENGTH ? `${line.slice(0, MAX_LENGTH).join('')}…` : line.join('')
}

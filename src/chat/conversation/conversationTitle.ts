import { trimmed } from '@/core/text/trimmed'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'

const MAX_LENGTH = 60

// The ad may have got its name while the app spoke another language.
const defaultNames = import.meta.glob<string>('@/creation/engine/session/messages/aic/*.json', {
  import: 'defaultName',
  eager: true,
})

/** What a conversation is about, in the merchant's own words; empty while they have said nothing. */
export function conversationTitle(name: string, { theme, messages }: CreationDraft): string {
  const ownName = Object.values(defaultNames).includes(name.trim()) ? '' : trimmed(name)
  if (ownName || trimmed(theme)) return ownName || trimmed(theme)
  const said = messages.find(({ role, key, text }) => role !== 'assistant' && !key && trimmed(text))
  const line = [...(said?.text.trim().split('\n')[0]?.trim() ?? '')]
  return line.length > MAX_LENGTH ? `${line.slice(0, MAX_LENGTH).join('')}…` : line.join('')
}

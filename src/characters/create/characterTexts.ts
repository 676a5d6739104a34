import { CHARACTER_NAME_MAX } from '@/core/api/characters'
import { t } from '@/core/messages/catalog'
import { characterCount, cutText } from '@/core/text/lengths'
import { asStyle, CHARACTER_PROMPT_MAX, referencesOf, type CharacterBrief } from './characterDraft'

export function styleLabel(style: string): string {
  const known = asStyle(style)
  return known ? t(`charCreate.style.${known}`) : t('charCreate.styleAuto')
}

/** What the character is called until its merchant gives it a name. */
export function generatedName(style: string): string {
  if (!asStyle(style)) return t('charCreate.generatedNameAuto')
  const name = t('charCreate.generatedName', { style: styleLabel(style) })
  // Its name in the library is shorter, and would end within a word.
  return characterCount(name) > CHARACTER_NAME_MAX ? styleLabel(style) : name
}

/** Words for who does not know what to write, or an ending for what stands there. */
export function suggestedPrompt(draft: CharacterBrief): string {
  const prompt = draft.prompt.trim()
  const style = draft.style ? t('charCreate.suggestionStyle', { style: styleLabel(draft.style) }) : ''
  const hasReferences = referencesOf(draft).length > 0
  const suggestion = prompt
    ? `${prompt}\n${style}${t('charCreate.suggestionTail')}`
    : style + t(hasReferences ? 'charCreate.suggestionBase' : 'charCreate.suggestionBaseText')
  return cutText(suggestion, CHARACTER_PROMPT_MAX)
}

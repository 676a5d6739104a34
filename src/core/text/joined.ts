import { currentLocale } from '@/core/messages/catalog'

type Text = string | false | null | undefined

/** Short facts in a line; what is empty leaves no gap. */
export const joined = (...texts: readonly Text[]) => texts.filter(Boolean).join(' · ')

/** Chinese sentences follow each other without a blank. */
export const joinedSentences = (...texts: readonly Text[]) =>
  texts.filter(Boolean).join(currentLocale().startsWith('zh') ? '' : ' ')

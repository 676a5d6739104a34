import { CURRENCY, plainWords, UNIT } from '@/creation/engine/dialogue/priceWords'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { itemPriceAmount } from '@/creation/engine/draft/itemPrices'

/** What the merchant said freely stays beside the answers, and must not contradict them. */

const NUMBER = String.raw`\d+(?:[.,]\d+)*`
const amount = new RegExp(`(?:${CURRENCY})\\s*${NUMBER}|${NUMBER}\\s*(?:${CURRENCY}|${UNIT})`, 'g')

const numbersIn = (text: string) =>
  (plainWords(text).match(new RegExp(NUMBER, 'g')) ?? []).map((number) => Number(number.replaceAll(',', '')))

/** The line names an amount that the ad is not to show, or no longer. */
export function namesOldPrice(line: string, { dialogue, facts, items }: CreationDraft): boolean {
  const { priceDecision, priceText = '' } = dialogue ?? {}
  if (!priceDecision) return false
  const shown =
    priceDecision === 'hidden' ? [] : [...numbersIn(`${facts}\n${priceText}`), ...items.map(itemPriceAmount)]
  const named = (plainWords(line).match(amount) ?? []).flatMap(numbersIn)
  return named.some((number) => !shown.includes(number))
}

const phrases = (line: string) => line.match(/(?:[^,，、。;；،.]|[,،.](?=\d))+[,，、。;；،.]*/g) ?? []
const bare = (phrase: string) => phrase.replace(/[\s,，、。;；،.]+$/, '').trim()
const wordsOf = ({ theme, facts, timing, style, dialogue }: CreationDraft) => [
  ...[theme, facts, timing, style, dialogue?.priceText ?? ''],
]

/** What an answer has replaced is no wish any more, either. */
export function dropReplaced(draft: CreationDraft, before: CreationDraft): void {
  const now = wordsOf(draft)
  const replaced = wordsOf(before)
    .filter((words) => !now.includes(words))
    .flatMap((words) => words.split('\n').flatMap(phrases).map(bare))
  if (replaced.length === 0) return
  draft.requirements = draft.requirements
    .split('\n')
    .map((line) => {
      const kept = phrases(line).filter((phrase) => !replaced.includes(bare(phrase)))
      return kept.length < phrases(line).length ? bare(kept.join('')) : line
    })
    .filter(Boolean)
    .join('\n')
}

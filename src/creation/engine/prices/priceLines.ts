import { listed } from '@/core/text/joined'
import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem } from '../draft/creationItem'
import { readPrice } from './pastedItems'
import { hasAmount, mentionsPrice, NUMERALS, plainWords } from './priceWords'

/** What one dish costs, or all those of one name. */
interface DishPrice {
  dishes: readonly CreationItem[]
  amount: number
}

const plainName = (name: string) => name.toLowerCase().replace(/[\s·]+/g, '')
/** "Steak" names no tea. */
const formOf = (name: string) =>
  name
    .replace(/[$()*+.?[\\\]^{|}]/g, String.raw`\$&`)
    .replace(/[\s·]+/g, String.raw`[\s·]+`)
    .replace(/^\w/, String.raw`\b$&`)
    .replace(/\w$/, String.raw`$&\b`)

const beforeAmount = /^[\s\p{Cf}·|｜:：,，،、;；؛(（]*(?:[-–—]\s+)?/u
const afterAmount = /[\s\p{Cf},，،、;；؛.。!！)）]+$/u

/** Between dishes that are named in one breath. */
const joins = /^(?:[\s、,，和及同與与跟]|\b(?:and|or|the)\b|و(?:ال)?)+$/i

const isToCall = /\p{Nd}{7}/u
const writtenAmount = new RegExp(`\\p{Nd}+(?:[.,٫٬،，．]\\p{Nd}+)*|[${NUMERALS}]+`, 'u')

function readAmount(words: string, currency: string): number | null {
  const price = readPrice(words.replace(beforeAmount, '').replace(afterAmount, ''), currency)
  return price?.mode ? (price.amount ?? null) : null
}

/** Reads lines about prices. Dishes are found by their whole names, the longest first: 凍奶茶 is no 奶茶. */
export function priceReader({
  items,
  currency,
}: Pick<CreationDraft, 'currency'> & { items: readonly CreationItem[] }) {
  const named = new Map<string, CreationItem[]>()
  /** Of a small and a large tea, "tea" is the one that is called no more than that. */
  const wholly = new Map<string, CreationItem[]>()
  const forms = new Map<string, string>()
  for (const item of items) {
    const name = item.name.trim()
    if (!name) continue
    const whole = listed(name, item.specification.trim())
    for (const words of new Set([name, whole])) {
      named.set(plainName(words), [...(named.get(plainName(words)) ?? []), item])
      forms.set(plainName(words), formOf(words))
    }
    wholly.set(plainName(whole), [...(wholly.get(plainName(whole)) ?? []), item])
  }
  const longestFirst = [...forms].sort(([one], [other]) => other.length - one.length).map(([, form]) => form)
  const anyName = forms.size > 0 ? new RegExp(`(${longestFirst.join('|')})`, 'iu') : '\n'

  /** The names in a line, and the words before and after each. */
  function read(line: string) {
    const parts = line.split(anyName)
    return {
      words: parts.filter((_, place) => place % 2 === 0),
      names: parts.filter((_, place) => place % 2 === 1).map(plainName),
    }
  }

  const dishesIn = (line: string) => read(line).names.flatMap((name) => named.get(name) ?? [])

  /** Words that name no dish are about all. */
  const dishesMeant = (line: string) => {
    const dishes = dishesIn(line)
    return dishes.length > 0 ? dishes : items
  }
  /** Digits in a name say nothing. */
  const saysAmount = (line: string) => hasAmount(read(line).words.join(' '))

  return {
    dishesIn,
    /** The dishes that are named together, and the words right before and behind them. */
    mentionsIn(line: string) {
      const { words, names } = read(line)
      const mentions: { before: string; dishes: CreationItem[]; behind: string }[] = []
      names.forEach((name, place) => {
        const [before = '', behind = ''] = words.slice(place)
        const dishes = named.get(name) ?? []
        const last = joins.test(before) ? mentions.at(-1) : undefined
        if (last) Object.assign(last, { dishes: [...last.dishes, ...dishes], behind })
        else mentions.push({ before, dishes, behind })
      })
      return mentions
    },
    hasAmount: saysAmount,
    /** The keys of the dishes for which lines say a price. */
    pricedIn: (...lines: readonly string[]) =>
      new Set(
        lines
          .filter(saysAmount)
          .flatMap(dishesMeant)
          .map(({ key }) => key),
      ),
    /** The numbers right behind a dish's name that are no time and no date. */
    numbersBeside: (line: string) =>
      read(line)
        .words.slice(1)
        .flatMap(
          (words) =>
            /^[\s·:：–-]*(\d+(?:[.,]\d+)?)(?![\d:：/%％折年月日]|\s*[-–]\s*\d)/.exec(
              plainWords(words),
            )?.[1] ?? [],
        ),
    /** Null where a line says anything else. A bare number beside other lines may be one to call. */
    dishPrices(line: string, isAll = false): DishPrice[] | null {
      const { words, names } = read(line)
      const dishes = names.map((name) => wholly.get(name) ?? named.get(name) ?? [])
      if (
        dishes.length === 0 &&
        items.length === 1 &&
        ((isAll && !isToCall.test(line)) || mentionsPrice(line))
      ) {
        // Where there is one dish only, it needs no name.
        dishes.push([...items])
        words.unshift('')
      }
      const [start = '', ...amounts] = words
      if (dishes.length === 0 || /[\p{L}\d]/u.test(start)) return null
      const prices = dishes.flatMap((own, place) => {
        const amount = readAmount(amounts[place] ?? '', currency)
        return amount === null ? [] : { dishes: own, amount }
      })
      return prices.length === dishes.length ? prices : null
    },
    /** A line that is nothing but a dish and its price, with another amount. */
    withAmount(line: string, amount: number): string {
      const price = read(line).words.at(-1) ?? ''
      return line.slice(0, line.length - price.length) + price.replace(writtenAmount, String(amount))
    },
  }
}

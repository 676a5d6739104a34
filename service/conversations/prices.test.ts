import { expect, it } from 'vitest'
import { answerProblem, takeAnswer } from '@/chat/dialogue/answers'
import { dialogueOptions } from '@/chat/dialogue/dialogueOptions'
import { applySemanticPatch } from '@/chat/semantic/semanticPatch'
import { createDialogueState } from '@/creation/engine/dialogue/dialogueState'
import { priceReader } from '@/creation/engine/dialogue/priceLines'
import { shownPrices } from '@/creation/engine/dialogue/priceTexts'
import { changeDishes, sayPrices, writePrices } from '@/creation/engine/dialogue/saidPrices'
import { createCreationDraft } from '@/creation/engine/draft/creationDraft'
import { createCreationItem, type CreationItem } from '@/creation/engine/draft/creationItem'
import { chance } from '../creation/chance'

const amounts = { 牛腩麵: 48, 凍奶茶: 20, 奶茶: 18, 菠蘿油: 15, '2人套餐': 188 }
const dishes = Object.entries(amounts).map(([name, storeAmount], place): CreationItem => {
  const item = createCreationItem()
  return { ...item, key: `dish-${place}`, name, price: { ...item.price, storeAmount } }
})
const fresh = ({ price, ...item }: CreationItem) => ({ ...item, price: { ...price } })
const words = [
  '特價42',
  '全部$30',
  '加蛋$5',
  '買一送一',
  '全部八折',
  '第2件7折',
  '牛腩麵 40',
  '牛腩麵特價$38',
  '奶茶$12',
  '奶茶 15 牛腩麵 44',
  '落單請致電\n91234567',
  '42',
]
const copy = ['牛腩麵 四十八元', '凍奶茶 $20.00', '菠蘿油 ١٥', '2人套餐 一百八十八元', '91234567', '12.25']

/** The lines of the copy that read otherwise now, though there are no `news` of their dish. */
function rewritten(before: string, after: string, news: string): string[] {
  const now = after.split('\n')
  const isTold = (line: string) =>
    Object.keys(amounts).some((name) => line.startsWith(name) && news.includes(name))
  return before.split('\n').filter((line, place) => line !== now[place] && !isTold(line))
}

/** Says, chooses and changes prices by chance, and gives what stood in the ad without having been seen together. */
function walk(seed: number): string[] {
  const { random, pick } = chance(seed)
  const first = pick([0, 1, 2, 3, 4])
  const items = dishes.slice(first, first + pick([1, 2])).map(fresh)
  let draft = { ...createCreationDraft(1), items, facts: copy.join('\n') }
  draft.dialogue = createDialogueState(draft)
  const steps: string[] = []
  const seen: string[][] = []
  const lost: string[] = []
  const ad = () => shownPrices(draft, draft.dialogue?.priceText).split('\n')
  for (let count = 0; count < 6; count++) {
    const dialogue = draft.dialogue ?? createDialogueState(draft)
    const [facts, shown] = [draft.facts, ad()]
    const step = random()
    let said = ''
    if (dialogue.newPrices && step < 0.4) {
      const { value } = pick(dialogueOptions(draft, 'price', draft))
      takeAnswer(draft, dialogue, 'price', value)
      seen.push(value.split('\n'))
    } else if (step < 0.5) {
      changeDishes(draft, dialogue, () =>
        Object.assign(pick(draft.items).price, { mode: 'custom', amount: 33 }),
      )
    } else if (step < 0.6) {
      const added = dishes.find(({ key }) => !draft.items.some((item) => item.key === key))
      if (added) draft.items = [...draft.items, fresh(added)]
    } else if (step < 0.7 && draft.items.length > 1) {
      changeDishes(draft, dialogue, () => (draft.items = draft.items.slice(1)))
    } else if (step < 0.75) {
      const text = [...ad(), '任選$50'].join('\n').trim()
      writePrices(draft, dialogue, text)
      // Words about a dish that was picked since have become its price.
      seen.push(ad())
    } else {
      said = pick(words)
      // The service hands back what was said before, or only what is new, or leaves something out.
      const standing = dialogue.priceText.split('\n')
      const text = pick([[...standing, said], [...standing, said], [said], standing.slice(1)])
      const patch = { priceText: text.join('\n').trim() }
      const understood =
        random() < 0.5 && applySemanticPatch(draft, patch, text.includes(said) ? said : '唔好寫', 'price')
      if (typeof understood === 'object') draft = { ...draft, ...understood.draft }
      else if (!answerProblem(draft, 'price', said, draft)) takeAnswer(draft, dialogue, 'price', said)
      steps.push(said)
    }
    const news = [said, ...ad().filter((line) => !shown.includes(line))].join('\n')
    lost.push(...rewritten(facts, draft.facts, news).map((line) => `${seed}: ${steps} > ${line}`))
  }
  if (lost.length > 0 || draft.dialogue?.newPrices) return lost
  const { pricedIn } = priceReader(draft)
  const isUnseen = (one: string, other: string) =>
    one < other &&
    [...pricedIn(one)].some((key) => pricedIn(other).has(key)) &&
    !seen.some((text) => text.includes(one) && text.includes(other))
  return ad().flatMap((one) =>
    ad()
      .filter((other) => isUnseen(one, other))
      .map((other) => `${seed}: ${steps} > ${one} + ${other}`),
  )
}

it('puts no two prices of one dish into an ad that were not seen side by side, and rewrites no other line', () => {
  const found = Array.from({ length: Number(process.env.WALKS ?? 400) }, (_, seed) => walk(seed)).flat()
  expect(found).toEqual([])
})

it.each([
  ['買1送1', false],
  ['第2件半價', false],
  ['特價42', true],
])('asks about "%s" beside a price: %s', (said, isAsked) => {
  const draft = { ...createCreationDraft(1), items: dishes.slice(0, 1).map(fresh) }
  const dialogue = createDialogueState(draft)
  sayPrices(draft, dialogue, said)
  expect(dialogue.newPrices !== undefined).toBe(isAsked)
})

it('prints a number to call below a dish and its price as it is', () => {
  const draft = { ...createCreationDraft(1), items: dishes.slice(0, 1).map(fresh) }
  const dialogue = createDialogueState(draft)
  writePrices(draft, dialogue, '牛腩麵 42\n落單請致電\n91234567')
  sayPrices(draft, dialogue, '落單請致電\n23456789')
  expect(shownPrices(draft, dialogue.priceText)).toContain('牛腩麵 · HK$42\n落單請致電\n91234567')
  sayPrices(draft, dialogue, '落單請致電\n40')
  expect(shownPrices(draft)).toBe('牛腩麵 · HK$40')
})

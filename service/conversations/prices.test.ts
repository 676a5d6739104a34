import { expect, it } from 'vitest'
import { takeAnswer } from '@/chat/dialogue/answers'
import { dialogueOptions } from '@/chat/dialogue/dialogueOptions'
import { applySemanticPatch } from '@/chat/semantic/semanticPatch'
import { plainCopy } from '@/core/records'
import { createDialogueState } from '@/creation/engine/dialogue/dialogueState'
import { isStepAnswered } from '@/creation/engine/dialogue/steps'
import { linesOf } from '@/creation/engine/dialogue/textLines'
import { createCreationDraft, type CreationDraft } from '@/creation/engine/draft/creationDraft'
import { createCreationItem } from '@/creation/engine/draft/creationItem'
import { shownPrices } from '@/creation/engine/prices/priceTexts'
import { sayPrices, writePrices } from '@/creation/engine/prices/saidPrices'
import { chance } from '../creation/chance'

/** Dishes, what one of them or all cost today, and offers that may change. */
const shops = [
  {
    currency: 'HKD',
    dishes: { 牛腩麵: 48, 凍奶茶: 20, 奶茶: 18 },
    off: '唔要',
    special: '特價$12',
    all: ['全部$10', '全部$15'],
    offers: [
      ['全單9折', '全單八折'],
      ['送紙巾', '送例湯'],
      ['轉大份加$5', '轉大份加$8'],
      ['滿$100送飲品', '滿$150送飲品'],
    ],
  },
  {
    currency: 'USD',
    dishes: { Latte: 6, 'Iced tea': 5, Tea: 4 },
    off: 'No more',
    special: ' special $2.50',
    all: ['Everything $2', 'Everything $3'],
    offers: [
      ['10% off everything', '20% off everything'],
      ['Free cookie', 'Free tote bag'],
      ['Large size +$1', 'Large size +$2'],
      ['Free drink over $20', 'Free drink over $30'],
    ],
  },
  {
    currency: 'AED',
    dishes: { شاورما: 25, قهوة: 12, شاي: 6 },
    off: 'لا نريد',
    special: ' بسعر خاص 4 درهم',
    all: ['كل الأصناف 5 درهم', 'كل الأصناف 10 درهم'],
    offers: [
      ['خصم 10% على كل شيء', 'خصم 20% على كل شيء'],
      ['هدية: كعكة', 'هدية: حقيبة'],
      ['الحجم الكبير +3 درهم', 'الحجم الكبير +5 درهم'],
      ['مشروب مجاني فوق 100 درهم', 'مشروب مجاني فوق 150 درهم'],
    ],
  },
]

const itemOf = ([name, storeAmount]: [string, number]) => {
  const item = createCreationItem()
  return { ...item, key: name, name, price: { ...item.price, storeAmount } }
}

/** The same for "HK$42" and "$42". */
const plain = (line: string) => line.replace(/HK|US|AED|درهم|[$·\s]/g, '')
const saysOnly = (draft: CreationDraft, wanted: readonly string[]) =>
  linesOf(shownPrices(draft, draft.dialogue?.priceText)).map(plain).sort().join() ===
  wanted.map(plain).sort().join()

/** Each answer to the open question, taken. */
const answered = (draft: CreationDraft) =>
  dialogueOptions(draft, 'price', draft).map(({ value }) => {
    const next = plainCopy(draft)
    if (next.dialogue) takeAnswer(next, next.dialogue, 'price', value)
    return next
  })

/** A merchant says one thing after the other and calls some of it off, until the ad says anything else. */
function talk(seed: number) {
  const { random, pick } = chance(seed)
  const { currency, dishes, off, special, all, offers } = pick(shops)
  const items = Object.entries(dishes).map(itemOf)
  let draft: CreationDraft = {
    ...createCreationDraft(1),
    currency,
    items,
    facts: Object.keys(dishes).join('\n'),
  }
  takeAnswer(draft, (draft.dialogue = createDialogueState(draft)), 'price', 'store')

  const prices = new Map(Object.entries(dishes).map(([dish, price]) => [dish, `${dish} ${price}`]))
  /** Special prices by their dish, and offers by what else they may be. */
  const standing = new Map<string | string[], string>()
  const said: string[] = []
  let questions = 0
  while (said.length < 8) {
    const dish = pick([...prices.keys()])
    const topic = pick([
      dish,
      dish,
      ...offers,
      [...prices.keys()].some((one) => standing.has(one)) ? dish : all,
    ])
    const old = standing.get(topic)
    let now = ''
    if (old && random() < 0.4) standing.delete(topic)
    else if (typeof topic !== 'string')
      standing.set(topic, (now = pick(topic.filter((text) => text !== old))))
    else if (standing.has(all)) continue
    else if (random() < 0.2) standing.set(dish, (now = dish + special))
    else {
      standing.delete(dish)
      if (random() < 0.2 && prices.size > 1) prices.delete(dish)
      else prices.set(dish, (now = `${dish} ${10 + said.length}`))
    }
    said.push(now || `${off} ${old ?? dish}`)

    // The service gives all words back, in its own writing.
    const words = linesOf(draft.dialogue?.priceText).filter((line) => !old || plain(line) !== plain(old))
    const priceText = [...words, now].filter(Boolean).join(pick(['\n', '\n', '；']))
    const patch = {
      priceText: pick([priceText, priceText.replace(/(HK)?\$/g, 'HK$')]),
      content: [...prices.keys()].join('\n'),
    }
    const proposal = applySemanticPatch(draft, patch, said.at(-1) ?? '', 'welcome')
    if (typeof proposal === 'object') draft = proposal.draft

    const shown = [...prices].filter(([one]) => !standing.has(all) && !standing.has(one))
    const wanted = [...shown.map(([, price]) => price), ...standing.values()]
    if (!isStepAnswered(draft, 'price')) {
      questions++
      draft = answered(draft).find((next) => saysOnly(next, wanted)) ?? draft
    }
    if (!saysOnly(draft, wanted))
      return { said, questions, ad: shownPrices(draft, draft.dialogue?.priceText) }
  }
  return { said, questions, ad: null }
}

it('says in the ad what was said last, and asks once in seven times at most', () => {
  const talks = Array.from({ length: Number(process.env.TALKS ?? 300) }, (_, seed) => talk(seed))
  expect(talks.filter(({ ad }) => ad !== null)).toEqual([])
  const questions = talks.reduce((sum, one) => sum + one.questions, 0)
  expect(questions / talks.length / 8).toBeLessThan(1 / 7)
})

const beefNoodles = () => ({ ...createCreationDraft(1), items: [itemOf(['牛腩麵', 48])] })

it.each([
  ['買1送1', false],
  ['第2件半價', false],
  ['特價42', true],
  ['全部42至1月5日', true],
  ['首50位送湯，下午3點至5點', false],
  ['Buy one get one free, 1-5 Jan, 5-7pm', false],
])('asks about "%s" beside a price: %s', (said, isAsked) => {
  const draft = beefNoodles()
  const dialogue = createDialogueState(draft)
  sayPrices(draft, dialogue, said)
  expect(dialogue.pricedTwice !== undefined).toBe(isAsked)
})

it('shows the words in question, and keeps the answer, where the copy says the same', () => {
  const line = '牛腩麵 $38，送凍檸茶'
  const say = (draft: CreationDraft, patch: object) => {
    const proposal = applySemanticPatch(draft, patch, line, 'welcome')
    return typeof proposal === 'string' ? draft : proposal.draft
  }
  const asked = say(beefNoodles(), { scene: 'promotion', content: line, priceText: line })
  expect(dialogueOptions(asked, 'price', asked).map(({ value }) => value)).toEqual([
    line,
    `${line}\n牛腩麵 · HK$48`,
  ])
  const [latest = asked] = answered(asked)
  expect(isStepAnswered(latest, 'price')).toBe(true)
  const later = say(latest, { priceText: '第二碗半價' })
  expect(shownPrices(later, later.dialogue?.priceText)).toBe('第二碗半價')
})

it('prints a number to call below a dish and its price as it is', () => {
  const draft = beefNoodles()
  const dialogue = createDialogueState(draft)
  writePrices(draft, dialogue, '牛腩麵 42\n落單請致電\n91234567')
  sayPrices(draft, dialogue, '落單請致電\n23456789')
  expect(shownPrices(draft, dialogue.priceText)).toContain('牛腩麵 · HK$42\n落單請致電\n91234567')
})

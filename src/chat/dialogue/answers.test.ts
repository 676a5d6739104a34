import { expect, it } from 'vitest'
import { createDialogueState } from '@/creation/engine/dialogue/dialogueState'
import { createPendingMaterials } from '@/creation/engine/dialogue/pendingMaterials'
import { isStepAnswered } from '@/creation/engine/dialogue/steps'
import { createCreationDraft } from '@/creation/engine/draft/creationDraft'
import { createCreationItem, type ItemPrice } from '@/creation/engine/draft/creationItem'
import { itemPriceAmount } from '@/creation/engine/draft/itemPrices'
import { answerProblem, takeAnswer } from './answers'
import { dropOldPrices, otherPricesInCopy } from './decidePrices'

function menu(dishes: Record<string, Partial<ItemPrice>>) {
  const items = Object.entries(dishes).map(([name, price]) => {
    const item = createCreationItem()
    return { ...item, name, price: { ...item.price, ...price } }
  })
  const draft = { ...createCreationDraft(1), items }
  const dialogue = (draft.dialogue = createDialogueState(draft))
  return { draft, dialogue }
}
const costs = (storeAmount: number) => ({ mode: 'store', storeAmount }) as const
const threeDishes = () => menu({ 招牌牛腩麵: costs(52), 牛腩麵: costs(48), 'Iced lemon tea': costs(18) })

it('takes one price for everything as the price of those items, too, that have none', () => {
  const { draft, dialogue } = menu({ Tea: { mode: 'custom', amount: 20 }, Cake: {}, Toast: {} })
  takeAnswer(draft, dialogue, 'price', 'Any two for HK$38')
  expect(isStepAnswered(draft, 'price')).toBe(true)
  expect(draft.items.map(({ price }) => price.mode)).toEqual(['custom', 'hidden', 'hidden'])
})

it.each([
  ['牛腩麵 · HK$38', [52, null, 18]],
  ['招牌牛腩麵 三十八元，iced lemon tea now only 12', [null, 48, null]],
  ['牛腩麵、Iced lemon tea 各 20 蚊', [52, null, null]],
  ['Lemon tea: HK$12', [52, 48, null]],
  ['牛腩麵送湯，每碗38元', [52, null, 18]],
  ['Iced lemon tea · Free', [52, 48, null]],
  ['今日特價 HK$38', [null, null, null]],
  ['38', [null, null, null]],
  ['Any two for HK$38', [52, 48, 18]],
  ['兩碗牛腩麵 $80', [52, 48, 18]],
  ['牛腩麵加凍飲 55蚊\n買一送一', [52, 48, 18]],
  ['Milk tea HK$15', [52, 48, 18]],
  ['Buy 牛腩麵, get a free tea until 31 October', [52, 48, 18]],
  ['Iced lemon tea HK$15 until 31 Dec', [52, 48, null]],
  ['牛腩麵 38 至12月31日', [52, null, 18]],
  ['牛腩麵 11:00-14:00 HK$38，原價HK$48', [52, null, 18]],
  ['Iced lemon tea 500 ml 12 (was 18)', [52, 48, null]],
  ['牛腩麵 now 38 dollars', [52, null, 18]],
  ['牛腩麵 HK$38 每日限量50碗', [52, null, 18]],
  ['午市 HK$38', [null, null, null]],
  ['Iced lemon tea 2 for 30', [52, 48, 18]],
  ['第二碗牛腩麵 HK$20', [52, 48, 18]],
  ['Save HK$10 on Iced lemon tea', [52, 48, 18]],
  ['Iced lemon tea HK$15 with student card, two weeks only', [52, 48, null]],
  ['Two weeks only: Iced lemon tea HK$15 with ice', [52, 48, null]],
  ['Buy now: Iced lemon tea HK$15 for two days', [52, 48, null]],
  ['牛腩麵 HK$38 買一送一', [52, null, 18]],
  ['牛腩麵 HK$38 with a drink, Iced lemon tea add HK$10', [52, null, 18]],
])('after "%s" the dishes themselves say %j', (answer, amounts) => {
  const { draft, dialogue } = threeDishes()
  takeAnswer(draft, dialogue, 'price', answer)
  expect(draft.items.map(itemPriceAmount)).toEqual(amounts)
})

it.each<[copy: string, answers: string[], lines: string[]]>([
  ['', ['牛腩麵 HK$38', 'Tea HK$15'], ['Tea HK$15', '牛腩麵 38']],
  ['', ['牛腩麵 HK$38', '牛腩麵 HK$36 until 31 Dec'], ['牛腩麵 HK$36 until 31 Dec', 'Tea 18']],
  ['', ['牛腩麵 HK$38', 'Any two for HK$80'], ['Any two for HK$80', '牛腩麵 38', 'Tea 18']],
  ['', ['Any two for HK$80', 'Any two for HK$70'], ['Any two for HK$70', '牛腩麵 48', 'Tea 18']],
  ['', ['牛腩麵、Tea 各 20', 'Tea 15'], ['Tea 15', '牛腩麵 20']],
  ['', ['今日特價 HK$20', 'Tea 15'], ['Tea 15', '牛腩麵 20']],
  ['', ['牛腩麵 HK$38\nTea HK$15', 'HK$10'], ['HK$10']],
  ['', ['Tea HK$15\nAny two for HK$28', 'Tea HK$16'], ['Tea HK$16', '牛腩麵 48']],
  ['', ['牛腩麵 HK$40 and Tea HK$15', 'Tea HK$14'], ['Tea HK$14', '牛腩麵 40']],
  ['', ['HK$40 for 牛腩麵 and HK$15 for Tea', 'Tea HK$14'], ['Tea HK$14', '牛腩麵 40']],
  ['Tea 大杯 HK$22，細杯 HK$15', ['content', '細杯 HK$16'], ['Tea 大杯 HK$22，細杯 HK$16', '牛腩麵 48']],
  ['', ['牛腩麵 40 憑學生證', 'Tea 14'], ['Tea 14', '牛腩麵 48']],
  ['', ['牛腩麵廿八蚊，由$48改為$28', 'Tea S $16, L $20'], ['Tea S $16, L $20', '牛腩麵 28']],
  [
    '冬日之選！牛腩麵同 Tea 都係$20。',
    ['content', '牛腩麵$38'],
    ['冬日之選！牛腩麵同 Tea 都係$20。', '牛腩麵$38'],
  ],
  [
    '牛腩麵 11:30-14:00 $38, any two $60',
    ['content', '牛腩麵$36\nAny two $55'],
    ['牛腩麵 11:30-14:00 $38, any two $55', '牛腩麵$36', 'Any two $55', 'Tea 18'],
  ],
  [
    '牛腩麵同 Tea 都係$20',
    ['content', '牛腩麵$38', 'Tea 14', 'Tea 15'],
    ['牛腩麵同 Tea 都係$20', 'Tea 15', '牛腩麵 38'],
  ],
  [
    'Try 牛腩麵 on Friday at 7, egg +$5',
    ['store'],
    ['Try 牛腩麵 on Friday at 7, egg +$5', '牛腩麵 48', 'Tea 18'],
  ],
  ['Large Tea HK$25, 加蛋牛腩麵 $52', ['store'], ['Large Tea HK$25, 加蛋牛腩麵 $52', '牛腩麵 48', 'Tea 18']],
  ['牛腩麵同 Tea 都係$20', ['store'], ['牛腩麵同 Tea 都係$20', '牛腩麵 48', 'Tea 18']],
  ['牛腩麵，秘製湯底。只售$38！', ['store'], ['牛腩麵，秘製湯底。只售$48！', '牛腩麵 48', 'Tea 18']],
  ['滿$100送 Tea，今日全部 $9', ['store'], ['滿$100送 Tea，今日全部 $9', '牛腩麵 48', 'Tea 18']],
  ['', ['Tea 買一送一，牛腩麵只賣$38', 'Tea 14'], ['Tea 14', '牛腩麵 38']],
  ['', ['Everything $30'], ['Everything $30']],
  ['2026', ['Tea 15', '牛腩麵 40'], ['2026', '牛腩麵 40', 'Tea 15']],
  ['', ['牛腩麵 大 $50 細 $42', 'Tea 14'], ['Tea 14', '牛腩麵 48']],
  ['', ['牛腩麵 40 Tea $15', 'Tea 14'], ['Tea 14', '牛腩麵 40']],
  ['', ['Tea\nHK$15'], ['Tea', 'HK$15', '牛腩麵 48']],
  ['', ['Tea HK$15, best with our 牛腩麵'], ['Tea HK$15, best with our 牛腩麵', '牛腩麵 48']],
  [
    'Come for 牛腩麵 at HK$50 and Tea at HK$22!',
    ['store'],
    ['Come for 牛腩麵 at HK$48 and Tea at HK$18!', '牛腩麵 48', 'Tea 18'],
  ],
  [
    '牛腩麵 and Tea HK$20 each, fresh',
    ['store'],
    ['牛腩麵 and Tea HK$20 each, fresh', '牛腩麵 48', 'Tea 18'],
  ],
  ['牛腩麵 HK$50 and Tea HK$22', ['content', 'Tea HK$21'], ['牛腩麵 HK$50 and Tea HK$21']],
  ['Tea HK$22 大杯', ['content', 'Tea HK$21'], ['Tea HK$22 大杯', 'Tea HK$21', '牛腩麵 48']],
  [
    'Tea 大杯 HK$22\nTea 細杯 HK$15',
    ['content', 'Tea 大杯 HK$23'],
    ['Tea 大杯 HK$23', 'Tea 細杯 HK$15', '牛腩麵 48'],
  ],
  ['牛腩麵 48\n擔擔麵 46', ['牛腩麵 44\n擔擔麵 42'], ['牛腩麵 44', '擔擔麵 42', 'Tea 18']],
  ['', ['牛腩麵 HK$38', 'items'], ['牛腩麵 38', 'Tea 18']],
  ['Tea HK$22, large', ['store'], ['Tea HK$18, large', '牛腩麵 48', 'Tea 18']],
  ['Since 1988\nTea HK$22', ['content', 'Tea HK$15'], ['Since 1988', 'Tea HK$15', '牛腩麵 48']],
  [
    '擔擔麵 HK$48\n餃子 HK$46',
    ['擔擔麵 HK$44\n餃子 HK$46'],
    ['擔擔麵 HK$44', '餃子 HK$46', '牛腩麵 48', 'Tea 18'],
  ],
])('with the copy "%s" and the answers %j the ad says %j', (copy, answers, lines) => {
  const { draft, dialogue } = menu({ 牛腩麵: costs(48), Tea: costs(18) })
  draft.facts = copy
  for (const answer of answers) takeAnswer(draft, dialogue, 'price', answer)
  const own = draft.items.map((item) => [item.name, itemPriceAmount(item)] as const)
  const priced = own.filter(([, amount]) => amount !== null).map((item) => item.join(' '))
  const said = [draft.facts, dialogue.priceText].filter(Boolean).flatMap((text) => text.split('\n'))
  expect([...said, ...priced]).toEqual(lines)
})

it.each([
  ['牛腩麵 1,038，Iced lemon tea 12\nAny two for HK$48', 'Iced lemon tea 12\nAny two for HK$48', [42, null]],
  ['牛腩麵、Iced lemon tea 各 20', '', [42, 20]],
  ['HK$38', '', [42, 38]],
])('of "%s" a new price for the noodles leaves "%s"', (said, left, amounts) => {
  const { draft, dialogue } = menu({ 牛腩麵: costs(48), 'Iced lemon tea': costs(18) })
  takeAnswer(draft, dialogue, 'price', said)
  const before = draft.items
  draft.items = before.map((item) => ({ ...item, price: { ...item.price } }))
  Object.assign(draft.items[0]?.price ?? {}, { mode: 'custom', amount: 42 })
  dropOldPrices(draft, dialogue, before)
  expect([dialogue.priceText, draft.items.map(itemPriceAmount)]).toEqual([left, amounts])
})

it('names the prices in the copy that nobody can put right but the merchant', () => {
  const { draft, dialogue } = menu({ 牛腩麵: costs(48), Tea: costs(18) })
  draft.facts = '牛腩麵 HK$50, 牛腩麵 and Tea HK$60, Tea $18'
  takeAnswer(draft, dialogue, 'content', '牛腩麵 and Tea HK$60! Tea $16')
  takeAnswer(draft, dialogue, 'price', 'store')
  expect([draft.facts, otherPricesInCopy(draft)]).toEqual(['牛腩麵 and Tea HK$60! Tea $16', ['HK$60', '$16']])
  takeAnswer(draft, dialogue, 'price', 'content')
  takeAnswer(draft, dialogue, 'price', 'Both HK$33')
  expect(otherPricesInCopy(draft)).toEqual(['HK$60', '$16'])
})

it('lets a dish keep what was said of its price when the copy or the purpose changes', () => {
  const { draft, dialogue } = menu({ 牛腩麵: costs(48), Tea: costs(18) })
  draft.facts = 'Tea HK$16'
  takeAnswer(draft, dialogue, 'price', '牛腩麵 HK$38')
  takeAnswer(draft, dialogue, 'content', 'Fresh every day')
  takeAnswer(draft, dialogue, 'scene', 'menu')
  expect(draft.items.map(itemPriceAmount)).toEqual([38, 16])
})

it('keeps the price that was said first when a dish is picked for it', () => {
  const { draft, dialogue } = menu({ 牛腩麵: { storeAmount: 48 } })
  Object.assign(dialogue, { priceDecision: 'custom', priceText: '每碗58元' })
  takeAnswer(draft, dialogue, 'content', '牛腩麵')
  expect([dialogue.priceText, isStepAnswered(draft, 'price')]).toEqual(['每碗58元', false])
  takeAnswer(draft, dialogue, 'content', '招牌牛腩麵')
  expect(dialogue.priceText).toBe('')
})

it.each(['items', 'content'])('names the dish that keeps prices from standing as the %s say', (value) => {
  const { draft } = menu({ Tea: costs(18), Cake: { mode: 'custom' } })
  const materials = { ...createPendingMaterials(), items: draft.items }
  const problem = { key: 'creatorFlow.itemPriceMissing', params: { name: 'Cake' } }
  expect(answerProblem(draft, 'price', value, materials)).toEqual(problem)
})

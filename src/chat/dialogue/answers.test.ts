import { expect, it } from 'vitest'
import { createDialogueState } from '@/creation/engine/dialogue/dialogueState'
import { createPendingMaterials } from '@/creation/engine/dialogue/pendingMaterials'
import { isStepAnswered } from '@/creation/engine/dialogue/steps'
import { createCreationDraft } from '@/creation/engine/draft/creationDraft'
import { createCreationItem, type ItemPrice } from '@/creation/engine/draft/creationItem'
import { itemPriceAmount } from '@/creation/engine/draft/itemPrices'
import { answerProblem, dropOldPrices, takeAnswer } from './answers'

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
])('after "%s" the dishes themselves say %j', (answer, amounts) => {
  const { draft, dialogue } = threeDishes()
  takeAnswer(draft, dialogue, 'price', answer)
  expect(draft.items.map(itemPriceAmount)).toEqual(amounts)
})

it.each([
  [
    '牛腩麵 1,038，Iced lemon tea 12\nAny two for HK$48',
    'Iced lemon tea 12\nAny two for HK$48',
    ['custom', 'hidden'],
  ],
  ['牛腩麵、Iced lemon tea 各 20', '', ['custom', 'unknown']],
  ['HK$38', 'HK$38', ['custom', 'hidden']],
])('of "%s" a new price for the noodles leaves "%s"', (said, left, modes) => {
  const { draft, dialogue } = menu({ 牛腩麵: costs(48), 'Iced lemon tea': costs(18) })
  takeAnswer(draft, dialogue, 'price', said)
  const before = draft.items
  draft.items = before.map((item) => ({ ...item, price: { ...item.price } }))
  Object.assign(draft.items[0]?.price ?? {}, { mode: 'custom', amount: 42 })
  dropOldPrices(draft, dialogue, before)
  expect([dialogue.priceText, draft.items.map(({ price }) => price.mode)]).toEqual([left, modes])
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

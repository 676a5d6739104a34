import { expect, it } from 'vitest'
import { createDialogueState } from '@/creation/engine/dialogue/dialogueState'
import { createPendingMaterials } from '@/creation/engine/dialogue/pendingMaterials'
import { isStepAnswered } from '@/creation/engine/dialogue/steps'
import { createCreationDraft, type CreationDraft } from '@/creation/engine/draft/creationDraft'
import { createCreationItem } from '@/creation/engine/draft/creationItem'
import { otherAmounts, shownPrices } from '@/creation/engine/prices/priceTexts'
import { changeDishes, writePrices } from '@/creation/engine/prices/saidPrices'
import { answerProblem, takeAnswer } from './answers'
import { dialogueOptions } from './dialogueOptions'

/** "牛腩麵 48, 湯": what the store asks, or nothing. */
function menu(dishes: string) {
  const items = dishes.split(', ').map((dish) => {
    const [name = '', price] = dish.split(' ')
    const item = createCreationItem()
    return { ...item, name, price: { ...item.price, storeAmount: price ? Number(price) : null } }
  })
  const draft = { ...createCreationDraft(1), items }
  return { draft, dialogue: (draft.dialogue = createDialogueState(draft)) }
}

const said = (draft: CreationDraft) =>
  shownPrices(draft, draft.dialogue?.priceText).replaceAll(' · ', ' ').replaceAll('\n', ', ')

/** "牛腩麵 = 40" is a new price in "Edit items and prices", "[new]" and "[both]" answer the question. */
function say(menuOf: string, ...steps: string[]) {
  const { draft, dialogue } = menu(menuOf)
  for (const step of steps) {
    const [name, amount] = step.split(' = ')
    if (step.startsWith('+')) {
      draft.items = [...draft.items, ...menu(step.slice(1)).draft.items]
      continue
    }
    const options = dialogueOptions(draft, 'price', draft)
    if (step === '[new]' || step === '[both]')
      takeAnswer(draft, dialogue, 'price', options[step === '[new]' ? 0 : 1]?.value ?? '')
    else if (step.startsWith('-'))
      changeDishes(
        draft,
        dialogue,
        () => (draft.items = draft.items.filter((item) => item.name !== step.slice(1))),
      )
    else if (amount)
      changeDishes(draft, dialogue, () => {
        for (const item of draft.items)
          if (item.name === name) Object.assign(item.price, { mode: 'custom', amount: Number(amount) })
      })
    else takeAnswer(draft, dialogue, 'price', step)
  }
  return { draft, dialogue }
}

const twoDishes = '牛腩麵 48, 奶茶 18'
it.each<[dishes: string, steps: string[], both: string, newer?: string]>([
  ['牛腩麵 48', ['特價42'], '牛腩麵 HK$48, 特價42', '特價42'],
  ['牛腩麵 48', ['特價42', '[new]', '牛腩麵 = 40'], '牛腩麵 HK$40, 特價42', '牛腩麵 HK$40'],
  ['牛腩麵 48', ['大碗$55', '[both]', '牛腩麵 = 50'], '牛腩麵 HK$50, 大碗$55'],
  ['牛腩麵 48', ['牛腩麵 38'], '牛腩麵 HK$38'],
  ['牛腩麵 48', ['今日$38', '[new]', '買一送一'], '牛腩麵 HK$48, 買一送一'],
  ['牛腩麵 48', ['特價42', '[new]', '特價40'], '特價40'],
  [twoDishes, ['全部$30'], '牛腩麵 HK$48, 奶茶 HK$18, 全部$30', '全部$30'],
  [
    twoDishes,
    ['全部$30\n送飲品', '全部$28\n送飲品'],
    '牛腩麵 HK$48, 奶茶 HK$18, 全部$28, 送飲品',
    '全部$28, 送飲品',
  ],
  [twoDishes, ['全部$30', '[new]', '牛腩麵 $40'], '牛腩麵 HK$40, 全部$30', '牛腩麵 HK$40, 奶茶 HK$18'],
  [twoDishes, ['牛腩麵特價$42'], '牛腩麵 HK$48, 奶茶 HK$18, 牛腩麵特價$42', '奶茶 HK$18, 牛腩麵特價$42'],
  [
    twoDishes,
    ['牛腩麵特價$42', '[new]', '牛腩麵特價$42\n奶茶特價$15'],
    '奶茶 HK$18, 牛腩麵特價$42, 奶茶特價$15',
    '牛腩麵特價$42, 奶茶特價$15',
  ],
  [twoDishes, ['全部$30', '[new]', '加$5跟飲品'], '牛腩麵 HK$48, 奶茶 HK$18, 加$5跟飲品'],
  [twoDishes, ['全部$30', '[new]', 'hidden', '送飲品'], '送飲品'],
  [twoDishes, ['全部$30，送湯', '[new]', '全部$30'], '全部$30'],
  [twoDishes, ['全部特價$30，送湯', '[new]', '全部特價，送湯'], '牛腩麵 HK$48, 奶茶 HK$18, 全部特價，送湯'],
  ['餐1 48, 餐2 18', ['餐1特價$40，餐2特價$15', '[new]', '餐1特價$40'], '餐2 HK$18, 餐1特價$40'],
  [
    twoDishes,
    ['全部特價$30至1月5日', '[new]', '全部特價至1月5日'],
    '牛腩麵 HK$48, 奶茶 HK$18, 全部特價至1月5日',
  ],
  [
    twoDishes,
    ['牛腩麵特價$42至1月5日', '[new]', '牛腩麵特價至1月5日'],
    '牛腩麵 HK$48, 奶茶 HK$18, 牛腩麵特價至1月5日',
  ],
  [twoDishes, ['牛腩麵特價$42，奶茶特價$15', '[new]', '牛腩麵八折，奶茶特價$15'], '牛腩麵八折，奶茶特價$15'],
  [twoDishes, ['全部$30\n滿$100送湯', '[new]', '滿$100送湯'], '牛腩麵 HK$48, 奶茶 HK$18, 滿$100送湯'],
  [
    twoDishes,
    ['滿$100送湯', '[both]', '滿$100送湯\n牛腩麵特價$42'],
    '牛腩麵 HK$48, 奶茶 HK$18, 滿$100送湯, 牛腩麵特價$42',
    '奶茶 HK$18, 滿$100送湯, 牛腩麵特價$42',
  ],
  [
    twoDishes,
    ['牛腩麵特價$42，奶茶特價$15', '[new]', '牛腩麵 $40'],
    '牛腩麵 HK$40, 牛腩麵特價$42，奶茶特價$15',
    '牛腩麵 HK$40, 奶茶 HK$18',
  ],
  [twoDishes, ['牛腩麵 45\n兩款$60'], '牛腩麵 HK$45, 奶茶 HK$18, 兩款$60', '牛腩麵 HK$45, 兩款$60'],
  [twoDishes, ['奶茶$15\n其他$30'], '牛腩麵 HK$48, 奶茶 HK$15, 其他$30', '奶茶 HK$15, 其他$30'],
  [
    twoDishes,
    ['兩款$60', '[new]', '牛腩麵 $45', '奶茶 $15'],
    '牛腩麵 HK$45, 奶茶 HK$15, 兩款$60',
    '牛腩麵 HK$45, 奶茶 HK$15',
  ],
  [twoDishes, ['套餐$60', '牛腩麵 $45'], '牛腩麵 HK$45, 奶茶 HK$18, 套餐$60', '牛腩麵 HK$45, 奶茶 HK$18'],
  [twoDishes, ['全部$10', '[new]', '牛腩麵原價$48，特價$36'], '奶茶 HK$18, 牛腩麵原價$48，特價$36'],
  ['牛腩麵 48', ['兩碗$80', '[new]', '牛腩麵 $45'], '牛腩麵 HK$45, 兩碗$80', '牛腩麵 HK$45'],
  [twoDishes, ['牛腩麵$42 奶茶$15'], '牛腩麵 HK$42, 奶茶 HK$15'],
  ['湯, 奶茶 18', ['湯 20'], '湯 HK$20, 奶茶 HK$18'],
])('with %s and %j the ad says "%s", or only "%s"', (dishes, steps, both, newer) => {
  const { draft } = say(dishes, ...steps)
  expect([said(draft), isStepAnswered(draft, 'price')]).toEqual([both, newer === undefined])
  if (newer === undefined) return
  for (const [answer, text] of [
    ['[both]', both],
    ['[new]', newer],
  ] as const) {
    const { draft } = say(dishes, ...steps, answer)
    expect([said(draft), isStepAnswered(draft, 'price')]).toEqual([text, true])
  }
})

it.each<[what: string, dishes: string, steps: string[], ad: string, asks?: boolean]>([
  [
    'another figure in words that stand beside a price',
    '牛腩麵 48',
    ['大碗$55', '[both]', '大碗$58'],
    '牛腩麵 HK$48, 大碗$58',
  ],
  ['an offer until a date', '牛腩麵 48', ['送湯至31/12/2026'], '牛腩麵 HK$48, 送湯至31/12/2026'],
  ['an offer in the old one’s place', '牛腩麵 48', ['9折', '買一送一'], '牛腩麵 HK$48, 買一送一'],
  ['words that repeat', '湯', ['甲餐$88\n連飯\n乙餐$98\n連飯'], '甲餐$88, 連飯, 乙餐$98, 連飯'],
  [
    'one of two prices of a dish that was only typed',
    '湯',
    ['小\n拿鐵 30\n大\n拿鐵 36', '小\n拿鐵 30\n大\n拿鐵 38'],
    '小, 拿鐵 30, 大, 拿鐵 38',
  ],
  ['the longest name', '奶茶 18, 凍奶茶 20', ['凍奶茶 22'], '奶茶 HK$18, 凍奶茶 HK$22'],
  ['a whole name only', 'Tea 18', ['Steak 90'], 'Tea HK$18, Steak 90', true],
  ['a bare amount for one dish', '牛腩麵 48', ['三十八元'], '牛腩麵 HK$38'],
  ['a bare amount for two', twoDishes, ['38'], '牛腩麵 HK$48, 奶茶 HK$18, 38', true],
  ['two dishes of one name', 'Tea 18, Tea 22', ['Tea 15'], 'Tea HK$15, Tea HK$15'],
  ['other money', '牛腩麵 48', ['牛腩麵 US$5'], '牛腩麵 HK$48, 牛腩麵 US$5', true],
  ['a special price that is added', '牛腩麵 48', ['加推特價42'], '牛腩麵 HK$48, 加推特價42', true],
  ['a set that comes on top', '牛腩麵 48', ['加推套餐$58'], '牛腩麵 HK$48, 加推套餐$58'],
  ['the older price said again', '牛腩麵 48', ['特價42', '牛腩麵 48', '[new]'], '牛腩麵 HK$48'],
  [
    'the same words with another price',
    '湯',
    ['檸茶 $16\n多士 $12\n大杯 2 for $30', '檸茶 $18'],
    '檸茶 $18, 多士 $12, 大杯 2 for $30',
  ],
  ['a price and an extra in one breath', '牛腩麵 48', ['牛腩麵 48\n大碗$55'], '牛腩麵 HK$48, 大碗$55'],
  ['hidden prices back', '牛腩麵 48', ['hidden', 'items'], '牛腩麵 HK$48'],
  [
    'one newest price of several',
    '牛腩麵 48',
    ['特價42', '特價40', '特價38\n買一送一', '[new]'],
    '特價38, 買一送一',
  ],
  [
    'what was said of a dish before it was picked',
    '牛腩麵 48',
    ['湯 $15', '[new]', '+湯 18', '湯 16'],
    '湯 HK$16',
  ],
  [
    'words for all dishes, also for one that is picked later',
    '牛腩麵 48',
    ['全部$30', '[new]', '+湯 18', '全部$30\n買一送一'],
    '全部$30, 買一送一',
  ],
  [
    'the price of a dish that is picked later',
    '牛腩麵 48',
    ['全部$30', '[new]', '+湯 18', '湯 18'],
    '湯 HK$18, 全部$30',
    true,
  ],
  [
    'two special prices at once',
    twoDishes,
    ['牛腩麵特價42\n奶茶特價15', '[new]'],
    '牛腩麵特價42, 奶茶特價15',
  ],
  [
    'an offer that stood beside a price',
    '牛腩麵 48',
    ['今日$38，送湯', '[new]', '送湯'],
    '牛腩麵 HK$48, 送湯',
  ],
  ['its own price back', '牛腩麵 48', ['特價42', '[new]', '買一送一', 'items'], '牛腩麵 HK$48, 買一送一'],
])('takes %s', (_, dishes, steps, ad, asks = false) => {
  const { draft } = say(dishes, ...steps)
  expect([said(draft), !isStepAnswered(draft, 'price')]).toEqual([ad, asks])
})

it('takes what the price form says as the whole truth', () => {
  const { draft, dialogue } = say('牛腩麵 48, 奶茶 18, Tea 9, Tea 12', '加芝士$8')
  const form = shownPrices(draft, dialogue.priceText)
  writePrices(draft, dialogue, `${form}\n任選兩款$50`)
  expect(said(draft)).toBe('牛腩麵 HK$48, 奶茶 HK$18, Tea HK$9, Tea HK$12, 加芝士$8, 任選兩款$50')
  writePrices(draft, dialogue, '牛腩麵 · HK$40\n任選兩款$50')
  expect([said(draft), isStepAnswered(draft, 'price')]).toEqual(['牛腩麵 HK$40, 任選兩款$50', true])
})

it('keeps a price that gave way to words of the price form, and none that was taken out there', () => {
  const { draft, dialogue } = say(twoDishes)
  writePrices(draft, dialogue, '牛腩麵特價$42\n滿$200送湯')
  writePrices(draft, dialogue, said(draft).replaceAll(', ', '\n'))
  takeAnswer(draft, dialogue, 'price', '買一送一')
  expect(said(draft)).toBe('牛腩麵 HK$48, 買一送一')
  writePrices(draft, dialogue, '全部$30')
  writePrices(draft, dialogue, '買一送一')
  takeAnswer(draft, dialogue, 'price', '全部$20')
  takeAnswer(draft, dialogue, 'price', '送湯')
  expect(said(draft)).toBe('送湯')
})

it('leaves the prices of a typed menu as they stand', () => {
  const draft = { ...createCreationDraft(1), scene: 'menu' as const, facts: '牛腩麵 48\n奶茶 18' }
  const dialogue = createDialogueState(draft)
  takeAnswer(draft, dialogue, 'price', 'content')
  expect([draft.facts, dialogue.priceDecision]).toEqual(['牛腩麵 48\n奶茶 18', 'content'])
})

it('lets words go with the dish that they were about', () => {
  const { draft, dialogue } = say(twoDishes, '牛腩麵特價$42', '[new]', '奶茶買一送一')
  changeDishes(draft, dialogue, () => draft.items.shift())
  expect(said(draft)).toBe('奶茶 HK$18, 奶茶買一送一')
})

it.each([
  ['牛腩麵 48\nSince 1988', '牛腩麵 40', '牛腩麵 40\nSince 1988', []],
  ['牛腩麵 四十八元\n奶茶 ١٨\n91234567', '牛腩麵 40', '牛腩麵 40元\n奶茶 ١٨\n91234567', []],
  ['牛腩麵 HK$48，慢火熬製', '牛腩麵 40', '牛腩麵 HK$48，慢火熬製', ['HK$45', 'HK$48']],
  ['雲吞 $30\n餃子 $32', '餃子 $35', '雲吞 $30\n餃子 $35', ['HK$45', '$30', '$35']],
  ['牛腩麵 20，慢火熬製', '牛腩麵 40', '牛腩麵 20，慢火熬製', ['HK$45', '20']],
  ['今日特價 $42', 'content', '今日特價 $42', ['HK$45']],
])('with the copy "%s" and then "%s" it reads "%s", and %j are named', (facts, answer, copy, named) => {
  const { draft, dialogue } = menu(twoDishes)
  Object.assign(draft, { facts, theme: named.length > 0 ? '奶茶 HK$45' : '奶茶' })
  takeAnswer(draft, dialogue, 'price', answer)
  expect([draft.facts, otherAmounts(draft)]).toEqual([copy, named])
})

it.each([
  ['20% off this week', '30% off', ['20% off']],
  ['全場八折', '七折', ['8折']],
  ['全場八折', '20% off', []],
  ['襪 $30', '20% off', []],
  ['100% cotton, 30% less sugar', '20% off', []],
])('with the headline "%s" and "%s", %j are named', (theme, answer, named) => {
  const { draft, dialogue } = menu('襪')
  draft.theme = theme
  takeAnswer(draft, dialogue, 'price', answer)
  expect(otherAmounts(draft)).toEqual(named)
})

it('keeps a date that was said before the purpose was first asked for', () => {
  const { draft, dialogue } = menu('湯')
  Object.assign(draft, { timing: 'Monday' })
  dialogue.sceneConfirmed = false
  expect([takeAnswer(draft, dialogue, 'scene', 'menu'), draft.timing]).toEqual(['', 'Monday'])
  expect([takeAnswer(draft, dialogue, 'scene', 'launch'), draft.timing]).toEqual([
    'creatorFlow.sceneChangedReset',
    '',
  ])
})

it.each(['items', 'content'])('names the dish that keeps prices from standing as the %s say', (value) => {
  const { draft } = menu('Tea 18, Cake')
  const [tea, cake] = draft.items
  if (!tea || !cake) return
  Object.assign(tea.price, { mode: 'store' })
  Object.assign(cake.price, { mode: 'custom' })
  const materials = { ...createPendingMaterials(), items: draft.items }
  const problem = { key: 'creatorFlow.itemPriceMissing', params: { name: 'Cake' } }
  expect(answerProblem(draft, 'price', value, materials)).toEqual(problem)
})

import { expect, it } from 'vitest'
import { createDialogueState, type DialogueState } from '@/creation/engine/dialogue/dialogueState'
import { createCreationDraft, type CreationDraft } from '@/creation/engine/draft/creationDraft'
import { createCreationItem } from '@/creation/engine/draft/creationItem'
import { applySemanticPatch } from './semanticPatch'
import { filterSemanticSuggestions } from './understanding'

function draftWith(fields: Partial<CreationDraft>, answers: Partial<DialogueState> = {}): CreationDraft {
  const draft = { ...createCreationDraft(), ...fields }
  return { ...draft, dialogue: { ...createDialogueState(draft), ...answers } }
}
const bowl = { ...createCreationItem(), name: 'Bowl' }
const pricedBowl = { ...bowl, price: { mode: 'custom', amount: 48, storeAmount: null } as const }
const storeBowl = { ...bowl, price: { mode: 'store', amount: null, storeAmount: 52 } as const }

type Case = [
  what: string,
  draft: CreationDraft,
  patch: object | null,
  changes: Record<string, string> | string,
  said?: string,
]

it.each<Case>([
  ['takes nothing of an unknown purpose', draftWith({}), { scene: 'festival', theme: 'Crab' }, 'empty'],
  ['counts a text as it was sent', draftWith({}), { theme: `${'x'.repeat(118)}   ` }, 'empty'],
  ['finds no change in nothing', draftWith({}), { theme: null }, 'empty'],
  [
    'asks again about prices that cannot be hidden, as the copy tells them',
    draftWith({ facts: 'Bowl HK$38' }, { priceDecision: 'content' }),
    { priceMode: 'hidden' },
    { priceMode: '' },
  ],
  [
    'leaves the prices of dishes as they are when the whole brief comes back',
    draftWith({ items: [pricedBowl] }, { priceDecision: 'content' }),
    { content: '', priceMode: '', priceText: '', timing: 'Ends January 5' },
    { timing: 'Ends January 5' },
  ],
  [
    'still asks about prices where the service names none',
    draftWith({ items: [pricedBowl] }),
    { priceText: '', style: 'Red' },
    { style: 'Red' },
  ],
  [
    'takes "Market price" for the price of a product',
    draftWith({ scene: 'product' }),
    { priceText: 'Market price' },
    { priceMode: 'custom', priceText: 'Market price' },
  ],
  [
    'still asks for the offer of a promotion after "Market price"',
    draftWith({ scene: 'promotion' }),
    { priceText: 'Market price' },
    { priceText: 'Market price' },
  ],
  [
    'takes a share for another offer than a sum',
    draftWith({}, { priceDecision: 'custom', priceText: '$10 off' }),
    { priceText: '10% off' },
    { priceText: '10% off' },
  ],
  [
    'leaves an offer that is still to be confirmed when it comes back as it was',
    draftWith({}, { priceText: 'Buy one get one' }),
    { priceMode: '', priceText: 'Buy one get one', style: 'Red' },
    { style: 'Red' },
  ],
  [
    'takes an offer for prices of this ad',
    draftWith({}),
    { priceText: 'half price' },
    { priceMode: 'custom', priceText: 'half price' },
  ],
  [
    'keeps the offer of a promotion that hides its prices',
    draftWith({ scene: 'promotion' }, { priceDecision: 'custom', priceText: 'Half price\nEgg $5' }),
    { priceMode: 'hidden' },
    { priceMode: 'hidden', priceText: 'Half price' },
  ],
  [
    'takes an offer out, and says what is left',
    draftWith({ items: [pricedBowl] }, { priceDecision: 'custom', priceText: 'Egg $5\nBuy one get one' }),
    { priceText: 'Buy one get one' },
    { priceText: 'Bowl · HK$48\nBuy one get one' },
  ],
  [
    'puts an offer in the old one’s place, and leaves what the service repeats',
    draftWith({}, { priceDecision: 'custom', priceText: 'Free drink\n20% off' }),
    { priceText: 'Free drink\n30% off' },
    { priceText: '30% off' },
  ],
  [
    'takes an offer out that does not come back with a dish’s new price',
    draftWith({ items: [pricedBowl] }, { priceDecision: 'custom', priceText: '20% off' }),
    { priceText: 'Bowl 50' },
    { priceMode: 'content', priceText: 'Bowl · HK$50' },
  ],
  [
    'leaves a dish’s own price away while another one stands in new words',
    draftWith(
      { items: [{ ...pricedBowl, price: { ...pricedBowl.price, mode: 'hidden' } }] },
      { priceDecision: 'custom', priceText: 'All $50' },
    ),
    { priceText: 'All $50 with a free drink' },
    { priceText: 'All $50 with a free drink' },
  ],
  [
    'leaves a price hidden that gave way to no words',
    draftWith(
      { items: [{ ...pricedBowl, price: { ...pricedBowl.price, mode: 'hidden' } }] },
      { priceDecision: 'custom', priceText: 'Egg $5' },
    ),
    { priceText: 'Free drink' },
    { priceText: 'Free drink' },
  ],
  [
    'takes the only offer out',
    draftWith({ items: [pricedBowl] }, { priceDecision: 'custom', priceText: 'Egg $5' }),
    { priceText: '' },
    { priceMode: 'content', priceText: 'Bowl · HK$48' },
  ],
  [
    'takes another offer beside the prices of the store, also where these come back with it',
    draftWith({ items: [storeBowl] }, { priceDecision: 'store', priceText: '20% off' }),
    { priceMode: 'store', priceText: '30% off' },
    { priceMode: 'custom', priceText: '30% off' },
  ],
  [
    'takes an offer together with the prices of the store',
    draftWith({ items: [{ ...storeBowl, price: { ...storeBowl.price, mode: 'custom', amount: 48 } }] }),
    { priceMode: 'store', priceText: 'Any two for $80' },
    { priceMode: 'store', priceText: 'Bowl · HK$52\nAny two for $80' },
  ],
  [
    'leaves hidden prices hidden beside another offer',
    draftWith({ items: [pricedBowl] }, { priceDecision: 'hidden', priceText: 'Free drink' }),
    { priceText: 'Free soup' },
    { priceText: 'Free soup' },
  ],
  [
    'shows hidden prices again',
    draftWith(
      { items: [{ ...pricedBowl, price: { ...pricedBowl.price, mode: 'hidden' } }] },
      { priceDecision: 'hidden', priceText: 'Free drink' },
    ),
    { priceMode: 'custom', priceText: 'Free drink' },
    { priceMode: 'custom', priceText: 'Bowl · HK$48' },
  ],
  [
    'leaves an open question about prices open where they come back as they are',
    draftWith(
      { items: [pricedBowl] },
      { priceDecision: 'custom', priceText: 'All $50', pricedTwice: { dishes: [bowl.key], latest: 'words' } },
    ),
    { priceText: 'All $50', style: 'Red' },
    { style: 'Red' },
  ],
  [
    'puts a new price in the old one’s place, also where that comes back with it',
    draftWith({}, { priceDecision: 'custom', priceText: 'Burger $48\nFries $20' }),
    { priceText: 'Burger $48\nFries $20\nBurger $45' },
    { priceText: 'Burger $45' },
  ],
  [
    'asks again for what another purpose leaves open',
    draftWith({ timing: 'Monday' }, { priceDecision: 'custom', priceText: 'HK$38' }),
    { scene: 'holiday', holidayMode: 'promotion' },
    { scene: 'holiday', holidayMode: 'promotion', priceMode: '', timing: '' },
  ],
  [
    'leaves the date off when that is meant',
    draftWith({ timing: 'Monday' }),
    { timing: '' },
    { timing: 'omit' },
    'don’t show the date',
  ],
  [
    'leaves the date off in Cantonese, too',
    draftWith({ timing: 'Monday' }),
    { timing: '' },
    { timing: 'omit' },
    '唔好寫日期',
  ],
  [
    'only clears a date otherwise',
    draftWith({ timing: 'Monday' }),
    { timing: '' },
    { timing: '' },
    'noodles at any time',
  ],
])('%s', (_, draft, patch, changes, said = 'said') => {
  const proposal = applySemanticPatch(draft, patch, said, 'content')
  const found =
    typeof proposal === 'string'
      ? proposal
      : Object.fromEntries(proposal.changes.map(({ field, after }) => [field, after]))
  expect(found).toEqual(changes)
})

it.each([
  ['唔好湯喇', '麵同飯', ['麵', '飯']],
  ['麵同湯都唔要喇', '飯', ['飯']],
  ['唔好放湯', '麵同飯', ['麵', '飯']],
  ['湯今日賣晒', '麵同飯', ['麵', '飯']],
  ["We don't want the 湯 and 飯 any more", '麵', ['麵']],
  ['湯寫得吸引啲', '麵、飯、熱辣辣', ['麵', '湯', '飯']],
  ['唔好淨係寫湯', '麵好辣', ['麵', '湯', '飯']],
  ['No free 湯', '麵、飯', ['麵', '湯', '飯']],
])('after "%s" and with the copy "%s" the ad is about %j', (said, content, names) => {
  const items = ['麵', '湯', '飯'].map((name) => ({ ...bowl, key: name, name }))
  const proposal = applySemanticPatch(draftWith({ items }), { content }, said, 'welcome')
  expect(typeof proposal === 'object' && proposal.draft.items.map(({ name }) => name)).toEqual(names)
})

it('settles with one price for all what each item still leaves open', () => {
  const draft = draftWith({ items: [bowl, { ...bowl, key: 'second' }] })
  const proposal = applySemanticPatch(draft, { priceText: 'Three bowls for HK$100' }, 'said', 'price')
  const items = typeof proposal === 'string' ? [] : proposal.draft.items
  expect(items.map(({ price }) => price.mode)).toEqual(['hidden', 'hidden'])
})

it('hides the prices of a promotion once it has an offer or becomes a notice', () => {
  const settled = { sceneConfirmed: true, priceDecision: 'content' } as const
  const draft = draftWith({ scene: 'promotion', items: [pricedBowl] }, settled)
  const asked = applySemanticPatch(draft, { priceMode: 'hidden' }, 'Hide the prices', 'price')
  const open = typeof asked === 'string' ? draft : asked.draft
  const items = [{ price: { mode: 'hidden' } }]
  const left = applySemanticPatch(open, { scene: 'notice' }, 'Just an announcement', 'price')
  expect(left).toMatchObject({ draft: { scene: 'notice', items } })
  const offer = applySemanticPatch(open, { priceText: 'Two for one' }, 'Two for one', 'price')
  expect(offer).toMatchObject({ draft: { items, dialogue: { priceDecision: 'hidden' } } })
})

it('keeps the first words of a talk, as long as there is room', () => {
  const draft = draftWith({ requirements: 'x'.repeat(5990) })
  expect(applySemanticPatch(draft, { theme: 'Crab' }, 'Something with crab', 'welcome')).toBe('tooLong')
  expect(
    applySemanticPatch(draftWith({}), { theme: 'Crab' }, 'Something with crab', 'welcome'),
  ).toMatchObject({
    draft: { requirements: 'Something with crab' },
  })
})

it('takes a new price for a whole brief without its purpose clearing the dates', () => {
  const draft = draftWith(
    { scene: 'product', facts: 'Crab HK$48', timing: 'Monday' },
    { sceneConfirmed: true, priceDecision: 'content' },
  )
  const patch = { scene: 'promotion', priceText: 'HK$35' }
  expect(applySemanticPatch(draft, patch, 'Crab for HK$35', 'welcome')).toMatchObject({
    draft: { facts: 'Crab HK$48', timing: 'Monday', requirements: '', dialogue: { priceText: 'HK$35' } },
  })
})

it('offers four different ideas for the open question', () => {
  const suggestions = ['a', 'b', 'a', ' ', 'c', 'd', 'e'].map((value) => ({ field: 'theme', value }))
  const offered = filterSemanticSuggestions('theme', { suggestions, styleSuggestions: ['x'] })
  expect([offered.suggestions.map(({ value }) => value), offered.styles]).toEqual([['a', 'b', 'c', 'd'], []])
  const scenes = [
    { field: 'scene', value: 'festival' },
    { field: 'scene', value: 'menu' },
  ]
  expect(
    filterSemanticSuggestions('scene', { suggestions: scenes, styleSuggestions: null }).suggestions,
  ).toEqual([{ field: 'scene', value: 'menu' }])
})

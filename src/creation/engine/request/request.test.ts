import { expect, it } from 'vitest'
import type { Character } from '@/core/api/characters'
import type { Store } from '@/core/api/stores'
import { createDialogueState } from '../dialogue/dialogueState'
import { createCreationDraft, type CreationDraft } from '../draft/creationDraft'
import { createCreationItem } from '../draft/creationItem'
import type { DraftTemplate } from '../draft/draftTemplate'
import { buildAdPayload } from './adPayload'
import { draftHeadline } from './briefTexts'
import { generationInputKey } from './generationInputKey'
import { buildGenerationRequest } from './generationRequest'
import { draftReferenceImages } from './referenceImages'
import { SETTLED_HOLDS } from './settledHolds'

const store: Store = {
  id: 2,
  name: 'Mei Noodles',
  industry: 'food',
  address: '',
  intro: '',
  logoUrl: '',
  images: [],
}
const template: DraftTemplate = {
  key: 'layout--3',
  kind: 'layout',
  name: 'Two dishes',
  style: 'auto',
  templateId: 3,
  count: 2,
  script: '',
}
const draftOf = (fields: Partial<CreationDraft>): CreationDraft => ({
  ...createCreationDraft(2),
  ...fields,
})
const named = (name: string) => ({ ...createCreationItem(), name })

it('puts the items of a layout into its places, each with the price that it shows', () => {
  const [free, hidden] = [named('Soup'), createCreationItem({ id: 5, storeId: 2, name: 'Tea', price: 18 })]
  free.price = { mode: 'custom', amount: 0, storeAmount: null }
  hidden.price.mode = 'hidden'
  const draft = draftOf({
    method: 'template',
    template,
    theme: 'Lunch',
    items: [free, hidden],
    timing: 'Now',
  })
  const { adType, templateData } = buildAdPayload({ ...draft, language: 'en-US' }, store)
  expect(adType).toBe('template_image')
  expect(templateData).toMatchObject({ topLabel: 'Mei Noodles\nLunch', bottomText: 'Now' })
  expect(templateData?.slots).toEqual([
    {
      productId: 0,
      imageIndex: 0,
      showFields: ['name'],
      snapshot: {
        name: 'Soup',
        imageUrl: '',
        displayLines: ['Soup', 'Free'],
        priceMode: 'custom',
        priceAmount: 0,
      },
    },
    {
      productId: 5,
      imageIndex: 0,
      showFields: ['name'],
      snapshot: { name: 'Tea', imageUrl: '', displayLines: ['Tea'], priceMode: 'hidden' },
    },
  ])
})

it('tells the AI all that the merchant said, and what of it the ad is to show', () => {
  const draft = draftOf({ theme: 'Lunch', facts: 'Hot', timing: 'Now', style: 'Warm', requirements: 'Large' })
  draft.dialogue = { ...createDialogueState(draft), priceText: 'Half price', referenceNotes: 'Like this' }
  const texts = (fields: Partial<CreationDraft>) => {
    const { overlayText, customText } = buildGenerationRequest({ ...draft, ...fields }, store)
    return [overlayText, customText].map((text) => text.replace(SETTLED_HOLDS, 'but').replaceAll('\n', ', '))
  }
  expect(texts({})).toEqual([
    'Mei Noodles, Lunch, Hot, Half price, Now',
    'Lunch, Hot, Half price, Now, Warm, but, Large, Like this',
  ])
  expect(texts({ method: 'template', showStoreName: false })[0]).toBe('Lunch, Hot, Now')
})

it.each([
  ['en-US', ['Latte', 'Mocha'], 'Latte, Mocha'],
  ['zh-HK', ['奶茶', '咖啡'], '奶茶、咖啡'],
  ['ar', ['شاي', 'قهوة'], 'شاي، قهوة'],
  ['en-US', ['x'.repeat(59), 'Mocha'], 'x'.repeat(59)],
  ['en-US', [' '], 'Two dishes'],
] as const)('heads a template in %s with the names of %j', (language, names, headline) => {
  expect(draftHeadline(draftOf({ method: 'template', template, language, items: names.map(named) }))).toBe(
    headline,
  )
})

it('shows the AI each picture once and says what it is for', () => {
  const chef: Character = {
    source: 'official',
    id: 1,
    name: 'Chef',
    url: 'chef',
    referenceUrl: 'chef-sheet',
    available: true,
    isDefault: false,
  }
  const draft = draftOf({
    mode: 'remix',
    reference: 'a',
    images: ['a', 'b', 'c', 'd'],
    logo: 'd',
    characters: [chef],
    imageRoles: { b: 'style', c: 'A table' },
    imageNotes: { b: ' Only the colours ' },
    items: [
      { ...named('Tea'), image: 'tea' },
      { ...named('Soup'), image: 'c' },
    ],
  })
  expect(draftReferenceImages(draft)).toEqual([
    { url: 'a', role: '版式与风格参考，不照抄参考图中的商品和文字' },
    {
      url: 'b',
      role: 'Style reference only; do not copy products or text. Merchant instruction: Only the colours',
    },
    { url: 'c', role: 'A table' },
    { url: 'd', role: '用户提供的广告素材' },
    { url: 'chef-sheet', role: 'Character reference: Chef' },
    { url: 'tea', role: 'Product reference: Tea' },
  ])
})

it.each([
  [{ name: 'Other' }, true],
  [{ messages: [{ role: 'user', text: 'Hello', at: '' }] }, true],
  [{ videoDuration: 10 }, true],
  [{ outputCount: 2 }, false],
  [{ revision: 2 }, false],
  [{ dialogue: { composer: 'Hello' } }, true],
  [{ dialogue: { priceText: 'Half price' } }, false],
] as const)('%j leaves what was confirmed as it is: %s', (fields, isSame) => {
  const draft = { ...createCreationDraft(), ...fields } as CreationDraft
  expect(generationInputKey(draft) === generationInputKey(createCreationDraft())).toBe(isSame)
})

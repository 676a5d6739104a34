import { expect, it } from 'vitest'
import { createDialogueState } from '../dialogue/dialogueState'
import { createPendingMaterials } from '../dialogue/pendingMaterials'
import { createCreationDraft, type CreationDraft } from '../draft/creationDraft'
import { createCreationItem } from '../draft/creationItem'
import type { DraftTemplate } from '../draft/draftTemplate'
import { creationProblems, creationProblemText, type CreationRule } from './creationRules'

const picture = (name: string | number) => `https://media.test/${name}.jpg`
const pictures = (count: number) => Array.from({ length: count }, (_, index) => picture(index))

const itemsOf = (count: number, fields = {}) =>
  Array.from({ length: count }, (_, index) => ({
    ...createCreationItem(),
    name: `Item ${index}`,
    price: { mode: 'hidden' as const, amount: null, storeAmount: null },
    ...fields,
  }))

const dialogue = (fields: object) => ({ ...createDialogueState(createCreationDraft()), ...fields })
const template = (fields: object): DraftTemplate => ({
  key: 'layout--3',
  kind: 'layout',
  name: '',
  style: 'auto',
  templateId: 3,
  count: 2,
  script: '',
  ...fields,
})
const remix = (referenceLink: string, referenceNotes: string) => ({
  mode: 'remix',
  dialogue: dialogue({ referenceLink, referenceNotes }),
})
const character = { source: 'official', id: 1, name: 'Chef', url: picture('chef') }
const library = { source: 'library', id: 1, code: 'sea', names: {}, url: picture(0) }

it.each<[object, CreationRule[]]>([
  [{}, []],
  [{ theme: ' ', dialogue: dialogue({ composer: 'Hello' }) }, ['unsent', 'briefRequired']],
  [{ dialogue: dialogue({ pending: createPendingMaterials() }) }, ['unsent']],
  [{ mode: 'remix' }, ['referenceRequired']],
  [{ mode: 'remix', reference: picture('a') }, []],
  [remix('https://example.com/ad', 'The colours'), []],
  [remix('https://example.com/ad', ' '), ['referenceRequired']],
  [remix('https://mei@example.com/ad', 'The colours'), ['referenceRequired']],
  [{ theme: '', items: itemsOf(1) }, []],
  [
    { items: itemsOf(1, { name: ' ', price: createCreationItem().price }) },
    ['itemNameRequired', 'priceRequired'],
  ],
  [{ items: itemsOf(31), itemsPerPage: 1 }, ['pageLimit']],
  [{ items: itemsOf(31), itemsPerPage: 1, scene: 'menu' }, []],
  [{ items: itemsOf(31), itemsPerPage: 1, method: 'template' }, []],
  [{ items: itemsOf(181), method: 'template' }, ['pageLimit']],
  [{ itemsPerPage: 0, outputType: 'video' }, ['pageLimit']],
  [{ images: pictures(7) }, ['imageLimit']],
  [
    { images: pictures(6), items: itemsOf(3).map((item, index) => ({ ...item, image: picture(6 + index) })) },
    [],
  ],
  [
    { images: pictures(6), items: itemsOf(4).map((item, index) => ({ ...item, image: picture(6 + index) })) },
    ['imageLimit'],
  ],
  [
    {
      images: pictures(6),
      logo: picture('logo'),
      backdrop: library,
      characters: [{ ...character, available: true }],
    },
    [],
  ],
  [{ characters: [character] }, ['characterUnavailable']],
  [{ template: template({ kind: 'image', officialCharacterAvailable: false }) }, ['characterUnavailable']],
  [
    { method: 'template', images: pictures(2), imageNotes: { [picture(0)]: 'In front' } },
    ['imageNoteRequired'],
  ],
  [{ method: 'template', images: pictures(2), imageRoles: { [picture(0)]: 'logo' }, logo: picture(1) }, []],
  [{ template: template({}), items: itemsOf(3) }, ['slotCount']],
  [{ outputCount: '2' }, ['invalidSettings']],
  [{ market: '' }, ['invalidSettings']],
  [{ logo: 'blob:https://media.test/1' }, ['invalidSettings']],
  [{ refVideos: pictures(4) }, ['invalidSettings']],
  [{ imageModel: 'kmt/gpt-image-2.5' }, []],
])('a draft with %j breaks %j', (fields, broken) => {
  const draft = { ...createCreationDraft(), theme: 'Noodles', ...fields } as CreationDraft
  expect(creationProblems(draft)).toEqual(broken)
})

it('says what to do', () => {
  expect(creationProblemText('slotCount')).toBe('The item count must match the template slots.')
})

it('counts a menu’s cover among its pictures, or keeps a place free for it', () => {
  const menu = { ...createCreationDraft(), scene: 'menu' as const, theme: 'Menu', images: pictures(6) }
  const items = itemsOf(3).map((item, index) => ({ ...item, image: picture(6 + index) }))
  const covers = { vertical: picture(0), horizontal: picture('wide') }
  const problems = [covers, undefined].map((one) =>
    creationProblems({ ...menu, items, template: template({ kind: 'menu', covers: one }) }),
  )
  expect(problems).toEqual([[], ['imageLimit']])
})

import { expect, it } from 'vitest'
import { createCreationDraft, parseCreationDraft } from './creationDraft'
import { createCreationItem } from './creationItem'

const item = createCreationItem()
const stored = { schemaVersion: 2, method: 'template', items: [item], images: [], characters: [] }
const ad = (creation: object) => ({ id: 7, name: 'Lunch', contentData: JSON.stringify({ creation }) })

it('reads a draft from its ad, with the name of the ad and whatever the draft lacks', () => {
  const creation = { ...stored, name: 'Old name', theme: 'Noodles', messages: null, confirmation: {} }
  expect(parseCreationDraft(ad(creation))).toEqual({
    ...createCreationDraft(),
    method: 'template',
    items: [item],
    name: 'Lunch',
    theme: 'Noodles',
  })
})

it.each([{ schemaVersion: 1 }, { method: 'canvas' }, { items: {} }])('reads no draft with %j', (changed) => {
  expect(parseCreationDraft(ad({ ...stored, ...changed }))).toBeNull()
})

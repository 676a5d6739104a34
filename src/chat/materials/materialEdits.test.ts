import { expect, it } from 'vitest'
import {
  applyPendingMaterials,
  createPendingMaterials,
  type MessageMaterials,
} from '@/creation/engine/dialogue/pendingMaterials'
import { createCreationDraft, type CreationDraft } from '@/creation/engine/draft/creationDraft'
import { createCreationItem } from '@/creation/engine/draft/creationItem'
import { hasRoomForImage, hasRoomForLogo, withImage, withImageRole, withLogo } from './materialEdits'
import { materialTrayItems, removeMaterial } from './materialTray'

const draftWith = (fields: Partial<CreationDraft>): CreationDraft => ({
  ...createCreationDraft(1),
  ...fields,
})
const picked = (fields: Partial<MessageMaterials>): MessageMaterials => ({
  ...createPendingMaterials(),
  ...fields,
})

it('takes a logo out of the ad after it was sent, with the picture that was only there as the logo', () => {
  const uploaded = withImageRole(withImage(picked({}), 'a'), 'a', 'logo')
  const draft = draftWith({ images: ['b'] })
  applyPendingMaterials(draft, uploaded)
  expect(draft).toMatchObject({ logo: 'a', images: ['b', 'a'] })
  applyPendingMaterials(draft, withLogo(draft, picked({}), ''))
  expect(draft).toMatchObject({ logo: '', images: ['b'] })
})

it('has one logo at a time', () => {
  const first = picked({ images: ['a', 'b'], imageRoles: { a: 'logo' }, logo: 'a' })
  expect(withImageRole(first, 'b', 'logo')).toMatchObject({
    logo: 'b',
    imageRoles: { a: 'material', b: 'logo' },
  })
  expect(withImageRole(first, 'a', 'style')).toMatchObject({ logo: '', imageRoles: { a: 'style' } })
  expect(withLogo(createCreationDraft(), first, 'c')).toMatchObject({ logo: 'c', images: ['b'] })
})

const dishes = (count: number) =>
  Array.from({ length: count }, (_, n) => ({ ...createCreationItem(), image: `dish ${n}` }))

it.each([
  ['five pictures', { images: [...'abcde'] }, true, true],
  ['six pictures', { images: [...'abcdef'] }, false, true],
  ['nine dishes', { items: dishes(9) }, false, false],
  ['eight dishes and a logo', { items: dishes(8), logo: 'l' }, false, true],
])('beside %s there is room for a picture: %s', (_, fields, forImage, forLogo) => {
  const draft = draftWith(fields)
  expect([hasRoomForImage(draft, picked({})), hasRoomForLogo(draft, picked({}))]).toEqual([forImage, forLogo])
})

it('shows a picture that is the logo once, and takes both away together', () => {
  const materials = picked({ images: ['a'], logo: 'a', items: [createCreationItem()] })
  expect(materialTrayItems(materials).map(({ name }) => name)).toEqual(['Item 1', 'Image 1'])
  expect(removeMaterial(materials, { kind: 'image', url: 'a' })).toMatchObject({ images: [], logo: '' })
})

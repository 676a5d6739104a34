import { expect, it } from 'vitest'
import type { Character } from '@/core/api/characters'
import { createCreationDraft } from '../draft/creationDraft'
import { createCreationItem } from '../draft/creationItem'
import {
  applyPendingMaterials,
  assignMaterialTokens,
  createPendingMaterials,
  dropSentMaterials,
  isPendingEmpty,
  materialsSnapshot,
  type MessageMaterials,
} from './pendingMaterials'

const draft = createCreationDraft()
const pendingWith = (fields: Partial<MessageMaterials>) =>
  assignMaterialTokens({ ...createPendingMaterials(), ...fields })

const latte = createCreationItem({ id: 1, storeId: 2, name: 'Latte', price: 28 })
const character = (id: number, name: string): Character => ({
  source: 'official',
  id,
  name,
  url: `https://media.test/${id}.png`,
  available: true,
  isDefault: false,
})

it('puts what was picked into the draft, in the place of what it stands for', () => {
  const own = { ...draft, items: [latte], images: ['a'], imageRoles: { a: 'style' }, logo: 'l' }
  const newer = { ...createCreationItem({ id: 1, storeId: 2, name: 'Latte, large' }) }
  const pending = pendingWith({
    items: [newer, createCreationItem()],
    images: ['a', 'b'],
    imageRoles: { b: 'logo' },
    logo: 'b',
    imageNotes: { b: 'Small' },
    characters: [character(1, 'Chef')],
    itemsPerPage: 4,
  })
  applyPendingMaterials(own, pending)
  expect(own).toMatchObject({
    items: [{ name: 'Latte, large' }, { name: '' }],
    images: ['a', 'b'],
    imageRoles: { a: 'style', b: 'logo' },
    imageNotes: { b: 'Small' },
    characters: [{ name: 'Chef' }],
    logo: 'b',
    itemsPerPage: 4,
  })
  applyPendingMaterials(own, pendingWith({ logoCleared: true, charactersReplaced: true }))
  expect(own).toMatchObject({ logo: '', characters: [], images: ['a'] })
})

it('keeps what was picked while a message was on its way, and the token that it had', () => {
  const pending = pendingWith({ images: ['a', 'b'], imageRoles: { a: 'style', b: 'logo' }, logo: 'b' })
  const sent = new Set(Object.values(pending.tokens))
  const meanwhile = assignMaterialTokens({ ...pending, images: ['a', 'b', 'c'] })
  const rest = dropSentMaterials(meanwhile, sent, draft)
  const tokens = { 'image:c': meanwhile.tokens['image:c'] }
  expect(rest).toEqual({ ...createPendingMaterials(), images: ['c'], tokens })
  expect(dropSentMaterials(pending, sent, draft)).toBeNull()
})

it.each([
  [createPendingMaterials(), true],
  [pendingWith({ showStoreName: true }), true],
  [pendingWith({ showStoreName: false }), false],
  [pendingWith({ logoCleared: true }), false],
  [materialsSnapshot(draft), false],
])('%j says nothing new: %s', (pending, isEmpty) => {
  expect(isPendingEmpty(pending, draft)).toBe(isEmpty)
})

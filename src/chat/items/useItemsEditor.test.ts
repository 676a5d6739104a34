import { computed, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { createDialogueState } from '@/creation/engine/dialogue/dialogueState'
import { createPendingMaterials } from '@/creation/engine/dialogue/pendingMaterials'
import { createCreationDraft, type CreationDraft } from '@/creation/engine/draft/creationDraft'
import { createCreationItem } from '@/creation/engine/draft/creationItem'
import type { Creator } from '@/creation/engine/session/useCreatorDraft'
import type { CreatorDialogue } from '../dialogue/useCreatorDialogue'
import { useItemsEditor } from './useItemsEditor'

function open() {
  const own: CreationDraft = createCreationDraft(1)
  const dialogue = createDialogueState(own)
  const draft = ref({ ...own, dialogue })
  const pending = computed({
    get: () => draft.value.dialogue.pending,
    set: (waiting) => (draft.value.dialogue.pending = waiting),
  })
  const creator = { work: { draft, isLocked: ref(false) }, generation: { accepted: ref(true) } }
  const talk = { state: computed(() => draft.value.dialogue), pending, record: vi.fn(), advance: vi.fn() }
  const editor = useItemsEditor(creator as unknown as Creator, talk as unknown as CreatorDialogue)
  return { draft, pending, editor }
}

it('has a pasted list looked at before it is used, and leaves waiting pictures to the next message', () => {
  const { draft, pending, editor } = open()
  pending.value = { ...createPendingMaterials(), images: ['/a.png'] }
  editor.open()
  editor.pasted.value = 'Latte 28\nMocha 32'
  editor.apply()
  expect([editor.isOpen.value, editor.found.value.length, draft.value.items.length]).toEqual([true, 2, 0])
  editor.apply()
  expect(editor.isOpen.value).toBe(false)
  expect(draft.value).toMatchObject({ items: [{ name: 'Latte' }, { name: 'Mocha' }], images: [] })
  expect(pending.value?.images).toEqual(['/a.png'])
})

it('uses a pasted list as it was corrected after the preview', () => {
  const { draft, editor } = open()
  editor.open()
  editor.pasted.value = 'Latte 82'
  editor.preview()
  editor.pasted.value = 'Latte 28\nMocha 32'
  expect(editor.found.value).toEqual([])
  editor.apply()
  editor.apply()
  expect(draft.value.items.map(({ price }) => price.amount)).toEqual([28, 32])
})

it('knows of typed and of pasted items that would be gone with the sheet', () => {
  const { editor } = open()
  editor.open()
  expect(editor.hasChanges()).toBe(false)
  editor.pasted.value = 'Latte 28'
  expect(editor.hasChanges()).toBe(true)
  editor.preview()
  editor.accept()
  expect([editor.pasted.value, editor.hasChanges()]).toEqual(['', true])
})

it('drops the price in the merchant’s words with the item that it belonged to', () => {
  const { draft, editor } = open()
  draft.value.items = ['Latte', 'Mocha'].map((name) => {
    const item = createCreationItem()
    return { ...item, name, price: { ...item.price, mode: 'hidden' } }
  })
  draft.value.dialogue.priceText = 'Latte HK$28\nMocha HK$32'
  editor.open()
  editor.copy.value?.items.shift()
  editor.apply()
  expect(draft.value.dialogue.priceText).toBe('Mocha HK$32')
})

it.each([
  ['Latte 28', '', 'content'],
  ['Latte', '', ''],
  ['Latte 28', 'hidden', 'content'],
] as const)('after "%s" and the answer "%s" prices stand as "%s"', (pasted, before, after) => {
  const { draft, editor } = open()
  draft.value.dialogue.priceDecision = before
  editor.open()
  editor.pasted.value = pasted
  editor.preview()
  editor.apply()
  expect(draft.value.dialogue.priceDecision).toBe(after)
})

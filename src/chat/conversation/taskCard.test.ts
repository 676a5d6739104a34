import { expect, it } from 'vitest'
import { createDialogueState } from '@/creation/engine/dialogue/dialogueState'
import { createPendingMaterials } from '@/creation/engine/dialogue/pendingMaterials'
import { createCreationDraft, type CreationDraft } from '@/creation/engine/draft/creationDraft'
import { conversationTitle } from './conversationTitle'
import { briefOfCard, nextOrderId, taskCardDraft } from './taskCard'

const draftWith = (fields: Partial<CreationDraft>): CreationDraft => ({ ...createCreationDraft(), ...fields })
const message = (text: string, fields: object = {}) => ({ role: 'user' as const, text, at: '', ...fields })

it('gives each version of an order its own name', () => {
  const named = (fields: Partial<CreationDraft>, total: number) =>
    taskCardDraft(draftWith(fields), 1, total).name
  expect([
    named({ name: 'Spring sale' }, 4),
    named({ name: 'Spring sale (2/4)' }, 2),
    named({ theme: 'Spring' }, 1),
    named({}, 1),
    named({ theme: 'Spring', derivedFrom: { id: 7, ratio: '16:9', outputType: 'image' } }, 2),
    named({ name: '🍜'.repeat(50) }, 2),
  ]).toEqual([
    ...['Spring sale (2/4)', 'Spring sale (2/2)', 'Spring', 'My AI ad', 'Spring · 9:16 (2/2)'],
    `${'🍜'.repeat(44)} (2/2)`,
  ])
})

it.each([
  ['one in the same shape', '9:16', 1, { parentAdId: 7, revision: 2 }],
  ['one in another shape', '16:9', 1, { parentAdId: 0, revision: 1, derivedFrom: { id: 7 } }],
  // My ads lists the newest version of a work alone.
  ['each of several', '9:16', 2, { parentAdId: 0, revision: 1, ancestors: [], creativeId: 7 }],
] as const)(
  'goes on from a finished ad, as a version or a work of its own: %s',
  (_, ratio, total, lineage) => {
    const ancestors = [{ id: 7, revision: 1, ratio: '9:16', outputType: 'image' } as const]
    const draft = draftWith({ parentAdId: 7, revision: 2, ancestors, ratio, outputCount: 2 })
    expect(taskCardDraft(draft, 0, total)).toMatchObject({ ...lineage, outputCount: 1 })
  },
)

it('goes back to the brief of a card with all that was said since, and what is not sent yet', () => {
  const ordered = draftWith({ theme: 'Crab', name: 'Lunch', messages: [message('Crab')] })
  const pending = { ...createPendingMaterials(), images: ['/crab.png'] }
  const dialogue = { ...createDialogueState(ordered), composer: 'and cheaper', pending }
  const current = draftWith({ theme: 'Lobster', messages: [message('Crab'), message('Lobster')], dialogue })
  const brief = briefOfCard(taskCardDraft(ordered, 1, 4), current)
  expect(brief).toMatchObject({ theme: 'Crab', name: 'Lunch', messages: current.messages })
  expect(brief.dialogue).toMatchObject({ composer: 'and cheaper', pending })
  expect(brief.outputCount).toBeUndefined()
  expect(briefOfCard(taskCardDraft(draftWith({ theme: 'Crab' }), 0, 2), current).name).toBe('')
})

it('names the next order of a card the same on every phone', () => {
  expect([nextOrderId('r1'), nextOrderId('r1:2'), nextOrderId('r1:9')]).toEqual(['r1:2', 'r1:3', 'r1:10'])
})

it.each<[title: string, name: string, fields: Partial<CreationDraft>]>([
  ['Lunch', 'Lunch', { theme: 'Crab' }],
  ['Crab', '我的 AI 廣告', { theme: 'Crab' }],
  ['A new menu', '', { messages: [message('', { key: 'greeting' }), message(' \n A new menu \nfor us')] }],
  [`${'🍜'.repeat(60)}…`, '', { messages: [message('🍜'.repeat(61))] }],
  ['', '', { messages: [message('Hello', { role: 'assistant' })] }],
])('is called "%s"', (title, name, fields) => {
  expect(conversationTitle(name, draftWith(fields))).toBe(title)
})

import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi, type MockInstance } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { createCreationDraft } from '../../engine/draft/creationDraft'
import { useCopyAssist } from './useCopyAssist'

let send: MockInstance<typeof apiClient.post>
const first = { headline: 'Hot bowl, cold day', sellingPoints: 'Ready in five minutes.' }
const answer = (data: unknown) => Promise.resolve({ code: 0, message: '', data })

beforeEach(() => {
  send = vi.spyOn(apiClient, 'post').mockImplementation(() => answer(first))
})

function openAssist(theme = 'Noodles', facts = '') {
  const draft = ref({ ...createCreationDraft(11), theme, facts })
  const assist = effectScope().run(() => useCopyAssist(draft))
  if (!assist) throw new Error('no scope')
  return { draft, ...assist, words: () => [draft.value.theme, draft.value.facts] }
}

it('takes back all that was applied, until the merchant types', async () => {
  const { draft, ask, suggestion, apply, undo, before, words } = openAssist()
  await ask()
  expect([words(), suggestion.value]).toEqual([['Noodles', ''], first])
  await apply({ theme: first.headline })
  await apply({ facts: first.sellingPoints })
  await undo()
  expect(words()).toEqual(['Noodles', ''])

  await apply({ theme: first.headline })
  draft.value.facts = 'Since 1988'
  await nextTick()
  expect(before.value).toBeNull()
})

it('asks for something else than it had suggested', async () => {
  const { ask } = openAssist()
  await ask()
  await ask(true)
  expect(send.mock.lastCall?.[1]).toMatchObject({ headline: 'Noodles', avoid: first })
})

const refusal = new ApiError('', { code: 403, data: { reason: 'ai_consent_required' } })
it.each([
  ['half a suggestion', () => answer({ headline: 'Hot' }), 'isn’t available right now'],
  ['a refusal', () => Promise.reject(new ApiError('Busy today', { code: 429 })), 'Busy today'],
  ['declined AI processing', () => Promise.reject(refusal), ''],
])('keeps words and suggestion after %s', async (_, fail, told) => {
  const { ask, problem, suggestion, isAsking, words } = openAssist()
  await ask()
  send.mockImplementationOnce(fail)
  await ask(true)
  expect([words(), suggestion.value, isAsking.value]).toEqual([['Noodles', ''], first, false])
  expect(told ? problem.value.includes(told) : problem.value === '').toBe(true)
})

it.each([
  ['', 'Select a product'],
  ['麵'.repeat(301), 'over 300 characters'],
])('sends nothing that the AI cannot use', async (theme, told) => {
  const { ask, problem } = openAssist(theme)
  await ask()
  expect(problem.value).toContain(told)
  expect(send).not.toHaveBeenCalled()
})

it('drops a suggestion for a draft that is no longer shown', async () => {
  const { draft, ask, isAsking, suggestion } = openAssist()
  const asking = ask()
  draft.value = createCreationDraft(12)
  await nextTick()
  expect(isAsking.value).toBe(false)
  await asking
  await flushPromises()
  expect(suggestion.value).toBeNull()
})

import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { h } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { outcomes } from '@/generation/followOutcomes'
import { useCharacters } from './useCharacters'

enableAutoUnmount(afterEach)

it('lists a character that was made meanwhile, and keeps the others when the service is away', async () => {
  let personal = [{ id: 1 }]
  const get = vi.spyOn(apiClient, 'get')
  get.mockImplementation(async () => ({ code: 0, message: '', data: { personal } }) as never)
  const lists: ReturnType<typeof useCharacters>[] = []
  mount({ setup: () => (lists.push(useCharacters()), () => h('p')) })
  await flushPromises()
  const shown = () => lists.map(({ library, state }) => [library.value?.personal.length, state.value])
  expect(shown()).toEqual([[1, 'ready']])

  personal = [{ id: 2 }, { id: 1 }]
  outcomes.value++
  await flushPromises()
  expect(shown()).toEqual([[2, 'ready']])
  get.mockRejectedValue(new Error('away'))
  outcomes.value++
  await flushPromises()
  expect(shown()).toEqual([[2, 'ready']])
})

import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import type { Ad } from '@/core/api/adRecord'
import { listAds } from '@/core/api/ads'
import { createCreationDraft, type CreationDraft } from '@/creation/engine/draft/creationDraft'
import { listConversations, type ConversationSummary } from '../conversation/conversation'
import { useCreatorRecords } from './useCreatorRecords'

vi.mock('@/core/api/ads')
vi.mock('../conversation/conversation')
beforeEach(() => setActivePinia(createPinia()))

const answer = <Row>(list: Row[], total = list.length) => ({ code: 0, message: '', data: { list, total } })
const ad = (id: number, method: CreationDraft['method'] = 'ai'): Ad => ({
  id,
  name: `Ad ${id}`,
  contentData: { creation: { ...createCreationDraft(1), method } },
})
const talk = (conversationId: string, adIds: number[]): ConversationSummary => ({
  conversationId,
  title: conversationId,
  status: 'generated',
  taskCount: 1,
  updatedAt: '',
  coverUrl: '',
  adIds,
})

async function open() {
  const current = { title: '', conversationId: 'current', adIds: [1] }
  const records = effectScope().run(() =>
    useCreatorRecords(
      () => 0,
      () => current,
    ),
  )
  if (!records) throw new Error('no records')
  records.open()
  await flushPromises()
  return records
}

it('lists each creation once: as its conversation, else by itself', async () => {
  vi.mocked(listConversations).mockResolvedValue(answer([talk('current', [1]), talk('supper', [2])]))
  vi.mocked(listAds).mockResolvedValue(answer([ad(1), ad(2), ad(3), ad(4, 'template')]))
  const { rows } = await open()
  expect(rows.value.map(({ title }) => title)).toEqual(['supper', 'Ad 3'])
})

it('takes no ad for one without a conversation before all conversations are there', async () => {
  const newest = Array.from({ length: 20 }, (_, place) => talk(`talk ${place}`, []))
  vi.mocked(listConversations).mockResolvedValueOnce(answer(newest, 21))
  vi.mocked(listAds).mockResolvedValue(answer([ad(3), ad(5)]))
  const { rows, loadMore } = await open()
  expect(rows.value).toHaveLength(20)
  vi.mocked(listConversations).mockResolvedValueOnce(answer([talk('lunch', [3])], 21))
  await loadMore()
  expect(rows.value.slice(20).map(({ title }) => title)).toEqual(['lunch', 'Ad 5'])
})

it('says that conversations could not be read, and reads them again', async () => {
  vi.mocked(listConversations).mockRejectedValueOnce(new Error('offline'))
  vi.mocked(listAds).mockResolvedValue(answer([ad(3)]))
  const { rows, isUnread, loadMore } = await open()
  expect(isUnread.value).toBe(true)
  vi.mocked(listConversations).mockResolvedValueOnce(answer([talk('supper', [3])]))
  await loadMore()
  expect([isUnread.value, rows.value.map(({ title }) => title)]).toEqual([false, ['supper']])
})

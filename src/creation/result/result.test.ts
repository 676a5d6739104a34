import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { apiClient } from '@/core/http/client'
import { messageCatalog } from '@/core/messages/catalog'
import UiButton from '@/ui/UiButton.vue'
import { createCreationDraft, type CreationDraft } from '../engine/draft/creationDraft'
import CreatorGenerating from './CreatorGenerating.vue'
import CreatorResult from './CreatorResult.vue'
import { derivedText } from './derivedText'
import VersionsSheet from './VersionsSheet.vue'

enableAutoUnmount(afterEach)

const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
const global = { plugins: [messageCatalog, router] }
const media = [{ type: 'image' as const, url: '/a.png' }]
const before = { ratio: '9:16', outputType: 'image' } as const
const draft: CreationDraft = {
  ...createCreationDraft(),
  theme: 'Now',
  revision: 3,
  ancestors: [
    { id: 1, revision: 1, ...before },
    { id: 2, revision: 2, ...before },
  ],
}

it('compares with the version that was asked for last, and begins anew with that one', async () => {
  const answers: ((theme: string) => void)[] = []
  const get = vi.spyOn(apiClient, 'get').mockImplementation(
    (path) =>
      new Promise((resolve) => {
        const contentData = (theme: string) => ({
          creation: { ...createCreationDraft(), theme },
          generated: { imageUrls: ['/b.png'] },
        })
        const data = (theme: string) => ({ id: 2, name: path, contentData: contentData(theme) })
        answers.push((theme) => resolve({ code: 0, message: '', data: data(theme) } as never))
      }),
  )
  const sheet = mount(VersionsSheet, { props: { show: false, draft, media, disabled: false }, global })
  await sheet.setProps({ show: true })
  await sheet.setProps({ show: false })
  await sheet.setProps({ show: true })
  const [first, second] = answers
  second?.('Second')
  await flushPromises()
  first?.('First')
  await flushPromises()
  expect(get.mock.calls.map(([path]) => path)).toEqual(['/ads/2', '/ads/2'])
  await sheet.getComponent(UiButton).trigger('click')
  expect(sheet.emitted('restore')).toMatchObject([[{ theme: 'Second' }]])
})

it.each(['ai', 'template'] as const)(
  'changes nothing of a result while something is unsent: %s',
  (variant) => {
    const result = (unsent: boolean) => {
      const props = { draft, adId: 5, title: 'Lunch', media, sizes: ['16:9'] as const, variant, unsent }
      const view = mount(CreatorResult, { props, global })
      return view.findAll('.ui-btn:disabled').map((button) => button.text())
    }
    const changes = [
      ...(variant === 'template' ? ['Edit requirements'] : []),
      ...['Create Landscape 16:9 version', 'Publish to device', 'Add to an existing task', 'Keep editing'],
    ]
    expect(result(false)).not.toEqual(expect.arrayContaining([changes[0]]))
    expect(result(true)).toEqual(expect.arrayContaining(changes))
  },
)

it.each([
  [{ ratio: '9:16', outputType: 'video' }, 'Image version of the same idea · Original: Video'],
  [{ ratio: '16:9', outputType: 'image' }, 'Another size of the same idea · original is Landscape 16:9'],
  [{ ratio: '4:3', outputType: 'video' }, 'Another size of the same idea · original is 4:3'],
] as const)('says what a result was made from: %j', (origin, text) => {
  expect(derivedText({ ...draft, derivedFrom: { id: 1, ...origin } })).toBe(text)
})

const generating = (props: object) => {
  const fixed = { outputType: 'image', busy: false, checking: false } as const
  return mount(CreatorGenerating, { props: { ...fixed, taskStatus: 'processing', ...props }, global })
}

it.each([
  [{ total: 4, done: 0, failed: 0, open: 3 }, '0 of 4 completed · 3 not confirmed yet'],
  [{ total: 4, done: 2, failed: 1, open: 0 }, '2 of 4 completed (1 incomplete)'],
])('says how far the versions are that were ordered together: %j', (batchProgress, text) => {
  expect(generating({ batchProgress }).get('.progress').text()).toBe(text)
})

it('offers to ask about a generation first when nobody knows what became of it', () => {
  const mainWay = (props: object) => {
    const view = generating(props)
    return view.find('.ui-btn--primary').exists() && view.get('.ui-btn--primary').text()
  }
  expect(mainWay({})).toBe(false)
  expect(mainWay({ taskStatus: 'unknown' })).toBe('Check status')
  expect(mainWay({ taskStatus: 'timedOut' })).toBe('Check status')
})

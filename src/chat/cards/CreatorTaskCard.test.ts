import { enableAutoUnmount, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { messageCatalog, t } from '@/core/messages/catalog'
import { createCreationDraft } from '@/creation/engine/draft/creationDraft'
import { readTaskCard, type CreatorTaskEntry } from '../conversation/taskCard'
import CreatorTaskCard from './CreatorTaskCard.vue'

enableAutoUnmount(afterEach)
beforeEach(() => setActivePinia(createPinia()))

const media = [{ type: 'image' as const, url: 'https://pictures.example/1.jpg' }]

function show(changes: Partial<CreatorTaskEntry>, props: { backFlow?: boolean; locked?: boolean } = {}) {
  const card = readTaskCard({ localId: 'msg-1', adId: 7, ratio: '9:16', ...changes })
  if (!card) throw new Error('no card')
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  const shown = mount(CreatorTaskCard, {
    props: { entry: card, ...props },
    global: { plugins: [messageCatalog, router] },
  })
  const ways = shown
    .findAll('button')
    .filter((button) => button.text() && button.attributes('disabled') === undefined)
    .map((button) => button.text())
  return { text: shown.text(), ways }
}

const draftSnapshot = createCreationDraft(1)
const [publish, add] = ['creatorFlow.publishToDevice', 'creatorFlow.addToExistingTask']
const [load, detail] = ['creatorFlow.taskCardApplyDraft', 'creatorFlow.taskCardDetail']
const [inspect, check, retry] = [
  'creatorFlow.taskCardInspect',
  'creatorFlow.refreshStatus',
  'creatorFlow.taskCardRetry',
]

it.each<[string, Partial<CreatorTaskEntry>, says: string, ways: string[]]>([
  ['being sent', { status: 'submitting' }, 'creatorFlow.taskCardStatusSubmitting', [inspect]],
  ['in the queue', { status: 'pending', stage: 'queued' }, 'creatorFlow.stageQueued', [inspect, check]],
  ['in doubt', { status: 'unknown' }, 'creatorFlow.taskCardUnknownHint', [check]],
  ['too slow', { status: 'timedOut' }, 'creatorFlow.taskCardUnknownHint', [check]],
  [
    'done',
    { status: 'done', media, draftSnapshot },
    'creatorFlow.taskCardStatusDone',
    [publish, add, load, detail],
  ],
  ['done, and its pictures are missing', { status: 'done' }, 'creatorFlow.stageSaving', [check]],
  ['not sent', { status: 'failed', notSubmitted: true }, 'creatorFlow.taskCardNotSubmitted', [retry]],
  [
    'refused for a price',
    { status: 'failed', notSubmitted: true, errorMsg: 'price_changed', draftSnapshot },
    'creatorFlow.priceChanged',
    [retry, load],
  ],
  [
    'refused for its words',
    { status: 'failed', errorMsg: 'content policy' },
    'creatorFlow.contentRejected',
    [retry],
  ],
])('a card that is %s says so and has a way on', (_, changes, says, ways) => {
  const card = show(changes)
  expect(card.text).toContain(t(says))
  expect(card.ways).toEqual(ways.map((way) => t(way)))
})

it('an ad that a task waits for goes there alone', () => {
  const { ways } = show({ status: 'done', media }, { backFlow: true })
  expect(ways).toEqual([t('creator.return'), t(detail)])
})

import { expect, it } from 'vitest'
import {
  mergeCards,
  mergeConversationJobs,
  readConversationJob,
  type ConversationJob,
} from './conversationJob'
import { readTaskCard, type CreatorTaskEntry } from './taskCard'

const cardWith = (fields: Partial<CreatorTaskEntry>) =>
  readTaskCard({ localId: 'm1', messageId: 'm1', requestId: 'r1', ...fields }) as CreatorTaskEntry
const jobWith = (fields: object) => readConversationJob({ messageId: 'm1', ...fields }) as ConversationJob

const first = { id: 1, requestId: 'r1' }
const second = { id: 2, requestId: 'r1:2' }

it.each<[what: string, card: Partial<CreatorTaskEntry>, jobs: object[], becomes: object]>([
  [
    'follows its newest generation',
    { status: 'failed', taskId: 1 },
    [
      { ...second, status: 'processing' },
      { ...first, status: 'failed' },
    ],
    { status: 'processing', taskId: 2, requestId: 'r1:2' },
  ],
  [
    'waits for its own order, whatever became of the one before',
    { status: 'unknown', requestId: 'r1:2' },
    [{ ...first, status: 'failed' }],
    { status: 'unknown', requestId: 'r1:2' },
  ],
  [
    'is not taken back by an answer from before its end',
    { status: 'done', taskId: 1 },
    [{ ...first, status: 'processing' }],
    { status: 'done' },
  ],
  [
    'is done when its failure was none',
    { status: 'failed', errorMsg: 'No answer' },
    [{ ...first, status: 'done', resultUrl: 'https://a.test/1.png' }],
    { status: 'done', errorMsg: '', media: [{ type: 'image', url: 'https://a.test/1.png' }] },
  ],
])('a card %s', (_, card, jobs, becomes) => {
  const merged = mergeConversationJobs([cardWith(card)], jobs.map(jobWith))
  expect(merged).toMatchObject([becomes])
})

it('makes one card of the generations of a message that this phone does not know', () => {
  const jobs = [jobWith({ ...second, status: 'done' }), jobWith({ ...first, status: 'failed' })]
  expect(mergeConversationJobs([], jobs)).toMatchObject([{ localId: 'm1', taskId: 2, status: 'done' }])
})

it('keeps the cards that only this phone has, and of each other one the later order', () => {
  const own = [
    cardWith({ requestId: 'r1:2', status: 'unknown' }),
    cardWith({ localId: 'm2', status: 'unknown' }),
    cardWith({ localId: 'm3' }),
  ]
  const saved = [
    cardWith({ status: 'failed', taskId: 1 }),
    cardWith({ localId: 'm2', status: 'done', taskId: 3 }),
    cardWith({ localId: 'm4' }),
  ]
  expect(mergeCards(own, saved).map(({ localId, status }) => [localId, status])).toEqual([
    ['m1', 'unknown'],
    ['m2', 'done'],
    ['m4', 'unknown'],
    ['m3', 'unknown'],
  ])
})

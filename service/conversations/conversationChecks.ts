import { draft, outputType } from '../ads/draftCheck'
import { address, anyOf, flag, listOf, moment, number, oneOf, record, text, whole } from '../core/checks'

const medium = record({ type: outputType, url: address }, { duration: number() })

const card = record(
  {
    localId: text({ min: 1 }),
    batchId: text({ min: 1 }),
    batchIndex: whole(1),
    batchTotal: whole(1, 4),

    conversationId: text(),
    messageId: text(),
    requestId: text({ max: 80 }),
    adId: whole(),
    taskId: whole(),
    title: text(),
    outputType,
    ratio: text(),
    storeId: whole(),
    status: oneOf('submitting', 'pending', 'processing', 'done', 'failed', 'timedOut', 'unknown'),
    stage: oneOf('', 'queued', 'generating', 'saving'),
    errorMsg: text(),
    uncertain: flag,
    notSubmitted: flag,
    media: listOf(medium),
    createdAt: moment,
    updatedAt: moment,
  },
  { draftSnapshot: draft },
)

const snapshot = record({
  conversationId: text({ min: 1, max: 80 }),
  storeId: whole(),
  title: text({ max: 200 }),
  step: oneOf('intent', 'materials', 'brief', 'review', 'generating', 'result'),
  draft,
  tasks: listOf(card),
  revision: whole(),
  updatedAt: moment,
})

export const conversationSave = record({
  title: text({ max: 200 }),
  storeId: anyOf(whole(1), oneOf(null)),
  expectedRevision: whole(),
  syncWriter: text({ min: 1 }),
  snapshot,
})

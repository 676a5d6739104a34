import { asNumber, asText, isRecord, readEach } from '@/core/records'
import { normalizeGenStage } from '@/generation/api'
import {
  isFinal,
  isOpen,
  isRunning,
  orderNumber,
  readCardStatus,
  readMedium,
  type CreatorTaskEntry,
} from './taskCard'

/** A generation that the service made for a conversation. */
export type ConversationJob = Pick<
  CreatorTaskEntry,
  | 'status'
  | 'stage'
  | 'errorMsg'
  | 'requestId'
  | 'messageId'
  | 'conversationId'
  | 'adId'
  | 'media'
  | 'createdAt'
  | 'updatedAt'
> & { id: number; adName: string }

export function readConversationJob(value: unknown): ConversationJob | null {
  if (!isRecord(value)) return null
  const media = readEach(value.media, readMedium)
  return {
    id: asNumber(value.id),
    status: readCardStatus(value.status),
    stage: normalizeGenStage(value.stage),
    errorMsg: asText(value.errorMsg),
    requestId: asText(value.requestId),
    messageId: asText(value.messageId),
    conversationId: asText(value.conversationId),
    adId: asNumber(value.adId),
    adName: asText(value.adName),
    media: media.length > 0 ? media : readEach([{ url: value.resultUrl }], readMedium),
    createdAt: asText(value.createdAt),
    updatedAt: asText(value.updatedAt),
  }
}

const isOf = (card: CreatorTaskEntry, job: ConversationJob) =>
  (job.requestId !== '' && job.requestId === card.requestId) ||
  (job.messageId !== '' && job.messageId === card.messageId) ||
  (job.id > 0 && job.id === card.taskId)

/** A card for what another phone ordered, or this one before it lost its memory. */
function cardOf(job: ConversationJob): CreatorTaskEntry {
  const { id, conversationId, messageId, requestId, adId, adName, status, stage, errorMsg, media } = job
  return {
    conversationId,
    messageId,
    requestId,
    adId,
    taskId: id,
    title: adName,
    status,
    stage,
    errorMsg,
    media,
    localId: messageId || requestId || `task-${id}`,
    batchId: conversationId || 'cloud',
    batchIndex: 1,
    batchTotal: 1,
    outputType: media.some(({ type }) => type === 'video') ? 'video' : 'image',
    ratio: '9:16',
    storeId: 0,
    uncertain: status === 'unknown',
    notSubmitted: false,
    createdAt: job.createdAt,
    updatedAt: job.updatedAt,
  }
}

function follow(card: CreatorTaskEntry, jobs: readonly ConversationJob[]): CreatorTaskEntry {
  const own = jobs.filter((job) => isOf(card, job))
  // Its latest order may still be on its way. What became of the ones before says nothing about it.
  const isWaiting = card.status === 'unknown' || card.status === 'submitting'
  if (isWaiting && !own.some(({ requestId, id }) => requestId === card.requestId || id === card.taskId))
    return card
  const newest = own.reduce<ConversationJob | null>(
    (latest, job) => (job.id >= (latest?.id ?? 0) ? job : latest),
    null,
  )
  if (!newest || newest.id < card.taskId) return card
  // An answer from before the end came.
  if (newest.id === card.taskId && isFinal(card) && !isFinal(newest)) return card
  const { id, requestId, adId, adName, status, stage, errorMsg, media, updatedAt } = newest
  return {
    ...card,
    requestId: requestId || card.requestId,
    taskId: id || card.taskId,
    adId: adId || card.adId,
    title: adName || card.title,
    status,
    stage: stage || card.stage,
    errorMsg: errorMsg || (status === 'failed' ? card.errorMsg : ''),
    uncertain: status === 'unknown',
    notSubmitted: false,
    media: media.length > 0 ? media : card.media,
    updatedAt: updatedAt || card.updatedAt,
  }
}

/** The cards with what the service knows of them: each follows the newest generation of its message. */
export function mergeConversationJobs(
  cards: readonly CreatorTaskEntry[],
  jobs: readonly ConversationJob[],
): CreatorTaskEntry[] {
  const all = [...cards]
  for (const job of jobs) if (!all.some((card) => isOf(card, job))) all.push(cardOf(job))
  return all.map((card) => follow(card, jobs))
}

/** How far a card has come: its later order counts for more than whatever became of the one before. */
function progressOf(card: CreatorTaskEntry): number[] {
  const step = isFinal(card) ? 3 : isRunning(card) ? 2 : isOpen(card) ? 0 : 1
  return [orderNumber(card.requestId), card.taskId, step]
}

function isFurther(card: CreatorTaskEntry, other: CreatorTaskEntry): boolean {
  const [own, others] = [progressOf(card), progressOf(other)]
  const difference = own.findIndex((part, index) => part !== others[index])
  return difference >= 0 && (own[difference] ?? 0) > (others[difference] ?? 0)
}

/** What was saved last, with the cards that only this phone has and those that it knows better. */
export function mergeCards(
  own: readonly CreatorTaskEntry[],
  saved: readonly CreatorTaskEntry[],
): CreatorTaskEntry[] {
  const ownOf = ({ localId }: CreatorTaskEntry) => own.find((card) => card.localId === localId)
  const known = saved.map((card) => {
    const mine = ownOf(card)
    return mine && !isFurther(card, mine) ? mine : card
  })
  return [...known, ...own.filter(({ localId }) => !saved.some((card) => card.localId === localId))]
}

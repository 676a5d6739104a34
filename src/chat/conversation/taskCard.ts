import type { MediaItem } from '@/core/media/mediaItem'
import { asNumber, asText, isRecord, plainCopy, readEach } from '@/core/records'
import { newRequestId } from '@/core/requestId'
import { cutText } from '@/core/text/lengths'
import { trimmed } from '@/core/text/trimmed'
import { createDialogueState } from '@/creation/engine/dialogue/dialogueState'
import { hasUnsentInput } from '@/creation/engine/dialogue/steps'
import { nameByTheme } from '@/creation/engine/draft/adName'
import { readCreationDraft, type CreationDraft } from '@/creation/engine/draft/creationDraft'
import { beginWork, forkDraft } from '@/creation/engine/draft/derivation'
import { GEN_TASK_STATUSES, normalizeGenStage, type GenStage } from '@/generation/api'

/** "unknown" while nobody can say whether the service has heard of the order. */
const CARD_STATUSES = ['submitting', 'unknown', ...GEN_TASK_STATUSES] as const
export type CardStatus = (typeof CARD_STATUSES)[number]

/** One generation that the merchant ordered in a conversation. */
export interface CreatorTaskEntry {
  localId: string
  /** The cards that were ordered together. */
  batchId: string
  /** From 1. */
  batchIndex: number
  batchTotal: number
  conversationId: string
  /** By which the service tells whose generation it is. */
  messageId: string
  /** Of its newest order: see `nextOrderId`. */
  requestId: string
  /** 0 until it is known, as is the task. */
  adId: number
  taskId: number
  title: string
  outputType: CreationDraft['outputType']
  ratio: string
  storeId: number
  status: CardStatus
  stage: GenStage
  /** In the service's own words, or the reason that `priceChangeReason` gives. */
  errorMsg: string
  uncertain: boolean
  /** Nothing was begun, and nothing paid. */
  notSubmitted: boolean
  media: MediaItem[]
  /** What it is made of. Missing where only the service knew of the card. */
  draftSnapshot?: CreationDraft
  createdAt: string
  updatedAt: string
}

export function readMedium(value: unknown): MediaItem | null {
  if (!isRecord(value) || !asText(value.url).trim()) return null
  const duration = asNumber(value.duration)
  return {
    type: value.type === 'video' ? 'video' : 'image',
    url: asText(value.url),
    ...(duration > 0 && { duration }),
  }
}

export const readCardStatus = (value: unknown): CardStatus =>
  CARD_STATUSES.find((status) => status === value) ?? 'unknown'

export function readTaskCard(value: unknown): CreatorTaskEntry | null {
  if (!isRecord(value) || !asText(value.localId)) return null
  const status = readCardStatus(value.status)
  const draftSnapshot = readCreationDraft(value.draftSnapshot)
  return {
    localId: asText(value.localId),
    batchId: asText(value.batchId) || asText(value.localId),
    batchIndex: asNumber(value.batchIndex, 1),
    batchTotal: asNumber(value.batchTotal, 1),
    conversationId: asText(value.conversationId),
    messageId: asText(value.messageId),
    requestId: asText(value.requestId),
    adId: asNumber(value.adId),
    taskId: asNumber(value.taskId),
    title: asText(value.title),
    outputType: value.outputType === 'video' ? 'video' : 'image',
    ratio: asText(value.ratio),
    storeId: asNumber(value.storeId),
    status,
    stage: normalizeGenStage(value.stage),
    errorMsg: asText(value.errorMsg),
    uncertain: status === 'unknown',
    notSubmitted: value.notSubmitted === true,
    media: readEach(value.media, readMedium),
    ...(draftSnapshot && { draftSnapshot }),
    createdAt: asText(value.createdAt),
    updatedAt: asText(value.updatedAt),
  }
}

export const isRunning = ({ status }: Pick<CreatorTaskEntry, 'status'>) =>
  status === 'pending' || status === 'processing'

/** Its outcome is still to come. */
export const isOpen = (card: Pick<CreatorTaskEntry, 'status'>) =>
  isRunning(card) || card.status === 'submitting' || card.status === 'unknown'

export const isFinal = ({ status }: Pick<CreatorTaskEntry, 'status'>) =>
  status === 'done' || status === 'failed'

const attemptAtEnd = /:(\d+)$/

/** Which order of its card an id stands for, from 1. */
export const orderNumber = (requestId: string) => Number(attemptAtEnd.exec(requestId)?.[1] ?? 1)

/** The id of a card's next order: the same in every window and on every phone, so that two of them pay once. */
export function nextOrderId(requestId: string): string {
  if (!requestId) return newRequestId()
  return `${requestId.replace(attemptAtEnd, '')}:${orderNumber(requestId) + 1}`
}

const BASE_NAME_LENGTH = 88
const placeAtEnd = / \(\d\/\d\)$/

/** What one of several versions is made of. */
export function taskCardDraft(draft: CreationDraft, index: number, total: number): CreationDraft {
  // As for any other ad: what has another shape than the version before it is a work of its own.
  const forked = forkDraft(draft)
  const own = plainCopy(total > 1 ? beginWork(forked) : forked)
  const name = trimmed(own.name) || nameByTheme(own)
  if (total === 1) return { ...own, outputCount: 1, name }
  const place = ` (${index + 1}/${total})`
  return {
    ...own,
    outputCount: 1,
    name: cutText(name.replace(placeAtEnd, ''), BASE_NAME_LENGTH).trimEnd() + place,
  }
}

/** A copy of the draft, with what was typed or picked in another one and not sent yet. */
export function withUnsentOf({ dialogue }: CreationDraft, draft: CreationDraft): CreationDraft {
  if (!hasUnsentInput({ dialogue })) return plainCopy(draft)
  const own = createDialogueState(draft)
  const composer = dialogue?.composer || own.composer
  return plainCopy({ ...draft, dialogue: { ...own, composer, pending: dialogue?.pending ?? own.pending } })
}

/** The brief of a card, for the conversation to go on from: all that was said since stays. */
export function briefOfCard(snapshot: CreationDraft, current: CreationDraft): CreationDraft {
  const { outputCount: _, ...brief } = plainCopy(snapshot)
  const name = brief.name.replace(placeAtEnd, '')
  const fromTheme = nameByTheme(brief)
  const isFromTheme = name === fromTheme || name === cutText(fromTheme, BASE_NAME_LENGTH).trimEnd()
  return withUnsentOf(current, {
    ...brief,
    name: isFromTheme ? '' : name,
    messages: plainCopy(current.messages),
  })
}

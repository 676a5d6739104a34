import { apiClient } from '@/core/http/client'
import { errorCode, isHttpNotFound } from '@/core/http/errors'
import { path } from '@/core/http/path'
import { pageOf, readAnswer } from '@/core/http/readAnswer'
import { asNumber, asRecord, asText, isId, isRecord, readEach } from '@/core/records'
import { readCreationDraft, type CreationDraft } from '@/creation/engine/draft/creationDraft'
import { readConversationJob, type ConversationJob } from './conversationJob'
import { readTaskCard, type CreatorTaskEntry } from './taskCard'

const silent = { silent: true }

/** A conversation as it was at some moment. */
export interface ConversationSnapshot {
  conversationId: string
  /** 0 for none. */
  storeId: number
  title: string
  step: string
  draft: CreationDraft
  tasks: CreatorTaskEntry[]
  /** Of the conversation that it changes; 0 where none is saved yet. */
  revision: number
  /** By the phone's own clock: good for telling one snapshot from another, and not for saying which is newer. */
  updatedAt: string
}

/** What the service has of a conversation. */
export interface ConversationRecord {
  revision: number
  /** Null where it does not read. */
  draft: CreationDraft | null
  tasks: CreatorTaskEntry[]
  /** Of the snapshot, as the phone that sent it wrote it. */
  writtenAt: string
  /** The generations of the conversation, whichever phone ordered them. */
  jobs: ConversationJob[]
}

/** A conversation in the list of all. */
export interface ConversationSummary {
  conversationId: string
  title: string
  status: 'draft' | 'generating' | 'generated' | 'failed'
  taskCount: number
  updatedAt: string
  coverUrl: string
  /** The ads that were made in it. */
  adIds: number[]
}

function readConversation(value: unknown): ConversationRecord | null {
  if (!isRecord(value)) return null
  const { draft, tasks, updatedAt } = asRecord(value.snapshot)
  return {
    revision: asNumber(value.revision),
    draft: readCreationDraft(draft),
    tasks: readEach(tasks, readTaskCard),
    writtenAt: asText(updatedAt),
    jobs: readEach(value.jobs, readConversationJob),
  }
}

const KNOWN_STATUSES = ['generating', 'generated', 'failed'] as const

function readSummary(value: unknown): ConversationSummary | null {
  if (!isRecord(value) || !asText(value.conversationId)) return null
  const { conversationId, title, status, taskCount, updatedAt, createdAt, coverUrl, adIds } = value
  return {
    conversationId: asText(conversationId),
    title: asText(title).trim(),
    status: KNOWN_STATUSES.find((known) => known === status) ?? 'draft',
    taskCount: asNumber(taskCount),
    updatedAt: asText(updatedAt) || asText(createdAt),
    coverUrl: asText(coverUrl),
    adIds: readEach(adIds, (id) => (isId(id) ? id : null)),
  }
}

/** The service may be one that keeps no conversations. */
export const isCloudMissing = (error: unknown) => isHttpNotFound(error) || errorCode(error) === 405

export async function listConversations(query: { page: number; pageSize: number; storeId?: number }) {
  const options = { ...silent, params: { ...query } }
  try {
    return await readAnswer(apiClient.get('/creator/conversations', options), pageOf(readSummary))
  } catch (error) {
    if (!isCloudMissing(error)) throw error
    return { data: { list: [], total: 0 } }
  }
}

export function getConversation(id: string) {
  return readAnswer(apiClient.get(path`/creator/conversations/${id}`, silent), readConversation)
}

export interface ConversationSave {
  title: string
  storeId: number | null
  expectedRevision: number
  /** The app that saves it, from its start to its end. */
  syncWriter: string
  snapshot: ConversationSnapshot
}

/** Gives the new revision. Refused with a `ConflictNotice` when somebody else has saved it since. */
export function saveConversation(id: string, save: ConversationSave) {
  return readAnswer(apiClient.put(path`/creator/conversations/${id}`, save, silent), (data) =>
    isRecord(data) ? { revision: asNumber(data.revision, NaN) } : null,
  )
}

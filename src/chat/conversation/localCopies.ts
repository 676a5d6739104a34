import { asNumber, asText, asTexts, fromJson, isRecord, readEach } from '@/core/records'
import { phoneStorage } from '@/core/storage/phoneStorage'
import { readCreationDraft, type CreationDraft } from '@/creation/engine/draft/creationDraft'
import type { ConversationSnapshot } from './conversation'
import { conversationDatabase, databaseKey, STORAGE_PREFIX, storageKey } from './conversationDatabase'
import { readTaskCard } from './taskCard'

/** A conversation as this phone keeps it. */
export interface ConversationCopy extends ConversationSnapshot {
  /** Grows with each write: the phone's clock may be set back. */
  turn: number
  /** Something that was said is not in the revision that the copy names. */
  hasUnsaved: boolean
  /** Snapshots that were sent and not answered, by their `updatedAt`: a newer revision may be one of them. */
  unanswered: string[]
  /** Under which the draft was last open. */
  draftId: string
  /** The ad that it is saved as; 0 for none. */
  adId: number
  /** The draft without what that ad lacks; null where it lacks nothing. */
  baseline: CreationDraft | null
}

function readCopy(value: unknown, id: string): ConversationCopy | null {
  if (!isRecord(value) || value.conversationId !== id) return null
  const draft = readCreationDraft(value.draft)
  if (!draft) return null
  return {
    conversationId: id,
    storeId: asNumber(value.storeId),
    title: asText(value.title),
    step: asText(value.step),
    draft,
    tasks: readEach(value.tasks, readTaskCard),
    revision: asNumber(value.revision),
    updatedAt: asText(value.updatedAt),
    turn: asNumber(value.turn),
    // Earlier releases did not say.
    hasUnsaved: value.hasUnsaved !== false,
    unanswered: asTexts(value.unanswered),
    draftId: asText(value.draftId),
    adId: asNumber(value.adId),
    baseline: readCreationDraft(value.baseline),
  }
}

/** Of the two places, the newer copy counts: either may have been full or shut. */
function newerCopy(userId: number | undefined, id: string, found: unknown): ConversationCopy | null {
  const inStorage = readCopy(fromJson(phoneStorage.read(storageKey(userId, id))), id)
  const inDatabase = readCopy(found, id)
  if (!inStorage || !inDatabase) return inStorage ?? inDatabase
  return inDatabase.turn > inStorage.turn ? inDatabase : inStorage
}

export async function readLocalConversation(
  userId: number | undefined,
  id: string,
): Promise<ConversationCopy | null> {
  return newerCopy(userId, id, await conversationDatabase.read(databaseKey(userId, id)).catch(() => null))
}

/** The address of a conversation, with the draft and the ad that this phone knows of it. */
export async function queryOfConversation(userId: number | undefined, id: string) {
  const { draftId = '', adId = 0 } = (await readLocalConversation(userId, id)) ?? {}
  return { conv: id, ...(draftId && { draft: draftId }), ...(adId && { adId: String(adId) }) }
}

/** All that this phone has. */
export async function readLocalConversations(userId: number | undefined): Promise<ConversationCopy[]> {
  const inDatabase = await conversationDatabase.readAll().catch(() => new Map<string, unknown>())
  const inStorage = phoneStorage.keys(STORAGE_PREFIX).map((key) => key.slice(STORAGE_PREFIX.length))
  const own = databaseKey(userId, '')
  const names = [...new Set([...inDatabase.keys(), ...inStorage])].filter((name) => name.startsWith(own))
  return names
    .map((name) => newerCopy(userId, name.slice(own.length), inDatabase.get(name)))
    .filter((copy) => copy !== null)
}

/** The storage has it at once, even when the page is about to go; the database a moment later. */
export async function writeLocalConversation(
  userId: number | undefined,
  copy: ConversationCopy,
): Promise<void> {
  const id = copy.conversationId
  const text = JSON.stringify(copy)
  phoneStorage.write(storageKey(userId, id), text)
  await conversationDatabase.write(databaseKey(userId, id), JSON.parse(text)).catch(() => {})
}

/** The storage is small, and the sign-in needs it too: it holds the open conversation alone. */
export async function moveOthersToDatabase(openId: string): Promise<void> {
  for (const key of phoneStorage.keys(STORAGE_PREFIX)) {
    if (key.endsWith(`:${openId}`)) continue
    const name = key.slice(STORAGE_PREFIX.length)
    const id = name.slice(name.indexOf(':') + 1)
    const copy = readCopy(fromJson(phoneStorage.read(key)), id)
    try {
      const kept = copy && readCopy(await conversationDatabase.read(name), id)
      if (copy && copy.turn > (kept?.turn ?? -1)) await conversationDatabase.write(name, copy)
      phoneStorage.remove(key)
    } catch {
      // Without a database, only what the service has too may go.
      if (!copy?.hasUnsaved) phoneStorage.remove(key)
    }
  }
}

import { asNumber, asText, asTexts, fromJson, isRecord, readEach } from '@/core/records'
import { phoneStorage } from '@/core/storage/phoneStorage'
import { readCreationDraft } from '@/creation/engine/draft/creationDraft'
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
  }
}

/** Of the two places, the newer copy counts: either may have been full or shut. */
export async function readLocalConversation(
  userId: number | undefined,
  id: string,
): Promise<ConversationCopy | null> {
  const inStorage = readCopy(fromJson(phoneStorage.read(storageKey(userId, id))), id)
  const found = await conversationDatabase.read(databaseKey(userId, id)).catch(() => null)
  const inDatabase = readCopy(found, id)
  if (!inStorage || !inDatabase) return inStorage ?? inDatabase
  return inDatabase.turn > inStorage.turn ? inDatabase : inStorage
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

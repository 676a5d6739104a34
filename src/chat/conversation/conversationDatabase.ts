import { phoneDatabase } from '@/core/storage/phoneDatabase'

export const STORAGE_PREFIX = 'creator-cloud-session:'
export const databaseKey = (userId: number | undefined, id: string) => `${userId ?? 0}:${id}`
export const storageKey = (userId: number | undefined, id: string) => STORAGE_PREFIX + databaseKey(userId, id)

export const conversationDatabase = phoneDatabase('sovella-creator-sessions', 'conversations')

/** A deleted account leaves no conversations in the phone's database. */
export function deleteLocalConversations(userId: number): void {
  conversationDatabase.removeAll(databaseKey(userId, '')).catch(() => {})
}

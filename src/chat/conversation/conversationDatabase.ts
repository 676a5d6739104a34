import { within } from '@/core/async/within'

export const STORAGE_PREFIX = 'creator-cloud-session:'
export const databaseKey = (userId: number | undefined, id: string) => `${userId ?? 0}:${id}`
export const storageKey = (userId: number | undefined, id: string) => STORAGE_PREFIX + databaseKey(userId, id)

const NAME = 'sovella-creator-sessions'
const STORE = 'conversations'
/** A database that another window holds back may never open. */
const LONGEST = 3000

function answerOf<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error ?? new Error('no answer'))
  })
}

async function open(): Promise<IDBDatabase> {
  const request = indexedDB.open(NAME, 1)
  request.onupgradeneeded = () => {
    if (!request.result.objectStoreNames.contains(STORE)) request.result.createObjectStore(STORE)
  }
  return answerOf(request)
}

async function transact<T>(
  mode: IDBTransactionMode,
  act: (store: IDBObjectStore) => IDBRequest<T>,
): Promise<T> {
  const database = await open()
  try {
    const transaction = database.transaction(STORE, mode)
    const ended = new Promise<void>((resolve, reject) => {
      transaction.oncomplete = () => resolve()
      transaction.onabort = () => reject(transaction.error ?? new Error('aborted'))
    })
    const [answer] = await Promise.all([answerOf(act(transaction.objectStore(STORE))), ended])
    return answer
  } finally {
    database.close()
  }
}

let latest: Promise<unknown> = Promise.resolve()

/** One after the other, so that what is written last also stands last. */
function inTurn<T>(act: () => Promise<T>): Promise<T> {
  const turn = latest.then(() => within(LONGEST, act()))
  latest = turn.catch(() => {})
  return turn
}

/** The phone's database, which has room for all conversations. Rejects where there is none, or it is full. */
export const conversationDatabase = {
  read: (key: string): Promise<unknown> => inTurn(() => transact('readonly', (store) => store.get(key))),
  write: (key: string, value: unknown) =>
    inTurn(() => transact('readwrite', (store) => store.put(value, key))),
  /** All whose keys begin so. */
  removeAll: (start: string) =>
    inTurn(() => transact('readwrite', (store) => store.delete(IDBKeyRange.bound(start, `${start}\uffff`)))),
}

/** A deleted account leaves no conversations in the phone's database. */
export function deleteLocalConversations(userId: number): void {
  conversationDatabase.removeAll(databaseKey(userId, '')).catch(() => {})
}

import { within } from '@/core/async/within'

/** A database that another window holds back may never open. */
const LONGEST = 3000

function answerOf<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error ?? new Error('no answer'))
  })
}

/** Records by their keys, in the phone's database, which has room. Rejects where there is none, or it is full. */
export function phoneDatabase(name: string, table: string) {
  async function open(): Promise<IDBDatabase> {
    const request = indexedDB.open(name, 1)
    request.onupgradeneeded = () => {
      if (!request.result.objectStoreNames.contains(table)) request.result.createObjectStore(table)
    }
    return answerOf(request)
  }

  async function transact<T>(mode: IDBTransactionMode, act: (store: IDBObjectStore) => T): Promise<T> {
    const database = await open()
    try {
      const transaction = database.transaction(table, mode)
      const ended = new Promise<void>((resolve, reject) => {
        transaction.oncomplete = () => resolve()
        transaction.onabort = () => reject(transaction.error ?? new Error('aborted'))
      })
      const result = act(transaction.objectStore(table))
      // The app may be closed before it hears that all was written.
      if (mode === 'readwrite') transaction.commit()
      await ended
      return result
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

  const change = (act: (store: IDBObjectStore) => void) => inTurn(() => transact('readwrite', act))

  return {
    read: (key: string): Promise<unknown> =>
      inTurn(async () => (await transact('readonly', (store) => store.get(key))).result),
    readAll: (): Promise<Map<string, unknown>> =>
      inTurn(async () => {
        const [keys, values] = await transact('readonly', (store) => [store.getAllKeys(), store.getAll()])
        return new Map(keys.result.map((key, place) => [String(key), values.result[place]]))
      }),
    write: (key: string, value: unknown) => change((store) => store.put(value, key)),
    remove: (key: string) => change((store) => store.delete(key)),
    /** All whose keys begin so. */
    removeAll: (start: string) => change((store) => store.delete(IDBKeyRange.bound(start, `${start}\uffff`))),
  }
}

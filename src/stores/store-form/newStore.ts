import { createStore, type Store, type StorePayload } from '@/core/api/stores'
import { inWindowTurn } from '@/core/async/inWindowTurn'
import { sendOnce, type Attempt } from '@/core/async/sendOnce'
import { isRefused } from '@/core/http/errors'
import { asRecord, isId, isRecord } from '@/core/records'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { buildStorePayload, storeFormValues, type StoreFormValues } from './storeForm'

const IS_NEWS = 600_000

/** The service gives no id to a request for a store: it is told by its name from those that stood before. */
interface NewStore extends Attempt {
  payload: StorePayload
  knownIds: number[]
}

function readNewStore(value: unknown): NewStore | null {
  if (!isRecord(value) || !isRecord(value.payload) || !Array.isArray(value.knownIds)) return null
  return {
    payload: value.payload,
    knownIds: value.knownIds.filter(isId),
    certainFrom: Number(value.certainFrom) || undefined,
  }
}

/** What is typed for it, until it is made or given up. */
interface TypedStore {
  values: StoreFormValues
  keptAt: number
}

function readTyped(value: unknown): TypedStore | null {
  const { values, keptAt } = asRecord(value)
  return isRecord(values) ? { values: storeFormValues(values), keptAt: Number(keptAt) || 0 } : null
}

const isIt =
  ({ payload, knownIds }: NewStore) =>
  ({ id, name }: Store) =>
    name === payload.name && !knownIds.includes(id)

/** Creates one store, however often its answer is lost. */
export function newStore() {
  const user = useUserStore()
  const context = useContextStore()
  const creation = sendOnce<NewStore, Store>({
    record: storedRecord({
      key: userKey('new-store', user.userInfo?.id),
      read: readNewStore,
      storage: 'work',
    }),
    async send({ payload }) {
      const { data } = await createStore(payload)
      return data
    },
    async find(sent) {
      const stores = await context.loadStores(true, { silent: true })
      if (context.storesError) throw new Error('no list of stores')
      return stores.find(isIt(sent)) ?? null
    },
    hasNoId: true,
    isRefusal: isRefused,
  })
  const typed = storedRecord({
    key: userKey('new-store-form', user.userInfo?.id),
    read: readTyped,
    storage: 'work',
  })
  const { open } = creation

  function end(): void {
    creation.settle()
    typed.remove()
  }

  /** The store of an earlier try that went through, unless the merchant must have seen it among the others by now. */
  function takeUnseen(): Store | null {
    const sent = open.value
    const made = sent && context.stores.find(isIt(sent))
    if (!made) return null
    const { values } = typed.read() ?? {}
    // What was corrected since is still to be saved.
    if (values && JSON.stringify(buildStorePayload(values, null)) !== JSON.stringify(sent.payload))
      return null
    end()
    return Date.now() < (sent.certainFrom ?? 0) + IS_NEWS ? made : null
  }

  /** Something was sent for an earlier form, and not since. */
  let isFromBefore = open.value !== null

  /** Gives the store, which is the one of an earlier try where that went through. */
  const create = (payload: StorePayload): Promise<{ store: Store; sent: StorePayload }> =>
    inWindowTurn('new-store', async (noteLost) => {
      const stores = await context.loadStores(true, { silent: true })
      if (!context.storesLoaded) throw new Error('no list of stores')
      // Called otherwise since, it is another store, and must not take the place of the earlier one.
      if (isFromBefore && open.value?.payload.name !== payload.name) creation.settle()
      isFromBefore = false
      const outcome = await creation.submit({ payload, knownIds: stores.map(({ id }) => id) })
      if (outcome.kind === 'unknown') noteLost()
      if (outcome.kind !== 'done') throw outcome.error
      end()
      return { store: outcome.answer, sent: outcome.sent.payload }
    })

  return {
    open,
    create,
    end,
    takeUnseen,
    typed: () => typed.read() ?? (open.value && { values: storeFormValues(open.value.payload), keptAt: 0 }),
    keep: (values: StoreFormValues) => void typed.write({ values, keptAt: Date.now() }),
  }
}

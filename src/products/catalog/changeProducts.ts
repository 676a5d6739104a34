import { sendOrFind } from '@/core/async/applyChange'
import { inGroups } from '@/core/async/inGroups'
import { errorCode, isRefused } from '@/core/http/errors'
import { deleteProduct, getProduct, isProductNotFound, updateProduct } from '../api'

const silent = { silent: true }

/** Why products could not be changed, by their ids. */
export type ProductFailures = ReadonlyMap<number, unknown>

export const gotAnswer = (failure: unknown) => errorCode(failure) !== null

/** Milliseconds after which nobody wants to wait as long once more. */
const LONG = 10_000

/** Deleting and moving come to the same when done twice. So when no answer came, it is asked for once more. */
async function ensure(change: () => Promise<unknown>): Promise<void> {
  const begun = Date.now()
  await change().catch((failure) => {
    if (isRefused(failure) || Date.now() - begun > LONG) throw failure
    return change()
  })
}

/**
 * Changes each product by itself. After a failure without an answer the phone has no signal, and the rest is not sent;
 * nor is it once nobody waits any more.
 */
async function changeEach(
  ids: readonly number[],
  isWanted: () => boolean,
  change: (id: number) => Promise<unknown>,
  isDone: (id: number) => Promise<boolean>,
): Promise<ProductFailures> {
  const failures = new Map<number, unknown>()
  let hasSignal = true
  let isClear = true
  await inGroups(ids, async (id) => {
    try {
      if (!hasSignal || !isWanted()) throw new Error('not sent')
      await sendOrFind<unknown>(
        () => ensure(() => change(id)),
        async () => (await isDone(id)) || null,
        isClear,
      )
    } catch (failure) {
      hasSignal &&= gotAnswer(failure)
      isClear &&= isRefused(failure)
      failures.set(id, failure)
    }
  })
  return failures
}

/** A product that somebody else has deleted is gone, as was wanted. */
export const deleteProducts = (ids: readonly number[], isWanted: () => boolean) =>
  changeEach(
    ids,
    isWanted,
    (id) =>
      deleteProduct(id, silent).catch((failure) => {
        if (!isProductNotFound(failure)) throw failure
      }),
    (id) => getProduct(id, silent).then(() => false, isProductNotFound),
  )

export const moveProducts = (ids: readonly number[], categoryId: number, isWanted: () => boolean) =>
  changeEach(
    ids,
    isWanted,
    (id) => updateProduct(id, { categoryId }, silent),
    async (id) => ((await getProduct(id, silent)).data.categoryId ?? 0) === categoryId,
  )

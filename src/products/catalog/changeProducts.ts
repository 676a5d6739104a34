import { inGroups } from '@/core/async/inGroups'
import { errorCode, isClientError } from '@/core/http/errors'
import { deleteProduct, isProductNotFound, updateProduct } from '../api'

/** Why products could not be changed, by their ids. */
export type ProductFailures = ReadonlyMap<number, unknown>

export const gotAnswer = (failure: unknown) => errorCode(failure) !== null

/** Milliseconds after which nobody wants to wait as long once more. */
const LONG = 10_000

/** Deleting and moving come to the same when done twice. So when no answer came, it is asked for once more. */
async function ensure(change: () => Promise<unknown>): Promise<void> {
  const begun = Date.now()
  await change().catch((failure) => {
    if (isClientError(failure) || Date.now() - begun > LONG) throw failure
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
): Promise<ProductFailures> {
  const failures = new Map<number, unknown>()
  let hasSignal = true
  await inGroups(ids, async (id) => {
    try {
      if (!hasSignal || !isWanted()) throw new Error('not sent')
      await ensure(() => change(id))
    } catch (failure) {
      hasSignal &&= gotAnswer(failure)
      failures.set(id, failure)
    }
  })
  return failures
}

/** A product that somebody else has deleted is gone, as was wanted. */
export const deleteProducts = (ids: readonly number[], isWanted: () => boolean) =>
  changeEach(ids, isWanted, (id) =>
    deleteProduct(id, { silent: true }).catch((failure) => {
      if (!isProductNotFound(failure)) throw failure
    }),
  )

export const moveProducts = (ids: readonly number[], categoryId: number, isWanted: () => boolean) =>
  changeEach(ids, isWanted, (id) => updateProduct(id, { categoryId }, { silent: true }))

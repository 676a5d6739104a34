import { isRecord, readEach } from '@/core/records'
import type { PagedList } from './client'
import { ApiError, type ApiEnvelope } from './errors'

/** A valid record out of whatever came, or null. */
export type Reader<T> = (value: unknown) => T | null

/**
 * The answer with its data read. Data that does not read is no answer: the call fails, and nobody knows more, unless
 * `code` says what it means.
 */
export async function readAnswer<T>(
  call: Promise<ApiEnvelope>,
  read: Reader<T>,
  code = -1,
): Promise<ApiEnvelope<T>> {
  const answer = await call
  const data = read(answer.data)
  if (data === null) throw new ApiError('', { code })
  return { ...answer, data }
}

/** The same for a call whose answer may say that there is no such record, or say no more than that it was done. */
export async function readAnswerIfAny<T>(
  call: Promise<ApiEnvelope>,
  read: Reader<T>,
): Promise<ApiEnvelope<T | null>> {
  const answer = await call
  return { ...answer, data: read(answer.data) }
}

/** Reads a page of a list. Rows that do not read are left out; the total is NaN where the service does not tell it. */
export function pageOf<T>(readRow: Reader<T>): Reader<PagedList<T>> {
  return (data) =>
    isRecord(data)
      ? { list: readEach(data.list, readRow), total: typeof data.total === 'number' ? data.total : NaN }
      : null
}

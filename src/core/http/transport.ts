import { settings } from '../settings'
import { ApiError } from './errors'
import { fetchWithProgress } from './uploading'

export interface Call {
  method: 'get' | 'post' | 'put' | 'delete'
  path: string
  params?: Record<string, unknown>
  headers?: Record<string, string>
  /** A form goes as it is, anything else as JSON. */
  body?: unknown
  /** Milliseconds for the whole call; 30 seconds when absent. */
  timeout?: number
  signal?: AbortSignal
  /** With it, the call also ends after a minute in which nothing moves. */
  onUploadProgress?: (progress: { loaded: number; total?: number }) => void
  /** Milliseconds for the answer to an upload that has arrived; a minute when absent. */
  answerTimeout?: number
}

/** The body of the service's answer. Rejects when none came, or one with an HTTP status outside 2xx. */
export async function exchange({
  timeout = 30_000,
  signal,
  onUploadProgress,
  answerTimeout,
  ...call
}: Call): Promise<unknown> {
  // AbortSignal.any and .timeout are younger than many phones in shops.
  const end = new AbortController()
  const abort = () => end.abort(signal?.reason)
  const timer = setTimeout(() => end.abort(new Error('timeout')), timeout)
  signal?.addEventListener('abort', abort)
  if (signal?.aborted) abort()
  try {
    const address = `${settings.serviceUrl}/api/v1${call.path}${asQuery(call.params)}`
    const request = { method: call.method.toUpperCase(), ...withBody(call), signal: end.signal }
    const answer = onUploadProgress
      ? await fetchWithProgress(address, { ...request, onProgress: onUploadProgress, answerTimeout })
      : await fetch(address, request)
    const data = asJson(await answer.text())
    if (answer.ok) return data
    throw new ApiError(`status ${answer.status}`, {
      isTransportError: true,
      response: { status: answer.status, data },
    })
  } catch (error) {
    if (error instanceof ApiError) throw error
    throw new ApiError(String(error), { isTransportError: true, aborted: signal?.aborted })
  } finally {
    clearTimeout(timer)
    signal?.removeEventListener('abort', abort)
  }
}

function asQuery(params: Record<string, unknown> = {}): string {
  const given = Object.entries(params).filter(([, value]) => value !== undefined && value !== null)
  return given.length ? `?${new URLSearchParams(given.map(([name, value]) => [name, String(value)]))}` : ''
}

function withBody({ headers = {}, body }: Call): { headers: Record<string, string>; body?: BodyInit } {
  if (body === undefined || body instanceof FormData) return { headers, body }
  return { headers: { ...headers, 'Content-Type': 'application/json' }, body: JSON.stringify(body) }
}

/** A gateway answers with a page of its own; that stays text. */
function asJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

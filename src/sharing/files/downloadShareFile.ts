/*
 * Downloads a shared medium as a named File, with progress, a size limit and a check of its kind.
 * The limit works twice: on the declared length before reading, and on the bytes counted while
 * readParts collects them. Type and name are settled only after the last byte.
 */
import type { ShareMediaKind } from '../target'
import { downloadedMime, shareFileName } from './mediaTypes'

export class ShareTooLargeError extends Error {
  constructor() {
    super('share file too large')
    this.name = 'ShareTooLargeError'
  }
}

interface DownloadOptions {
  signal?: AbortSignal
  /** `total` is -1 when nobody knows it. */
  onProgress?: (loaded: number, total: number) => void
  maxBytes?: number
}

/** Fetches a file to hand it to another app, under a name that the merchant knows. */
export async function downloadShareFile(
  address: string,
  kind: ShareMediaKind,
  title: string,
  { signal, onProgress, maxBytes = Infinity }: DownloadOptions = {},
): Promise<File> {
  const response = await fetch(address, { signal, credentials: 'omit', referrerPolicy: 'no-referrer' })
  if (!response.ok) throw new Error(`status ${response.status}`)
  // A missing or unreadable length becomes -1 and passes the check below, so the counting has to
  // enforce the limit.
  const total = Number(response.headers.get('Content-Length')) || -1
  if (total > maxBytes) {
    await response.body?.cancel().catch(() => {})
    throw new ShareTooLargeError()
  }
  const parts = await readParts(response, (loaded) => {
    // Runs before the piece is kept; a file of exactly maxBytes passes. Throwing here makes
    // readParts cancel the stream.
    if (loaded > maxBytes) throw new ShareTooLargeError()
    onProgress?.(loaded, total)
  })
  const type = downloadedMime(response.headers.get('Content-Type') ?? '', address)
  const file = new File(parts, shareFileName(title, type), { type })
  // An image/png answer to a 'video' request ends here, as does an empty file.
  if (file.size === 0 || !type.startsWith(`${kind}/`)) throw new Error('share file type mismatch')
  return file
}

/** `count` hears how many bytes there are so far; what it throws ends the download. */
async function readParts(response: Response, count: (loaded: number) => void): Promise<BlobPart[]> {
  const reader = response.body?.getReader()
  if (!reader) {
    const whole = await response.blob()
    count(whole.size)
    return [whole]
  }
  const parts: BlobPart[] = []
  let loaded = 0
  try {
    for (;;) {
      const { done, value } = await reader.read()
      if (done) return parts
      loaded += value.length
      count(loaded)
      parts.push(value)
    }
  } catch (error) {
    // A failing cancel is swallowed so that the first error is the one thrown.
    await reader.cancel().catch(() => {})
    throw error
  }
}

import { isMediaHost, isSignedUrl } from '@/core/media/mediaHosts'

/**
 * The address for another attempt to load a medium: a new one where the host allows it, so that no cache answers with
 * what was broken. `retriedAt` is 0 before the first retry.
 */
export function retriedUrl(url: string, retriedAt: number): string {
  if (!retriedAt || !isMediaHost(url) || isSignedUrl(url)) return url
  // The media store wants the rest of the query as it stands.
  return url.replace(/(?=#|$)/, `${url.includes('?') ? '&' : '?'}_creatorPreviewRetry=${retriedAt}`)
}

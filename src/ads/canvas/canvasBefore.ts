import { previousEntry } from '@/core/navigation/previousEntry'

/** The ad on the canvas from which the merchant has come to this page; null when they come from elsewhere. */
export function adOnCanvasBefore(): number | null {
  const [path, query] = (previousEntry() ?? '').split(/[?#]/)
  return path === '/create/canvas' ? Number(new URLSearchParams(query).get('adId')) : null
}

import { cutText } from '@/core/text/lengths'
import type { ShareMediaKind } from '../target'

const EXTENSIONS = {
  'image/png': ['png'],
  'image/jpeg': ['jpg', 'jpeg'],
  'image/webp': ['webp'],
  'image/gif': ['gif'],
  'video/mp4': ['mp4', 'm4v'],
  'video/quicktime': ['mov'],
  'video/webm': ['webm'],
} as const satisfies Record<string, readonly string[]>

const TYPES = Object.entries<readonly string[]>(EXTENSIONS)
/** Types that say nothing about the content. */
const GENERIC = ['', 'application/octet-stream', 'binary/octet-stream']

/** By the extension of the address; the empty text when that tells nothing. */
export function mimeFromUrl(address: string): string {
  const [, extension = ''] = /^[^?#]*\.([a-z\d]+)(?:[?#]|$)/i.exec(address) ?? []
  return TYPES.find(([, known]) => known.includes(extension.toLowerCase()))?.[0] ?? ''
}

/** What a file is that the service named no type for. */
export function guessShareMime(address: string, kind: ShareMediaKind): string {
  const mime = mimeFromUrl(address)
  if (mime.startsWith(`${kind}/`)) return mime
  return kind === 'video' ? 'video/mp4' : 'image/jpeg'
}

/** The type of a download by what its answer declared; the empty text for one that cannot be shared. */
export function downloadedMime(declared: string, address: string): string {
  const [type = ''] = declared.split(';')
  const mime = type.trim().toLowerCase()
  if (GENERIC.includes(mime)) return mimeFromUrl(address)
  return Object.hasOwn(EXTENSIONS, mime) ? mime : ''
}

/** The file as the merchant will find it among the downloads. */
export function shareFileName(title: string, mime: string): string {
  const words = title
    .replace(/[\\/:*?"<>|\u0000-\u001f]+/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
  const name = cutText(words, 80).trim() || 'Sovella'
  const extension = TYPES.find(([type]) => type === mime)?.[1][0] ?? 'bin'
  return `${name}.${extension}`
}

import { settings } from '../settings'
import { isMediaHost, isSignedUrl } from './mediaHosts'

export const IMAGE_PROCESS_PRESETS = {
  'thumb-sm': { side: 240, quality: 80 },
  'thumb-md': { side: 360, quality: 80 },
  'thumb-lg': { side: 560, quality: 85 },
  preview: { side: 1200, quality: 85 },
} as const

/** "full" is the stored file itself. */
export type ImagePreset = keyof typeof IMAGE_PROCESS_PRESETS | 'full'

const VIDEO = /^[^?#]*\.(mp4|mov|m4v|webm|avi|mkv)([?#]|$)/i

function isVideoUrl(address: string): boolean {
  return VIDEO.test(address)
}

function canProcess(address: string): boolean {
  return isMediaHost(address) && !isSignedUrl(address)
}

/** The address of a picture in the size that is shown; of a video, a still of it. */
export function optimizedImageUrl(
  address: string | null | undefined,
  preset: ImagePreset = 'thumb-md',
): string {
  if (!address) return ''
  if (preset === 'full' || !canProcess(address)) return address
  if (isVideoUrl(address)) return videoSnapshotUrl(address, { w: IMAGE_PROCESS_PRESETS[preset].side })
  return setImageProcessParam(address, instructionOf(preset))
}

function instructionOf(preset: keyof typeof IMAGE_PROCESS_PRESETS): string {
  const { side, quality } = IMAGE_PROCESS_PRESETS[preset]
  return `image/resize,w_${side},h_${side},m_lfit,limit_1/quality,q_${quality}/format,webp`
}

/** The picture of one medium: of a film a still, or an empty text where none can be had. */
export function mediumPicture(
  { type, url }: { type: string; url: string },
  preset: keyof typeof IMAGE_PROCESS_PRESETS,
): string {
  return type === 'video'
    ? videoSnapshotUrl(url, { w: IMAGE_PROCESS_PRESETS[preset].side })
    : optimizedImageUrl(url, preset)
}

interface SnapshotOptions {
  /** Milliseconds from the start. */
  t?: number
  w?: number
  h?: number
}

/** A still of a video, or an empty text where none can be had. */
export function videoSnapshotUrl(
  address: string | null | undefined,
  { t = 1000, w, h }: SnapshotOptions = {},
): string {
  if (!address || !canProcess(address)) return ''
  const size = [w ? `,w_${w}` : '', h ? `,h_${h}` : ''].join('')
  return setImageProcessParam(address, `video/snapshot,t_${t},f_jpg,m_fast${size}`)
}

/** Puts one processing instruction, or none, in place of any that the address carries. */
export function setImageProcessParam(address: string, instruction: string): string {
  const [, file = '', query = '', fragment = ''] = /^([^?#]*)\??([^#]*)(.*)$/s.exec(address) ?? []
  const items = query.split('&').filter((item) => item && !/^x-oss-process(=|$)/i.test(item))
  // The store reads the instruction as it stands, not percent-encoded.
  if (instruction) items.push(`x-oss-process=${instruction}`)
  return file + (items.length ? `?${items.join('&')}` : '') + fragment
}

export function styleDemoUrl(kind: string, style: string, orientation: string): string {
  const base = settings.mediaBaseUrl
  return base && `${base}/ad-style-demos/v1/${kind}/${style}-${orientation}.jpg`
}

/** A sample of each style that a character can be made in. */
export function characterStyleImageUrl(style: string): string {
  const { mediaBaseUrl, serviceUrl } = settings
  const address = mediaBaseUrl
    ? `${mediaBaseUrl}/character-styles/v1/${style}.webp`
    : `${serviceUrl}/api/v1/character-style-assets/${style}`
  return setImageProcessParam(address, instructionOf('thumb-md'))
}

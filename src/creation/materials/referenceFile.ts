import { probeVideoMetadata } from '@/core/media/videoMetadata'
import { REFERENCE_AUDIO_TYPES, REFERENCE_VIDEO_TYPES } from '../engine/draft/draftOptions'

export type ReferenceKind = 'video' | 'audio'

const MB = 1024 * 1024
const PATIENCE = 10_000
/** Of one file, and of all files of a kind together. */
export const MAX_REFERENCE_SECONDS = 15

export const REFERENCE_RULES = {
  video: { types: REFERENCE_VIDEO_TYPES, size: 30 * MB },
  audio: { types: `${REFERENCE_AUDIO_TYPES},audio/x-m4a`, size: 10 * MB },
} as const

/** Phones have a name of their own for an M4A, which the service need not know. */
export function withStandardType(file: File): File {
  return file.type === 'audio/x-m4a' ? new File([file], file.name, { type: 'audio/mp4' }) : file
}

/** What is wrong with a file; the key of its text. */
export type ReferenceProblem =
  | 'creatorFlow.referenceType'
  | 'creatorFlow.referenceSize'
  | 'creatorFlow.referenceDuration'
  | 'creatorFlow.referenceDecode'

/** How long a film or sound runs that the generator may go by, or why it may not. */
export async function probeReferenceFile(
  file: File,
  kind: ReferenceKind,
): Promise<number | ReferenceProblem> {
  const { types, size } = REFERENCE_RULES[kind]
  if (!types.split(',').includes(file.type)) return 'creatorFlow.referenceType'
  if (file.size > size) return 'creatorFlow.referenceSize'

  const url = URL.createObjectURL(file)
  // A film's element reads sounds, too.
  const metadata = await probeVideoMetadata(url, undefined, PATIENCE)
  URL.revokeObjectURL(url)
  const seconds = typeof metadata === 'string' ? 0 : metadata.duration
  if (!Number.isFinite(seconds) || seconds <= 0) return 'creatorFlow.referenceDecode'
  return seconds > MAX_REFERENCE_SECONDS ? 'creatorFlow.referenceDuration' : seconds
}

import type { Attempt } from '@/core/async/sendOnce'
import { asText, isId, isRecord } from '@/core/records'
import { storedRecord, type StoredRecord } from '@/core/storage/storedRecord'
import { keptNames } from '@/core/storage/workStorage'
import type { UploadWork } from './uploadAd'
import { readUploadMedia, type UploadMedia } from './uploadRecord'

/** An uploaded medium on its way to becoming an ad, so that a reload neither loses it nor makes two of it. */
interface SentUpload extends UploadWork, Attempt {
  /** The ad, once the service has named it. */
  adId: number
}

export interface UploadDraftRecord extends Omit<SentUpload, 'media'> {
  /** Null for one that is still on the phone: it must be picked again. */
  media: UploadMedia | null
  /** When it was written last. */
  keptAt?: number
}

function readDraft(value: unknown): UploadDraftRecord | null {
  if (!isRecord(value)) return null
  const { name, storeId, parentAdId, revision, adId, certainFrom, keptAt } = value
  const media = readUploadMedia(value.media)
  if (media && !(isUploaded(media) && media.width > 0 && media.height > 0)) return null
  return {
    name: asText(name),
    storeId: isId(storeId) ? storeId : 0,
    media,
    parentAdId: isId(parentAdId) ? parentAdId : 0,
    revision: isId(revision) ? revision : 1,
    adId: isId(adId) ? adId : 0,
    certainFrom: Number(certainFrom) || undefined,
    keptAt: Number(keptAt) || 0,
  }
}

export const isUploaded = ({ url }: UploadMedia) => /^https?:\/\//.test(url)

const keysOf = (userId: number | undefined) => `creator-upload-draft:${userId ?? 0}:`

/** One for each entry of the history that holds the upload page. */
export function uploadDraft(userId: number | undefined, draftId: string): StoredRecord<UploadDraftRecord> {
  const record = storedRecord({ key: keysOf(userId) + draftId, read: readDraft, storage: 'work' })
  return { ...record, write: (draft) => record.write({ ...draft, keptAt: Date.now() }) }
}

/** What the merchant was last at work on and has no ad of: a new upload, or the next version of one. */
export function unfinishedUpload(userId: number | undefined, replacedId: number) {
  return keptNames(keysOf(userId))
    .flatMap((draftId) => {
      const draft = uploadDraft(userId, draftId).read()
      if (!draft || draft.adId || draft.parentAdId !== replacedId) return []
      const { name, storeId, keptAt = 0 } = draft
      return [{ draftId, name, storeId, keptAt }]
    })
    .sort((a, b) => b.keptAt - a.keptAt)[0]
}

/** The draft from when its ad was asked for until it is known whether that stands. */
export function sentDraft(draft: StoredRecord<UploadDraftRecord>): StoredRecord<SentUpload> {
  return {
    read() {
      const kept = draft.read()
      return kept?.media && kept.certainFrom && !kept.adId ? { ...kept, media: kept.media } : null
    },
    write: draft.write,
    remove() {
      const kept = draft.read()
      // The medium is uploaded all the same.
      if (kept) draft.write({ ...kept, certainFrom: undefined })
    },
  }
}

import type { Attempt } from '@/core/async/sendOnce'
import { asText, isId, isRecord } from '@/core/records'
import { storedRecord, type StoredRecord } from '@/core/storage/storedRecord'
import type { UploadWork } from './uploadAd'
import { readUploadMedia } from './uploadRecord'

/** An uploaded medium on its way to becoming an ad, so that a reload neither loses it nor makes two of it. */
export interface UploadDraftRecord extends UploadWork, Attempt {
  /** Under which the ad was asked for while nobody knows whether it stands; empty before and after a refusal. */
  requestId: string
  /** The ad, once the service has named it. */
  adId: number
}

function readDraft(value: unknown): UploadDraftRecord | null {
  if (!isRecord(value)) return null
  const { name, storeId, parentAdId, revision, requestId, adId, certainFrom } = value
  const media = readUploadMedia(value.media)
  if (!media || !/^https?:\/\//.test(media.url) || media.width <= 0 || media.height <= 0) return null
  return {
    name: asText(name),
    storeId: isId(storeId) ? storeId : 0,
    media,
    parentAdId: isId(parentAdId) ? parentAdId : 0,
    revision: isId(revision) ? revision : 1,
    requestId: asText(requestId),
    adId: isId(adId) ? adId : 0,
    certainFrom: Number(certainFrom) || undefined,
  }
}

/** One for each entry of the history that holds the upload page. */
export function uploadDraft(userId: number | undefined, draftId: string): StoredRecord<UploadDraftRecord> {
  return storedRecord({
    key: `creator-upload-draft:${userId ?? 0}:${draftId}`,
    read: readDraft,
    storage: 'work',
  })
}

/** The draft while nobody knows whether the ad that was asked for stands. */
export function sentDraft(draft: StoredRecord<UploadDraftRecord>): StoredRecord<UploadDraftRecord> {
  return {
    read() {
      const kept = draft.read()
      return kept?.requestId && !kept.adId ? kept : null
    },
    write: draft.write,
    remove() {
      const kept = draft.read()
      // The medium is uploaded all the same.
      if (kept) draft.write({ ...kept, requestId: '', certainFrom: undefined })
    },
  }
}

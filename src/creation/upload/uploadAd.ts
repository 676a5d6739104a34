import { parseContentData, type Ad } from '@/core/api/adRecord'
import { stableStringify } from '@/core/stableStringify'
import type { CreationUploadRecord, UploadMedia } from './uploadRecord'

/** What a merchant makes of an uploaded medium. */
export interface UploadWork {
  name: string
  storeId: number
  media: UploadMedia
  /** The work that it replaces; 0 for a first upload. */
  parentAdId: number
  revision: number
}

const ratioOf = ({ width, height }: UploadMedia) => `${width}:${height}`

const recordOf = ({ media, parentAdId, revision }: UploadWork): CreationUploadRecord => ({
  version: 2,
  media,
  parentAdId,
  revision,
})

/** The body that creates the ad. */
export function uploadAdBody(work: UploadWork): object {
  const { name, storeId, media } = work
  const { kind, url, duration } = media
  const creationUpload = recordOf(work)
  return {
    name,
    adType: 'upload',
    storeId,
    aspectRatio: ratioOf(media),
    coverUrl: kind === 'image' ? url : '',
    contentData:
      kind === 'image'
        ? { images: [url], creationUpload }
        : {
            refVideos: [url],
            library: { videos: [url], videoMeta: { [url]: { duration } } },
            creationUpload,
          },
  }
}

/** Whether the service keeps a work as it was sent. */
export function isSavedAsSent(ad: Ad, work: UploadWork): boolean {
  return (
    ad.adType === 'upload' &&
    stableStringify(parseContentData(ad).creationUpload) === stableStringify(recordOf(work)) &&
    (ad.storeId ?? 0) === work.storeId &&
    ad.aspectRatio === ratioOf(work.media) &&
    ad.name === work.name
  )
}

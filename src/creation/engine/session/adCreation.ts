import type { Ad } from '@/core/api/adRecord'
import { createAd, listAds } from '@/core/api/ads'
import { PAGE_SIZE } from '@/core/api/readPages'
import { sendOnce, type Attempt } from '@/core/async/sendOnce'
import { isRefused } from '@/core/http/errors'
import { asRecord, isId, isRecord, plainCopy } from '@/core/records'
import { MONTH, storedRecord } from '@/core/storage/storedRecord'
import { parseCreationDraft, readCreationDraft, type CreationDraft } from '../draft/creationDraft'
import { forkDraft } from '../draft/derivation'
import type { AdPayload } from '../request/adPayload'
import { isSame } from './catchUp'
import { sessionCopy } from './sessionCopy'

const silent = { silent: true }

/** The first save of a draft. Sent again with the same id, it gives the same ad. */
interface AdCreation extends Attempt {
  requestId: string
  body: AdPayload
}

function readCreation(value: unknown): AdCreation | null {
  if (!isRecord(value) || typeof value.requestId !== 'string') return null
  const { creation } = asRecord(asRecord(value.body).contentData)
  return readCreationDraft(creation) && (value as unknown as AdCreation)
}

/** What an ad was saved with, as a record of its own; null where it was not made with AI or from a template. */
export function savedDraft(ad: Ad): CreationDraft | null {
  const draft = parseCreationDraft(ad)
  return draft && plainCopy(draft)
}

export const sentDraft = ({ body }: AdCreation): CreationDraft => plainCopy(body.contentData.creation)

const readOrdered = (value: unknown) =>
  isRecord(value) && isId(value.adId) ? { adId: value.adId, at: Number(value.at) || 0 } : null

/** What a draft goes by in all windows. What follows a finished ad is another draft in each, and goes by that ad. */
export function sharedName(draftId: string, draft: CreationDraft): string {
  const { parentAdId, derivedFrom } = forkDraft(draft)
  const originId = parentAdId || derivedFrom?.id
  return originId ? `after-${originId}` : draftId
}

/** For other windows: the ad that was ordered of a draft, and when. */
export function orderedOf(userId: number | undefined, draftId: string, draft: CreationDraft) {
  const key = `creator-made:${userId ?? 0}:${sharedName(draftId, draft)}`
  return storedRecord({ key, read: readOrdered, maxAge: MONTH })
}

/** Makes one ad of a draft, whatever is typed while nobody knows whether it stands. */
export function createAdOnce(userId: number | undefined, draftId: string) {
  const copy = sessionCopy(userId, draftId)
  return sendOnce({
    record: storedRecord({
      key: `creator-first-save:${userId ?? 0}:${draftId}`,
      read: readCreation,
      maxAge: MONTH,
    }),
    async send(creation: AdCreation) {
      const { requestId, body } = creation
      const { data } = await createAd({ ...body, requestId }, silent)
      if (!isId(data?.id)) return null
      // The page may be gone by now, and must find the ad when it comes back.
      const kept = copy.read()
      if (kept && !kept.adId) copy.write({ ...kept, adId: data.id, baseline: sentDraft(creation) })
      return data.id
    },
    async find(creation) {
      const { storeId } = creation.body
      const newest = { page: 1, pageSize: PAGE_SIZE, ...(storeId > 0 && { storeId }) }
      const { data } = await listAds(newest, silent)
      return data.list.find((ad) => isSame(savedDraft(ad), sentDraft(creation)))?.id ?? null
    },
    isRefusal: isRefused,
  })
}

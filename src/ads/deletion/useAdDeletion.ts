import { ref, shallowRef } from 'vue'
import { deleteAd, readAdReferences } from '@/core/api/ads'
import { applyChange } from '@/core/async/applyChange'
import { latestWins } from '@/core/async/latestWins'
import { adConflictReason, isNonRetryableError, isRecordMissing, type ApiError } from '@/core/http/errors'
import { adReferenceLinks, checkAdReferences, type AdReferenceLink } from './references'

export type DeletionStage =
  | 'checking'
  /** Something uses the ad. */
  | 'blocked'
  | 'ready'
  /** What uses the ad could not be asked. */
  | 'unchecked'
  /** Nobody knows whether the ad was deleted. */
  | 'unconfirmed'
  /** The service does not know the ad. */
  | 'missing'
  | 'deleted'

/** Deletes an ad once the service says that nothing uses it. */
export function useAdDeletion(adId: () => number | undefined) {
  const begin = latestWins()
  const stage = ref<DeletionStage>('checking')
  const name = ref('')
  const links = shallowRef<AdReferenceLink[]>([])
  const isChecking = ref(false)
  const isDeleting = ref(false)
  /** The last check allowed what the service then refused. */
  const isRefused = ref(false)
  let mayBeDeleted = false

  /** The ad is gone: by this deletion, whose answer was lost, or by somebody else's. */
  const goneStage = () => (mayBeDeleted ? 'deleted' : 'missing')

  async function check(): Promise<void> {
    const id = adId()
    if (!id || isChecking.value || isDeleting.value) return
    const isCurrent = begin()
    isChecking.value = true
    isRefused.value = false
    if (stage.value !== 'blocked') stage.value = 'checking'
    try {
      const found = await checkAdReferences(id)
      if (!isCurrent()) return
      name.value = found.name
      links.value = found.links
      stage.value = found.inUse ? 'blocked' : 'ready'
    } catch (error) {
      if (!isCurrent()) return
      links.value = []
      stage.value = isRecordMissing(error) ? goneStage() : 'unchecked'
    }
    isChecking.value = false
  }

  async function remove(): Promise<void> {
    const id = adId()
    if (!id || stage.value !== 'ready' || isDeleting.value) return
    const isCurrent = begin()
    isDeleting.value = true
    let failure: unknown
    const outcome = await applyChange({
      send: () =>
        deleteAd(id, { silent: true }).catch((error: unknown) => {
          failure = error
          throw error
        }),
      isDone: () => isGone(id),
      refused: '',
    })
    isDeleting.value = false
    if (!isCurrent()) return
    mayBeDeleted ||= !isNonRetryableError(failure)
    if (adConflictReason(failure) === 'ad_in_use') {
      links.value = adReferenceLinks(readAdReferences((failure as ApiError).data))
      isRefused.value = true
      stage.value = 'blocked'
    } else if (outcome === true) {
      stage.value = isRecordMissing(failure) ? goneStage() : 'deleted'
    } else {
      stage.value = 'unconfirmed'
    }
  }

  const isGone = (id: number) => checkAdReferences(id).then(() => false, isRecordMissing)

  /** From here on, answers that are still on their way change nothing. */
  function abandon(): void {
    begin()
  }

  function reset(): void {
    abandon()
    stage.value = 'checking'
    name.value = ''
    links.value = []
    isChecking.value = false
    isRefused.value = false
    mayBeDeleted = false
  }

  return { stage, name, links, isChecking, isDeleting, isRefused, check, remove, isGone, abandon, reset }
}

import { ref, shallowReactive, watch } from 'vue'
import { useRoute } from 'vue-router'
import { asText } from '@/core/records'
import type { StoredRecord } from '@/core/storage/storedRecord'
import { useUserStore } from '@/core/stores/user'
import type { KeptForm } from '../form/keptForm'
import {
  loadBatchDraft,
  removeBatchDraft,
  saveBatchDraft,
  type BatchDraft,
  type PendingBatch,
} from './batchDraft'

const NOTHING: BatchDraft = {
  source: '/devices/schedule',
  targets: [],
  stage: 'form',
  planned: null,
  choices: {},
  batchId: '',
  pending: null,
  rejected: null,
  draft: null,
}

/** The batch that the page's address names. From the moment when all of it is there, every change of it is kept. */
export function useKeptBatch(readForm: () => KeptForm) {
  const id = asText(useRoute().query.draft)
  const userId = useUserStore().userInfo?.id ?? 0
  const kept = loadBatchDraft(userId, id)
  const batch = shallowReactive({ ...(kept ?? NOTHING) })
  const isKeeping = ref(false)

  const current = (): BatchDraft => ({ ...batch, draft: readForm() })
  const save = () => isKeeping.value && saveBatchDraft(userId, id, current())
  watch(() => isKeeping.value && current(), save)

  /** Its submission, which is kept before it is sent. */
  const pending: StoredRecord<PendingBatch> = {
    read: () => batch.pending,
    write(submission) {
      batch.pending = submission
      return save()
    },
    remove() {
      batch.pending = null
      save()
    },
  }

  function keep(): void {
    batch.isDone = false
    isKeeping.value = true
  }

  /** The merchant wants nothing of it any more. What is open is still to be settled. */
  function discard(): void {
    batch.isDone = batch.pending === null
    save()
  }

  /** Its work is done, and nothing of it comes back. */
  function forget(): void {
    isKeeping.value = false
    removeBatchDraft(userId, id)
  }

  return { batch, isMissing: !kept, pending, keep, discard, forget }
}

export type KeptBatch = ReturnType<typeof useKeptBatch>

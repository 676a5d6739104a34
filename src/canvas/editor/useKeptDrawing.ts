import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { sameUser } from '@/core/async/sameUser'
import { whenTypingRests } from '@/core/async/whenTypingRests'
import { useUserStore } from '@/core/stores/user'
import { listLocalImageSources } from '../ad/canvasAdPayload'
import { drawingRecord, type Drawing } from './keptDrawing'
import type { Canvas } from './useCanvas'
import type { OpenedWork } from './useOpenedWork'
import type { WorkDetails } from './useWorkDetails'

/** Keeps what is drawn until it is saved or given up, and goes on with what was left here before. */
export function useKeptDrawing(
  { work, from, drawingId, unfinished: found }: OpenedWork,
  { controller, doc }: Canvas,
  details: WorkDetails,
  isUnsaved: () => boolean,
) {
  const userId = useUserStore().userInfo?.id
  const isSameUser = sameUser()
  const record = drawingRecord(userId, drawingId)
  const { name, storeId } = details

  function keep(): void {
    // Until then, what was left here is not on the canvas yet.
    if (!controller.value) return
    const isWanted = isUnsaved() && !listLocalImageSources(doc.value).length
    if (!isWanted) return record.remove()
    const before = record.read()
    // A deleted account leaves nothing behind. After any other sign-out, the app has forgotten its stores.
    if (!before && !isSameUser()) return
    record.write({
      ...from,
      doc: doc.value,
      name: name.value === work.workName ? '' : name.value,
      storeId: storeId.value || (before?.storeId ?? 0),
    })
  }
  const { typed } = whenTypingRests(keep)
  watch([controller, doc, name, storeId, isUnsaved], typed)

  function keepAll(): void {
    controller.value?.settle()
    keep()
  }
  const onHidden = () => document.visibilityState === 'hidden' && keepAll()
  document.addEventListener('visibilitychange', onHidden)
  onScopeDispose(() => {
    document.removeEventListener('visibilitychange', onHidden)
    keepAll()
  })

  const unfinished = shallowRef(found)
  const isTakenUp = ref(found?.id === drawingId)

  /** As one step that can be undone. */
  function takeUp(drawing: Drawing): void {
    controller.value?.setDoc(drawing.doc)
    if (drawing.name) name.value = drawing.name
    if (drawing.storeId && drawing.storeId !== work.storeId) details.chooseStore(drawing.storeId)
  }
  watch(controller, () => found && isTakenUp.value && takeUp(found), { flush: 'sync', once: true })

  return {
    keepAll,
    /** Absent once it is saved. */
    unfinished: computed(() => (isTakenUp.value && !isUnsaved() ? undefined : unfinished.value)),
    isTakenUp,
    goOn(): void {
      if (!unfinished.value) return
      takeUp(unfinished.value)
      keep()
      drawingRecord(userId, unfinished.value.id).remove()
      isTakenUp.value = true
    },
    beginAnew(): void {
      controller.value?.setDoc(work.doc)
      details.reset()
      unfinished.value = undefined
    },
  }
}

import { ref, shallowRef, watch } from 'vue'
import { t } from '@/core/messages/catalog'
import { plainCopy } from '@/core/records'
import {
  createPendingMaterials,
  draftWith,
  materialsSnapshot,
  pendingToKeep,
} from '@/creation/engine/dialogue/pendingMaterials'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import type { CreationItem } from '@/creation/engine/draft/creationItem'
import { MAX_ITEMS } from '@/creation/engine/draft/draftOptions'
import { parsePastedItems } from '@/creation/engine/prices/pastedItems'
import { changeDishes } from '@/creation/engine/prices/saidPrices'
import { isSame } from '@/creation/engine/session/catchUp'
import type { Creator } from '@/creation/engine/session/useCreatorDraft'
import { sentMaterials } from '../dialogue/messageMaterials'
import type { CreatorDialogue } from '../dialogue/useCreatorDialogue'

/** Items and their prices, changed in a copy until the merchant uses them. Lists can be pasted into it. */
export function useItemsEditor({ work, generation }: Creator, dialogue: CreatorDialogue) {
  const { draft, isLocked } = work
  const { state, pending, record, advance } = dialogue

  const isOpen = ref(false)
  const copy = ref<CreationDraft | null>(null)
  let unchanged: CreationDraft | null = null
  const pasted = ref('')
  /** What the pasted list holds, for the merchant to look at first. */
  const found = shallowRef<CreationItem[]>([])
  const problem = ref('')
  // Only what was looked at as it stands is used.
  watch(pasted, () => (found.value = []), { flush: 'sync' })

  function open(): void {
    unchanged = plainCopy(draftWith(draft.value, pending.value ?? createPendingMaterials()))
    copy.value = plainCopy(unchanged)
    pasted.value = ''
    problem.value = ''
    isOpen.value = true
  }

  function preview(): void {
    if (!copy.value) return
    const { currency, items: standing } = copy.value
    const { items, problem: refusal } = parsePastedItems(pasted.value, currency)
    if (refusal || standing.length + items.length > MAX_ITEMS) {
      problem.value = t(refusal === 'empty' ? 'creatorFlow.importEmpty' : 'creator.pageLimit')
      return
    }
    found.value = items
    problem.value = ''
  }

  function accept(): void {
    copy.value?.items.push(...found.value)
    pasted.value = ''
  }

  /** The draft gets the items, and what else was picked goes on waiting for the next message. */
  function write(edited: CreationDraft): void {
    const { items, renderMode, itemsPerPage } = edited
    const waiting = pending.value?.mode === 'message' ? pending.value : null
    changeDishes(draft.value, state.value, () =>
      Object.assign(draft.value, waiting ? { items, renderMode, itemsPerPage } : materialsSnapshot(edited)),
    )
    pending.value = waiting && pendingToKeep({ ...waiting, items: [] }, draft.value)
    state.value.pickedLooks = edited.dialogue?.pickedLooks
    generation.accepted.value = false
    const sent = sentMaterials({ ...createPendingMaterials(), items })
    if (sent.materials) record('', { key: 'creatorFlow.materialsSent', ...sent })
  }

  /** Prices that stand with the items answer the question about them. */
  function settlePrices(): void {
    const modes = draft.value.items.map(({ price }) => price.mode)
    if (modes.length === 0 || modes.includes('unknown')) return
    const { priceDecision, priceText } = state.value
    const isAllHidden = modes.every((mode) => mode === 'hidden')
    if (!isAllHidden || !priceDecision) state.value.priceDecision = priceText ? 'custom' : 'content'
  }

  function apply(): void {
    if (!copy.value || isLocked.value) return
    // A list that was pasted and not yet looked at must not get lost.
    if (pasted.value.trim() && found.value.length === 0) return preview()
    accept()
    write(plainCopy(copy.value))
    settlePrices()
    isOpen.value = false
    advance()
  }

  /** What was typed or pasted would be gone with the sheet. */
  const hasChanges = () => pasted.value.trim() !== '' || !isSame(copy.value, unchanged)

  return { isOpen, copy, pasted, found, problem, open, hasChanges, preview, accept, apply }
}

export type ItemsEditor = ReturnType<typeof useItemsEditor>

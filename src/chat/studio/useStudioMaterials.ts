import { computed, reactive, ref, watch } from 'vue'
import { characterKey } from '@/characters/characterRefs'
import type { Character } from '@/core/api/characters'
import { t } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import {
  createPendingMaterials,
  materialCount,
  materialsSnapshot,
  pendingToKeep,
  type PendingMaterials,
} from '@/creation/engine/dialogue/pendingMaterials'
import { rememberPicks } from '@/creation/engine/dialogue/productChanges'
import { nextDialogueStep } from '@/creation/engine/dialogue/steps'
import { draftBrandStore } from '@/creation/engine/draft/brand'
import { changeDishes } from '@/creation/engine/prices/saidPrices'
import { useItemsEditor } from '../items/useItemsEditor'
import {
  chipLabel,
  materialTrayItems,
  removeMaterial,
  type MaterialIdentity,
  type TrayItem,
} from '../materials/materialTray'
import type { Studio } from './useStudio'

interface Opening {
  start?: 'menu' | 'products' | 'role' | 'characters'
  storeId?: number
  image?: string
}

/** What a merchant brings into the talk: picked first, and sent with the next message. */
export function useStudioMaterials({ creator, dialogue, template, view, ...studio }: Studio) {
  const { draft, isLocked, media } = creator.work
  const { pending, effectiveMaterials } = dialogue
  const { templateCharacter } = template
  const context = useContextStore()
  const items = useItemsEditor(creator, dialogue)

  const isFixed = computed(
    () => isLocked.value || view.value === 'result' || view.value === 'empty' || view.value === 'generating',
  )

  const sheet = reactive<Required<Opening> & { isOpen: boolean }>({
    isOpen: false,
    start: 'menu',
    storeId: 0,
    image: '',
  })
  /** From the first opening on: an upload goes on after its sheet was closed. */
  const isNeeded = ref(false)
  watch([() => sheet.isOpen, items.isOpen], () => (isNeeded.value = true))
  /** What became of the pictures that were being uploaded. */
  const status = ref('')
  const hush = () => (status.value = '')
  watch(pending, (waiting) => waiting ?? hush())
  watch(() => draft.value.messages.length, hush)

  function open({ start = 'menu', storeId = 0, image = '' }: Opening = {}): void {
    if (!isLocked.value && !templateCharacter.pending.value)
      Object.assign(sheet, { isOpen: true, start, storeId, image })
  }

  /** Beside a finished ad, they are for its next version. */
  function add(): void {
    if (isLocked.value) return
    if (media.value.length > 0) studio.startRevision()
    if (media.value.length === 0) open()
  }

  function take(picked: PendingMaterials): void {
    const { items: before = [] } = pending.value ?? {}
    pending.value = picked.mode === 'message' ? pendingToKeep(picked, draft.value) : picked
    rememberPicks(dialogue.state.value, before, picked.items)
    // Whoever is in the ad now is there by the merchant's own choice.
    templateCharacter.restore(null, draft.value.template?.key ?? '')
  }

  function discard(): void {
    if (!isFixed.value) pending.value = null
  }

  function remove(identity: MaterialIdentity): void {
    if (!isFixed.value && pending.value) take(removeMaterial(pending.value, identity))
  }

  /** At once, without a message. */
  function removeFromDraft(identity: MaterialIdentity): void {
    if (isFixed.value) return
    changeDishes(draft.value, dialogue.state.value, () =>
      Object.assign(draft.value, removeMaterial(materialsSnapshot(draft.value), identity)),
    )
    creator.generation.accepted.value = false
    // An ad that was to show them needs another answer.
    if (nextDialogueStep(draft.value)) dialogue.advance()
  }

  function removeCharacter(character: Character): void {
    if (isFixed.value) return
    const key = characterKey(character)
    const waiting = pending.value
    const isMessage = !waiting || waiting.mode === 'message'
    if (waiting) remove({ kind: 'character', key })
    if (isMessage) templateCharacter.remove(character)
  }

  function openChip(identity: MaterialIdentity): void {
    if (isFixed.value) return
    if (identity.kind === 'image') return open({ start: 'role', image: identity.url })
    if (identity.kind !== 'item') return open()
    const item = pending.value?.items.find(({ key }) => key === identity.key)
    if (item && !item.productId) items.open()
    else open({ start: 'products', storeId: item?.storeId ?? draft.value.storeId })
  }

  function labelOf(chip: TrayItem): string {
    const { identity } = chip
    const item = identity.kind === 'item' && pending.value?.items.find(({ key }) => key === identity.key)
    if (!item || !item.productId) return chipLabel(chip)
    const storeId = item.storeId ?? draft.value.storeId
    return chipLabel(chip, context.stores.find(({ id }) => id === storeId)?.name ?? '')
  }

  return {
    items,
    sheet,
    isNeeded,
    status,
    isFixed,
    effective: effectiveMaterials,
    isUploading: studio.isUploadingMaterials,
    /** For the sheet. */
    picked: computed({ get: () => pending.value ?? createPendingMaterials(), set: take }),
    store: computed(() => draftBrandStore(draft.value, context.stores)),
    /** Null while nothing waits for the next message. */
    chips: computed(
      () =>
        pending.value && materialTrayItems(pending.value).map((chip) => ({ ...chip, label: labelOf(chip) })),
    ),
    /** Said where what waits has no chip, as it takes something out. */
    emptyText: computed(() => {
      const isCleared = materialCount(draft.value) > 0 && materialCount(effectiveMaterials.value) === 0
      return t(isCleared ? 'creatorFlow.trayEmptyPending' : 'creatorChat.noPendingMaterials')
    }),
    hasPendingCharacters: computed(() => {
      const waiting = pending.value
      if (!waiting) return false
      return waiting.mode !== 'message' || waiting.charactersReplaced || waiting.characters.length > 0
    }),
    open,
    add,
    discard,
    remove,
    removeFromDraft,
    removeCharacter,
    openChip,
  }
}

export type StudioMaterials = ReturnType<typeof useStudioMaterials>

import { computed, reactive, ref, watch } from 'vue'
import { useUserStore } from '@/core/stores/user'
import { emptyDraft, hasContent, type CharacterDraft } from './characterDraft'
import { readStoredDraft, storeDraft } from './storedDraft'
import { useCharacterOrders } from './useCharacterOrders'

/** The merchant's draft, kept in this tab with every change. */
export function useCharacterDraft() {
  // It brings back the words of an order that had no answer when the tab was closed.
  useCharacterOrders()
  const userId = useUserStore().userInfo?.id
  const stored = readStoredDraft(userId)
  const draft = reactive<CharacterDraft>(typeof stored === 'object' ? stored : emptyDraft())
  /** One that cannot be read stays until the merchant gives it up. */
  const isUnreadable = ref(stored === 'unreadable')
  const isRefused = ref(stored === 'blocked')

  function save(): void {
    if (!isUnreadable.value) isRefused.value = !storeDraft(userId, draft)
  }
  watch(draft, save)

  return {
    draft,
    isUnreadable,
    /** The key of what the merchant must know about it. */
    status: computed(() => {
      if (isUnreadable.value) return 'charCreate.draftCorrupt'
      return isRefused.value ? 'charCreate.draftUnsaved' : ''
    }),
    isAtRisk: computed(() => hasContent(draft) && (isUnreadable.value || isRefused.value)),
    saveInItsPlace(): void {
      isUnreadable.value = false
      save()
    },
  }
}

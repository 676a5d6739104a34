/*
 * Holds the signed-in merchant's favorite keys and changes them through the service. A load fills
 * the list and makes it `ready`, which `toggle` requires; a toggle updates the local list only
 * after the change is confirmed. Loads are numbered by `latestWins`, so an answer overtaken by a
 * newer load or a change of user is dropped.
 */
import { computed, ref, watch } from 'vue'
import { defineStore } from 'pinia'
import { showToast } from 'vant'
import { applyChange } from '@/core/async/applyChange'
import { latestWins } from '@/core/async/latestWins'
import { sameUser } from '@/core/async/sameUser'
import { t } from '@/core/messages/catalog'
import { useUserStore } from '@/core/stores/user'
import { addTemplateFavorite, listTemplateFavorites, removeTemplateFavorite } from './api'

/** The templates that the merchant marked with the heart. */
export const useTemplateFavorites = defineStore('templateFavorites', () => {
  const user = useUserStore()
  /** Newest first. */
  const keys = ref<readonly string[]>([])
  const status = ref<'idle' | 'loading' | 'ready' | 'error'>('idle')
  const pending = ref<Record<string, true>>({})
  const saved = computed<ReadonlySet<string>>(() => new Set(keys.value))

  const begin = latestWins()
  let isLoading = false

  async function load(): Promise<void> {
    const isCurrent = begin()
    if (!user.userInfo?.id) return
    isLoading = true
    // A reload keeps `ready`, so hearts can still be toggled while it runs.
    if (status.value !== 'ready') status.value = 'loading'
    try {
      const read = await listTemplateFavorites()
      if (!isCurrent()) return
      keys.value = read
      status.value = 'ready'
    } catch {
      if (!isCurrent()) return
      status.value = 'error'
    }
    // Reached only by the newest load; an overtaken one returned above and leaves the flag to its
    // successor.
    isLoading = false
  }

  /** Adds or removes a template. True when that came about; why not has been told by then. */
  async function toggle(key: string, add = !saved.value.has(key)): Promise<boolean> {
    if (!user.userInfo?.id || pending.value[key] || status.value !== 'ready') return false
    const isSameUser = sameUser()
    pending.value = { ...pending.value, [key]: true }
    const outcome = await applyChange({
      send: () => (add ? addTemplateFavorite(key) : removeTemplateFavorite(key)),
      // For a removal `add` is false, so a list without the key means done.
      isDone: async () => (await listTemplateFavorites()).includes(key) === add,
      refused: t('common.requestFailed'),
    })
    // After a change of user `pending` has been emptied and belongs to the new user, so nothing is
    // written.
    if (!isSameUser()) return false
    const { [key]: _, ...others } = pending.value
    pending.value = others
    if (outcome !== true) {
      showToast(outcome)
      return false
    }

    // Taking the key out first prevents duplicates: adding b to [a, b] gives [b, a].
    const rest = keys.value.filter((one) => one !== key)
    keys.value = add ? [key, ...rest] : rest
    // A list that was asked for before this change would take it back.
    if (isLoading) void load()
    return true
  }

  function reset(): void {
    begin()
    isLoading = false
    keys.value = []
    status.value = 'idle'
    pending.value = {}
  }
  // Synchronous, so code right after a sign-in no longer sees the former user's keys.
  watch(() => user.userInfo?.id, reset, { flush: 'sync' })

  return { keys, status, pending, saved, load, toggle }
})

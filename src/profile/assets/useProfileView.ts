import { computed, onActivated, onDeactivated, ref, watch } from 'vue'
import { useRoute } from 'vue-router'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { useContextStore } from '@/core/stores/context'
import {
  applyProfileQuery,
  writeProfileQuery,
  type AdView,
  type AssetTab,
  type ProfileView,
} from './profileQuery'

/** Which of the merchant's things are shown, and the page's address that tells it. */
export function useProfileView() {
  const route = useRoute()
  const context = useContextStore()
  const writeQuery = usePageQuery({ staysInPlace: true })
  const view = ref(applyProfileQuery(route.query, { tab: 'ads', adView: 'mine', store: 'current' }))
  const isActive = ref(false)

  const unavailableStore = computed(() => {
    const { store } = view.value
    if (typeof store !== 'number') return false
    // Until the stores are known, only what can be no store at all is missing.
    return store === 0 || (context.storesLoaded && !context.stores.some(({ id }) => id === store))
  })
  /** Null for all stores. */
  const storeId = computed(() => {
    const { store } = view.value
    if (store === 'all' || unavailableStore.value) return null
    return store === 'current' ? context.currentStoreId : store
  })
  /** A store that this phone has not been set to may not exist, and without any the first one counts. */
  const isScopeKnown = computed(() => {
    const isUsed = storeId.value !== null && storeId.value === context.currentStoreId
    return view.value.store === 'all' || isUsed || context.storesLoaded || context.storesError
  })

  // On the way to another page the address is no longer this one's.
  const isHere = () => isActive.value && route.path === '/profile'
  onActivated(() => {
    isActive.value = true
    view.value = applyProfileQuery(route.query, view.value)
  })
  onDeactivated(() => (isActive.value = false))
  watch(
    () => route.query,
    (query) => {
      if (isHere()) view.value = applyProfileQuery(query, { ...view.value, adView: 'mine' })
    },
  )

  function show(change: Partial<ProfileView>, forced = false): void {
    view.value = { ...view.value, ...change }
    void writeQuery((query) => {
      const { tab, adView } = view.value
      const shown = { tab, adView, storeId: unavailableStore.value ? undefined : storeId.value }
      return writeProfileQuery(query, shown, forced)
    })
  }

  return {
    isActive,
    tab: computed(() => view.value.tab),
    adView: computed(() => view.value.adView),
    storeId,
    unavailableStore,
    isScopeKnown,

    /** 0 for all stores. While the address names none, the choice counts for the whole app. */
    selectStore(id: number): void {
      if (id) context.selectStore(id)
      show({ store: id ? (route.query.storeId ? id : 'current') : 'all' })
    },

    showTab(tab: AssetTab, ofAllStores = false): void {
      const fromTheStart: Partial<ProfileView> = { store: 'all', ...(tab === 'ads' && { adView: 'mine' }) }
      show({ tab, ...(ofAllStores && fromTheStart) })
    },

    showAdView(adView: AdView): void {
      if (adView !== view.value.adView) show({ adView }, true)
    },
  }
}

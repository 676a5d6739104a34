import { ref } from 'vue'
import { showToast } from 'vant'
import { createRouter, createWebHistory } from 'vue-router'
import { t } from '@/core/messages/catalog'
import { pendingRoute } from '@/core/navigation/pendingRoute'
import { notePageOwner } from '@/core/navigation/redirectOwner'
import { useUserStore } from '@/core/stores/user'
import { guard } from './guard'
import { isNewerReleaseOut } from './newerRelease'
import { paintTab } from './paintTab'
import { routes } from './routes'
import { scrollBehavior } from './scrollBehavior'

export const router = createRouter({
  history: createWebHistory('/'),
  routes,
  scrollBehavior,
})

/** True when the very first page could not be fetched and nothing stands on the screen. */
export const startFailed = ref(false)

// From the first page on, whose way begins before anything is mounted.
pendingRoute(router)
router.beforeEach(guard)
router.beforeResolve(paintTab)
router.afterEach((_to, _from, failure) => {
  if (failure) return
  startFailed.value = false
  const { userInfo } = useUserStore()
  if (userInfo) notePageOwner(userInfo.id)
})
router.onError(async (_error, to, from) => {
  if (from.matched.length === 0) startFailed.value = true
  else if (await isNewerReleaseOut()) location.assign(router.resolve(to).href)
  else showToast(t('common.networkError'))
})

import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { useRouter, type RouteLocationRaw } from 'vue-router'
import type { Ad } from '@/core/api/adRecord'
import { useConfirmSheet } from '@/ui/sheets/confirm'

export type LeaveGallery = (route: RouteLocationRaw, prepare?: () => void) => Promise<void>

interface WayOut {
  picked: readonly Ad[]
  max: number
  /** Awaited before every way out. */
  beforeLeave?: () => unknown
  /** Given by hosts that keep the picks and go there by themselves. */
  leave?: (route: RouteLocationRaw) => unknown
}

/** Leads from the gallery to another page. `prepare` runs once it is certain that the merchant goes. */
export function useLeaveGallery(wayOut: () => WayOut): LeaveGallery {
  const { t } = useI18n()
  const router = useRouter()
  let isLeaving = false

  const askToDropPicks = () =>
    useConfirmSheet({
      title: t('cg.leaveTitle'),
      message: t('cg.leaveMsg'),
      confirmText: t('cg.leaveConfirm'),
      cancelText: t('cg.keepPicking'),
    })

  return async (route, prepare) => {
    const { picked, max, beforeLeave, leave } = wayOut()
    if (isLeaving) return
    // The new work would find no room among the picks.
    if (leave && max > 1 && picked.length >= max) {
      showToast(t('cg.pickFull', { n: max }, max))
      return
    }
    isLeaving = true
    try {
      if (!leave && picked.length && !(await askToDropPicks())) return
      prepare?.()
      const { path } = router.currentRoute.value
      await beforeLeave?.()
      // Whoever went back meanwhile stays there.
      if (router.currentRoute.value.path !== path) return
      await (leave ? leave(route) : router.push(route))
    } finally {
      isLeaving = false
    }
  }
}

import { onBeforeRouteUpdate } from 'vue-router'
import { askBeforeUnload } from '@/ui/sheets/askBeforeUnload'
import { confirmDiscard } from '@/ui/sheets/confirm'
import { provideSheetNavigation, useMustLeave } from '@/ui/sheets/sheetNavigation'
import type { DeviceRecord } from './useDevice'
import type { DeviceForm } from './useDeviceForm'

/** What happens to open sheets and unsaved input on any way out of a display's page. Its two views are one page. */
export function useLeaving({ id, isBusy }: DeviceRecord, { isChanged }: DeviceForm): void {
  const mustLeave = useMustLeave()
  const mayLeave = () => !isBusy.value && (!isChanged.value || confirmDiscard())
  provideSheetNavigation(mayLeave)
  onBeforeRouteUpdate((to) => mustLeave(to) || to.params.id === String(id) || mayLeave())
  askBeforeUnload(() => isChanged.value)
}

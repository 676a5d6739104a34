import { createApp, h, ref, watch } from 'vue'
import { messageCatalog, t } from '@/core/messages/catalog'
import { useUserStore } from '@/core/stores/user'
import UiConfirmSheet, { type UiConfirmSheetProps } from './UiConfirmSheet.vue'

/** Asks a yes-or-no question in a sheet of its own. True when the merchant confirmed, false however else it closed. */
export function useConfirmSheet(question: UiConfirmSheetProps): Promise<boolean> {
  return new Promise((resolve) => {
    const show = ref(false)
    const container = document.createElement('div')
    document.body.append(container)

    const app = createApp({
      setup() {
        const user = useUserStore()
        // A question stands above every page; whoever signs in next must not answer it.
        watch(
          () => user.userInfo?.id,
          (_, asked) => asked !== undefined && hide(),
        )
        return () =>
          h(UiConfirmSheet, {
            ...question,
            show: show.value,
            'onUpdate:show': hide,
            onConfirm: () => resolve(true),
            onClosed: end,
          })
      },
    })
    app.use(messageCatalog)
    app.mount(container)
    show.value = true

    function hide(): void {
      resolve(false)
      show.value = false
      // For a closing animation that never reports its end.
      setTimeout(end, 1000)
    }

    function end(): void {
      if (!container.isConnected) return
      app.unmount()
      container.remove()
    }
  })
}

/** Asks before unsaved input is lost. True when it may be. */
export function confirmDiscard(): Promise<boolean> {
  return useConfirmSheet({
    title: t('u.unsavedTitle'),
    message: t('u.unsavedMsg'),
    confirmText: t('u.discard'),
    cancelText: t('u.keepEditing'),
    danger: true,
  })
}

import { createApp, h, nextTick, ref, watch } from 'vue'
import { Dialog } from 'vant'
import { holdInert } from '@/core/inert'
import { useUserStore } from '@/core/stores/user'
import { noteArrival } from '@/ui/gestures/arrivals'
import { sheetNavigationOfPage } from '@/ui/sheets/sheetNavigation'
import 'vant/es/button/index.css'
import 'vant/es/dialog/index.css'
import './kitDialog.css'

interface KitDialog {
  title: string
  message: string
  confirmText: string
  /** Without it the dialog only tells something. */
  cancelText?: string
}

/**
 * Resolves when the dialog closes, with true when it was confirmed; it closes when its merchant signs out. Each has an
 * instance of its own: the kit's shared one never answers when a step back closes it or when another takes its place.
 */
export function openKitDialog({ title, message, confirmText, cancelText }: KitDialog): Promise<boolean> {
  return new Promise((resolve) => {
    const opener = document.activeElement
    const id = Symbol('dialog')
    const page = sheetNavigationOfPage()
    const releasePage = holdInert()
    const layersBelow = document.querySelectorAll('[aria-modal]')
    for (const layer of layersBelow) layer.toggleAttribute('inert', true)
    const show = ref(false)
    const container = document.createElement('div')

    const app = createApp(() =>
      h(Dialog, {
        show: show.value,
        title,
        message,
        confirmButtonText: confirmText,
        cancelButtonText: cancelText,
        showCancelButton: cancelText !== undefined,
        closeOnPopstate: page === null,
        teleport: 'body',
        class: 'kit-dialog',
        'aria-label': title,
        // The kit puts the title's words here, where an id belongs.
        'aria-labelledby': undefined,
        onConfirm: () => resolve(true),
        'onUpdate:show': close,
        onOpened: arrive,
        onClosed: () => app.unmount(),
      }),
    )
    app.mount(container)
    show.value = true
    void nextTick(arrive)
    page?.open({ id, close })
    window.addEventListener('keydown', onKeydown, true)
    const user = useUserStore()
    const releaseUser = watch(() => user.userInfo?.id, close)

    function arrive(): void {
      noteArrival([...document.querySelectorAll('.kit-dialog')].at(-1))
    }

    // A sheet below would take these keys for itself.
    function onKeydown(event: KeyboardEvent): void {
      if (event.key !== 'Escape' && event.key !== 'Tab') return
      event.stopImmediatePropagation()
      if (event.key === 'Tab') return
      event.preventDefault()
      close()
    }

    function close(): void {
      if (!show.value) return
      show.value = false
      noteArrival(document.body)
      page?.remove(id)
      releaseUser()
      window.removeEventListener('keydown', onKeydown, true)
      releasePage()
      for (const layer of layersBelow) layer.toggleAttribute('inert', false)
      if (opener instanceof HTMLElement) opener.focus({ preventScroll: true })
      resolve(false)
    }
  })
}

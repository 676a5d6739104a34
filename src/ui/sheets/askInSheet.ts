import { createApp, ref, watch, type VNode } from 'vue'
import { messageCatalog } from '@/core/messages/catalog'
import { useUserStore } from '@/core/stores/user'

interface SheetOnItsOwn {
  show: boolean
  'onUpdate:show': () => void
  onClosed: () => void
}

/** Asks a question in a sheet of its own, from wherever it arises. Undefined when the sheet closes without an answer. */
export function askInSheet<Answer>(
  render: (sheet: SheetOnItsOwn, answer: (given: Answer) => void) => VNode,
): Promise<Answer | undefined> {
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
        return () => render({ show: show.value, 'onUpdate:show': hide, onClosed: end }, resolve)
      },
    })
    app.use(messageCatalog)
    app.mount(container)
    show.value = true

    function hide(): void {
      resolve(undefined)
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

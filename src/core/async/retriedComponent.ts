import { defineAsyncComponent, type Component } from 'vue'

const RETRY_AFTER = 3000

let seekHelp = () => {}
/** What the app can do where a component's script is not to be had. */
export function helpLostComponents(help: () => void): void {
  seekHelp = help
}

/**
 * A component that is fetched when it is first shown, and again until that succeeds: a signal that dropped leaves no
 * gap in the page.
 */
export function retriedComponent<Shown extends Component>(
  loader: () => Promise<{ default: Shown }>,
  meanwhile?: Component,
) {
  return defineAsyncComponent({
    loader,
    loadingComponent: meanwhile,
    delay: 0,
    onError: (_error, retry) => {
      setTimeout(retry, RETRY_AFTER)
      seekHelp()
    },
  })
}

import { defineAsyncComponent, type Component } from 'vue'

const RETRY_AFTER = 3000
const ARRIVES_WITHIN = 30_000
const silence = new Error('no answer')

let seekHelp: (isSilent: boolean) => void = () => {}
/**
 * What the app can do where a component's script is not to be had. A browser asks only once for one that never arrives,
 * and until the page is loaded anew it gives no other answer.
 */
export function helpLostComponents(help: typeof seekHelp): void {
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
    loader: () =>
      new Promise<{ default: Shown }>((resolve, reject) => {
        loader().then(resolve, reject)
        setTimeout(() => reject(silence), ARRIVES_WITHIN)
      }),
    loadingComponent: meanwhile,
    delay: 0,
    onError: (error, retry) => {
      setTimeout(retry, RETRY_AFTER)
      seekHelp(error === silence)
    },
  })
}

import { defineAsyncComponent, type Component } from 'vue'

const RETRY_AFTER = 3000

/**
 * A layer over all pages. One that did not load tries again, because somebody may be waiting for an answer that
 * only it can give.
 */
export function overlay(loader: () => Promise<{ default: Component }>): Component {
  return defineAsyncComponent({ loader, onError: (_error, retry) => void setTimeout(retry, RETRY_AFTER) })
}

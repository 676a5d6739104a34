import { retriedComponent } from '@/core/async/retriedComponent'
import UiTopProgress from '@/ui/UiTopProgress.vue'

/** How long the page's own pictures come first. */
const PAGE_TAKES = 1500

const fetchSheet = () => import('./ShareSheet.vue')

/** The share sheet, which a press must not wait for. */
export const LazyShareSheet = retriedComponent(fetchSheet, UiTopProgress)

/** Fetches the sheet while the page has nothing else to do, so that it opens without a signal too. */
export function fetchShareSheet(): void {
  // A press tries again.
  setTimeout(() => void fetchSheet().catch(() => {}), PAGE_TAKES)
}

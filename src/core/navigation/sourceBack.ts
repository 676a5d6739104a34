import { computed, type ComputedRef } from 'vue'
import { useRoute, useRouter, type RouteLocationRaw } from 'vue-router'
import { previousEntry } from './previousEntry'
import { returnTo } from './returnTo'

export interface BackEntry {
  /** Shown as "Back to {target}". */
  label: string
  to: RouteLocationRaw
  icon?: string
}

export interface SourceBackOptions {
  /** Where back must go for this page. */
  source?: () => RouteLocationRaw | null | undefined
  /** Whether one step back in the history is acceptable, judged by the entry that it leads to. */
  historySource?: (previous: string | null) => boolean
  /** A step inside the page that back undoes first. */
  pageLevel?: { active: () => boolean; back: () => void }
  entry?: () => BackEntry | null | undefined
}

export interface SourceBack {
  hasSource: ComputedRef<boolean>
  canGoBack: ComputedRef<boolean>
  parent: ComputedRef<BackEntry | null>
  back: () => boolean
}

/** Back to where the merchant came from: inside the page, to its source, in the history, or to its parent page. */
export function useSourceBack(options: SourceBackOptions = {}): SourceBack {
  const router = useRouter()
  const route = useRoute()

  const source = () => options.source?.() ?? null
  // The history state is no reactive value; it changes with the address.
  const historyAccepts = computed(() => {
    void route.fullPath
    const previous = previousEntry()
    return options.historySource ? options.historySource(previous) : previous !== null
  })
  const parent = computed(() => options.entry?.() ?? null)
  const hasSource = computed(() => source() !== null || historyAccepts.value)
  const canGoBack = computed(() => options.pageLevel?.active() === true || hasSource.value)

  function back(): boolean {
    const target = source()
    if (options.pageLevel?.active()) options.pageLevel.back()
    else if (target) void returnTo(router, target)
    else if (historyAccepts.value) router.back()
    else if (parent.value) void router.replace(parent.value.to).catch(() => {})
    else return false
    return true
  }

  return { hasSource, canGoBack, parent, back }
}

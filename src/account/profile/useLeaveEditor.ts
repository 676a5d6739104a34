import { ref } from 'vue'
import { onBeforeRouteLeave, useRouter, type RouteLocationNormalized } from 'vue-router'
import { previousEntry } from '@/core/navigation/previousEntry'
import type { SourceBack } from '@/core/navigation/sourceBack'
import { askBeforeUnload } from '@/ui/sheets/askBeforeUnload'
import { provideSheetNavigation, useMustLeave } from '@/ui/sheets/sheetNavigation'
import type { ProfileEditor } from './useProfileEditor'

/** Unsaved edits hold a way out back until the merchant has saved or discarded them. */
export function useLeaveEditor(editor: ProfileEditor, source: SourceBack) {
  const router = useRouter()
  const mustLeave = useMustLeave()
  const isAsking = ref(false)
  /** Where the merchant wanted to go; null for the page's own way back. */
  let target: RouteLocationNormalized | null = null

  function ask(to: RouteLocationNormalized | null): void {
    target = to
    isAsking.value = true
  }

  function back(): void {
    if (editor.isBusy) return
    if (editor.isDirty) ask(null)
    else source.back()
  }

  function leave(): void {
    const to = target
    target = null
    if (!to) source.back()
    else if (previousEntry() === to.fullPath) router.back()
    else void router.push(to.fullPath)
  }

  // Its own guard comes first, and closes the sheets.
  provideSheetNavigation()
  onBeforeRouteLeave((to) => {
    if (mustLeave(to)) return true
    if (editor.isBusy) return false
    // The language is chosen there, and the draft waits here.
    const comesBack = to.path === '/settings/general' && editor.isDraftKept
    if (!editor.isDirty || comesBack) return true
    ask(to)
    return false
  })
  askBeforeUnload(() => editor.isDirty && !editor.isDraftKept)

  return { isAsking, back, leave }
}

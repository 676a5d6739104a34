import type { SourceBack } from '@/core/navigation/sourceBack'
import { useLeaveMenu } from '@/ui/menus/useLeaveMenu'
import { askBeforeUnload } from '@/ui/sheets/askBeforeUnload'
import type { ProfileEditor } from './useProfileEditor'

/** Unsaved edits hold a way out back until the merchant has saved or discarded them. */
export function useLeaveEditor(editor: ProfileEditor, source: SourceBack) {
  askBeforeUnload(() => editor.isDirty && !editor.isDraftKept)
  return useLeaveMenu({
    source,
    isBusy: () => editor.isBusy,
    hasChanges: () => editor.isDirty,
    // The language is chosen there, and the draft waits here.
    isKeptFor: (to) => to.path === '/settings/general' && editor.isDraftKept,
  })
}

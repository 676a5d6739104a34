import type { Ref } from 'vue'
import type { PlacedDevice } from '../display/useDisplay'
import { usePreviewNotes } from '../display/usePreviewNotes'
import { useChosenWorks } from './useChosenWorks'

/** The works on their way to one display, and what to know about them there. */
export function useContent(device: Readonly<Ref<PlacedDevice | null>>, name = '') {
  const chosen = useChosenWorks(name)
  return { ...chosen, notes: usePreviewNotes(device, chosen.works) }
}

export type Content = ReturnType<typeof useContent>

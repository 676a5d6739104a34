import { reactive, ref, shallowRef, type Ref } from 'vue'
import type { Ad } from '@/core/api/adRecord'
import { trimmed } from '@/core/text/trimmed'
import type { GalleryState } from '@/creation/gallery/galleryState'
import type { PlacedDevice } from '../display/useDisplay'
import { usePreviewNotes } from '../display/usePreviewNotes'
import { useTaskForm } from './useTaskForm'

/** The works on their way to a display, how they play, and where more are picked. */
export function useContent(device: Readonly<Ref<PlacedDevice | null>>, name = '') {
  const works = shallowRef<Ad[]>([])
  /** The page was opened with works, which are on their way. */
  const isComing = ref(false)
  const form = useTaskForm(works, name)
  const notes = usePreviewNotes(device, works)
  const picker = reactive({
    isShown: false,
    gallery: { tab: 'works', q: '', cat: 'all', wq: '', wf: 'all' } as GalleryState,
  })

  function take(chosen: Ad[]): void {
    works.value = chosen
    form.ensureDefaults()
  }

  /** How what the merchant has prepared compares with what was sent earlier. */
  function comparedTo(sent: Record<string, unknown>): 'nothing' | 'same' | 'other' {
    const isNamedSo = sent.name === undefined || sent.name === trimmed(form.name)
    if (isNamedSo && JSON.stringify(form.taskItems()) === JSON.stringify(sent.items)) return 'same'
    return isEmpty() ? 'nothing' : 'other'
  }

  const isEmpty = () => !works.value.length && form.name === name

  return { works, isComing, form, notes, picker, take, isEmpty, comparedTo }
}

export type Content = ReturnType<typeof useContent>

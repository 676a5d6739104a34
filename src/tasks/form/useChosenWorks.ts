import { reactive, ref, shallowRef } from 'vue'
import type { Ad } from '@/core/api/adRecord'
import { trimmed } from '@/core/text/trimmed'
import type { GalleryState } from '@/creation/gallery/galleryState'
import { useTaskForm } from './useTaskForm'

/** The works that are to be played, how they play, and where more are picked. */
export function useChosenWorks(name = '') {
  const works = shallowRef<Ad[]>([])
  /** The page was opened with works, which are on their way. */
  const isComing = ref(false)
  const form = useTaskForm(works, name)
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

  return { works, isComing, form, picker, take, isEmpty, comparedTo }
}

export type ChosenWorks = ReturnType<typeof useChosenWorks>

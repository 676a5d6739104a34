import { reactive, ref, shallowRef } from 'vue'
import type { Ad } from '@/core/api/adRecord'
import { trimmed } from '@/core/text/trimmed'
import type { GalleryState } from '@/creation/gallery/galleryState'
import { readWorks, type MissingWork } from '@/playback/works/readWorks'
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

  /** Somebody may have deleted works since they were chosen: those leave. The first of them, if any. */
  async function dropGone(): Promise<MissingWork | undefined> {
    const { missing } = await readWorks(
      works.value.map(({ id }) => id),
      { silent: true },
    )
    const gone = missing.filter(({ reason }) => reason !== 'unread')
    if (gone.length) take(works.value.filter(({ id }) => !gone.some((one) => one.id === id)))
    return gone[0]
  }

  /** How what the merchant has prepared compares with what was sent earlier. */
  function comparedTo(sent: Record<string, unknown>): 'nothing' | 'same' | 'other' {
    const isNamedSo = sent.name === undefined || sent.name === trimmed(form.name)
    if (isNamedSo && JSON.stringify(form.taskItems()) === JSON.stringify(sent.items)) return 'same'
    return isEmpty() ? 'nothing' : 'other'
  }

  const isEmpty = () => !works.value.length && form.name === name

  return { works, isComing, form, picker, take, dropGone, isEmpty, comparedTo }
}

export type ChosenWorks = ReturnType<typeof useChosenWorks>

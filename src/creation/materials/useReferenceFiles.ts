import { onScopeDispose, ref, watch } from 'vue'
import { uploadAudio, uploadVideo } from '@/core/api/upload'
import { latestWins } from '@/core/async/latestWins'
import { t } from '@/core/messages/catalog'
import { useUserStore } from '@/core/stores/user'
import type { CreationDraft } from '../engine/draft/creationDraft'
import { MAX_REFERENCE_FILES } from '../engine/draft/draftOptions'
import {
  MAX_REFERENCE_SECONDS,
  probeReferenceFile,
  withStandardType,
  type ReferenceKind,
} from './referenceFile'

const LISTS = { video: 'refVideos', audio: 'refAudios' } as const
const UPLOADS = { video: uploadVideo, audio: uploadAudio } as const

const total = (seconds: readonly number[]) => seconds.reduce((sum, one) => sum + one, 0)

/** The films and sounds that a film is to be made after. They go into the draft one by one, as they are uploaded. */
export function useReferenceFiles(draftOnPage: () => CreationDraft) {
  const user = useUserStore()
  const begin = latestWins()
  const isUploading = ref(false)
  const problem = ref('')
  let sending = new AbortController()

  function stop(): void {
    begin()
    sending.abort()
    isUploading.value = false
    problem.value = ''
  }
  watch([draftOnPage, () => user.userInfo?.id], stop)
  onScopeDispose(() => sending.abort())

  async function send(
    kind: ReferenceKind,
    files: readonly File[],
    isCurrent: () => boolean,
  ): Promise<string> {
    const draft = draftOnPage()
    const seconds: number[] = []
    for (const found of await Promise.all(files.map((file) => probeReferenceFile(file, kind)))) {
      if (typeof found === 'string') return t(found)
      seconds.push(found)
    }
    const standing = draft[LISTS[kind]].map((url) => draft.referenceDurations?.[url] ?? 0)
    if (total([...standing, ...seconds]) > MAX_REFERENCE_SECONDS) return t('creatorFlow.referenceDuration')

    const { signal } = (sending = new AbortController())
    for (const [index, file] of files.entries()) {
      if (!isCurrent()) return ''
      const answer = await UPLOADS[kind](withStandardType(file), { signal }).catch(() => null)
      if (!isCurrent()) return ''
      if (!answer) return t('aic.uploadFailed')
      const { url } = answer.data
      draft.referenceDurations = { ...draft.referenceDurations, [url]: seconds[index] ?? 0 }
      draft[LISTS[kind]].push(url)
    }
    return ''
  }

  async function add(kind: ReferenceKind, files: readonly File[]): Promise<void> {
    if (files.length === 0 || isUploading.value) return
    if (draftOnPage()[LISTS[kind]].length + files.length > MAX_REFERENCE_FILES) {
      problem.value = t('creator.refHint')
      return
    }
    const isCurrent = begin()
    isUploading.value = true
    problem.value = ''
    const found = await send(kind, files, isCurrent)
    if (!isCurrent()) return
    problem.value = found
    isUploading.value = false
  }

  function remove(kind: ReferenceKind, url: string): void {
    const draft = draftOnPage()
    draft[LISTS[kind]] = draft[LISTS[kind]].filter((one) => one !== url)
    delete draft.referenceDurations?.[url]
    problem.value = ''
  }

  return { isUploading, problem, add, remove }
}

import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { uploadImage } from '@/core/api/upload'
import { latestWins } from '@/core/async/latestWins'
import { checkImageType, imageProblemKey, prepareImageFile } from '@/core/media/imageIntake'
import { t } from '@/core/messages/catalog'
import { useUserStore } from '@/core/stores/user'
import { loadBackdrops } from '@/templates/catalog/backdrops'
import type { BackdropItem } from '@/templates/catalog/rows'
import { isBackdropUnavailable, type BackdropRef } from '../../engine/draft/backdrop'
import type { Creator } from '../../engine/session/useCreatorDraft'

const MAX_NAME = 100

function isSameBackdrop(one: BackdropRef | undefined, other: BackdropRef): boolean {
  if (one?.source === 'library') return other.source === 'library' && one.id === other.id
  if (one?.source === 'upload') return other.source === 'upload' && one.url === other.url
  return other.source === 'template'
}

/** The scenes that an ad can stand in: the library's, as it is now, or a picture of the merchant's own. */
export function useTemplateBackdrop(
  { draft, isLocked, problem: saveProblem }: Pick<Creator['work'], 'draft' | 'isLocked' | 'problem'>,
  isUploading: Ref<boolean>,
) {
  const user = useUserStore()
  const items = shallowRef<readonly BackdropItem[]>([])
  const state = ref<'loading' | 'failed' | 'ready'>('loading')
  const isLoaded = ref(false)
  const beginReading = latestWins()

  async function refresh(force = true): Promise<void> {
    const isCurrent = beginReading()
    state.value = 'loading'
    const list = await loadBackdrops(user.userInfo?.id, force).catch(() => null)
    if (!isCurrent()) return
    // What was known stays, also for who is offline now.
    if (list) items.value = list
    isLoaded.value ||= list !== null
    state.value = list ? 'ready' : 'failed'
  }
  void refresh(false)
  // The service may have refused a scene that was withdrawn meanwhile.
  watch(saveProblem, (text) => text && draft.value.backdrop?.source === 'library' && refresh())

  const isChoosing = ref(false)
  watch(isChoosing, (opened) => opened && refresh())

  const problem = ref('')
  const beginUpload = latestWins()
  watch(draft, () => {
    beginUpload()
    isUploading.value = false
    isChoosing.value = false
    problem.value = ''
  })

  function choose(backdrop: BackdropRef): void {
    if (isLocked.value) return
    problem.value = ''
    if (!isSameBackdrop(draft.value.backdrop, backdrop)) draft.value.backdrop = backdrop
  }

  /** Why it will not do, or the empty text. */
  async function send(file: File, isCurrent: () => boolean): Promise<string> {
    const prepared = await prepareImageFile(file)
    if (!isCurrent()) return ''
    if (!prepared.ok) return t(imageProblemKey(prepared.problem))
    const { data } = await uploadImage(prepared.file, { silent: true })
    const name = [...file.name].slice(0, MAX_NAME).join('')
    if (isCurrent()) draft.value.backdrop = { source: 'upload', url: data.url, name }
    return ''
  }

  async function upload(file: File): Promise<void> {
    if (isLocked.value) return
    if (checkImageType(file)) {
      problem.value = t('creatorFlow.imageTypeInvalid')
      return
    }
    const isCurrent = beginUpload()
    isUploading.value = true
    problem.value = ''
    const refusal = await send(file, isCurrent).catch(() => t('tplForm.backdropUploadFailed'))
    if (!isCurrent()) return
    problem.value = refusal
    isUploading.value = false
  }

  return {
    items,
    state,
    refresh,
    isChoosing,
    isUploading,
    /** Somebody has taken the chosen scene out of the library. */
    isGone: computed(() => isBackdropUnavailable(draft.value.backdrop, items.value, isLoaded.value)),
    problem,
    choose,
    upload,
  }
}

export type TemplateBackdropChoice = ReturnType<typeof useTemplateBackdrop>

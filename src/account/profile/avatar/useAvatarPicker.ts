import { computed, reactive, ref, watch } from 'vue'
import { characterKey } from '@/characters/characterRefs'
import { checkCharacters, listCharacters, type Character, type CharacterLibrary } from '@/core/api/characters'
import { uploadImage } from '@/core/api/upload'
import { latestWins } from '@/core/async/latestWins'
import { imageProblemKey, prepareImageFile } from '@/core/media/imageIntake'
import { useUserStore } from '@/core/stores/user'

export type AvatarPicker = ReturnType<typeof useAvatarPicker>

export const AVATAR_TABS = ['official', 'personal', 'upload'] as const
export type AvatarTab = (typeof AVATAR_TABS)[number]

/** The picture that the merchant is about to take: a character's, or one just uploaded. */
interface Selection {
  url: string
  character?: Character
}

/** Offers pictures for a profile while its sheet is open. Nothing is stored before the profile itself is saved. */
export function useAvatarPicker(show: () => boolean, current: () => string) {
  const user = useUserStore()
  const beginLibrary = latestWins()
  const beginSelection = latestWins()

  const tab = ref<AvatarTab>('official')
  const library = ref<CharacterLibrary | null>(null)
  const libraryState = ref<'loading' | 'failed' | null>(null)
  const selection = ref<Selection | null>(null)
  const uploaded = ref('')
  const running = ref<'upload' | 'check' | null>(null)
  /** A message key. */
  const problem = ref('')

  async function loadLibrary(): Promise<void> {
    const isCurrent = beginLibrary()
    libraryState.value = 'loading'
    try {
      const { data } = await listCharacters()
      if (!isCurrent()) return
      library.value = data
      libraryState.value = null
    } catch {
      if (isCurrent()) libraryState.value = 'failed'
    }
  }

  function pick(character: Character): void {
    if (running.value || !character.available) return
    beginSelection()
    selection.value = { url: character.url, character }
    problem.value = ''
  }

  function isPicked(character: Character): boolean {
    if (!selection.value) return character.url === current()
    const picked = selection.value.character
    return picked !== undefined && characterKey(picked) === characterKey(character)
  }

  async function upload(file: File): Promise<void> {
    const isCurrent = beginSelection()
    selection.value = null
    problem.value = ''
    running.value = 'upload'
    const prepared = await prepareImageFile(file, { verifyDecode: true })
    if (!isCurrent()) return
    try {
      if (!prepared.ok) {
        problem.value =
          prepared.problem === 'type' ? 'set.avatarFileInvalid' : imageProblemKey(prepared.problem)
        return
      }
      const { data } = await uploadImage(prepared.file)
      if (!isCurrent()) return
      uploaded.value = data.url
      selection.value = { url: data.url }
    } catch {
      if (isCurrent()) problem.value = 'set.avatarUploadFailed'
    } finally {
      if (isCurrent()) running.value = null
    }
  }

  /** The chosen picture's address, or nothing when a character has gone since it was listed. */
  async function confirm(): Promise<string | null> {
    if (!selection.value || running.value) return null
    const { url, character } = selection.value
    if (!character) return url
    const isCurrent = beginSelection()
    running.value = 'check'
    try {
      const { source, id } = character
      const { data } = await checkCharacters([{ source, id }], [])
      if (!isCurrent()) return null
      if (!data.unavailableRefs.some((ref) => characterKey(ref) === characterKey(character))) return url
      selection.value = null
      problem.value = 'set.avatarGone'
      void loadLibrary()
    } catch {
      if (isCurrent()) problem.value = 'set.avatarReadFailed'
    } finally {
      if (isCurrent()) running.value = null
    }
    return null
  }

  watch(show, (isShown) => {
    beginSelection()
    running.value = null
    if (!isShown) return
    tab.value = 'official'
    selection.value = null
    uploaded.value = ''
    problem.value = ''
    void loadLibrary()
  })
  watch(
    () => user.userInfo?.id,
    () => {
      beginLibrary()
      library.value = null
      libraryState.value = null
    },
  )

  const characters = computed(() => (tab.value === 'upload' ? [] : (library.value?.[tab.value] ?? [])))

  return reactive({
    tab,
    library,
    libraryState,
    characters,
    selection,
    uploaded,
    running,
    problem,
    loadLibrary,
    pick,
    isPicked,
    upload,
    confirm,
  })
}

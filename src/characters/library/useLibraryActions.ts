import { ref, type Ref } from 'vue'
import { showToast } from 'vant'
import {
  deleteFavoriteCharacter,
  listCharacters,
  updateDefaultCharacter,
  type Character,
  type CharacterLibrary,
} from '@/core/api/characters'
import { applyChange } from '@/core/async/applyChange'
import { latestWins } from '@/core/async/latestWins'
import { t } from '@/core/messages/catalog'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import { characterKey } from '../characterRefs'

interface Page {
  library: Ref<CharacterLibrary | null>
  load: () => Promise<void>
}

const listNow = async () => (await listCharacters({ silent: true })).data

/** What a merchant does to characters. */
export function useLibraryActions({ library, load }: Page) {
  const begin = latestWins()
  /** The key of the one that is becoming the default. */
  const newDefault = ref('')
  const error = ref('')

  async function setDefault(character: Character): Promise<void> {
    if (newDefault.value || character.isDefault || !character.available) return
    const isHere = begin()
    const key = characterKey(character)
    newDefault.value = key
    error.value = ''
    const outcome = await applyChange({
      send: () => updateDefaultCharacter(character),
      isDone: async () => {
        const { default: now } = await listNow()
        return now !== null && characterKey(now) === key
      },
      refused: t('characters.setDefaultFailed'),
    })
    if (isHere()) {
      if (outcome === true) {
        showToast(t('characters.defaultUpdated'))
        await load()
      } else error.value = outcome
    }
    newDefault.value = ''
  }

  async function remove({ id }: Character): Promise<boolean | string> {
    const isHere = begin()
    const outcome = await applyChange({
      send: () => deleteFavoriteCharacter(id),
      isDone: async () => (await listNow()).personal.every((other) => other.id !== id),
      refused: t('characters.deleteFailed'),
    })
    if (!isHere() || outcome !== true) return outcome
    showToast(t('characters.deleted'))
    if (library.value) {
      const personal = library.value.personal.filter((other) => other.id !== id)
      library.value = { ...library.value, personal }
    }
    // The default may be another one now.
    void load()
    return true
  }

  /** True once it is gone. */
  function askToDelete(character: Character, name: string): Promise<boolean> {
    error.value = ''
    return useConfirmSheet({
      title: t('characters.deleteTitle', { name }),
      message: t(character.isDefault ? 'characters.deleteNoteDefault' : 'characters.deleteNote'),
      confirmText: t('characters.deleteConfirm'),
      danger: true,
      run: () => remove(character),
    })
  }

  return { newDefault, error, setDefault, askToDelete }
}

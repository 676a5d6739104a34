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
import { allCharacters, characterKey } from '../characterHelpers'

interface Page {
  library: Ref<CharacterLibrary | null>
  load: () => Promise<void>
}

/** What a merchant does to characters; one thing at a time. */
export function useLibraryActions({ library, load }: Page) {
  const begin = latestWins()
  const isBusy = ref(false)
  const error = ref('')

  /** Whether it was done; a text says why not. False once the merchant has left. */
  async function run(
    send: () => Promise<unknown>,
    isDone: (now: CharacterLibrary) => boolean,
    refused: string,
  ): Promise<boolean | string> {
    const isCurrent = begin()
    isBusy.value = true
    error.value = ''
    const outcome = await applyChange({
      send,
      isDone: async () => isDone((await listCharacters({ silent: true })).data),
      refused,
    })
    isBusy.value = false
    return isCurrent() && outcome
  }

  async function setDefault(character: Character): Promise<void> {
    if (isBusy.value || character.isDefault || !character.available) return
    const outcome = await run(
      () => updateDefaultCharacter(character),
      (now) => !!now.default && characterKey(now.default) === characterKey(character),
      t('characters.setDefaultFailed'),
    )
    if (typeof outcome === 'string') error.value = outcome
    if (outcome !== true) return
    showToast(t('characters.defaultUpdated'))
    await load()
  }

  /** For the sheet that asks: true, or why the character is still there. */
  async function remove(character: Character): Promise<boolean | string> {
    const key = characterKey(character)
    const outcome = await run(
      () => deleteFavoriteCharacter(character.id),
      (now) => allCharacters(now).every((other) => characterKey(other) !== key),
      t('characters.deleteFailed'),
    )
    if (outcome !== true) return outcome
    showToast(t('characters.deleted'))
    if (library.value) {
      const personal = library.value.personal.filter(({ id }) => id !== character.id)
      library.value = { ...library.value, personal }
    }
    // The default may be another one now.
    void load()
    return true
  }

  return { isBusy, error, setDefault, remove }
}

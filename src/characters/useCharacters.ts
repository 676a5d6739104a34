import { computed, ref, shallowRef, watch } from 'vue'
import { listCharacters, type Character, type CharacterLibrary } from '@/core/api/characters'
import { comebacks } from '@/core/async/comebacks'
import { latestWins } from '@/core/async/latestWins'
import { currentLocale, t } from '@/core/messages/catalog'
import { stableStringify } from '@/core/stableStringify'
import { followOutcomes } from '@/generation/followOutcomes'
import { characterDisplayName } from './characterRefs'

/** Everybody's characters and the merchant's own. The official ones are named in the language in use. */
export function useCharacters() {
  const beginReading = latestWins()
  const library = shallowRef<CharacterLibrary | null>(null)
  const hasFailed = ref(false)

  async function load(): Promise<void> {
    const isCurrent = beginReading()
    hasFailed.value = false
    const answer = await listCharacters({ silent: library.value !== null }).catch(() => null)
    if (!isCurrent()) return
    hasFailed.value = !answer
    // What has not changed stands still.
    if (answer && stableStringify(answer.data) !== stableStringify(library.value)) library.value = answer.data
  }
  followOutcomes(load)
  watch(currentLocale, () => {
    library.value = null
    void load()
  })
  watch(comebacks, () => hasFailed.value && load())

  return {
    library,
    state: computed(() => (library.value ? 'ready' : hasFailed.value ? 'failed' : 'loading')),
    load,
    nameOf: (character: Character) =>
      characterDisplayName(character, library.value, (n) => t('me.characterName', { n })),
    /** Begins a step whose answer counts only until the next one, and while the merchant is here. */
    begin: latestWins(),
  }
}

import { computed, ref, watch } from 'vue'
import { useRoute, type LocationQuery, type LocationQueryRaw } from 'vue-router'
import type { Character, CharacterLibrary } from '@/core/api/characters'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { asText } from '@/core/records'
import { characterKey } from './characterRefs'
import { useCharacters } from './useCharacters'

export type CharacterFilter = 'all' | Character['source']

const IN_ADDRESS = { all: undefined, official: 'official', personal: 'mine' } as const

interface Rules {
  /** Has the key of the chosen character in the page's address. */
  name: 'selected' | 'character'
  /** What stands for the merchant's own ones there. */
  ownNames: readonly unknown[]
  /** The character that counts when the merchant, or whoever led here, wants this one; its key may be empty. */
  choose: (library: CharacterLibrary, wantedKey: string) => Character | null
}

/** Which characters a page shows and which one is chosen. Its address keeps both. */
export function useCharacterChoice({ name, ownNames, choose }: Rules) {
  const route = useRoute()
  const writeQuery = usePageQuery({ staysInPlace: true })
  const characters = useCharacters()
  const { library } = characters

  const filterIn = ({ filter }: LocationQuery): CharacterFilter =>
    filter === 'official' ? 'official' : ownNames.includes(filter) ? 'personal' : 'all'

  const filter = ref(filterIn(route.query))
  const wantedKey = ref(asText(route.query[name]))
  const chosen = computed(() => library.value && choose(library.value, wantedKey.value))

  function withChoice(query: LocationQuery): LocationQueryRaw | null {
    const written = { [name]: wantedKey.value || undefined, filter: IN_ADDRESS[filter.value] }
    const isSame = Object.entries(written).every(([key, value]) => query[key] === value)
    return isSame ? null : { ...query, ...written }
  }
  watch([library, chosen, filter], () => {
    if (!library.value) return
    // It stays the chosen one whatever becomes the default.
    if (chosen.value) wantedKey.value = characterKey(chosen.value)
    void writeQuery(withChoice)
  })

  return { ...characters, filter, wantedKey, chosen }
}

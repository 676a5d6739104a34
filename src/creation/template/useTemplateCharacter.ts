import { computed, ref, watch } from 'vue'
import { characterKey } from '@/characters/characterRefs'
import { listCharacters, type Character } from '@/core/api/characters'
import { latestWins } from '@/core/async/latestWins'
import { restoreTemplateCharacterSelection, selectTemplateCharacter } from '../engine/draft/templateCharacter'
import type { Creator } from '../engine/session/useCreatorDraft'

/** Null when it is not there, or nobody can say. */
async function findOfficialCharacter(id: number): Promise<Character | null> {
  const library = await listCharacters({ silent: true }).catch(() => null)
  return library?.data.official.find((one) => one.id === id && one.available) ?? null
}

/**
 * Some templates bring an official character along. It joins the draft once, and goes with the template; the draft itself
 * remembers this, so that a character that the merchant took out stays out.
 */
export function useTemplateCharacter(
  { work, editing }: Pick<Creator, 'work' | 'editing'>,
  isReady: () => boolean,
) {
  const { draft, adId } = work
  const begin = latestWins()
  const pending = ref(false)
  const failed = ref(false)
  const unavailable = computed(() => draft.value.template?.officialCharacterAvailable === false)

  function cancel(): () => boolean {
    pending.value = false
    failed.value = false
    return begin()
  }

  async function sync(): Promise<void> {
    const isCurrent = cancel()
    const { template, templateCharacterSelection: settled } = draft.value
    if (!template || !isReady() || settled.templateKey === template.key) return

    let official: Character | null = null
    if (template.officialCharacterId && !unavailable.value) {
      pending.value = true
      official = await findOfficialCharacter(template.officialCharacterId)
      if (!isCurrent()) return
      pending.value = false
      failed.value = !official
      if (!official) return
    }
    editing.fillIn((draft) => {
      const { characters, templateCharacterSelection } = draft
      const picked = selectTemplateCharacter(characters, templateCharacterSelection, template.key, official)
      draft.characters = picked.characters
      draft.templateCharacterSelection = picked.state
    })
  }

  /** Takes it that the characters of this template are settled. */
  function restore(stored: unknown, templateKey: string): void {
    cancel()
    const { characters } = draft.value
    draft.value.templateCharacterSelection = restoreTemplateCharacterSelection(
      stored,
      templateKey,
      characters,
    )
  }

  function choose(characters: readonly Character[]): void {
    cancel()
    const { template, templateCharacterSelection: before } = draft.value
    const isChosen = characters.some((character) => characterKey(character) === before.automaticKey)
    draft.value.characters = [...characters]
    draft.value.templateCharacterSelection = {
      templateKey: template?.key ?? before.templateKey,
      automaticKey: isChosen ? before.automaticKey : null,
    }
  }

  function remove(character: Character): void {
    const key = characterKey(character)
    choose(draft.value.characters.filter((one) => characterKey(one) !== key))
  }

  // Earlier releases saved ads without saying which character came with the template: nothing joins them now.
  if (adId.value) {
    editing.fillIn((saved) => restore(saved.templateCharacterSelection, saved.template?.key ?? ''))
  }
  watch([draft, () => draft.value.template?.key, isReady], sync, { immediate: true })

  return { pending, failed, unavailable, sync, restore, choose, remove }
}

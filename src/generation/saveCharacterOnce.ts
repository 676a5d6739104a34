import { createFavoriteCharacter, listCharacters, type NewCharacter } from '@/core/api/characters'
import { sendOrFind } from '@/core/async/applyChange'
import { sameUser } from '@/core/async/sameUser'

/** The merchant's own character with this picture. */
export async function findOwnCharacter(url: string) {
  const { data } = await listCharacters({ silent: true })
  return data.personal.find((own) => own.url === url) ?? null
}

/**
 * Makes a picture a character of the merchant's own and gives its id. Such a call may have got through without an
 * answer: a repeat looks for the picture in the library first. Null when somebody else has signed in meanwhile.
 */
export async function saveCharacterOnce(character: NewCharacter, isRepeat: boolean): Promise<number | null> {
  const isSameUser = sameUser()
  const find = () => findOwnCharacter(character.url)
  const known = isRepeat ? await find() : null
  if (!isSameUser()) return null
  const saved = known ?? (await sendOrFind(async () => (await createFavoriteCharacter(character)).data, find))
  return isSameUser() ? saved.id : null
}

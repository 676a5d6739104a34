import { createFavoriteCharacter, listCharacters } from '@/core/api/characters'
import { isId } from '@/core/records'
import { useUserStore } from '@/core/stores/user'
import { cutText } from '@/core/text/lengths'
import { trimmed } from '@/core/text/trimmed'
import { getGenerationTask } from '@/generation/api'
import { clearCharacterJob, generationResultImage, readCharacterJob, type CharacterJob } from './characterJob'

export type CharacterJobOutcome =
  | { status: 'none' }
  | { status: 'running'; job: CharacterJob }
  | { status: 'failed'; job: CharacterJob; message: string }
  | { status: 'saved'; taskId: number; id: number }

const NONE: CharacterJobOutcome = { status: 'none' }
const NAME_LIMIT = 24

/** By user and task. One that saved its character stays, for whoever asks later. */
const runs = new Map<string, Promise<CharacterJobOutcome>>()

/**
 * Saves the picture of a finished character generation as a character of the merchant's own. The page and the
 * notice both call it: they share a run, and who comes late with the task's id learns that it is saved.
 */
export function finishCharacterJob(
  userId: number | undefined,
  taskId = readCharacterJob(userId)?.taskId,
): Promise<CharacterJobOutcome> {
  if (!userId || !taskId) return Promise.resolve(NONE)
  const key = `${userId}:${taskId}`
  const known = runs.get(key)
  if (known) return known
  const run = finish(userId, taskId)
  runs.set(key, run)
  const forget = () => runs.delete(key)
  run.then(({ status }) => status === 'saved' || forget(), forget)
  return run
}

async function finish(userId: number, taskId: number): Promise<CharacterJobOutcome> {
  // Every request goes out in the name of whoever is signed in at that moment.
  const isSignedIn = () => useUserStore().userInfo?.id === userId
  if (!isSignedIn()) return NONE
  const job = readCharacterJob(userId)
  if (job?.taskId !== taskId) return NONE

  // Asked again and again, so a phone without a signal is not told each time.
  const { data: task } = await getGenerationTask(taskId, { silent: true })
  if (task.status === 'failed') return { status: 'failed', job, message: task.errorMsg ?? '' }
  if (task.status !== 'done') return { status: 'running', job }
  const url = generationResultImage(task)
  if (!url) return { status: 'failed', job, message: '' }

  if (!isSignedIn()) return NONE
  const { data: library } = await listCharacters()
  if (!isSignedIn()) return NONE
  const known = library.personal.find((character) => character.url === url)
  const id = known?.id ?? (await createFromJob(job, url))
  if (!isId(id)) throw new Error('Missing saved character ID')

  clearCharacterJob(userId, taskId)
  return { status: 'saved', taskId, id }
}

async function createFromJob({ name, prompt }: CharacterJob, url: string): Promise<number> {
  const character = { url, name: cutText(trimmed(name), NAME_LIMIT) || undefined, prompt }
  const { data } = await createFavoriteCharacter(character)
  return data.id
}

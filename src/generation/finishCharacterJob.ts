import { isRecordMissing } from '@/core/http/errors'
import { useUserStore } from '@/core/stores/user'
import { cutText } from '@/core/text/lengths'
import { trimmed } from '@/core/text/trimmed'
import { getGenerationTask, type GenerationTask } from '@/generation/api'
import { clearCharacterJob, generationResultImage, readCharacterJob, type CharacterJob } from './characterJob'
import { saveCharacterOnce } from './saveCharacterOnce'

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
  if (known) return known.then((outcome) => forgetSaved(userId, outcome))
  const run = finish(userId, taskId)
  runs.set(key, run)
  const forget = () => runs.delete(key)
  run.then(({ status }) => status === 'saved' || forget(), forget)
  return run
}

/** The answer to an order may come after its character is saved, and brings the job back. */
function forgetSaved(userId: number, outcome: CharacterJobOutcome): CharacterJobOutcome {
  if (outcome.status === 'saved') clearCharacterJob(userId, outcome.taskId)
  return outcome
}

async function finish(userId: number, taskId: number): Promise<CharacterJobOutcome> {
  // Every request goes out in the name of whoever is signed in at that moment.
  const isSignedIn = () => useUserStore().userInfo?.id === userId
  if (!isSignedIn()) return NONE
  const job = readCharacterJob(userId)
  if (job?.taskId !== taskId) return NONE

  const task = await readTask(taskId)
  if (task.status === 'failed') return { status: 'failed', job, message: task.errorMsg ?? '' }
  if (task.status !== 'done') return { status: 'running', job }
  const url = generationResultImage(task)
  if (!url) return { status: 'failed', job, message: '' }

  if (!isSignedIn()) return NONE
  const name = cutText(trimmed(job.name), NAME_LIMIT) || undefined
  // An earlier run may have been interrupted after it had saved the picture.
  const id = await saveCharacterOnce({ url, name, prompt: job.prompt }, true)
  if (id === null) return NONE

  clearCharacterJob(userId, taskId)
  return { status: 'saved', taskId, id }
}

async function readTask(taskId: number): Promise<Pick<GenerationTask, 'status' | 'errorMsg' | 'resultData'>> {
  try {
    // Asked again and again, so a phone without a signal is not told each time.
    return (await getGenerationTask(taskId, { silent: true })).data
  } catch (error) {
    // What the service no longer knows never ends, and would keep the merchant from making another character.
    if (isRecordMissing(error)) return { status: 'failed' }
    throw error
  }
}

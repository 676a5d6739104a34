import { CHARACTER_NAME_MAX } from '@/core/api/characters'
import { isRecordMissing } from '@/core/http/errors'
import { useUserStore } from '@/core/stores/user'
import { cutText } from '@/core/text/lengths'
import { trimmed } from '@/core/text/trimmed'
import { getGenerationTask, type GenerationTask } from '@/generation/api'
import {
  clearCharacterJob,
  generationResultImage,
  readCharacterJob,
  saveCharacterJob,
  type CharacterJob,
} from './characterJob'
import { outcomes } from './followOutcomes'
import { findOwnCharacter, saveCharacterOnce } from './saveCharacterOnce'

export type CharacterJobOutcome =
  | { status: 'none' }
  | { status: 'running'; job: CharacterJob }
  | { status: 'failed'; job: CharacterJob; message: string }
  | { status: 'saved'; taskId: number; id: number }

const NONE: CharacterJobOutcome = { status: 'none' }

/** A picture that was sent to the library may take so long to arrive, also when its window is closed by then. */
const ARRIVAL = 5000
/** What one window keeps on the phone takes a moment to reach the others. */
const SETTLES = 200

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
  if (job?.taskId !== taskId) return findSaved(taskId)

  const task = await readTask(taskId)
  if (task.status === 'failed') return { status: 'failed', job, message: task.errorMsg ?? '' }
  if (task.status !== 'done') return { status: 'running', job }
  const url = generationResultImage(task)
  if (!url) return { status: 'failed', job, message: '' }

  await takeTurn(userId, taskId)
  if (!isSignedIn()) return NONE
  const name = cutText(trimmed(job.name), CHARACTER_NAME_MAX) || undefined
  // An earlier run may have been interrupted after it had saved the picture.
  const id = await saveCharacterOnce({ url, name, prompt: job.prompt }, true)
  if (id === null) return NONE

  clearCharacterJob(userId, taskId)
  outcomes.value++
  return { status: 'saved', taskId, id }
}

/** Another window may have saved it, and the job is gone since. */
async function findSaved(taskId: number): Promise<CharacterJobOutcome> {
  const task = await readTask(taskId)
  const url = task.status === 'done' && generationResultImage(task)
  const saved = url ? await findOwnCharacter(url) : null
  return saved ? { status: 'saved', taskId, id: saved.id } : NONE
}

/** Waits while another window saves the same picture, or this one did before it was loaded anew. */
async function takeTurn(userId: number, taskId: number): Promise<void> {
  for (;;) {
    const job = readCharacterJob(userId)
    if (job?.taskId !== taskId) return
    const now = Date.now()
    if (Math.abs(now - (job.savingSince ?? 0)) < ARRIVAL) await pause(500)
    else {
      const savingSince = now + Math.random()
      saveCharacterJob(userId, { ...job, savingSince })
      // They all begin when the network returns, and the last one to say so goes first.
      await pause(SETTLES)
      if (readCharacterJob(userId)?.savingSince === savingSince) return
    }
  }
}

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time))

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

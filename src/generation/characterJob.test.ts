/*
 * Follows a stored character job through `finishCharacterJob` to its outcome: saved, running,
 * failed or none. `serve` plays the service, records what is posted and which calls were not
 * silent, and can switch the user in the middle of a request. The cases guard one rule above all:
 * a picture enters the library once, and only for the user who ordered it.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { signInAs } from '@/core/stores/signInAs'
import {
  clearCharacterJob,
  readCharacterJob,
  sameCharacterJob,
  saveCharacterJob,
  type CharacterJob,
} from './characterJob'
import { finishCharacterJob } from './finishCharacterJob'

const IMAGE = '/media/new.png'
const done = { status: 'done', resultData: JSON.stringify({ imageUrls: [IMAGE] }) }

const job: CharacterJob = {
  taskId: 7,
  adId: 42,
  startedAt: 1,
  name: ' Auntie Mei, twenty years behind the counter ',
  style: 'warm',
  prompt: 'A smile',
  photos: [],
  official: null,
}

let userId = 100
let created: object[]
/** Calls whose refusal the merchant reads. */
let aloud: string[]

/** The service, and what happens in the shop while it is asked for a path. */
function serve(answers: Record<string, unknown>, meanwhile: Record<string, () => void> = {}): void {
  vi.spyOn(apiClient, 'get').mockImplementation(async (path, options) => {
    if (!options?.silent) aloud.push(path)
    // Comes before the answer is given, so the code under test sees the change as soon as its
    // request returns.
    meanwhile[path]?.()
    const answer = answers[path]
    if (answer instanceof Error) throw answer
    return { code: 0, message: '', data: answer as never }
  })
  vi.spyOn(apiClient, 'post').mockImplementation(async (path, body, options) => {
    if (!options?.silent) aloud.push(path)
    created.push(body as object)
    return { code: 0, message: '', data: { id: 31 } as never }
  })
}

beforeEach(() => {
  created = []
  aloud = []
  // A new user for each test, since `finishCharacterJob` remembers saved runs by user and task for
  // as long as the module lives, and the task id here is always 7.
  userId++
  signInAs(userId)
  saveCharacterJob(userId, job)
})

it('saves a finished character once, for the page and the notice together and for who comes later', async () => {
  serve({ '/ads/tasks/7': done, '/characters': { personal: [{ id: 3, url: '/media/old.png' }] } })
  const saved = { status: 'saved', taskId: 7, id: 31 }
  expect(await Promise.all([finishCharacterJob(userId), finishCharacterJob(userId)])).toEqual([saved, saved])
  // One entry for two calls, because they share a run. The name is trimmed and cut, here to 24
  // characters.
  expect(created).toEqual([{ url: IMAGE, name: 'Auntie Mei, twenty years', prompt: 'A smile' }])
  expect(readCharacterJob(userId)).toBeNull()
  // Plays an order's answer that arrives late and brings the job back. The call with the task id
  // gets the remembered outcome and clears the job again, so the call without an id finds none.
  saveCharacterJob(userId, job)
  expect(await finishCharacterJob(userId, 7)).toEqual(saved)
  expect(await finishCharacterJob(userId)).toEqual({ status: 'none' })
  expect(created).toHaveLength(1)
  expect(aloud).toEqual(['/favorite-characters'])
})

it('finds a character that an earlier, interrupted run has saved', async () => {
  serve({ '/ads/tasks/7': done, '/characters': { personal: [{ id: 3, url: IMAGE }] } })
  expect(await finishCharacterJob(userId)).toMatchObject({ status: 'saved', id: 3 })
  expect(created).toEqual([])
})

it.each(['/ads/tasks/7', '/characters'])(
  'saves nothing for the next user, who came during %s',
  async (path) => {
    const nextUser = () => signInAs(1)
    serve({ '/ads/tasks/7': done, '/characters': { personal: [] } }, { [path]: nextUser })
    expect(await finishCharacterJob(userId)).toEqual({ status: 'none' })
    expect(created).toEqual([])
    // The job stays for its owner to finish later. It is matched loosely because waiting for a
    // turn may have added `savingSince`.
    expect(readCharacterJob(userId)).toMatchObject(job)
  },
)

it('saves no character that another window has just sent to the library', async () => {
  vi.useFakeTimers()
  const library = { personal: [] as object[] }
  serve({ '/ads/tasks/7': done, '/characters': library })
  // A fresh `savingSince` reads as another window at work, so the run looks again every 500 ms
  // instead of saving.
  saveCharacterJob(userId, { ...job, savingSince: Date.now() })
  const outcome = finishCharacterJob(userId)
  await vi.advanceTimersByTimeAsync(3000)
  library.personal = [{ id: 3, url: IMAGE }]
  clearCharacterJob(userId)
  // The next look, at 3500 ms, finds the job gone and ends the wait; the library then already
  // holds the picture under id 3.
  await vi.advanceTimersByTimeAsync(500)
  expect(await outcome).toMatchObject({ status: 'saved', id: 3 })
  expect(created).toEqual([])
  vi.useRealTimers()
})

// Unreadable result data and a task that the service no longer knows both count as failed, with an
// empty message.
it.each([
  [{ status: 'processing' }, { status: 'running', job }],
  [
    { status: 'failed', errorMsg: 'HTTP 429' },
    { status: 'failed', job, message: 'HTTP 429' },
  ],
  [
    { status: 'done', resultData: '{' },
    { status: 'failed', job, message: '' },
  ],
  [new ApiError('gone', { code: 404 }), { status: 'failed', job, message: '' }],
])('keeps the job while there is no picture: %j', async (task, outcome) => {
  serve({ '/ads/tasks/7': task })
  expect(await finishCharacterJob(userId)).toEqual(outcome)
  expect(readCharacterJob(userId)).toEqual(job)
})

it('knows a job that asks for the same character', () => {
  // Spaces around the prompt do not make another character, but different photos do.
  expect(sameCharacterJob(job, { ...job, prompt: ' A smile ' })).toBe(true)
  expect(sameCharacterJob(job, { ...job, photos: ['/a.png'] })).toBe(false)
})

import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { h } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { askForVersion } from '@/ads/newer/versionChoice'
import { getAd, listAdVersions } from '@/core/api/ads'
import { listStores } from '@/core/api/stores'
import { ApiError } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import { getScheduleOverview, type OverviewDevice } from '@/playback/schedule/scheduleOverview'
import type { KeptForm } from '../form/keptForm'
import type { TaskPlan } from '../impact/plans'
import { loadBatchDraft, saveBatchDraft, type BatchDraft } from './batchDraft'
import {
  createTaskBatch,
  getTaskBatch,
  planTaskBatch,
  type BatchSubmission,
  type TaskBatch,
} from './taskBatch'
import { useBatchTask, type BatchTask } from './useBatchTask'

enableAutoUnmount(afterEach)
vi.mock('vant', async (original) => ({ ...(await original<object>()), showToast: vi.fn() }))
vi.mock('@/ads/newer/versionChoice')
vi.mock('@/core/api/ads')
vi.mock('@/core/api/stores')
vi.mock('@/playback/schedule/scheduleOverview')
vi.mock('./taskBatch')

const MINUTE = 60_000
const answer = <T>(data: T) => Promise.resolve({ code: 0, message: '', data })
const refuse = (code: number, data: object = {}) => Promise.reject(new ApiError('No.', { code, data }))
const loseAnswer = () => Promise.reject(new ApiError('offline', { isTransportError: true }))
const notFound = () => refuse(404, { errorCode: 'batch_not_found' })

const work = (id: number) => ({ id, name: `Ad ${id}`, coverUrl: `${id}.png` })
const display = (id: number, changes: Partial<OverviewDevice> = {}): OverviewDevice => ({
  id,
  name: `Display ${id}`,
  uniqueCode: '',
  status: 'online',
  storeId: 1,
  storeName: 'Nathan Road',
  category: 'empty',
  ...changes,
})
const plan = (deviceId: number, changes: Partial<TaskPlan> = {}): TaskPlan => ({
  token: 'a',
  deviceId,
  conflicts: [],
  startAt: '2027-01-01T02:00:00Z',
  ...changes,
})
const lunch = { scheduleId: 4, adName: 'Lunch', startTime: '2027-01-01T04:00:00Z' }
const inTheWay = (token: string, ...enabled: string[]) =>
  plan(2, { token, conflicts: [lunch], modes: enabled.map((value) => ({ value, enabled: true })) })

/** What the service plans for the displays of the batch; the second one has another task by then. */
function planned(second: TaskPlan): void {
  vi.mocked(planTaskBatch).mockImplementation((_, targets) =>
    answer({
      targets: targets.map(({ deviceId }) => ({
        deviceId,
        status: 'ok',
        plan: deviceId === 2 ? second : plan(deviceId),
      })),
    }),
  )
}
const published = ({ batchId, targets }: BatchSubmission): TaskBatch => ({
  batchId,
  state: 'submitted',
  targets: targets.map(({ deviceId }) => ({ deviceId, storeId: 1, scheduleId: deviceId })),
})
const sent = () => vi.mocked(createTaskBatch).mock.calls.map(([body]) => body)

const FORM: KeptForm = {
  name: 'Tea',
  startMode: 'now',
  endMode: 'continuous',
  startAt: '2027-01-01T10:02',
  endAt: '2027-01-01T12:00',
  selectedIds: [5, 6],
  seconds: { 5: 20, 6: 30 },
  plays: {},
}
const DRAFT: BatchDraft = {
  source: '/devices/schedule',
  targets: [1, 2, 3].map((deviceId) => ({ deviceId, storeId: 1 })),
  stage: 'form',
  planned: null,
  choices: {},
  batchId: '',
  pending: null,
  rejected: null,
  draft: FORM,
}
const kept = () => loadBatchDraft(7, 'd')
const openRows = ({ displays, planning }: BatchTask) =>
  displays.list.value.filter(planning.isRowOpen).map(({ id }) => id)

async function open(): Promise<BatchTask> {
  let task: BatchTask | undefined
  const Page = {
    setup() {
      task = useBatchTask()
      return () => h('p')
    },
  }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:all(.*)*', component: Page }],
  })
  await router.push('/devices/schedule/batch?draft=d')
  mount(RouterView, { global: { plugins: [messageCatalog, router] } })
  if (!task) throw new Error('no page')
  await task.load()
  await flushPromises()
  return task
}

/** At the review, with every conflict decided. */
async function openReviewed(): Promise<BatchTask> {
  const task = await open()
  await task.goOn()
  task.planning.choose(2, 'replace')
  return task
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-01-01T10:00:30') })
  sessionStorage.clear()
  signInAs(7)
  saveBatchDraft(7, 'd', DRAFT)
  vi.mocked(listStores).mockImplementation(() => new Promise(() => {}))
  vi.mocked(getAd).mockImplementation((id) => answer(work(id)))
  vi.mocked(listAdVersions).mockImplementation(() => answer({ list: [] }))
  vi.mocked(getScheduleOverview).mockImplementation(() =>
    answer({
      devices: [1, 2, 3].map((id) => display(id)),
      truncated: false,
      limit: 200,
      utcOffsetMinutes: 480,
    }),
  )
  planned(inTheWay('a', 'queue', 'replace'))
  vi.mocked(createTaskBatch).mockImplementation((body) => answer(published(body)))
  vi.mocked(getTaskBatch).mockImplementation(notFound)
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
  vi.resetAllMocks()
})

describe('a choice about the tasks in the way', () => {
  type Act = (task: BatchTask) => Promise<unknown>
  const next: Act = (task) => task.goOn()
  const reload: Act = (task) => task.planning.planAgain()
  it.each([
    ['holds for the same tasks after "Next"', next, inTheWay('b', 'replace'), 'replace'],
    ['ends with its way of treating them', next, inTheWay('b', 'queue'), undefined],
    ['ends with the plan after a reload', reload, inTheWay('b', 'replace'), undefined],
    ['outlives a reload that finds the same plan', reload, inTheWay('a', 'replace'), 'replace'],
  ])('%s', async (_, act, second, mode) => {
    const task = await openReviewed()
    planned(second)
    await act(task)
    expect(task.planning.choiceOf(2)?.mode).toBe(mode)
    expect(task.firstProblem.value?.id).toBe(mode ? undefined : 2)
  })
})

describe('a submission without an answer', () => {
  it('is sent again as it was, and settled by nothing that may still change', async () => {
    const first = await openReviewed()
    vi.mocked(createTaskBatch).mockImplementationOnce((body) => {
      expect([kept()?.pending?.body, first.submission.isPending.value]).toEqual([body, false])
      return loseAnswer()
    })
    await first.submission.confirm()
    // Its start has passed by now, which is no way round what was sent.
    vi.mocked(planTaskBatch).mockImplementationOnce(() => refuse(400, { errorCode: 'start_invalid' }))
    const { submission, batch } = await open()
    expect([submission.isPending.value, batch.stage]).toEqual([true, 'review'])
    await submission.seek()
    expect([submission.isSought.value, kept()?.pending?.body]).toEqual([true, sent()[0]])

    // The merchant has landed elsewhere; the displays have not moved.
    vi.stubEnv('TZ', 'Asia/Tokyo')
    await submission.resubmit()
    const [once, again] = vi.mocked(createTaskBatch).mock.calls
    expect(again).toEqual(once)
    expect([kept()?.stage, kept()?.pending]).toEqual(['result', null])
  })

  it('is planned anew when its tasks would play too long by now', async () => {
    saveBatchDraft(7, 'd', { ...DRAFT, draft: { ...FORM, endMode: 'specified' } })
    vi.mocked(createTaskBatch).mockImplementationOnce(loseAnswer)
    const { submission, planning } = await openReviewed()
    await submission.confirm()
    vi.setSystemTime(Date.now() + 5 * MINUTE)
    await submission.resubmit()
    await submission.confirm()
    expect([planning.isTimeRefreshed.value, submission.isPending.value]).toEqual([true, false])
    await submission.confirm()
    const [first, second] = sent()
    expect([first?.durationMinutes, second?.durationMinutes]).toEqual([119, 114])
    expect(second?.batchId).not.toBe(first?.batchId)
  })

  it.each([
    ['as it was, stays the same request', 'Tea', true],
    ['with another name, is another one', 'Coffee', false],
  ])('is an ordinary batch once the service knows nothing of it, and %s', async (_, name, isSame) => {
    vi.mocked(createTaskBatch).mockImplementationOnce(loseAnswer)
    await (await openReviewed()).submission.confirm()
    const task = await open()
    task.returnToForm()
    task.kept.discard()
    expect(kept()).toMatchObject({ stage: 'review', isDone: false, pending: { body: sent()[0] } })

    vi.setSystemTime(Date.now() + 5 * MINUTE)
    await task.submission.seek()
    expect([task.batch.stage, task.problem.text.value]).toEqual(['review', expect.stringContaining('found')])
    expect(openRows(task)).toEqual([2])
    task.kept.discard()
    expect(kept()).toMatchObject({ isDone: true, pending: null })

    task.returnToForm()
    task.content.form.name = name
    await task.goOn()
    await task.submission.confirm()
    const [first, second] = sent()
    expect([second?.name, second?.batchId === first?.batchId]).toEqual([name, isSame])
  })
})

it('offers nothing for publishing again that may be published, as long as nobody answers', async () => {
  const planned = { startNow: true, openEnded: true }
  saveBatchDraft(7, 'd', { ...DRAFT, planned, batchId: 'first' })
  vi.mocked(getTaskBatch).mockImplementationOnce(loseAnswer).mockImplementationOnce(loseAnswer)
  const task = await open()
  await task.load()
  expect(task.batch.stage).toBe('result')
  await task.load()
  expect(task.batch.stage).toBe('form')
})

describe('whoever comes as if to begin anew', () => {
  const comeAnew = () => {
    history.replaceState({ isUnfinished: true }, '')
    return open()
  }
  afterEach(() => history.replaceState(null, ''))

  it('begins at the settings, and sees what their choices end', async () => {
    await openReviewed()
    const task = await comeAnew()
    expect([task.batch.stage, task.content.works.value.length]).toEqual(['form', 2])
    await task.goOn()
    expect([task.planning.choiceOf(2)?.mode, openRows(task)]).toEqual(['replace', [2]])
    const again = await open()
    expect([again.batch.stage, openRows(again)]).toEqual(['review', [2]])
  })

  it('does so only once it is clear that nothing was published', async () => {
    vi.mocked(createTaskBatch).mockImplementationOnce(loseAnswer)
    await (await openReviewed()).submission.confirm()
    const task = await comeAnew()
    await task.submission.seek()
    expect([task.batch.stage, task.submission.isPending.value]).toEqual(['review', true])
    vi.setSystemTime(Date.now() + 5 * MINUTE)
    await task.submission.seek()
    expect([task.batch.stage, task.submission.isPending.value]).toEqual(['form', false])
  })
})

it('leaves out the displays that the service refused, and asks again about those that changed', async () => {
  const task = await openReviewed()
  const targets = [
    { deviceId: 1, status: 'store_changed' },
    { deviceId: 2, status: 'plan_changed' },
    { deviceId: 3, status: 'ok' },
  ]
  vi.mocked(createTaskBatch).mockImplementationOnce(() =>
    refuse(409, { errorCode: 'batch_rejected', targets }),
  )
  await task.submission.confirm()
  expect(task.batch).toMatchObject({ stage: 'rejected', pending: null, rejected: targets.slice(1) })
  expect(task.displays.list.value.map(({ id }) => id)).toEqual([2, 3])
  expect([task.firstProblem.value?.id, task.planning.opened.value]).toEqual([2, { 2: true }])
})

it('publishes the version of a work that the merchant decides on', async () => {
  const task = await openReviewed()
  vi.mocked(listAdVersions).mockImplementation((id) => answer({ list: id === 5 ? [work(8), work(5)] : [] }))
  vi.mocked(askForVersion).mockResolvedValueOnce(undefined).mockResolvedValueOnce('newer')
  await task.submission.confirm()
  expect(sent()).toEqual([])
  await task.submission.confirm()
  expect(sent()[0]?.items.map(({ adId, imageSeconds }) => [adId, imageSeconds])).toEqual([
    [8, 20],
    [6, 30],
  ])
})

describe('what was published', () => {
  it.each([
    ['stays a result while it cannot be read', loseAnswer, 'result'],
    ['is gone only when the service knows nothing of it', notFound, 'review'],
  ])('%s', async (_, answered, stage) => {
    await (await openReviewed()).submission.confirm()
    vi.mocked(getTaskBatch).mockImplementation(answered)
    expect((await open()).batch.stage).toBe(stage)
  })

  it('is found where its answer came when the page was gone', async () => {
    saveBatchDraft(7, 'd', { ...DRAFT, stage: 'review', batchId: 'b' })
    vi.mocked(getTaskBatch).mockImplementation((batchId) =>
      answer({ batchId, state: 'submitted', targets: [] }),
    )
    expect((await open()).batch.stage).toBe('result')
  })

  it('is not kept again once the merchant is done with it', async () => {
    const task = await openReviewed()
    await task.submission.confirm()
    task.kept.forget()
    await flushPromises()
    expect(kept()).toBeNull()
  })
})

describe('works that are missing', () => {
  it('can be tried again, with their place and what was set for them', async () => {
    vi.mocked(getAd).mockImplementationOnce(loseAnswer)
    const task = await open()
    expect(task.content.works.value.map(({ id }) => id)).toEqual([6])
    expect(kept()?.draft).toMatchObject({ selectedIds: [5, 6], seconds: { 5: 20, 6: 30 } })
    await task.goOn()
    expect([task.batch.stage, task.content.form.seconds]).toEqual(['review', { 5: 20, 6: 30 }])
    expect(task.content.works.value.map(({ id }) => id)).toEqual([5, 6])
  })

  it('lead back to the settings before anything else is sent', async () => {
    vi.mocked(createTaskBatch).mockImplementationOnce(loseAnswer)
    await (await openReviewed()).submission.confirm()
    vi.mocked(getAd).mockImplementation((id) => (id === 5 ? refuse(404) : answer(work(id))))
    await open()
    const task = await open()
    vi.mocked(createTaskBatch).mockImplementationOnce(() => refuse(409))
    vi.setSystemTime(Date.now() + 5 * MINUTE)
    await task.submission.resubmit()
    expect([task.batch.stage, task.batch.pending]).toEqual(['review', null])
    task.planning.choose(2, 'replace')
    await task.submission.confirm()
    expect([task.batch.stage, task.problem.field.value, sent().length]).toEqual(['form', 'media', 2])
  })

  it('leave the list when the service refuses them', async () => {
    const task = await openReviewed()
    vi.mocked(createTaskBatch).mockImplementationOnce(() => refuse(400))
    vi.mocked(getAd).mockImplementationOnce(() => refuse(404))
    await task.submission.confirm()
    expect([task.batch.stage, task.problem.text.value]).toEqual(['form', 'No.'])
    expect(task.content.works.value.map(({ id }) => id)).toEqual([6])
  })
})

it('begins anew with the same displays where the merchant wants nothing of what they left', async () => {
  const task = await openReviewed()
  task.restart()
  await flushPromises()
  expect(kept()).toMatchObject({ stage: 'form', choices: {}, planned: null, targets: DRAFT.targets })
  expect(kept()?.draft).toMatchObject({ selectedIds: [], name: 'New ad task' })
})

it('reads the displays again after a failure, and leaves out those that have moved', async () => {
  vi.mocked(getScheduleOverview).mockImplementationOnce(loseAnswer)
  const task = await open()
  expect(task.displays.state.value).toBe('failed')
  vi.mocked(getScheduleOverview).mockImplementationOnce(() =>
    answer({
      devices: [display(1), display(2, { storeId: 9 })],
      truncated: false,
      limit: 200,
      utcOffsetMinutes: 480,
    }),
  )
  await task.load()
  expect(task.displays.list.value.map(({ id }) => id)).toEqual([1])
  expect(kept()?.targets).toHaveLength(1)
})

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
import { getDevice } from '@/devices/api'
import { listDeviceSchedules } from '@/playback/api'
import type { Schedule } from '@/playback/schedule/schedule'
import { getDeviceTask } from '@/playback/schedule/taskDetail'
import { assetPlace } from '@/playback/works/positions'
import { getTaskChange } from '../changes/taskChange'
import type { InsertPlan, TaskPlan } from '../impact/plans'
import { createDeviceTask, getInsertPlan, insertIntoSchedule, planDeviceTask } from '../publishing'
import { useUnsettled } from '../submission/useUnsettled'
import { useNewTask, type NewTask } from './useNewTask'

enableAutoUnmount(afterEach)
vi.mock('vant', async (original) => ({ ...(await original<object>()), showToast: vi.fn() }))
vi.mock('@/ads/newer/versionChoice')
vi.mock('@/core/api/ads')
vi.mock('../changes/taskChange')
vi.mock('../publishing')
vi.mock('@/core/api/stores')
vi.mock('@/devices/api')
vi.mock('@/playback/api')
vi.mock('@/playback/schedule/taskDetail')
vi.mock('../impact/trackChangeEvent')

const answer = <T>(data: T) => Promise.resolve({ code: 0, message: '', data })
const changed = () => answer({ kind: 'changed', operationId: 'op' } as const)
const refuse = (code: number, errorCode?: string) =>
  Promise.reject(new ApiError('No.', { code, data: { errorCode } }))
const loseAnswer = () => Promise.reject(new ApiError('offline', { isTransportError: true }))

const lunch: TaskPlan['conflicts'][number] = {
  scheduleId: 4,
  adName: 'Lunch',
  startTime: '2027-01-01T04:00:00Z',
}
const plan = (changes: Partial<TaskPlan> = {}): TaskPlan => ({
  token: 'a',
  deviceId: 3,
  conflicts: [],
  startAt: '2027-01-01T04:00:00Z',
  ...changes,
})
const inTheWay = (...enabled: string[]) =>
  plan({ conflicts: [lunch], modes: enabled.map((value) => ({ value, enabled: true })) })

/** What the last task was asked for with. */
const sent = (call = -1) => vi.mocked(createDeviceTask).mock.calls.at(call)?.[1]

async function openPage(address = '/devices/3/new-task?adIds=1,2') {
  let page: { task: NewTask; unsettled: ReturnType<typeof useUnsettled> } | undefined
  const settled = vi.fn()
  const Page = {
    setup() {
      const task = useNewTask()
      page = {
        task,
        unsettled: useUnsettled({ submission: task.submission, content: task.content, settled }),
      }
      return () => h('p')
    },
  }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/devices/:id/new-task', component: Page },
      { path: '/:all(.*)*', component: { render: () => h('p') } },
    ],
  })
  await router.push(address)
  const app = mount(RouterView, { global: { plugins: [messageCatalog, router] } })
  if (!page) throw new Error('no page')
  await page.task.load()
  await flushPromises()
  return { ...page, settled, close: () => app.unmount(), address: () => router.currentRoute.value.fullPath }
}

beforeEach(() => {
  // Nothing waits for the names of a task's ads.
  vi.mocked(getDeviceTask).mockImplementation(() => new Promise(() => {}))
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-01-01T10:00:30') })
  sessionStorage.clear()
  signInAs(7)
  vi.mocked(getAd).mockImplementation((id) => answer({ id, name: `Ad ${id}`, coverUrl: `${id}.png` }))
  vi.mocked(listAdVersions).mockImplementation(() => answer({ list: [] }))
  // The page does not wait for the names of the stores.
  vi.mocked(listStores).mockImplementation(() => new Promise(() => {}))
  vi.mocked(getDevice).mockImplementation((id) =>
    answer({ id, name: 'Window', uniqueCode: 'SV-1', storeId: 1, status: 'online' }),
  )
  vi.mocked(listDeviceSchedules).mockImplementation(() => answer([]))
  vi.mocked(planDeviceTask).mockImplementation(() => answer(plan()))
})
afterEach(() => {
  vi.useRealTimers()
  vi.resetAllMocks()
})

describe('a new task', () => {
  it('goes on with every work that the merchant came with, however impatient they are', async () => {
    vi.mocked(getAd).mockImplementationOnce(loseAnswer)
    const { task } = await openPage()
    vi.mocked(getAd).mockImplementationOnce(loseAnswer)
    await task.goOn()
    expect([task.publication.step.value, task.problem.field.value]).toEqual([1, 'media'])
    await task.goOn()
    expect([task.publication.step.value, task.content.works.value.length]).toEqual([2, 2])
  })

  it('treats the tasks in its way only as the merchant chose, and as is still possible', async () => {
    const { task } = await openPage()
    const { preview, confirm, publish, chooseMode, mode, step } = task.publication
    vi.mocked(planDeviceTask).mockImplementation(() => answer(inTheWay('temporary', 'replace')))
    await preview()
    expect([mode.value, step.value, task.problem.field.value]).toEqual(['', 1, 'mode'])

    chooseMode('replace')
    await preview()
    expect(step.value).toBe(2)
    vi.mocked(planDeviceTask).mockImplementation(() => answer(inTheWay('temporary')))
    await confirm()
    expect([mode.value, step.value, task.submission.impact.isShown.value]).toEqual(['', 1, false])

    chooseMode('temporary')
    await preview()
    await confirm()
    vi.mocked(createDeviceTask).mockImplementation(changed)
    await publish()
    expect(sent()).toMatchObject({ resolution: 'temporary', planToken: 'a', expectStoreId: 1 })
  })

  it('forgets what could be done about the tasks in its way as soon as its times change', async () => {
    const { task } = await openPage()
    const { preview, chooseMode, options, mode, step } = task.publication
    vi.mocked(planDeviceTask).mockImplementation(() => answer(inTheWay('replace')))
    await preview()
    chooseMode('replace')
    task.content.form.endMode = 'specified'
    expect([options.value, mode.value]).toEqual([null, ''])
    await preview()
    expect([step.value, task.problem.field.value]).toEqual([1, 'mode'])
  })

  it('that starts now ends when it was said to, however long the merchant reads', async () => {
    const { task } = await openPage()
    const { confirm, publish } = task.publication
    Object.assign(task.content.form, { endMode: 'specified', endAt: '2027-01-01T11:00' })
    await confirm()
    vi.setSystemTime(new Date('2027-01-01T10:01:10'))
    await publish()
    expect([createDeviceTask, task.submission.impact.isShown.value]).toEqual([expect.anything(), true])
    expect(createDeviceTask).not.toHaveBeenCalled()
    vi.mocked(createDeviceTask).mockImplementation(changed)
    await publish()
    expect(sent()).toMatchObject({ startNow: true, durationMinutes: 58 })
  })

  it('is asked for again as a submission of its own when the display has changed', async () => {
    const { task, address } = await openPage()
    const { confirm, publish } = task.publication
    await confirm()
    vi.mocked(createDeviceTask).mockImplementationOnce(() => refuse(409))
    await publish()
    expect(task.submission.impact.question.value?.notice).toBeTruthy()
    vi.mocked(createDeviceTask).mockImplementationOnce(() => answer({ kind: 'made', scheduleId: 12 }))
    await publish()
    expect(sent()).not.toMatchObject({ requestId: (sent(0) as { requestId: string }).requestId })
    expect(address()).toBe('/devices/3/tasks/12')
  })
})

describe('a lost answer', () => {
  async function loseOne(times: object = {}) {
    const { task, address, close } = await openPage()
    Object.assign(task.content.form, times)
    await task.publication.confirm()
    vi.mocked(createDeviceTask).mockImplementationOnce(loseAnswer)
    await task.publication.publish()
    expect(address()).toMatch(/^\/devices\/3\/changes\/.+\?unknown=1$/)
    close()
    return openPage()
  }

  it('stops every other submission until the same one went through', async () => {
    const { task, unsettled } = await loseOne()
    await task.publication.confirm()
    await task.publication.publish()
    expect(createDeviceTask).toHaveBeenCalledOnce()

    vi.mocked(createDeviceTask).mockImplementation(changed)
    await unsettled.resend()
    expect(sent(1)).toEqual(sent(0))
    expect(task.submission.isUnsettled.value).toBe(false)
    expect(Object.keys(sessionStorage).filter((key) => /unknown|pending/.test(key))).toEqual([])
  })

  it('is none for another merchant who signed in meanwhile', async () => {
    const { task, address } = await openPage()
    await task.publication.confirm()
    vi.mocked(createDeviceTask).mockImplementationOnce(() => {
      signInAs(8)
      return changed()
    })
    const before = address()
    await task.publication.publish()
    expect(address()).toBe(before)
  })

  it('leads back to the settings once the task would end too late, unless a review may hold it', async () => {
    const late = { endMode: 'specified', endAt: '2027-01-01T11:00' }
    const lost = await loseOne(late)
    vi.mocked(getTaskChange).mockImplementation(() => refuse(404, 'change_not_found'))
    vi.setSystemTime(new Date('2027-01-01T10:30:00'))
    await lost.unsettled.resend()
    expect([lost.settled.mock.calls.length, lost.task.submission.isUnsettled.value]).toEqual([1, false])

    vi.mocked(planDeviceTask).mockImplementation(() => answer(plan({ review: { required: true } })))
    const held = await loseOne(late)
    vi.setSystemTime(new Date('2027-01-01T10:45:00'))
    vi.mocked(createDeviceTask).mockImplementation(() =>
      answer({ kind: 'review', reviewId: 5, state: 'manual' }),
    )
    await held.unsettled.resend()
    expect(sent(-1)).toEqual(sent(-2))
    expect(held.address()).toBe('/publish-reviews/5?deviceId=3')
  })
})

describe('works for a task that exists', () => {
  const task = (id: number, startTime: string, status = 'pending'): Schedule => ({
    id,
    startTime,
    status,
    endTime: '2027-01-02T00:00:00Z',
  })
  const insertPlan = (token: string): InsertPlan => ({
    scheduleId: 5,
    name: 'Lunch',
    token,
    startTime: '',
    unaffectedCount: 0,
    // A film that plays twice.
    assets: [31, 32].map((id) => ({ id, type: 'video' })),
  })

  it('join the first one that takes works, in the gap and the state that the merchant saw', async () => {
    vi.mocked(listDeviceSchedules).mockImplementation(() =>
      answer([
        task(6, '2027-01-01T12:00:00Z'),
        task(4, '2026-12-01T00:00:00Z', 'ended'),
        task(5, '2027-01-01T11:00:00Z'),
      ]),
    )
    vi.mocked(getInsertPlan).mockImplementation(() => answer(insertPlan('a')) as never)
    const page = await openPage('/devices/3/new-task?adIds=1&intent=auto')
    const { target, insertion, submission } = page.task
    const { impact } = submission
    const { seen } = target
    expect([target.targetId.value, seen.position.value]).toEqual([5, 2])

    vi.mocked(getInsertPlan).mockImplementation(() => answer(insertPlan('b')) as never)
    await insertion.check()
    await insertion.check()
    expect([seen.isChanged.value, impact.isShown.value]).toEqual([true, false])

    await target.reload()
    seen.position.value = assetPlace(1)
    await insertion.check()
    vi.mocked(insertIntoSchedule).mockImplementationOnce(() => refuse(409))
    await insertion.insert()
    expect(vi.mocked(insertIntoSchedule).mock.calls[0]).toMatchObject([
      5,
      { position: 1, planToken: 'b', expectAssetIds: [31, 32], expectDeviceId: 3, expectStoreId: 1 },
    ])
    expect([seen.isChanged.value, impact.isShown.value]).toEqual([true, false])

    // It has ended meanwhile.
    vi.mocked(getInsertPlan).mockImplementation(() => refuse(404))
    vi.mocked(listDeviceSchedules).mockImplementation(() => answer([task(6, '2027-01-01T12:00:00Z')]))
    await target.reload()
    await flushPromises()
    expect([target.targetId.value, target.tasks.list.value?.length]).toEqual([0, 1])
    expect(page.task.problem.text.value).toContain('has ended')
  })
})

describe.each(['new', 'existing'])('works on their way into a task: %s', (intent) => {
  const isNew = intent === 'new'
  const idsOf = ({ content }: NewTask) => content.works.value.map(({ id }) => id)

  async function openTask(): Promise<NewTask> {
    vi.mocked(listDeviceSchedules).mockImplementation(() =>
      answer([
        { id: 5, startTime: '2027-01-01T11:00:00Z', status: 'pending', endTime: '2027-01-02T00:00:00Z' },
      ]),
    )
    const lunchTask = { scheduleId: 5, name: 'Lunch', token: 'a', startTime: '' }
    vi.mocked(getInsertPlan).mockImplementation(() =>
      answer({ ...lunchTask, unaffectedCount: 0, assets: [] }),
    )
    return (await openPage(`/devices/3/new-task?adIds=1,2&intent=${intent}&scheduleId=5`)).task
  }
  const confirm = ({ publication, insertion }: NewTask) => (isNew ? publication.confirm() : insertion.check())

  it('one that somebody deleted meanwhile is named, and left out', async () => {
    const task = await openTask()
    await confirm(task)
    vi.mocked(isNew ? createDeviceTask : insertIntoSchedule).mockImplementation(() => refuse(404))
    vi.mocked(getAd).mockImplementation((id) =>
      id === 1 ? refuse(404) : answer({ id, name: 'Tea', coverUrl: 'a.png' }),
    )
    await (isNew ? task.publication.publish() : task.insertion.insert())
    expect(idsOf(task)).toEqual([2])
    expect([task.submission.impact.isShown.value, task.problem.field.value]).toEqual([false, 'media'])
    expect(task.problem.text.value).toContain('has been deleted')
  })

  it('one that somebody corrected meanwhile plays as the merchant decides', async () => {
    const task = await openTask()
    const { isShown } = task.submission.impact
    const newer = { id: 8, name: 'Tea', coverUrl: '8.png' }
    vi.mocked(listAdVersions).mockImplementation((id) => answer({ list: id === 1 ? [newer] : [] }))
    vi.mocked(askForVersion).mockResolvedValueOnce(undefined).mockResolvedValueOnce('newer')
    await confirm(task)
    expect([isShown.value, idsOf(task)]).toEqual([false, [1, 2]])
    await confirm(task)
    expect([isShown.value, idsOf(task)]).toEqual([true, [8, 2]])
  })
})

it('finds everything again after a reload', async () => {
  const { task, address, close } = await openPage('/devices/3/new-task?adIds=1,2&name=Lunch')
  Object.assign(task.content.form, { startMode: 'scheduled', startAt: '2027-01-01T12:00' })
  task.content.form.seconds[2] = 25
  await vi.waitFor(() => expect(address()).toMatch(/new-task\?flow=[\w-]+$/))
  const kept = address()
  close()

  vi.mocked(getAd).mockImplementationOnce(loseAnswer)
  const cut = await openPage(kept)
  expect(cut.task.content.works.value.map(({ id }) => id)).toEqual([2])
  await cut.task.beginning.retry()
  cut.close()
  const { form, works } = (await openPage(kept)).task.content
  expect(works.value.map(({ id }) => id)).toEqual([1, 2])
  expect(form).toMatchObject({ name: 'Lunch', startAt: '2027-01-01T12:00', seconds: { 1: 10, 2: 25 } })
})

describe('a task that was left unfinished', () => {
  const idsOf = ({ task }: { task: NewTask }) => task.content.works.value.map(({ id }) => id)
  const publish = async ({ publication }: NewTask, answered: () => Promise<never>) => {
    vi.mocked(createDeviceTask).mockImplementationOnce(answered)
    await publication.confirm()
    await publication.publish()
  }
  it.each<[string, (task: NewTask) => unknown, number[]]>([
    ['when the phone closed the app', () => {}, [1, 2]],
    ['after a refusal', (task) => publish(task, () => refuse(400)), [1, 2]],
    ['not once it was discarded', (task) => task.discard(), []],
    ['nor begun anew', (task) => task.beginning.restart(), []],
    ['nor published', (task) => publish(task, changed as never), []],
    ['nor sent, which is settled elsewhere', (task) => publish(task, loseAnswer), []],
  ])('is there when its display is opened again: %s', async (_, end, ids) => {
    const page = await openPage()
    await end(page.task)
    await flushPromises()
    page.close()
    const { task, close } = await openPage('/devices/3/new-task')
    expect([idsOf({ task }), task.beginning.unfinishedSince.value > 0]).toEqual([ids, ids.length > 0])
    close()
  })

  it('is there to be put right when the service refuses what was sent earlier', async () => {
    const { task, close } = await openPage()
    task.content.form.name = 'Lunch'
    await publish(task, loseAnswer)
    close()
    const page = await openPage('/devices/3/new-task')
    page.task.startOver('Too long.')
    await flushPromises()
    expect([idsOf(page), page.task.content.form.name]).toEqual([[1, 2], 'Lunch'])
    expect(page.task.problem.text.value).toBe('Too long.')
  })

  it('keeps out of the way of other works, and of other displays', async () => {
    const { close } = await openPage()
    close()
    expect(idsOf(await openPage('/devices/3/new-task?adId=9'))).toEqual([9])
    expect(idsOf(await openPage('/devices/4/new-task'))).toEqual([])
  })
})

it.each([
  [400, false],
  [499, false],
  [500, true],
  [2002, true],
])('after code %d the outcome is open: %s', async (code, isOpen) => {
  const { task } = await openPage()
  await task.publication.confirm()
  vi.mocked(createDeviceTask).mockImplementationOnce(() => refuse(code))
  await task.publication.publish()
  expect(task.submission.isUnsettled.value).toBe(isOpen)
})

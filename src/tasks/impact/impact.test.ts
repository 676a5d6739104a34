import { describe, expect, it } from 'vitest'
import type { Device } from '@/core/api/devices'
import { assetPlace } from '@/playback/works/positions'
import { isModeAllowed, modeOptions } from './conflictModes'
import { impactDevice } from './impactTexts'
import type { ImpactView } from './impactView'
import { buildInsertImpact } from './insertImpact'
import { diffInsertPlans, diffPlans } from './planChanges'
import type { InsertPlan, OfferedMode, PlanConflict, RestoredTask, RestorePlan, TaskPlan } from './plans'
import { buildPublishImpact } from './publishImpact'
import { replaceRun } from './replaceRun'
import { buildRestoreImpact } from './restoreImpact'

// Texts show the phone's own time, so the times here have no zone.
const at = (time: string) => `2026-12-23T${time}:00`
const OPEN = '2099-12-31T00:00:00Z'

const conflict = (changes: Partial<PlanConflict> = {}): PlanConflict => ({
  scheduleId: 7,
  adName: 'Lunch',
  startTime: at('11:00'),
  endTime: at('17:00'),
  running: true,
  ...changes,
})
const plan = (changes: Partial<TaskPlan> = {}): TaskPlan => ({
  token: '8f3a61c2d4',
  deviceId: 21,
  conflicts: [conflict()],
  startAt: at('15:00'),
  endAt: at('18:00'),
  queueStartAt: at('17:00'),
  queueEndAt: at('20:00'),
  unaffectedCount: 1,
  ...changes,
})
const publish = (
  mode: 'temporary' | 'queue' | 'replace' | '',
  plans: TaskPlan[] = [plan()],
  startNow = false,
) => buildPublishImpact({ name: 'Tea', plans, mode, startNow, devices: [] })
const rowsOf = ({ rows }: ImpactView) => Object.fromEntries(rows)

describe('a new task over one that already uses its time', () => {
  it.each<[string, 'temporary' | 'queue' | 'replace', Partial<PlanConflict>, string[]]>([
    [
      'cuts a running one',
      'replace',
      {},
      ['Interrupts a running task', 'Ends at 12/23, 15:00', '12/23, 15:00–12/23, 17:00 ends'],
    ],
    [
      'cuts one that would never end',
      'replace',
      { endTime: OPEN },
      ['Interrupts a running task', 'Ends at 12/23, 15:00', 'from 12/23, 15:00 ends'],
    ],
    [
      'cancels one that begins with it',
      'replace',
      { startTime: at('15:00'), running: false },
      ['Cancels an upcoming task', "Won't run", '12/23, 15:00–12/23, 17:00 ends'],
    ],
    [
      'cancels one that begins later',
      'replace',
      { startTime: at('16:00'), running: false },
      ['Cancels an upcoming task', "Won't run", '12/23, 16:00–12/23, 17:00 ends'],
    ],
    [
      'covers the end of one',
      'temporary',
      {},
      ['Time covered only', 'Schedule kept', '12/23, 15:00–12/23, 17:00 is covered'],
    ],
    [
      'covers the middle of one',
      'temporary',
      { endTime: OPEN },
      ['Time covered only', 'Schedule kept', '12/23, 15:00–12/23, 18:00 is covered'],
    ],
    ['waits for one', 'queue', {}, []],
  ])('%s', (_, mode, changes, words) => {
    const { changes: shown, unaffected, danger } = publish(mode, [plan({ conflicts: [conflict(changes)] })])
    const [change] = shown
    expect(change ? [change.effect, change.after, change.detail] : []).toEqual(
      words.map((word) => expect.stringContaining(word)),
    )
    expect([unaffected, danger]).toEqual([mode === 'queue' ? 2 : 1, mode === 'replace'])
  })

  it('leaves all tasks alone while no way is chosen, and when none is in the way', () => {
    const publishing = { mode: 'normal', changes: [], confirmLabel: 'Confirm publishing', danger: false }
    expect(publish('')).toMatchObject({ ...publishing, unaffected: 2 })
    expect(publish('replace', [plan({ conflicts: [] })])).toMatchObject({ ...publishing, unaffected: 1 })
  })

  it('says when it really plays', () => {
    expect(rowsOf(publish('replace', [plan()], true))).toMatchObject({
      'Takes effect': 'Now (once the device is ready)',
      'Expected end': '12/23, 18:00',
    })
    expect(rowsOf(publish('queue', [plan()], true))).toMatchObject({
      'Takes effect': '12/23, 17:00 (once the device is ready)',
      'Expected end': '12/23, 20:00',
      'Originally set': '12/23, 15:00–12/23, 18:00',
    })
  })

  it('says what plays afterwards', () => {
    expect(publish('temporary').ending).toContain('no original task')
    expect(publish('temporary', [plan({ resume: { adName: 'Lunch' } })]).ending).toContain('“Lunch”')
    expect(publish('replace', [plan({ endAt: OPEN })]).ending).toContain("won't switch back")
  })

  it('tells the displays apart when their times differ', () => {
    const view = buildPublishImpact({
      name: 'Tea',
      plans: [plan(), plan({ deviceId: 22, queueStartAt: at('19:00'), previewVersion: 'v2' })],
      mode: 'queue',
      startNow: false,
      devices: [{ id: 22, name: 'Entrance', online: true, meta: '' }],
    })
    expect(rowsOf(view)).toMatchObject({
      'Takes effect': 'Differs by device, see below',
      Entrance: '12/23, 19:00–12/23, 20:00',
    })
    expect(view.version).toBe('8f3a61c2 · v2')
  })
})

const insertPlan: InsertPlan = {
  scheduleId: 7,
  name: 'Lunch',
  token: '8f3a61c2d4',
  assets: (['video', 'image', 'image'] as const).map((type, index) => ({ id: index + 1, type })),
  startTime: at('11:00'),
  endTime: OPEN,
  unaffectedCount: 2,
}

it.each([
  ['first', 0, 0, 'First · before the existing ads', ['Tea', 'Video 1', 'Lunch', 'Image 2']],
  ['between two', 2, 0, 'After item 2', ['Video 1', 'Lunch', 'Tea', 'Image 2']],
  ['last', 3, 0, 'Last · after the existing ads', ['Video 1', 'Lunch', 'Image 2', 'Tea']],
  ['in place of another', 1, 1, 'Item 2', ['Video 1', 'Tea', 'Image 2']],
  ['in place of two', 1, 2, 'Item 2', ['Video 1', 'Tea']],
])('shows the order of a task with a work put %s', (_, position, leaving, where, order) => {
  const device = impactDevice({ id: 21, name: 'Window' } as Device)
  const names = new Map([[2, 'Lunch']])
  const place = { position: assetPlace(position), leaving }
  const insertion = { plan: insertPlan, names, works: ['Tea'], ...place, device }
  const view = buildInsertImpact(insertion)
  expect(rowsOf(view)['Insertion point']).toBe(where)
  expect(view.changes[0]?.order?.after.map(({ title }) => title)).toEqual(order)
})

describe('a film that plays several times in a row', () => {
  const assets = ['a.png', 'a.mp4', 'a.mp4', 'a.mp4', 'b.mp4', 'a.mp4', ''].map((url, index) => ({
    id: index + 1,
    url,
    type: url.endsWith('4') ? 'video' : 'image',
  }))

  it.each([
    ['a picture', 0, 1],
    ['its first time', 1, 3],
    ['its second time', 2, 2],
    ['its last time', 3, 1],
    ['another film', 4, 1],
    ['the same film further on', 5, 1],
    ['nothing', 7, 1],
  ])('leaves from the chosen place on: %s', (_, place, length) =>
    expect(replaceRun({ assets }, assetPlace(place))).toEqual({ position: place, length }),
  )
})

it.each([
  ['its first picture', 1, 1, 3],
  ['its last picture', 3, 1, 3],
  ['another ad', 4, 4, 1],
])('an ad of several pictures leaves as a whole: %s', (_, place, position, length) => {
  const assets = [1, 2, 3, 4, 5].map((id) => ({ id, type: 'image' }))
  const groupOf = (id: number) => (id > 1 && id < 5 ? 'set' : undefined)
  expect(replaceRun({ assets }, assetPlace(place), groupOf)).toEqual({ position, length })
})

it.each<[string, Partial<RestoredTask>, string[]]>([
  [
    'comes back for the time that is left',
    { effect: 'restore', currentStatus: 'cancelled', missedFrom: at('12:00'), missedTo: at('13:00') },
    ['Remaining schedule cancelled', '12/23, 13:00–12/23, 17:00', 'The missed 12/23, 12:00–12/23, 13:00'],
  ],
  [
    'ends now',
    { effect: 'end', restoreTo: '' },
    ['From 12/23, 11:00', 'Ends at 12/23, 14:00', 'Once the restore'],
  ],
  [
    'gives way to a newer one',
    { effect: 'skip', reason: 'conflict', conflictName: 'Tea' },
    ['From 12/23, 11:00', 'Unchanged', '“Tea”'],
  ],
  [
    'is left as it is',
    { effect: 'skip', reason: 'news' },
    ['From 12/23, 11:00', 'Unchanged', 'changed or ended'],
  ],
])('tells of a task in a restore that it %s', (_, changes, words) => {
  const item: RestoredTask = {
    scheduleId: 7,
    name: 'Lunch',
    deviceId: 21,
    deviceName: 'Window',
    effect: '',
    startTime: at('11:00'),
    restoreFrom: at('13:00'),
    restoreTo: at('17:00'),
    ...changes,
  }
  const restore = { name: 'Tea', previewVersion: 'v1', unaffected: 0, serverTime: at('14:00'), items: [item] }
  const view = buildRestoreImpact(restore as unknown as RestorePlan, [])
  const [change] = view.changes
  expect([change?.before, change?.after, change?.detail]).toEqual(
    words.map((word) => expect.stringContaining(word)),
  )
  expect(rowsOf(view)['Missed time']).toBe(item.missedFrom ? 'Not replayed' : 'None')
})

describe('ways to treat a conflict', () => {
  const offering = (...modes: (string | OfferedMode)[]) =>
    plan({ modes: modes.map((mode) => (typeof mode === 'string' ? { value: mode, enabled: true } : mode)) })
  const openQueue = { value: 'queue', reason: 'queue_open_ended' }

  it('offers what every display allows, in one order, with the first reason against it', () => {
    const options = modeOptions([
      offering('replace', 'temporary', openQueue),
      offering('sometimes', 'replace', { value: 'queue', enabled: false, reason: 'queue_too_late' }),
    ])
    expect(options).toEqual([
      { value: 'queue', enabled: false, reason: 'queue_open_ended' },
      { value: 'replace', enabled: true },
    ])
  })

  it('asks for one only where a task is in the way', () => {
    const { modes: choices } = offering('replace', openQueue)
    const older = plan({ modes: [], choices })
    expect(['replace', 'queue', 'temporary', ''].map((mode) => isModeAllowed([older], mode))).toEqual([
      true,
      false,
      false,
      false,
    ])
    expect(isModeAllowed([plan()], 'replace')).toBe(false)
    expect(isModeAllowed([plan({ conflicts: [] })], '')).toBe(true)
  })
})

it('tells what changed between two plans', () => {
  const old = plan({ conflicts: [conflict(), conflict({ scheduleId: 8, adName: 'Cake' })] })
  const tea = conflict({ scheduleId: 9, adName: 'Tea' })
  const moved = plan({ conflicts: [conflict({ endTime: OPEN }), tea], queueStartAt: at('19:00') })
  expect(diffPlans([old], [moved], 'queue')).toEqual([
    '“Lunch” now runs from 12/23, 11:00',
    'Newly affected: “Tea” (12/23, 11:00–12/23, 17:00)',
    '“Cake” is no longer affected',
    'The queued start is now 12/23, 19:00',
  ])
  expect(diffPlans([old], [{ ...old, token: 'new' }], 'replace')).toHaveLength(1)

  const shorter = { ...insertPlan, assets: insertPlan.assets.slice(1), endTime: at('17:00') }
  expect(diffInsertPlans(insertPlan, shorter)).toEqual([
    'The task content changed: 3 → 2 items',
    'The task now runs 12/23, 11:00–12/23, 17:00',
  ])
})

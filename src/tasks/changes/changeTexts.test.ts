import { expect, it } from 'vitest'
import { t } from '@/core/messages/catalog'
import { affectedText, taskApplyText, taskSpanText } from './changedTaskTexts'
import { changeKindText, changePhaseHero } from './changeHero'
import { restoredDevices } from './restoredDevices'
import type { ChangedTask, TaskChange } from './taskChange'

const task = (changes: Partial<ChangedTask> = {}): ChangedTask => ({
  deviceId: 21,
  deviceName: 'Window',
  storeName: 'Nathan Road',
  scheduleId: 5,
  role: 'created',
  startTime: '2026-12-23T07:00:00Z',
  endTime: '2026-12-23T08:00:00Z',
  ...changes,
})
const change = (changes: Partial<TaskChange>): TaskChange => ({
  operationId: 'op',
  kind: 'task',
  phase: 'saved',
  createdAt: '',
  tasks: [task()],
  affected: [],
  ...changes,
})
const reported = { deviceStages: 'reported' }

it.each<[Partial<TaskChange>, string, string]>([
  [{ phase: 'pending_effect', effectiveAt: 'ten' }, 'Saved, not yet in effect', '1 hour before ten'],
  [{ phase: 'recovering', reason: 'device_failed' }, 'Device couldn’t apply it', '(Other reason)'],
  [{ phase: 'recovering' }, 'Saved, no playback receipt yet', 'No playback receipt'],
  [
    {
      phase: 'recovering',
      reason: 'device_offline',
      tasks: [21, 22, 23, 24].map((deviceId) =>
        task({
          deviceId,
          deviceName: deviceId === 23 ? 'Counter' : 'Window',
          ...(deviceId === 24 && { endReason: 'stopped' }),
          delivery: deviceId === 23 ? { state: 'recovering', reason: 'device_offline' } : { state: 'played' },
        }),
      ),
    },
    'Playing on 2 of 3 devices',
    'Counter: Saved, device offline. The device reads its playlist again',
  ],
  [{ phase: 'played', kind: 'restore' }, 'Device reported playing the restored content', 'receipt'],
  [{}, 'Saved, waiting for the device', 'The device doesn’t report'],
  [{ tasks: [task({ delivery: reported })] }, 'Saved, waiting for the device', 'Until the device reports'],
  [{ tasks: [task({ delivery: reported, endReason: 'stopped' })] }, 'Saved', 'The device doesn’t report'],
  [{ kind: 'restore' }, 'Restore saved, waiting for the device', 'missed time isn’t replayed'],
])('says what %j has come to', (changes, title, words) => {
  const hero = changePhaseHero(change(changes), String)
  expect(hero.title).toContain(title)
  expect(hero.desc).toContain(words)
})

it.each<[Partial<ChangedTask>, string]>([
  [{ applied: true, delivery: {} }, 'Applied'],
  [{ pendingApply: true }, 'Pending · the device hasn’t reported applying it'],
  [
    { pendingApply: true, delivery: { appliedVersion: 1, taskVersion: 2 } },
    'The device still uses task version 1. Version 2 isn’t in effect yet.',
  ],
  [
    { pendingApply: true, role: 'restored', delivery: { appliedVersion: 1, taskVersion: 2 } },
    'Pending · the device hasn’t reported applying it',
  ],
  [{}, ''],
])('tells of %j whether the display took it over', (changes, words) => {
  expect(taskApplyText(task(changes))).toBe(words)
})

it.each<[Partial<ChangedTask>, string, string]>([
  [{ role: 'ended' }, 'cancelled', 'Remaining playback ended by the restore'],
  [{}, 'cancelled', 'Back to its original schedule'],
  [{ after: { status: 'cancelled' } }, 'saved', 'Its pending schedule was cancelled'],
  [{ after: { endTime: '2026-12-23T07:30:00Z' } }, 'saved', 'Ends at 12/23, 07:30 (was no end time)'],
])('tells what happened to %j when the change is %s', (changes, phase, words) => {
  expect(affectedText(task({ role: 'replaced', ...changes }), phase)).toBe(words)
})

it('names restored time, and a kind that a newer service may send', () => {
  expect(taskSpanText(task({ role: 'restored' }))).toBe('Restored to 12/23, 07:00–12/23, 08:00')
  expect(taskSpanText(task({ role: 'restored', endTime: '' }))).toBe('From 12/23, 07:00')
  expect(changeKindText('swap')).toBe('New task')
})

it('shows each display of a restore once, with what the change knows about it', () => {
  const items = [21, 22, 21].map((deviceId) => ({ deviceId, deviceName: deviceId === 21 ? 'Window' : '' }))
  const known = change({ tasks: [task({ delivery: { deviceOnline: false } })] })
  expect(restoredDevices({ items: items as never }, known)).toEqual([
    { id: 21, name: 'Window', online: false, meta: 'Nathan Road', note: t('play.ciOffline') },
    { id: 22, name: '22', online: true, meta: '', note: undefined },
  ])
})

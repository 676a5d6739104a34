import type { Account } from '../account/records'
import type { State } from '../core/state'
import { DAY, HOUR, MINUTE } from '../core/time'
import type { Display, PlaybackTask } from '../displays/records'
import type { Store } from '../shop/records'
import { seedMallApps, seedMeiApps } from './displayApps'
import { HARBOUR_MALL, MEI } from './stores'

type Given<T> = Partial<T> & { id: number }

function display(given: Given<Display>): Display {
  return {
    accountId: null,
    storeId: null,
    uniqueCode: '',
    name: '',
    placement: '',
    orientation: 'landscape',
    screenResolution: '1920x1080',
    versionName: '3.8.2',
    firmwareVersion: 'RK3566-11.0.4',
    serialHash: given.id.toString(16).padStart(64, '5e'),
    offlineSince: null,
    pairing: 'ready',
    ...given,
  }
}

function task(start: number, given: Given<PlaybackTask> & { displayId: number; adId: number }): PlaybackTask {
  return {
    accountId: 1,
    acceptedAt: start - 2 * DAY,
    startTime: Math.floor(start / HOUR) * HOUR - DAY,
    endTime: null,
    priority: 0,
    isDaily: false,
    ...given,
  }
}

const GIFT_CARDS = 46

const portrait = { orientation: 'portrait', screenResolution: '1080x1920' } as const

/** Displays that nobody has bound yet, each with a fixed ID for one way that binding can go. */
const unbound = (start: number): Display[] => [
  display({ id: 31, uniqueCode: 'NEW-LANDSCAPE' }),
  display({ id: 32, uniqueCode: 'NEW-PORTRAIT', ...portrait }),
  display({ id: 33, uniqueCode: 'NEW-PLAIN', orientation: '', screenResolution: '' }),
  display({ id: 34, uniqueCode: 'NOT-REGISTERED', pairing: 'unregistered' }),
  display({ id: 35, uniqueCode: 'CODE-CHANGES', pairing: 'code changes' }),
  display({ id: 36, uniqueCode: 'TAKEN-MEANWHILE', pairing: 'taken meanwhile' }),
  display({ id: 37, uniqueCode: 'NEW-OFFLINE', pairing: 'once online', offlineSince: start }),
]

/** What played before the world begins, and how it ended. */
const endedTasks = (start: number): PlaybackTask[] => [
  task(start - 8 * DAY, { id: 51, displayId: 21, adId: 105, endTime: start - 2 * HOUR }),
  task(start - 6 * DAY, { id: 52, displayId: 21, adId: 136, endedAt: start - 3 * DAY, endReason: 'stopped' }),
  task(start - 9 * DAY, {
    id: 53,
    displayId: 22,
    adId: 121,
    endedAt: start - 4 * DAY,
    endReason: 'replaced',
  }),
  // Its display has been offline since before that, and has not heard of it.
  task(start - 2 * DAY, { id: 54, displayId: 23, adId: 133, endedAt: start - HOUR, endReason: 'stopped' }),
]

/** Mei's five displays and what plays on them around the moment when the world begins. */
export function seedDisplays(
  start: number,
  nathanRoad: Store,
  tseungKwanO: Store,
): Pick<State, 'displays' | 'playbackTasks' | 'playbackChanges'> {
  const mei = { accountId: nathanRoad.accountId, storeId: nathanRoad.id }
  const apps = seedMeiApps(start)
  const teaTime = Math.ceil((start + HOUR / 2) / HOUR) * HOUR
  return {
    displays: [
      display({ id: 21, ...mei, name: 'Window left', uniqueCode: 'SV-7K2M9A', placement: '門口左邊櫥窗' }),
      display({ id: 22, ...mei, name: 'Entrance', uniqueCode: 'SV-3F8Q1D', placement: '入口', ...portrait }),
      display({ id: 23, ...mei, name: 'Counter', uniqueCode: 'SV-9T4X6B', offlineSince: start - 2 * HOUR }),
      display({
        id: 24,
        ...mei,
        storeId: tseungKwanO.id,
        name: 'Queue',
        uniqueCode: 'SV-5R1W8C',
        placement: '輪候區',
      }),
      display({
        id: 25,
        ...mei,
        storeId: tseungKwanO.id,
        name: 'Back wall',
        uniqueCode: 'SV-2H6N4E',
        orientation: '',
        screenResolution: '',
      }),
      ...unbound(start),
    ].map((one) => ({ ...one, ...apps[one.id] })),
    playbackTasks: [
      task(start, { id: 41, displayId: 21, adId: 101 }),
      task(start, {
        id: 42,
        displayId: 21,
        adId: 102,
        startTime: teaTime - DAY,
        endTime: teaTime - DAY + 2.5 * HOUR,
        priority: 1,
        isDaily: true,
      }),
      task(start, { id: 43, displayId: 22, adId: 103 }),
      // The version before the newest.
      task(start, { id: 44, displayId: 23, adId: 152 }),
      // The display had no room for it, and waits until somebody sends it again.
      task(start, {
        id: GIFT_CARDS,
        displayId: 22,
        adId: 145,
        acceptedAt: start - 20 * MINUTE,
        startTime: start - 20 * MINUTE,
        endTime: start + 3 * DAY,
        isTemporary: true,
        failure: 'storage_insufficient',
      }),
      ...endedTasks(start),
      task(start, {
        id: 47,
        displayId: 24,
        adId: 101,
        startTime: teaTime + DAY,
        endTime: teaTime + 3 * DAY,
      }),
      // On its way to the display while the world begins.
      task(start, { id: 45, displayId: 24, adId: 105, acceptedAt: start, startTime: start }),
    ],
    playbackChanges: [
      {
        operationId: 'gift-cards',
        requestId: 'gift-cards-1',
        accountId: MEI,
        kind: 'task',
        mode: 'temporary',
        name: 'Gift cards',
        createdAt: start - 20 * MINUTE,
        cancelledAt: null,
        taskIds: [GIFT_CARDS],
        affected: [],
        restoreOf: '',
        restoredBy: '',
      },
    ],
  }
}

/** A mall with fifty displays, for screens that must stay smooth. */
export function seedMall(
  start: number,
  owner: Account,
): Pick<State, 'stores' | 'displays' | 'playbackTasks'> {
  const numbers = Array.from({ length: 50 }, (_, index) => index + 1)
  const storeId = HARBOUR_MALL
  const apps = seedMallApps(start)
  return {
    stores: [
      {
        id: storeId,
        accountId: owner.id,
        name: 'Harbour Mall',
        // No longer offered, and kept by who had chosen it.
        industry: 'Shopping centre',
        address: '尖沙咀海港城',
        intro: '',
        logoUrl: '',
        images: [],
      },
    ],
    displays: numbers.map((number) =>
      display({
        id: 500 + number,
        accountId: owner.id,
        storeId,
        name: `Level ${Math.ceil(number / 10)}, screen ${number}`,
        uniqueCode: `HM-${1000 + number}`,
        ...(number % 3 === 0 ? portrait : {}),
        // Too old for a passcode and for updates.
        ...(number % 10 === 9 ? { versionName: '2.9.6' } : {}),
        offlineSince: number % 7 === 0 ? start - number * HOUR : null,
        ...apps[number],
      }),
    ),
    playbackTasks: numbers.flatMap((number) => {
      const given = { id: 600 + number, accountId: owner.id, displayId: 500 + number, adId: 111 }
      if (number % 5 !== 0) return task(start, given)
      // It went offline with a task that was stopped afterwards.
      const isStopped = number === 35
      return isStopped ? task(start, { ...given, endedAt: start - HOUR, endReason: 'stopped' }) : []
    }),
  }
}

/*
 * Checks the texts, chip and pictures of a display's card, first through the plain functions and
 * then through the mounted component. The fixtures all hang on one fixed noon, and reading() wraps
 * them into the input of readDisplay, whose state the text functions take. The mounted tests send
 * pointer, click and key events to the poster and watch its counter and the emitted events.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import type { Ad } from '@/core/api/adRecord'
import type { Device } from '@/core/api/devices'
import { messageCatalog } from '@/core/messages/catalog'
import type { Schedule } from '@/playback/schedule/schedule'
import { readDisplay, type DisplayReading } from '../displayState'
import { adHeading, adName, connectionText, heartbeatText, nextPlanText } from './cardTexts'
import DeviceCard from './DeviceCard.vue'
import { posterMedia } from './posterMedia'
import { statusChip } from './statusChip'

/**
 * Without a zone this is local time, so the clock times expected below hold wherever the tests
 * run.
 */
const noon = new Date('2026-03-10T12:00:00')
const hoursFromNoon = (hours: number) => new Date(noon.getTime() + hours * 3_600_000).toISOString()

const device: Device = {
  id: 1,
  name: 'Window',
  uniqueCode: 'SV-1',
  status: 'online',
  lastHeartbeat: hoursFromNoon(-2),
}
const lunch: Ad = { id: 7, name: 'Lunch', coverUrl: '/media/lunch.png' }

/**
 * Runs from 11:00 to 21:00 around noon and carries no delivery, so by itself it says nothing about
 * whether the ad plays.
 */
function task(changes: Partial<Schedule> = {}): Schedule {
  return {
    id: 1,
    status: 'active',
    ad: lunch,
    startTime: hoursFromNoon(-1),
    endTime: hoursFromNoon(9),
    ...changes,
  }
}
/**
 * Starts at 15:00, three hours after the fixed now, and so counts as next rather than current.
 */
const later = task({ id: 2, status: 'pending', ad: { id: 8, name: 'Tea' }, startTime: hoursFromNoon(3) })
const onScreen = task({ delivery: { playing: true } })
/**
 * All three delivery fields are needed for the chip to count a task as under way.
 */
const preparing = task({ delivery: { deviceStages: 'reported', state: 'dispatching', stage: 'preparing' } })
const broken = task({ delivery: { state: 'recovering', reason: 'device_failed' } })

/**
 * Null stands for tasks that have not arrived: the schedule is then left out altogether, which
 * differs from a loaded empty list.
 */
function reading(list: Schedule[] | null, changes: Partial<DisplayReading> = {}): DisplayReading {
  const schedule = list ? { list, loaded: true, failed: false } : undefined
  return { device, schedule, stale: false, now: noon.getTime(), ...changes }
}
/**
 * Replaces the whole schedule, so the list given to reading() beside it is ignored. The task that
 * is kept from before must not show through as the ad's name.
 */
const failedRead = { schedule: { list: [onScreen], loaded: true, failed: true } }
/**
 * Gives the changes for reading(), not a device, so it can be passed on directly or spread
 * together with others.
 */
const as = (status: string, rest: Partial<Device> = {}) => ({ device: { ...device, status, ...rest } })

// Each row holds the situation, the reading, then the expected chip label, heading and name. Null
// means no chip at all. Several rows pit two signs against each other, such as a playing task on a
// display whose stop is pending, and so pin which one wins.
it.each([
  [
    'the phone has no network',
    reading([onScreen], { networkOffline: true }),
    'Status unconfirmed',
    'Last record · Image',
    'Lunch',
  ],
  [
    'the last refresh failed',
    reading([onScreen], { stale: true }),
    'Status unavailable',
    'Last record · Image',
    'Lunch',
  ],
  ['it is offline', reading([task()], as('offline')), 'Offline', 'Last ad · Image', 'Lunch'],
  [
    'it went offline before the ad got there',
    reading([task({ delivery: { state: 'recovering', reason: 'device_offline' } })], as('offline')),
    'Offline',
    'Scheduled ad · Image',
    'Lunch',
  ],
  ['its status is new to the app', reading([task()], as('asleep')), null, 'Scheduled ad · Image', 'Lunch'],
  ['its tasks are on their way', reading(null), null, 'Ad content', 'Loading schedules…'],
  [
    'its tasks could not be read',
    reading([], failedRead),
    null,
    'Last record · Image',
    'Unable to load schedules',
  ],
  [
    'a stop is not confirmed',
    reading([onScreen], as('online', { delivery: { stopPending: true } })),
    'Stop not confirmed yet',
    'Now playing · Image',
    'Lunch',
  ],
  ['it plays', reading([later, onScreen]), 'Playing', 'Now playing · Image', 'Lunch'],
  ['it prepares', reading([preparing]), 'Preparing media', 'Scheduled ad · Image', 'Lunch'],
  [
    'any task failed on it',
    reading([task(), broken]),
    'Content update failed',
    'Scheduled ad · Image',
    'Lunch',
  ],
  [
    'it has not said what it plays',
    reading([task()]),
    'Playback unconfirmed',
    'Scheduled ad · Image',
    'Lunch',
  ],
  ['something comes later', reading([later]), 'Online, ready for ads', 'Next schedule · Image', 'Tea'],
  ['nothing comes', reading([]), 'Online, ready for ads', 'Ad content', 'No ad scheduled'],
])('says how a display does when %s', (_, given, chip, heading, name) => {
  const state = readDisplay(given)
  expect(statusChip(state)?.label ?? null).toBe(chip)
  expect(adHeading(state, 'Image')).toBe(heading)
  expect(adName(state)).toBe(name)
})

it('tells the connection and the last sign of life', () => {
  const texts = (given: DisplayReading) => [
    connectionText(readDisplay(given)),
    heartbeatText(readDisplay(given)),
  ]
  // The last heartbeat lies at 10:00, two hours before now.
  expect(texts(reading([]))).toEqual(['Connection: online', 'Last online 2 hr ago'])
  // Stale data outweighs the recorded offline status in the connection text, while an empty
  // heartbeat falls back to a fixed wording.
  expect(texts(reading([], { ...as('offline', { lastHeartbeat: '' }), stale: true }))).toEqual([
    'Connection: status unknown',
    'Last online Not available',
  ])
})

it('names the next plan beside what is scheduled now, with the day when that is another', () => {
  const plan = (...tasks: Schedule[]) => nextPlanText(readDisplay(reading(tasks)))
  // Both tasks fall on the same day, so the hour is enough; the next case starts 24 hours on and
  // needs the date.
  expect(plan(task(), later)).toBe('Next plan  15:00 · Tea')
  expect(
    plan(task({ endTime: hoursFromNoon(90) }), {
      ...later,
      startTime: hoursFromNoon(24),
      endTime: hoursFromNoon(48),
    }),
  ).toBe('Next plan  3/11, 12:00 · Tea')
  // With nothing scheduled now there is no plan to put beside it, so the text is empty.
  expect(plan(later)).toBe('')
})

it('shows media in playing order, and the cover when there is nothing else', () => {
  const asset = (id: number, type: string) => ({ id, adId: 7, type, url: `/media/${id}` })
  const mixed = { ...lunch, assets: [asset(1, 'video'), asset(2, 'image')] }
  // The video has no picture of its own here and borrows the ad's cover, while the image uses its
  // own address. The order of the assets stays.
  expect(posterMedia(mixed)).toEqual([
    { type: 'video', thumbnail: '/media/lunch.png' },
    { type: 'image', thumbnail: '/media/2' },
  ])
  // An ad without assets still gives one image entry, made from its cover.
  expect(posterMedia({ ...lunch, latestGenStatus: 'processing' })).toEqual([
    { type: 'image', thumbnail: '/media/lunch.png' },
  ])
  expect(posterMedia(undefined)).toEqual([])
})

/**
 * Mounts the card with a playing ad that has the given number of images, enough to choose between
 * a carousel and a single picture.
 */
function mountCard(images: number) {
  const assets = Array.from({ length: images }, (_, id) => ({
    id,
    adId: 7,
    type: 'image',
    url: `/media/${id}`,
  }))
  const card = mount(DeviceCard, {
    props: { ...reading([{ ...onScreen, ad: { ...lunch, assets } }]), networkOffline: false },
    global: { plugins: [messageCatalog] },
  })
  const poster = card.get('.device__poster')
  const swipe = async (x: number, y = 0) => {
    await poster.trigger('pointerdown', { isPrimary: true, clientX: 100, clientY: 100 })
    await poster.trigger('pointerup', { isPrimary: true, clientX: 100 + x, clientY: 100 + y })
  }
  // Reads the counter, such as "1 / 4", from the poster's text; undefined when there is none.
  return { card, poster, swipe, shown: () => poster.text().match(/\d+ \/ \d+/)?.[0] }
}

it('steps through several media by swipe, tap and key, round and round', async () => {
  const { card, poster, swipe, shown } = mountCard(4)
  // Neither gesture may count: 35 pixels fall one short of the threshold, and 40 across with 50
  // down is more of a scroll.
  await swipe(35)
  await swipe(40, 50)
  expect(shown()).toBe('1 / 4')
  // Exactly 36 pixels are enough. Going back one from the first of four wraps round to the last.
  await swipe(-36)
  expect(shown()).toBe('4 / 4')
  // This click follows the swipe at once, as a browser may send it after the pointer is lifted,
  // and must not step again.
  await poster.trigger('click')
  expect(shown()).toBe('4 / 4')
  await poster.trigger('keydown', { key: 'ArrowRight' })
  expect(shown()).toBe('1 / 4')
  expect(card.emitted('preview')).toBeUndefined()
})

it('opens the preview of a single medium, and the tasks from anywhere but a control', async () => {
  const { card, poster } = mountCard(1)
  await poster.trigger('click')
  expect(card.emitted('preview')).toHaveLength(1)
  // The click on the poster must not also count as a click on the card around it.
  expect(card.emitted('tasks')).toBeUndefined()
  await card.get('h2').trigger('click')
  expect(card.emitted('tasks')).toHaveLength(1)
})

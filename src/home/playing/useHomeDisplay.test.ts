/*
 * Runs useHomeDisplay inside a kept-alive page against a stubbed HTTP client, and checks both what
 * it shows and which addresses it asks for. The stub answers from a table that a test may change
 * midway, and notes each address in the order of asking. Fake timers drive the 15-second polling
 * and the clock, while flushPromises lets pending answers arrive. Tests empty the notes with
 * takeAsked before the step they measure.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h, KeepAlive, ref } from 'vue'
import { apiClient } from '@/core/http/client'
import { useContextStore } from '@/core/stores/context'
import { signInAs } from '@/core/stores/signInAs'
import { useHomeDisplay } from './useHomeDisplay'

/**
 * The state "dispatching" makes contentPending true, while the other fields let the same task
 * count as playing.
 */
const onScreen = {
  deviceStages: 'reported',
  playing: true,
  state: 'dispatching',
  lastPlaying: { at: '2026-03-10T12:00:00Z' },
}
/**
 * Store 4 gets displays 40 and 41, store 5 gets 50 and 51.
 */
const displays = (storeId: number) =>
  [storeId * 10, storeId * 10 + 1].map((id) => ({ id, storeId, name: '' }))
const stores = [4, 5].map((id) => ({ id, name: `Store ${id}`, devices: displays(id) }))

let answers: Record<string, unknown>
let asked: string[]
let page: ReturnType<typeof mount>

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  signInAs(5)
  asked = []
  answers = {
    '/stores': { list: stores, total: 2 },
    '/devices': { list: displays(4), total: 2 },
    'schedule-summary': { kind: 'current', schedule: { id: 1 } },
    schedules: { list: [{ id: 1, ad: {}, delivery: onScreen }] },
  }
  vi.spyOn(apiClient, 'get').mockImplementation(async (address) => {
    asked.push(address)
    // The full address is looked up first, then its last segment, so "/devices/40/schedules" finds
    // "schedules" and one entry serves every display. An Error in the table is thrown as a failed
    // request.
    const data = answers[address] ?? answers[address.split('/').at(-1) ?? '']
    if (data instanceof Error) throw data
    return { code: 0, message: '', data: data as never }
  })
})
afterEach(() => {
  page.unmount()
  vi.useRealTimers()
})

async function openHome() {
  let home!: ReturnType<typeof useHomeDisplay>
  const shown = ref(true)
  const Home = { setup: () => ((home = useHomeDisplay()), () => h('p')) }
  // Toggling shown deactivates the page instead of unmounting it, so its state survives and the
  // activation hooks run again.
  page = mount({ render: () => h(KeepAlive, () => (shown.value ? h(Home) : null)) })
  await flushPromises()
  return { home, shown, context: useContextStore() }
}

/** What was asked since the last call. */
function takeAsked(): string[] {
  // Emptying the array in place starts the next count at zero. Sorting removes the order of
  // requests that go out side by side.
  return asked.splice(0).sort()
}

it('reads each list once on the first visit, and again 15 seconds after the last answer', async () => {
  const { home } = await openHome()
  expect(takeAsked()).toEqual(['/devices/40/schedule-summary', '/devices/40/schedules', '/stores'])
  expect(home.state.value).toBe('ad')
  expect([
    home.reports.contentPending.value.get(40),
    home.reports.playing.value.get(40)?.schedule.id,
  ]).toEqual([true, 1])
  await vi.advanceTimersByTimeAsync(14_999)
  expect(takeAsked()).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  // The first pass took the displays from the stores' answer. Later passes have the scope
  // "devices" and ask for that list instead.
  expect(takeAsked()).toEqual(['/devices', '/devices/40/schedule-summary', '/devices/40/schedules'])
})

it('reads only the other display when one is chosen, and shows nothing of the former meanwhile', async () => {
  const { home, context } = await openHome()
  takeAsked()
  context.selectDevice(4, 41)
  // The summary held still belongs to display 40, so it does not count for 41 even before any new
  // request has gone out.
  expect(home.state.value).toBe('ad-loading')
  await flushPromises()
  expect(takeAsked()).toEqual(['/devices/41/schedule-summary', '/devices/41/schedules'])
  expect(home.state.value).toBe('ad')
})

it('loads once when the store that was chosen is gone', async () => {
  const { home, shown, context } = await openHome()
  context.selectStore(5)
  shown.value = false
  await flushPromises()
  takeAsked()
  // Store 5 vanishes while the stores are being read, which changes the choice in the middle of
  // that pass. The watcher leaves the new choice to the running pass, so display 40 is asked about
  // once and not twice.
  answers['/stores'] = { list: stores.slice(0, 1), total: 1 }
  shown.value = true
  await flushPromises()
  expect(takeAsked()).toEqual(['/devices/40/schedule-summary', '/devices/40/schedules', '/stores'])
  expect(home.state.value).toBe('ad')
})

it('keeps the last ad while the service is away, says so, and recovers', async () => {
  const { home } = await openHome()
  const before = { ...answers }
  for (const address of Object.keys(answers)) answers[address] = new Error('away')
  await vi.advanceTimersByTimeAsync(15_000)
  expect([home.state.value, home.isStale.value, home.hasRefreshFailed.value]).toEqual(['ad', true, true])
  // The summary outlives a failed refresh, but a failed report is replaced by null.
  expect(home.reports.playing.value.get(40)).toBeNull()
  answers = before
  await vi.advanceTimersByTimeAsync(15_000)
  expect([home.state.value, home.isStale.value, home.hasRefreshFailed.value]).toEqual(['ad', false, false])
})

it('does not take what a display did yesterday for what it does now', async () => {
  const now = Date.now()
  const endTime = new Date(now + 3_600_000).toISOString()
  answers['schedule-summary'] = { kind: 'current', schedule: { id: 1, endTime } }
  const { home, shown } = await openHome()
  shown.value = false
  await flushPromises()
  vi.setSystemTime(now + 86_400_000)
  // Requests that never settle keep the new pass from finishing, so only the clock can make the
  // held summary stale. Its task ended an hour after the start and a day has gone by, so it no
  // longer counts as known.
  vi.mocked(apiClient.get).mockReturnValue(new Promise(() => {}))
  shown.value = true
  await flushPromises()
  expect(home.now.value).toBe(now + 86_400_000)
  await vi.advanceTimersByTimeAsync(1000)
  expect([home.isStale.value, home.state.value]).toEqual([true, 'ad-loading'])
})

it('shows nobody what played for the merchant before', async () => {
  const { home } = await openHome()
  signInAs(6)
  // There is no await after signing in, because the maps must be emptied synchronously with the
  // change of user.
  expect([home.reports.playing.value.size, home.reports.contentPending.value.size]).toEqual([0, 0])
})

it('asks for no more displays once their list is closed', async () => {
  const many = Array.from({ length: 50 }, (_, index) => ({ id: index + 1, storeId: 4, name: '' }))
  answers['/stores'] = { list: [{ id: 4, name: 'Mall', devices: many }], total: 1 }
  const { home } = await openHome()
  takeAsked()
  void home.reports.followStore(true)
  // Closing the list makes the first call outdated. The six requests already under way are all
  // that go out, and the other 44 displays are dropped before they are asked about.
  void home.reports.followStore(false)
  await flushPromises()
  expect(takeAsked()).toHaveLength(6)
})

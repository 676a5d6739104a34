import { expect, it } from 'vitest'
import type { Delivery } from '@/playback/delivery/delivery'
import type { AdPlayback, AdPlaybackTask } from './adPlayback'
import { workStatusLabel } from './playbackStatus'

const playback = (state: AdPlayback['state'], primary?: Delivery, onScreen = false): AdPlayback => ({
  state,
  activeTasks: 1,
  deviceCount: 1,
  onScreen,
  primary,
})
const played = (...tasks: [adId: number, onScreen?: boolean, delivery?: Delivery][]) =>
  tasks.map(([adId, onScreen = false, delivery]) => ({ adId, onScreen, delivery }) as AdPlaybackTask)
const lastPlaybackAt = '2026-12-20T10:00:00Z'

it.each<[string, AdPlayback | undefined, string | undefined]>([
  ['nothing without a summary', undefined, undefined],
  ['nothing while no task uses it', playback('none'), undefined],
  ['to look at each display', playback('multiple'), 'success Linked to multiple tasks · Check each device'],
  ['that it plays', playback('active', { state: 'dispatching' }, true), 'success Playing'],
  ['how far it got', playback('active', { state: 'pending_dispatch' }), 'success Awaiting release'],
  ['that a display is missing', playback('active', { state: 'recovering' }), 'warning Awaiting recovery'],
  ['nothing of a state that a newer service reports', playback('active', { state: 'new' }), undefined],
  [
    'that it was stopped, though it had played',
    playback('ended', { endReason: 'stopped', lastPlaybackAt }),
    'neutral Stopped',
  ],
  [
    'that it had played',
    playback('ended', { endReason: 'replaced', lastPlaybackAt }),
    'neutral Previously used',
  ],
  ['that it was withdrawn', playback('ended', { endReason: 'cancelled' }), 'neutral Withdrawn'],
  ['that another one came', playback('ended', { endReason: 'replaced' }), 'neutral Replaced'],
  [
    'that nobody saw it play',
    playback('ended', { endReason: 'expired' }),
    'neutral Schedule ended · No playback receipt',
  ],
  [
    'how far new content has come that is yet to take the place of the old',
    playback(
      'active',
      {
        state: 'dispatching',
        deviceStages: 'reported',
        stage: 'preparing',
        appliedVersion: 1,
        taskVersion: 2,
      },
      true,
    ),
    'success Preparing media',
  ],
  [
    'that only an earlier version is seen',
    { ...playback('multiple'), tasks: played([4], [3, true]) },
    'warning Earlier version playing',
  ],
  [
    'that an earlier version waits for its time',
    { ...playback('active', { state: 'pending_dispatch' }), tasks: played([4]) },
    'warning Earlier version in use',
  ],
  [
    'that an earlier version plays as long as one display has it',
    { ...playback('multiple', {}, true), tasks: played([5, true], [4, true]) },
    'warning Earlier version playing',
  ],
  [
    'that some display may still show it, whatever ended its tasks',
    {
      ...playback('ended', { endReason: 'expired', lastPlaybackAt }),
      tasks: played([5, false, { ended: true, endReason: 'replaced', stopPending: true }]),
    },
    'warning Stop not confirmed yet',
  ],
  ['nothing of another end', playback('ended', { endReason: 'completed' }), undefined],
])('tells of a work %s', (_, summary, told) => {
  const badge = workStatusLabel({ id: 5, playback: summary })
  expect(badge ? `${badge.tone} ${badge.label}` : undefined).toBe(told)
})

/*
 * Runs the playlist clock on a time that the tests move by hand, then checks the sums that treat
 * the loop as one stretch of time. The clock's `now`, `schedule` and `cancel` work on variables
 * that `beforeEach` sets up afresh, so no real timer runs. The tests play the owner's part: they
 * answer a selected entry with `ready` or `fail` and read the outcome from snapshots.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { PlaylistPlace } from '../works/positions'
import { createPlaybackClock, type PlaybackClock, type PlaybackState } from './playbackClock'
import { clockText, knownDurations, locate, playAt, timelineOf } from './timeline'

const place = (index: number) => index as PlaylistPlace

describe('the clock of a playlist', () => {
  let time: number
  let tick: () => void
  let clock: PlaybackClock
  let film: boolean[]
  const selected = vi.fn()

  beforeEach(() => {
    time = 0
    film = []
    selected.mockReset()
    clock = createPlaybackClock({
      count: 3,
      change: () => {},
      select: selected,
      playback: (playing) => film.push(playing),
      now: () => time,
      // Keeps the clock's callback so that `wait` can run it; cancelling swaps in an empty
      // function.
      schedule: (run) => (tick = run),
      cancel: () => (tick = () => {}),
    })
    // Loads the first entry, which is the leading 0 among the selected calls. It also cancels, so
    // `tick` is callable from the start.
    clock.select(place(0))
  })

  // Moves the time in milliseconds and ticks once, however long the wait.
  const wait = (seconds: number) => {
    time += seconds * 1000
    tick()
  }
  const state = (): Partial<PlaybackState> => clock.snapshot()

  it('shows a picture for its seconds and goes on, from the last to the first', () => {
    clock.ready('image', 5)
    wait(4.9)
    expect(state()).toMatchObject({ index: 0, elapsed: 4.9 })
    wait(0.1)
    expect(state()).toMatchObject({ index: 1, elapsed: 0, status: 'loading', playing: true })
    clock.select(place(2))
    clock.ready('image', 5)
    wait(5)
    expect(state().index).toBe(0)
    clock.select(place(-1))
    // The last call comes from place -1, which wraps to 2 in a list of three.
    expect(selected.mock.calls.flat()).toEqual([0, 1, 2, 0, 2])
  })

  it('stands still while it is paused', () => {
    clock.ready('image', 10)
    wait(3)
    clock.play(false)
    wait(60)
    expect(state()).toMatchObject({ elapsed: 3, playing: false })
    // Resuming at 63 s with 3 s elapsed moves the start to 60 s, so the minute of pause does not
    // count.
    clock.play(true)
    wait(2)
    expect(state()).toMatchObject({ elapsed: 5, playing: true })
  })

  it('can be paused, but not started, before an entry is there', () => {
    clock.play(false)
    clock.play(true)
    clock.ready('video', 8)
    // The refused start reports nothing to the film; the two entries come from the pause and from
    // `ready`.
    expect([state().playing, film]).toEqual([false, [false, false]])
  })

  it('takes its time from a film and leaves it when it ends', () => {
    clock.ready('video', 8)
    // The total told along with the time replaces the 8 seconds given to `ready`.
    clock.videoTime(7.5, 16)
    expect(state()).toMatchObject({ elapsed: 7.5, duration: 16 })
    clock.ended()
    expect(state().index).toBe(1)
  })

  it('stops at an entry that fails until another is chosen', () => {
    clock.fail()
    clock.play(true)
    expect(state()).toMatchObject({ status: 'error', playing: false })
    // `fail` cleared the wish to play, and `select` keeps that wish by default, so true must be
    // passed.
    clock.select(place(1), 0, true)
    expect(state()).toMatchObject({ status: 'loading', playing: true })
  })

  it('does nothing once it is disposed', () => {
    clock.ready('image', 5)
    // A snapshot is a copy, so later changes in the clock could not alter it.
    const before = state()
    clock.dispose()
    clock.select(place(2))
    clock.fail()
    wait(9)
    expect(state()).toEqual(before)
  })
})

describe('the loop as one stretch of time', () => {
  // The loop lasts 621 seconds. Second 14 lies 9 into the second entry, second 5 already belongs
  // to it, and 900 is cut to 621, the end of the last.
  const durations = [5, 16, 600]

  it.each([
    [14, { index: 1, elapsed: 9 }],
    [5, { index: 1, elapsed: 0 }],
    [900, { index: 2, elapsed: 600 }],
    [NaN, { index: 0, elapsed: 0 }],
  ])('finds what plays at second %d', (position, moment) => {
    expect(locate(durations, position)).toEqual(moment)
  })

  it('is known when every length is', () => {
    expect(timelineOf(durations, place(1), 9)).toEqual({ ready: true, total: 621, elapsed: 14 })
    expect(timelineOf([5, undefined], place(1), 9)).toEqual({ ready: false, total: 0, elapsed: 0 })
    expect([locate([5, undefined], 3), locate([], 0)]).toEqual([null, null])
  })

  it('finds the play of a film that repeats', () => {
    // Second 16 is the end of the second play, not the start of a third.
    expect([playAt(9, 8, 2), playAt(7, 8, 2), playAt(16, 8, 2)]).toEqual([
      { play: 1, time: 1 },
      { play: 0, time: 7 },
      { play: 1, time: 8 },
    ])
  })

  it('knows the seconds of pictures beforehand', () => {
    const image = { key: 'a', title: '', src: 'a.png', thumb: '', mediaType: 'image' } as const
    const video = { key: 'b', title: '', src: 'b.mp4', thumb: '', mediaType: 'video', repeat: 2 } as const
    const items = [...[0, 700].map((durationSeconds) => ({ ...image, durationSeconds })), video]
    expect(knownDurations(items)).toEqual([10, 600, undefined])
  })

  it('writes time in minutes and seconds', () => {
    expect([65, 7500, 0.9].map(clockText)).toEqual(['01:05', '125:00', '00:00'])
  })
})

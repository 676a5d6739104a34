import { placeBeside, type PlaylistPlace } from '../works/positions'
import { isLength } from './timeline'

export interface PlaybackState {
  index: PlaylistPlace
  /** Seconds into the entry, with all its repeats. */
  elapsed: number
  /** Seconds; 0 while it loads. */
  duration: number
  type: 'image' | 'video'
  /** Playback is wanted, also while the entry still loads. */
  playing: boolean
  status: 'loading' | 'ready' | 'error'
}

interface ClockOptions {
  /** How many entries the playlist has. */
  count: number
  change: (state: PlaybackState) => void
  /** The owner must load this entry and then say `ready` or `fail`. */
  select: (index: PlaylistPlace) => void
  /** The owner must start or pause its film. */
  playback?: (playing: boolean) => void
  now?: () => number
  schedule?: (tick: () => void, pause: number) => unknown
  cancel?: (timer: unknown) => void
  autoplay?: boolean
}

export type PlaybackClock = ReturnType<typeof createPlaybackClock>

const TICK = 100
const DEFAULT_SECONDS = 10

/** Goes through a playlist as a display does, without end. It times pictures itself; films tell it their time. */
export function createPlaybackClock({
  count,
  change,
  select: load,
  playback = () => {},
  now = Date.now,
  schedule = setInterval,
  cancel = (timer) => clearInterval(timer as number),
  autoplay = true,
}: ClockOptions) {
  const state: PlaybackState = {
    index: 0 as PlaylistPlace,
    elapsed: 0,
    duration: 0,
    type: 'image',
    playing: autoplay,
    status: 'loading',
  }
  let startedAt = 0
  let timer: unknown
  let isDisposed = false

  const report = () => change({ ...state })
  const isTiming = () => state.playing && state.status === 'ready' && state.type === 'image'

  /** Counts on from where the entry is. */
  function resume(): void {
    startedAt = now() - state.elapsed * 1000
  }

  function readElapsed(): void {
    state.elapsed = Math.min(state.duration, (now() - startedAt) / 1000)
  }

  function stopTimer(): void {
    cancel(timer)
    timer = undefined
  }

  function tick(): void {
    if (isDisposed || !isTiming()) return
    readElapsed()
    if (state.elapsed >= state.duration) select(placeBeside(state.index, 1))
    else report()
  }

  /** Before the first entry stands the last one, after the last the first. */
  function select(index: PlaylistPlace, elapsed = 0, playing = state.playing): void {
    if (isDisposed || !count) return
    stopTimer()
    Object.assign(state, {
      index: ((index % count) + count) % count,
      elapsed: Math.max(0, elapsed || 0),
      duration: 0,
      status: 'loading',
      playing,
    })
    report()
    load(state.index)
  }

  function ready(type: PlaybackState['type'], duration: number): void {
    if (isDisposed) return
    state.type = type
    state.duration = isLength(duration) ? duration : DEFAULT_SECONDS
    state.elapsed = Math.min(state.elapsed, state.duration)
    state.status = 'ready'
    resume()
    stopTimer()
    if (type === 'image') timer = schedule(tick, TICK)
    report()
    playback(state.playing)
  }

  function play(playing: boolean): void {
    if (isDisposed || state.status === 'error' || (playing && state.status === 'loading')) return
    if (isTiming()) readElapsed()
    state.playing = playing
    resume()
    playback(playing)
    report()
  }

  function seek(seconds: number): void {
    if (isDisposed || state.status !== 'ready') return
    state.elapsed = Math.min(state.duration, Math.max(0, seconds || 0))
    resume()
    report()
  }

  function videoTime(position: number, total: number): void {
    if (isDisposed || state.status !== 'ready') return
    if (isLength(total)) state.duration = total
    state.elapsed = Math.max(0, position)
    report()
  }

  function ended(): void {
    if (state.status === 'ready' && state.playing) select(placeBeside(state.index, 1))
  }

  function fail(): void {
    if (isDisposed) return
    stopTimer()
    state.status = 'error'
    state.playing = false
    playback(false)
    report()
  }

  function dispose(): void {
    isDisposed = true
    stopTimer()
  }

  return { select, ready, play, seek, videoTime, ended, fail, dispose, snapshot: () => ({ ...state }) }
}

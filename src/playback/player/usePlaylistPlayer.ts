/*
 * Runs a list of pictures and films by joining a playback clock to two media elements. The clock
 * calls back into `load` when an item is selected and into `runFilm` to start or stop a film,
 * while the elements' events go the other way and tell it about readiness, time, end and failure.
 * Events of an element that is not on the screen are dropped. `turn` rises with each load and at
 * unmount, so that a late failure of an earlier item has no effect.
 */
import { computed, nextTick, onBeforeUnmount, onMounted, ref, shallowRef, type Ref } from 'vue'
import { optimizedImageUrl } from '@/core/media/imageUrl'
import { probeVideoMetadata, releaseVideo } from '@/core/media/videoMetadata'
import type { PlaylistItem } from '../works/playlist'
import { placeBeside, type PlaylistPlace } from '../works/positions'
import { createPlaybackClock } from './playbackClock'
import { isLength, knownDurations, locate, playAt, repeatsOf, timelineOf } from './timeline'

/** What is on the screen; each picture gets an element of its own. */
interface Medium {
  turn: number
  type: PlaylistItem['mediaType']
  source: string
}

/** Plays a list in these two elements; their events come back as `on…`. */
export function usePlaylistPlayer(
  items: readonly PlaylistItem[],
  start: PlaylistPlace,
  screen: Record<'picture', Ref<HTMLImageElement | null>> & Record<'film', Ref<HTMLVideoElement | null>>,
) {
  // One entry per item, with all plays of a film together: 12 seconds played 3 times count as 36.
  const durations = ref(knownDurations(items))
  const medium = shallowRef<Medium | null>(null)
  const isMuted = ref(true)
  // One signal for both the visibility listener and the film probes, so a single abort at unmount
  // reaches them all.
  const closing = new AbortController()
  let turn = 0
  /** Of a film that plays several times in a row: which play it is, and how long one takes. */
  let play = 0
  let playLength = 0

  /** The element, while a film is on the screen. */
  const film = () => (medium.value?.type === 'video' ? screen.film.value : null)
  const isShown = ({ target }: Event) => target === (film() ?? screen.picture.value)

  const clock = createPlaybackClock({
    count: items.length,
    change: (next) => (state.value = next),
    select: load,
    playback: runFilm,
  })
  // `change` above writes to this ref, so the clock must not report a change before this line has
  // run.
  const state = shallowRef(clock.snapshot())
  const item = computed(() => items[state.value.index])
  const timeline = computed(() => timelineOf(durations.value, state.value.index, state.value.elapsed))

  function load(index: PlaylistPlace): void {
    const mine = ++turn
    const { src = '', mediaType: type = 'image' } = items[index] ?? {}
    // Read before `medium` changes, because `film()` answers for the medium of the moment.
    const last = film()
    play = 0
    playLength = 0
    medium.value = src
      ? { turn, type, source: type === 'image' ? optimizedImageUrl(src, 'preview') : src }
      : null
    const next = film()
    // A film after a film takes over the same element; it is released only when a picture or
    // nothing follows.
    if (next) next.src = src
    else if (last) releaseVideo(last)
    // An item without a source fails one tick later, and only if no newer load or unmount has
    // raised `turn` by then.
    if (!src) void nextTick(() => mine === turn && clock.fail())
  }

  function runFilm(playing: boolean): void {
    const element = film()
    if (!element) return
    if (!playing) return element.pause()
    element.play().catch(() => {
      // The phone may refuse to start by itself; a pause that came in between is no refusal.
      if (element === film() && element.paused) clock.play(false)
    })
  }

  function placeFilm(element: HTMLVideoElement, elapsed: number): void {
    // Before the metadata is there, `playLength` is 0 and the element's duration NaN, so the
    // length falls back to `elapsed` and at last to 1, never to 0.
    const length = playLength || element.duration || elapsed || 1
    const { play: wanted, time } = playAt(elapsed, length, repeats())
    play = wanted
    element.currentTime = time
  }

  const repeats = () => (item.value ? repeatsOf(item.value) : 1)

  function choose(index: PlaylistPlace, elapsed = 0): void {
    const { status, playing } = clock.snapshot()
    // A paused list stays paused when another item is chosen, but after an error it is asked to
    // play again.
    clock.select(index, elapsed, playing || status === 'error')
  }

  /** To a second of the whole loop. */
  function seek(position: number): void {
    const moment = locate(durations.value, position)
    if (!moment) return
    const { index, status } = clock.snapshot()
    // Only the item that is on and ready can be moved in place; anything else has to be loaded
    // first.
    if (moment.index !== index || status !== 'ready') return choose(moment.index, moment.elapsed)
    clock.seek(moment.elapsed)
    const element = film()
    if (element) placeFilm(element, moment.elapsed)
  }

  function onPicture(event: Event): void {
    if (isShown(event)) clock.ready('image', durations.value[state.value.index] ?? 0)
  }

  function onFilmLength(event: Event): void {
    const element = film()
    if (!element || !isShown(event)) return
    if (!isLength(element.duration)) return clock.fail()
    playLength = element.duration
    const duration = playLength * repeats()
    const { index, elapsed } = clock.snapshot()
    // The element's own length replaces an earlier value, whereas `measureFilm` only fills a gap.
    durations.value[index] = duration
    // The real film may be shorter than the moment asked for, hence the cap.
    placeFilm(element, Math.min(elapsed, duration))
    clock.ready('video', duration)
  }

  function onFilmTime(event: Event): void {
    const element = film()
    if (!element || !isShown(event)) return
    playLength ||= element.duration
    // The clock counts across the plays: in the third of 3 plays of 10 seconds (`play` is 2),
    // second 3 is reported as 23 of 30.
    clock.videoTime(play * playLength + element.currentTime, playLength * repeats())
  }

  function onFilmEnd(event: Event): void {
    const element = film()
    if (!element || !isShown(event)) return
    // With 3 plays, the ends of plays 0 and 1 start the film over and the end of play 2 goes to
    // the clock.
    if (play + 1 >= repeats() || !clock.snapshot().playing) return clock.ended()
    play++
    element.currentTime = 0
    runFilm(true)
  }

  function onFailure(event: Event): void {
    if (isShown(event)) clock.fail()
  }

  async function measureFilm(index: number, src: string): Promise<void> {
    const metadata = await probeVideoMetadata(src, closing.signal)
    if (typeof metadata === 'string' || !isLength(metadata.duration)) return
    const known = items[index]
    // `onFilmLength` may have written the length while the probe was running; `??=` keeps it.
    if (known) durations.value[index] ??= metadata.duration * repeatsOf(known)
  }

  const pauseWhileHidden = () => {
    if (document.hidden) clock.play(false)
  }

  onMounted(() => {
    document.addEventListener('visibilitychange', pauseWhileHidden, { signal: closing.signal })
    items.forEach(({ mediaType, src }, index) => {
      if (mediaType === 'video' && src) void measureFilm(index, src)
    })
    // With 5 items a start of 7 becomes 4 and one of -2 becomes 0. An empty list gives -1, where
    // `load` finds no item.
    clock.select(Math.min(items.length - 1, Math.max(0, start)) as PlaylistPlace)
  })
  onBeforeUnmount(() => {
    turn++
    clock.dispose()
    closing.abort()
    const element = film()
    if (element) releaseVideo(element)
  })

  return {
    state,
    item,
    durations,
    timeline,
    medium,
    isMuted,
    choose,
    step: (by: 1 | -1) => choose(placeBeside(state.value.index, by)),
    togglePlaying: () => clock.play(!state.value.playing),
    seek,
    onPicture,
    onFilmLength,
    onFilmTime,
    onFilmEnd,
    onFailure,
  }
}

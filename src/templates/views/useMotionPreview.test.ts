/*
 * Mounts MotionPreview with a stubbed IntersectionObserver and stubbed play and pause, then acts
 * out scrolling, playback and a wish for less motion. The test calls look() to report how much of
 * the film is in view, and reads the outcome from the video's src and the calls of the stubs.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import MotionPreview from './MotionPreview.vue'

/**
 * Assigned when the stubbed observer is constructed, so it can be called only after a mount.
 */
let look: (ratio: number) => void
const play = vi.fn(() => Promise.resolve())
const pause = vi.fn()

beforeEach(() => {
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(seen: (entries: object[]) => void) {
        look = (intersectionRatio) => seen([{ intersectionRatio }])
      }
      observe() {}
      disconnect() {}
    },
  )
  // What stays on a prototype stays for the next test file, too.
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(play)
  vi.spyOn(HTMLMediaElement.prototype, 'pause').mockImplementation(pause)
})
afterEach(() => {
  play.mockClear()
  pause.mockClear()
})

it('fetches and plays a film only while it is seen, for four seconds at a time', async () => {
  const preview = mount(MotionPreview, { props: { src: '/steam.mp4' } })
  const video = preview.find('video')
  // 0.4 is under the half that counts as in view, so no address is set.
  look(0.4)
  await vi.waitFor(() => expect(video.attributes('src')).toBeUndefined())
  look(0.5)
  await vi.waitFor(() => expect(play).toHaveBeenCalledTimes(1))
  expect(video.attributes('src')).toBe('/steam.mp4')

  pause.mockClear()
  // Puts the film at four seconds, the point from which onProgress ends it.
  Object.defineProperty(video.element, 'currentTime', { value: 4, writable: true })
  await video.trigger('timeupdate')
  expect(pause).toHaveBeenCalledTimes(1)
  // The page is visible again, but a finished film stays at rest.
  document.dispatchEvent(new Event('visibilitychange'))
  expect(play).toHaveBeenCalledTimes(1)

  // Leaving the view clears the finished mark, so coming back plays once more.
  look(0.2)
  look(0.6)
  await vi.waitFor(() => expect(play).toHaveBeenCalledTimes(2))
})

it('rests where less motion is wanted', async () => {
  // The EventTarget supplies the listener methods that are called on the query. The mock must
  // precede the mount, as the query is made during setup.
  vi.spyOn(window, 'matchMedia').mockReturnValue(
    Object.assign(new EventTarget(), { matches: true }) as unknown as MediaQueryList,
  )
  const preview = mount(MotionPreview, { props: { src: '/steam.mp4' } })
  look(1)
  await preview.vm.$nextTick()
  expect(preview.find('video').attributes('src')).toBeUndefined()
})

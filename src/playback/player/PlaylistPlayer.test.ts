/*
 * Mounts the real player component and drives it through the events of its video element and
 * clicks on its controls. No film is ever decoded: `play` and `load` are replaced, and length and
 * size are set on the element by hand. `playerWith` brings a player to the point where its film
 * has told its length, and each test goes on from there.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi, type MockInstance } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import type { PlaylistItem } from '../works/playlist'
import PlaylistPlayer from './PlaylistPlayer.vue'

enableAutoUnmount(afterEach)

const film: PlaylistItem = { key: 'a', title: 'Wok', src: 'a.mp4', thumb: '', mediaType: 'video', repeat: 2 }
const picture: PlaylistItem = { ...film, key: 'b', src: 'b.png', mediaType: 'image', durationSeconds: 5 }

let play: MockInstance<HTMLMediaElement['play']>
beforeEach(() => {
  // Resolves as if the film had started at once; a test can make a single call fail instead.
  play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  vi.spyOn(HTMLMediaElement.prototype, 'load').mockReturnValue()
})

async function playerWith(...items: PlaylistItem[]) {
  const player = mount(PlaylistPlayer, { props: { items }, global: { plugins: [messageCatalog] } })
  await flushPromises()
  const on = async (event: string) => {
    await player.find('video').trigger(event)
    await flushPromises()
  }
  const video = player.find('video').element
  // `duration` is a read-only getter of the prototype, so an own property hides it. It must be
  // there before "loadedmetadata" is sent.
  Object.defineProperty(video, 'duration', { value: 8 })
  await on('loadedmetadata')
  return { player, on, video }
}

it('plays a film as often as asked before the next entry comes', async () => {
  const { player, on, video } = await playerWith(film, picture)
  // The film repeats twice: its first end winds back to 0, and the second brings the picture and
  // hides the video element.
  video.currentTime = 8
  await on('ended')
  expect([player.find('.count').text(), video.currentTime]).toEqual(['1 / 2', 0])
  await on('ended')
  expect([player.find('.count').text(), video.style.display]).toEqual(['2 / 2', 'none'])
})

it('plays every film in one element, which keeps its sound', async () => {
  const { player, video } = await playerWith(film, picture)
  await player.find('.control--sound').trigger('click')
  // Two steps forward in a list of two lead back to the film; the loop variable just counts.
  for (const _ of [picture, film]) await player.find('[aria-label^="Next"]').trigger('click')
  expect(player.find('video').element).toBe(video)
  expect([video.muted, video.src]).toEqual([false, expect.stringContaining('a.mp4')])
})

it('stands ready and paused where the phone refuses to start by itself', async () => {
  // Browsers reject `play` with this error when they block autoplay. Just the first call fails, so
  // the tap on Play succeeds.
  play.mockRejectedValueOnce(new DOMException('', 'NotAllowedError'))
  const { player } = await playerWith(film)
  expect(player.find('.state').text()).toBe('Paused')
  await player.find('[aria-label="Play"]').trigger('click')
  expect(player.find('.state').text()).toBe('Playing')
})

it('hangs the display of the shop on the wall, whatever the first ad is like', async () => {
  const { player, video, on } = await playerWith(film)
  Object.defineProperties(video, { videoWidth: { value: 1920 }, videoHeight: { value: 1080 } })
  // The metadata event is sent again because the size was set after the first one.
  await on('loadedmetadata')
  const hung = () => player.find('.ui-display').attributes('data-orientation')
  expect(hung()).toBe('landscape')
  // The orientation given from outside wins over the 1920 by 1080 of the film.
  await player.setProps({ orientation: 'portrait' })
  expect(hung()).toBe('portrait')
})

it('says what cannot be played and tries again', async () => {
  const { player, on } = await playerWith(film)
  await on('error')
  expect(player.find('[role=alert]').text()).toContain("Can't play this item")
  await player.find('[role=alert] button').trigger('click')
  // No metadata follows the retry, so the player stays at "Loading".
  expect(player.find('.state').text()).toBe('Loading')
})

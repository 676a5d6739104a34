/*
 * Checks which addresses get a processing instruction and which stay untouched, then how announced
 * hosts are taken over. Host rules read the mocked settings and a shared list that outlives a
 * single test.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { optimizedImageUrl, styleDemoUrl, videoSnapshotUrl } from './imageUrl'
import { isMediaHost, mediaProcessHosts, refreshMediaHosts, setMediaProcessHosts } from './mediaHosts'

// The store domain is in mixed case, while the addresses below are in lower case and must match
// all the same.
vi.mock('../settings', () => ({
  settings: { serviceUrl: '', mediaHosts: [], mediaStoreDomain: 'Store.Example', mediaBaseUrl: '' },
}))

const host = 'https://shop.oss-asia.store.example'
const small = 'x-oss-process=image/resize,w_240,h_240,m_lfit,limit_1/quality,q_80/format,webp'

// An empty list is valid and replaces both the shared and the stored hosts, so no test inherits
// them.
beforeEach(() => void setMediaProcessHosts([]))

it.each([
  [`${host}/a.jpg?x-oss-process=old&v=2#top`, `${host}/a.jpg?v=2&${small}#top`],
  [`${host}/a.MP4?v=2`, `${host}/a.MP4?v=2&x-oss-process=video/snapshot,t_1000,f_jpg,m_fast,w_240`],
  [`${host}/a.jpg?from=film.mp4`, `${host}/a.jpg?from=film.mp4&${small}`],
])('asks for %s in the size that is shown', (address, processed) => {
  // An old instruction is replaced and the fragment stays last. A film is known by its path, not
  // by a name in the query.
  expect(optimizedImageUrl(address, 'thumb-sm')).toBe(processed)
})

it.each([
  `${host}/a.mp4?Expires=9`,
  `${host}/a.jpg?X-Signature=9`,
  'https://elsewhere.example/a.jpg',
  'https://shop.oss.store.example.evil.example/a.jpg',
  'https://user@shop.oss.store.example/a.jpg',
  '/a.jpg',
  'data:image/png;base64,',
  'blob:https://shop.oss.store.example/1',
  '',
])('leaves "%s" as it is', (address) => {
  // Signed addresses are among these, because a changed query would break their signature.
  expect(optimizedImageUrl(address, 'preview')).toBe(address)
  expect(videoSnapshotUrl(address)).toBe('')
})

it('learns further hosts from the service and keeps them', async () => {
  const announce = async (data: unknown) => {
    vi.spyOn(apiClient, 'get').mockResolvedValue({ code: 0, message: '', data })
    await refreshMediaHosts()
    return mediaProcessHosts.value
  }
  const known = ['media.example']
  // Names are trimmed and put in lower case; entries that are no host names drop out singly.
  expect(await announce({ processHosts: ['Media.Example ', 7, 'not a host'] })).toEqual(known)
  expect(isMediaHost('http://media.example:8080/a.jpg')).toBe(true)
  expect(localStorage.getItem('tarvo-media-process-hosts-v1')).toBe(JSON.stringify(known))

  // Eleven entries exceed the limit of ten before duplicates are merged, so the known hosts stay.
  expect(await announce({ processHosts: Array(11).fill('b.example') })).toEqual(known)
  expect(await announce({ processHosts: ['-'] })).toEqual(known)
  expect(await announce(null)).toEqual(known)
  // Unlike a list with nothing usable in it, an empty one clears the hosts.
  expect(await announce({ processHosts: [] })).toEqual([])
})

it('has no sample pictures of styles without a place for them', () => {
  expect(styleDemoUrl('menu', 'auto', 'horizontal')).toBe('')
})

/*
 * Drives the favorites store through its races and failures, with the HTTP client stubbed and a
 * user signed in before each test. The order in which answers arrive is the point: some are held
 * back or outlived by a change of user, and the assertions show which one the store believes.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { useUserStore, type UserInfo } from '@/core/stores/user'
import { useTemplateFavorites } from './favorites'

const answer = (keys: string[]) => ({ code: 0, message: '', data: keys.map((key) => ({ key })) }) as never
const signIn = (id: number) =>
  useUserStore().signIn({ accessToken: 'a', refreshToken: 'r', user: { id } as UserInfo })
beforeEach(() => signIn(1))

it('keeps a heart that was given while the list was on its way', async () => {
  const get = vi.spyOn(apiClient, 'get').mockResolvedValue(answer(['menu--auto']))
  vi.spyOn(apiClient, 'put').mockResolvedValue(answer([]))
  const favorites = useTemplateFavorites()
  // Refused because no list has been loaded yet, so the store is not `ready`.
  expect(await favorites.toggle('video--1')).toBe(false)
  await favorites.load()

  // Holds the next list answer back until the test releases it; list requests after that one are
  // answered at once.
  let answerOlder = (_: never) => {}
  get.mockImplementationOnce(() => new Promise((resolve) => (answerOlder = resolve)))
  get.mockResolvedValue(answer(['video--1', 'menu--auto']))
  void favorites.load()
  const first = favorites.toggle('video--1')
  // The first toggle is still pending for this key, so the second is turned away without a
  // request.
  expect(await favorites.toggle('video--1')).toBe(false)
  expect(await first).toBe(true)
  answerOlder(answer(['menu--auto']))
  await flushPromises()
  expect(favorites.keys).toEqual(['video--1', 'menu--auto'])
  expect(favorites.status).toBe('ready')
})

it('leaves the list as it was when a change is refused, and empty for another user', async () => {
  vi.spyOn(apiClient, 'get').mockResolvedValue(answer(['menu--auto']))
  vi.spyOn(apiClient, 'delete').mockRejectedValue(new ApiError('', { code: 409 }))
  const favorites = useTemplateFavorites()
  await favorites.load()
  expect(await favorites.toggle('menu--auto')).toBe(false)
  expect([favorites.keys, favorites.pending]).toEqual([['menu--auto'], {}])

  const late = favorites.load()
  // The user changes before the list arrives, so the answer for user 1 must be dropped.
  signIn(2)
  await late
  expect([favorites.keys, favorites.status]).toEqual([[], 'idle'])
})

it('shows a heart that the service has, although its answer was lost', async () => {
  // The first answer fills the store; the later one is what the check after the lost reply finds.
  vi.spyOn(apiClient, 'get')
    .mockResolvedValueOnce(answer([]))
    .mockResolvedValue(answer(['menu--auto']))
  vi.spyOn(apiClient, 'put').mockRejectedValue(new ApiError('', { isTransportError: true }))
  const favorites = useTemplateFavorites()
  await favorites.load()
  expect(await favorites.toggle('menu--auto')).toBe(true)
  expect(favorites.keys).toEqual(['menu--auto'])
})

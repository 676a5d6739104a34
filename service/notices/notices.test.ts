/*
 * Tests the notices through the service's HTTP routes, with a fresh service and a signed-in
 * merchant for each case. `open` bundles the calls the cases share and keeps the access token,
 * which it renews when the clock is moved. Since notices follow from records and time, the cases
 * cause them by sending feedback and moving the clock forward, then read the lists and counts
 * back.
 */
import { expect, it } from 'vitest'
import type { PagedList } from '@/core/http/client'
import type { Notification, NotificationPreferences } from '@/notices/notification'
import type { NotificationUnreadCount } from '@/notices/unread'
import { startService } from '../testCalls'

async function open() {
  const { call, signIn } = startService()
  let { accessToken } = await signIn()
  // Reads accessToken at the time of the call, so the helpers built on it go on working after
  // waitAnHour has replaced the token.
  const answer = <T = unknown>(request: string, body?: unknown) => call<T>(request, body, accessToken)
  const ask = async <T = unknown>(request: string, body?: unknown) => (await answer<T>(request, body)).data
  const list = (query: string) => ask<PagedList<Notification>>(`GET /notifications?${query}`)
  const unread = () => ask<NotificationUnreadCount>('GET /notifications/unread-count')
  /** By then the session is over. */
  async function waitAnHour(): Promise<void> {
    await call('POST /service/clock', { forward: 3601 })
    accessToken = (await signIn()).accessToken
  }
  return { answer, ask, list, unread, waitAnHour }
}

const feedback = (requestId: string) => ({
  requestId,
  category: 'usage',
  content: 'Larger letters',
  page: '/settings',
  appVersion: '1.12.0',
  platform: 'app',
  locale: 'en-US',
})

it('files a notice under the category that the app resolves, a page at a time', async () => {
  const { list } = await open()
  const first = await list('page=1&pageSize=20&category=inbox')
  const second = await list('page=2&pageSize=20&category=inbox')
  // More than one page is needed here, or the sum below would hold without the second page adding
  // anything.
  expect(first.total).toBeGreaterThan(20)
  expect(first.list.length + second.list.length).toBe(first.total)
  // A notice about an ad carries no category, yet it is found under 'inbox': the filter resolves
  // the category instead of comparing the field.
  expect(first.list.find(({ refType }) => refType === 'ad')).not.toHaveProperty('category')
})

it('tells when feedback was answered', async () => {
  const { ask, list, waitAnHour } = await open()
  const { id } = await ask<{ id: number }>('POST /feedback', feedback('f1'))
  const answered = async () => (await list('category=system')).list.filter(({ refId }) => refId === id)
  // The reply has a time from the start, but that time is still ahead, so no notice shows yet.
  expect(await answered()).toEqual([])
  await waitAnHour()
  expect(await answered()).toMatchObject([{ action: 'feedback', isRead: false }])
  expect(await ask(`GET /feedback/mine/${id}`)).toMatchObject({ replied: true, replies: [{}] })
})

it('tells nothing new of what the merchant turned off, and keeps what it told before', async () => {
  const { ask, list, waitAnHour } = await open()
  const send = (requestId: string) => ask('POST /feedback', feedback(requestId))
  const replies = async () =>
    (await list('category=system')).list.filter(({ action }) => action === 'feedback').length
  const turn = (changed: Partial<NotificationPreferences>) => ask('PUT /notifications/preferences', changed)
  const allOn = { creation: true, publishing: true, device: true, service: true, marketing: true }

  expect(await ask('GET /notifications/preferences')).toEqual(allOn)
  await send('told')
  await waitAnHour()
  expect(await turn({ service: false })).toEqual({ ...allOn, service: false })
  // The reply to this one falls in the hour when 'service' is off.
  await send('untold')
  await waitAnHour()
  expect(await turn({ service: true })).toEqual(allOn)
  // Still one after the subject is on again: a notice is judged by the choice in force at its own
  // time, not by the present one.
  expect(await replies()).toBe(1)
  await send('told again')
  await waitAnHour()
  expect(await replies()).toBe(2)
})

it('keeps what the merchant did to the notices', async () => {
  const { answer, ask, list, unread } = await open()
  const [notice] = (await list('category=inbox')).list
  const before = await unread()
  await ask(`PUT /notifications/${notice?.id}/read`)
  // Holds only if the first notice in the inbox starts out unread.
  expect((await unread()).categories.inbox).toBe(before.categories.inbox - 1)
  await ask(`PUT /notifications/${notice?.id}/unread`)
  expect(await unread()).toEqual(before)
  await ask('PUT /notifications/read-all')
  expect((await unread()).count).toBe(0)

  // Deleted on its own before the rest, so that the 404 comes from its own mark and not from
  // clearing the whole list.
  await ask(`DELETE /notifications/${notice?.id}`)
  expect((await answer(`GET /notifications/${notice?.id}`)).code).toBe(404)
  await ask('DELETE /notifications')
  expect(await list('')).toEqual({ list: [], total: 0 })
})

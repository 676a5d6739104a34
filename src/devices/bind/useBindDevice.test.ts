import { flushPromises } from '@vue/test-utils'
import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Store } from '@/core/api/stores'
import { noteComeback } from '@/core/async/comebacks'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import { useBindDevice } from './useBindDevice'

const store = { id: 4, name: 'Nathan Road' } as Store
const display = { id: 31, storeId: 4, uniqueCode: 'NEW', name: 'Entrance', status: 'online' }

const noAnswer = new ApiError('Network Error', { isTransportError: true })
const refusal = (status: number, errorCode: string) =>
  new ApiError('', {
    isTransportError: true,
    response: { status, data: { code: status, message: '', data: { errorCode } } },
  })

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }))
afterEach(() => void vi.useRealTimers())

/**
 * The details of a display that was found. `bind` answers each try in turn; the last one stays. `listed` are the
 * store's displays by then, or null while the list cannot be read.
 */
async function openDetails(
  bind: unknown[],
  lookup: object = { status: 'bindable' },
  listed: object[] | null = [display],
) {
  const calls: string[] = []
  let attempts = 0
  const answer = (data: unknown) => ({ code: 0, message: '', data }) as never
  vi.spyOn(apiClient, 'get').mockImplementation(async (path) => {
    if (path === '/devices/lookup') return answer(lookup)
    if (!listed) throw noAnswer
    return answer({ list: listed, total: listed.length })
  })
  vi.spyOn(apiClient, 'delete').mockImplementation(async (path) => {
    calls.push(`drop ${path.split('/').at(-1)}`)
    return answer(null)
  })
  vi.spyOn(apiClient, 'post').mockImplementation(async (path, body) => {
    if (path === '/devices/binding-attempts') {
      return answer({ attemptId: `a${++attempts}`, terminalSupported: true })
    }
    calls.push(`bind with ${(body as { attemptId?: string }).attemptId}`)
    const outcome = bind.length > 1 ? bind.shift() : bind[0]
    if (outcome instanceof Error) throw outcome
    return answer(outcome)
  })

  useContextStore().upsertStore(store, true)
  const onBound = vi.fn()
  const page = effectScope()
  const details = page.run(() =>
    useBindDevice({ code: 'NEW', isVerified: true, screen: null }, () => store, onBound),
  )
  if (!details) throw new Error('no page')
  await flushPromises()
  return { ...details, calls, onBound, page }
}

const taken = refusal(409, 'device_already_bound')

test.each([
  ['its answer is lost', [noAnswer]],
  ['an earlier try went through unseen', [noAnswer, taken]],
])('a display counts as bound when %s', async (_, answers) => {
  const { confirmBind, details, bindError, onBound, submitting } = await openDetails(answers, {
    status: 'bound_to_you',
    storeName: 'Nathan Road',
  })
  // The first try said "Entrance".
  details.name = 'Front door'
  const put = vi.spyOn(apiClient, 'put').mockRejectedValueOnce(noAnswer)
  await confirmBind()
  expect([bindError.value, onBound.mock.calls]).toEqual([t('dev.bindUnconfirmed'), []])

  put.mockResolvedValue({ code: 0, message: '', data: { ...display, name: 'Front door' } })
  await confirmBind()
  expect([bindError.value, submitting.value]).toEqual(['', false])
  expect(put).toHaveBeenLastCalledWith(
    '/devices/31',
    { name: 'Front door', placement: '' },
    expect.anything(),
  )
  expect(onBound).toHaveBeenCalledWith(4)
  expect(useContextStore().currentDevice?.name).toBe('Front door')
})

test.each([
  ['somebody else', { status: 'bound' }, [], t('bindFeedback.reasonAlreadyBound')],
  ['this store by a colleague', { status: 'bound_to_you' }, [display], t('dev.lookupBoundToYou')],
  [
    'another store, though of the same name',
    { status: 'bound_to_you', storeName: 'Nathan Road' },
    [],
    t('dev.lookupBoundToStore', { store: 'Nathan Road' }),
  ],
  [
    'a store that cannot be made out yet',
    { status: 'bound_to_you', storeName: 'Nathan Road' },
    null,
    t('dev.bindUnconfirmed'),
  ],
])('never says that a display is bound here when it went to %s', async (_, lookup, listed, text) => {
  const { confirmBind, bindError, onBound } = await openDetails(
    [refusal(409, 'device_already_bound')],
    lookup,
    listed,
  )
  await confirmBind()
  expect(bindError.value).toBe(text)
  expect(onBound).not.toHaveBeenCalled()
})

test('keeps the pairing while the form is corrected and begins a new one after any other failure', async () => {
  const { confirmBind, calls, terminalNote, page } = await openDetails([
    refusal(400, 'invalid_binding'),
    refusal(404, 'store_not_found'),
    noAnswer,
    taken,
    display,
  ])
  const notes: string[] = []
  for (let tries = 0; tries < 4; tries++) {
    await confirmBind()
    notes.push(terminalNote.value)
  }
  await confirmBind()
  page.stop()
  expect(notes).toEqual(['pending', 'failed', '', ''])
  expect(calls).toEqual(['a1', 'a1', 'a2', 'a3', 'a4'].map((id) => `bind with ${id}`))
})

test('how a display hangs can be changed again once nothing was bound', async () => {
  const lookup: { status?: string } = {}
  const { confirmBind, mayBeBound } = await openDetails([noAnswer], lookup)
  await confirmBind()
  expect(mayBeBound.value).toBe(true)
  lookup.status = 'bindable'
  noteComeback()
  await flushPromises()
  expect(mayBeBound.value).toBe(false)
})

test('replaces a pairing that has grown too old, and ends it when the merchant leaves', async () => {
  const { confirmBind, calls, page } = await openDetails([refusal(400, 'invalid_binding')])
  vi.setSystemTime(Date.now() + 150_000)
  await confirmBind()
  vi.setSystemTime(Date.now() + 1)
  await confirmBind()
  page.stop()
  expect(calls).toEqual(['bind with a1', 'drop a1', 'bind with a2', 'drop a2'])
})

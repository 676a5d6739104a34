import { effectScope, nextTick, shallowReactive } from 'vue'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { Store } from '@/core/api/stores'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import { confirmDiscard } from '@/ui/sheets/confirm'
import { useStoreForm } from './useStoreForm'

vi.mock('@/ui/sheets/confirm')

const store = { id: 4, name: 'Mei’s', industry: 'food', devices: [] } as unknown as Store
const answer = (data: unknown) => ({ code: 0, message: '', data }) as never

/** As the service has them. */
let stores: Store[]
beforeEach(() => {
  stores = [store]
  vi.spyOn(apiClient, 'get').mockImplementation(async () => answer({ list: stores, total: stores.length }))
})

function openForm(save: () => Promise<unknown>, edited: Store | null = store) {
  const put = vi.spyOn(apiClient, 'put').mockImplementation(save as never)
  const saved: Store[] = []
  const form = effectScope().run(() =>
    useStoreForm(
      () => edited,
      (each) => saved.push(each),
    ),
  )
  if (!form) throw new Error('no form')
  return { ...form, put, saved }
}

test('saves once, hands on the whole store and is clean again', async () => {
  const form = openForm(async () => ({ code: 0, message: '', data: { id: 4, name: 'Mei' } }))
  form.values.name = 'Mei’s '
  expect(form.dirty.value).toBe(false)
  form.values.name = 'Mei'
  expect(form.dirty.value).toBe(true)

  expect(await Promise.all([form.save(), form.save()])).toEqual([true, false])
  expect(form.put).toHaveBeenCalledTimes(1)
  expect(form.saved).toEqual([{ ...store, name: 'Mei' }])
  expect(form.dirty.value).toBe(false)
})

test('takes over what another phone saved, except where somebody has typed', async () => {
  const edited = shallowReactive({ record: store })
  const form = effectScope().run(() => useStoreForm(() => edited.record, vi.fn()))
  if (!form) throw new Error('no form')
  form.values.address = 'Nathan Road 530'
  edited.record = { ...store, name: 'Mei’s Noodles', address: 'Nathan Road' }
  await nextTick()
  expect(form.values).toMatchObject({ name: 'Mei’s Noodles', address: 'Nathan Road 530' })
  form.values.address = 'Nathan Road'
  expect(form.dirty.value).toBe(false)
})

test('saves one field without bringing back what another phone has changed since', async () => {
  const form = openForm(async () => answer({}))
  stores = [{ ...store, address: 'Nathan Road' }]
  form.values.name = 'Mei'
  expect(await form.save()).toBe(true)
  expect(form.put).toHaveBeenCalledWith(
    '/stores/4',
    expect.objectContaining({ name: 'Mei', address: 'Nathan Road' }),
  )
})

test('saves nothing into a store that a colleague has deleted, and the app lists it no more', async () => {
  await useContextStore().loadStores()
  const form = openForm(async () => answer({}))
  stores = []
  expect([await form.save(), useContextStore().stores]).toEqual([false, []])
  expect(form.put).not.toHaveBeenCalled()
})

test('forgets an answer that arrives after the form was closed', async () => {
  const form = openForm(async () => ({ code: 0, message: '', data: {} }))
  const save = form.save()
  const mayLeave = form.guard()
  form.abandon()
  expect([await mayLeave, await save, form.saved]).toEqual([false, false, []])
})

test('what is typed for a new store waits until it is saved, given up or begun anew', async () => {
  vi.spyOn(apiClient, 'post').mockImplementation(async (_, body) => answer({ ...(body as Store), id: 5 }))
  vi.mocked(confirmDiscard).mockResolvedValue(true)
  const openNew = () => openForm(async () => answer({}), null)
  for (const end of ['save', 'guard', 'restart'] as const) {
    Object.assign(openNew().values, { name: 'Mei’s East', industry: 'food' })
    await nextTick()
    const reopened = openNew()
    expect([reopened.values.name, reopened.unfinishedSince.value > 0]).toEqual(['Mei’s East', true])
    await reopened[end]()
    expect(openNew().values.name).toBe('')
  }
})

const envelope = (code: number) =>
  ApiError.fromEnvelope({ code, message: 'Choose another name.', data: null })
const httpError = new ApiError('status 400', { isTransportError: true, response: { status: 400, data: {} } })

test.each([
  [envelope(422), 'Choose another name.'],
  [envelope(1003), 'Choose another name.'],
  [envelope(500), t('u.storeForm.saveUnconfirmed')],
  [httpError, t('u.storeForm.saveFailed')],
])('repeats the service’s words only for a refusal (%#)', async (error, text) => {
  vi.useFakeTimers()
  const form = openForm(() => Promise.reject(error))
  form.values.name = 'Mei'
  const saving = form.save()
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  expect(await saving).toBe(false)
  expect(form.formError.value).toBe(text)
})

describe('a new store whose answer is lost', () => {
  const lost = new ApiError('Network Error', { isTransportError: true })
  /** What becomes of the next lists that the app asks for. */
  let lists: ('read' | 'lost')[]

  beforeEach(async () => {
    vi.useFakeTimers()
    lists = []
    vi.spyOn(apiClient, 'get').mockImplementation(async () => {
      if (lists.shift() === 'lost') throw lost
      return answer({ list: stores, total: stores.length })
    })
    vi.spyOn(apiClient, 'post').mockImplementation(async (_, body) => {
      stores = [{ ...(body as Store), id: 4 + stores.length }, ...stores]
      return answer(stores[0])
    })
    await useContextStore().loadStores()
  })
  afterEach(() => void vi.useRealTimers())

  function openNew() {
    const form = openForm(async () => answer({}), null)
    const fill = (name: string) => Object.assign(form.values, { name, industry: 'food' })
    const press = async () => {
      const saving = form.save()
      await vi.advanceTimersByTimeAsync(5000)
      return saving
    }
    return { ...form, fill, press }
  }
  const loseAnswer = (isHeard = true) =>
    vi.mocked(apiClient.post).mockImplementationOnce(async (_, body) => {
      if (isHeard) stores = [{ ...(body as Store), id: 5 }, ...stores]
      throw lost
    })

  test('is found at once among the others, and no older one of its name is taken for it', async () => {
    const form = openNew()
    form.fill(store.name)
    loseAnswer(false)
    expect([await form.press(), form.formError.value]).toEqual([false, t('u.storeForm.saveUnconfirmed')])
    expect([await form.press(), form.saved.map(({ id }) => id)]).toEqual([true, [5]])
  })

  test.each([
    [0, [5]],
    [3600, []],
  ])('is told to whoever comes back to the form, unless that is %i s later', async (later, told) => {
    const first = openNew()
    first.fill('Mei’s East')
    loseAnswer()
    lists = ['read', 'lost']
    expect(await first.press()).toBe(false)
    await useContextStore().loadStores(true)
    vi.advanceTimersByTime(later * 1000)

    const reopened = openNew()
    reopened.open()
    expect([reopened.saved.map(({ id }) => id), reopened.values.name]).toEqual([told, ''])
  })

  test('is still to be saved when it was corrected before the app was closed', async () => {
    const first = openNew()
    first.fill('Mei’s East')
    loseAnswer()
    lists = ['read', 'lost']
    await first.press()
    first.values.address = 'Nathan Road'
    await useContextStore().loadStores(true)

    const reopened = openNew()
    reopened.open()
    expect([reopened.saved, reopened.values.address]).toEqual([[], 'Nathan Road'])
    expect(await reopened.press()).toBe(true)
    expect([apiClient.post, reopened.put].map((call) => vi.mocked(call).mock.calls.length)).toEqual([1, 1])
  })

  test.each([400, 1003])(
    'is made once, and only once, when it was refused (%i) and corrected',
    async (code) => {
      const form = openNew()
      form.fill('Mei’s')
      vi.mocked(apiClient.post).mockRejectedValueOnce(envelope(code))
      expect(await form.press()).toBe(false)
      form.fill('Mei’s East')
      expect([await form.press(), form.saved.map(({ name }) => name)]).toEqual([true, ['Mei’s East']])
      expect(apiClient.post).toHaveBeenCalledTimes(2)
    },
  )

  test('stays as it is when another window makes one, too', async () => {
    const [here, there] = [openNew(), openNew()]
    here.fill('Mei’s East')
    loseAnswer()
    lists = ['read', 'lost']
    await here.press()
    sessionStorage.clear()
    there.fill('Mei’s West')
    expect(await there.press()).toBe(true)
    expect(stores.map(({ name }) => name)).toEqual(['Mei’s West', 'Mei’s East', store.name])
    expect(there.put).not.toHaveBeenCalled()
  })

  test('is not made again, though the list was lost too, the page loaded anew and the words changed', async () => {
    const first = openNew()
    first.fill('Mei’s East')
    loseAnswer()
    lists = ['read', 'lost', 'read', 'lost']
    expect([await first.press(), await first.press()]).toEqual([false, false])

    const reopened = openNew()
    expect([reopened.values.name, reopened.dirty.value]).toEqual(['Mei’s East', true])
    reopened.values.address = 'Nathan Road'
    expect(await reopened.press()).toBe(true)
    expect(reopened.put).toHaveBeenCalledWith(
      '/stores/5',
      expect.objectContaining({ address: 'Nathan Road' }),
    )
    expect(apiClient.post).toHaveBeenCalledTimes(1)
    expect(openNew().dirty.value).toBe(false)
  })

  test('is not changed into the one that is typed over it', async () => {
    const first = openNew()
    first.fill('Mei’s East')
    loseAnswer()
    lists = ['read', 'lost']
    await first.press()
    const reopened = openNew()
    reopened.fill('Mei’s West')
    expect([await reopened.press(), reopened.put.mock.calls]).toEqual([true, []])
    expect(stores.map(({ name }) => name)).toEqual(['Mei’s West', 'Mei’s East', store.name])
  })
})

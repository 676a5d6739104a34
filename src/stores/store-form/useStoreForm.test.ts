import { effectScope, nextTick, shallowReactive } from 'vue'
import { expect, test, vi } from 'vitest'
import type { Store } from '@/core/api/stores'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import { useStoreForm } from './useStoreForm'

const store = { id: 4, name: 'Mei’s', industry: 'food', devices: [] } as unknown as Store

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
  const form = openForm(async () => ({ code: 0, message: '', data: { name: 'Mei' } }))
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

test('forgets an answer that arrives after the form was closed', async () => {
  const form = openForm(async () => ({ code: 0, message: '', data: {} }))
  const save = form.save()
  const mayLeave = form.guard()
  form.abandon()
  expect([await mayLeave, await save, form.saved]).toEqual([false, false, []])
})

const envelope = (code: number) =>
  ApiError.fromEnvelope({ code, message: 'Choose another name.', data: null })
const httpError = new ApiError('status 400', { isTransportError: true, response: { status: 400, data: {} } })

test.each([
  [envelope(422), 'Choose another name.'],
  [envelope(500), t('u.storeForm.saveFailed')],
  [httpError, t('u.storeForm.saveFailed')],
])('repeats the service’s words only for a refusal (%#)', async (error, text) => {
  const form = openForm(() => Promise.reject(error))
  expect(await form.save()).toBe(false)
  expect(form.formError.value).toBe(text)
})

test.each([
  ['stands all the same', [{ ...store, id: 5 }, store], [5]],
  ['does not stand, though another has its name', [store], []],
])('a new store whose answer was lost %s', async (_, listed, saved) => {
  const lists = [[store], listed]
  vi.spyOn(apiClient, 'get').mockImplementation(async () => {
    const list = lists.shift()
    return { code: 0, message: '', data: { list, total: list?.length } } as never
  })
  vi.spyOn(apiClient, 'post').mockRejectedValue(new ApiError('Network Error', { isTransportError: true }))
  await useContextStore().loadStores(true)
  const form = openForm(vi.fn(), null)
  Object.assign(form.values, { name: store.name, industry: 'food' })

  expect(await form.save()).toBe(saved.length > 0)
  expect(form.saved.map(({ id }) => id)).toEqual(saved)
})

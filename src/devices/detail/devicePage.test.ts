import { enableAutoUnmount, mount } from '@vue/test-utils'
import { h } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import type { Device } from '@/core/api/devices'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import { useDevice } from './useDevice'
import { useDeviceForm } from './useDeviceForm'

enableAutoUnmount(afterEach)

const door: Device = { id: 7, storeId: 1, uniqueCode: 'A', status: 'online', name: 'Door', placement: '' }
const answer = (data: unknown) => ({ code: 0, message: '', data }) as never

async function open(others = () => Promise.resolve(answer({ list: [], total: 0 }))) {
  let reading: () => Promise<never> = () => Promise.resolve(answer(door))
  vi.spyOn(apiClient, 'get').mockImplementation((path) => (path === '/devices/7' ? reading() : others()))
  const put = vi.spyOn(apiClient, 'put')
  const pages: { record: ReturnType<typeof useDevice>; form: ReturnType<typeof useDeviceForm> }[] = []
  const Page = {
    setup() {
      const record = useDevice(7)
      pages.push({ record, form: useDeviceForm(record) })
      return () => h('p')
    },
  }
  mount(Page, { global: { plugins: [messageCatalog] } })
  const [page] = pages
  if (!page) throw new Error('no page')
  await vi.waitFor(() => expect(page.record.device.value).toEqual(door))
  const readNext = (next: typeof reading) => void (reading = next)
  return { ...page, put, readNext }
}

it('shows a display while its tasks and the stores are still on their way', async () => {
  const { record } = await open(() => new Promise(() => {}))
  expect([record.reading.value, record.tasksReading.value]).toEqual(['done', 'first'])
})

it('drops a reading that began before a save', async () => {
  const { record, form, put, readNext } = await open()
  let arrive = () => {}
  readNext(() => new Promise((resolve) => (arrive = () => resolve(answer(door)))))
  const early = record.refresh()
  readNext(() => Promise.resolve(answer({ ...door, name: 'Till' })))
  put.mockResolvedValue(answer({ ...door, name: 'Till' }))
  form.fields.value.name = ' Till '
  expect(await form.save()).toBe(true)
  arrive()
  await early
  expect([record.device.value?.name, form.fields.value.name]).toEqual(['Till', 'Till'])
})

it('saves one field without bringing back what another phone has changed since', async () => {
  const { form, put, readNext } = await open()
  put.mockResolvedValue(answer(door))
  readNext(() => Promise.resolve(answer({ ...door, placement: 'Left of the till' })))
  form.fields.value.name = 'Till'
  expect(await form.save()).toBe(true)
  expect(put.mock.lastCall?.[1]).toEqual({ name: 'Till', placement: 'Left of the till' })
})

it('takes a save whose answer was lost for done when the display shows it', async () => {
  const { record, form, put, readNext } = await open()
  put.mockRejectedValue(new ApiError('', { isTransportError: true }))
  form.fields.value.name = 'Till'
  readNext(() => Promise.resolve(answer({ ...door, name: 'Till' })))
  expect(await form.save()).toBe(true)
  expect([form.isChanged.value, record.device.value?.name]).toEqual([false, 'Till'])
})

it('lets go of a display that is gone, with what was typed about it', async () => {
  const { record, form, readNext } = await open()
  const context = useContextStore()
  expect(context.allDevices).toHaveLength(1)
  form.fields.value.name = 'Till'
  const response = { status: 404, data: null }
  readNext(() => Promise.reject(new ApiError('', { isTransportError: true, response })))
  await record.refresh()
  expect([record.reading.value, record.device.value, form.isChanged.value]).toEqual(['gone', null, false])
  expect(context.allDevices).toEqual([])
})

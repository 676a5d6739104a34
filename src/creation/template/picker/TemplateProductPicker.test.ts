import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { messageCatalog } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import { listAllProducts } from '@/products/allProducts'
import type { Product } from '@/products/productRecord'
import type { PickerOptions } from './pickerOptions'
import TemplateProductPicker from './TemplateProductPicker.vue'

vi.mock('@/products/allProducts', () => ({
  listAllProducts: vi.fn(),
  loadStoreCategories: () => Promise.resolve([{ id: 7, storeId: 11, name: 'Noodles' }]),
}))
enableAutoUnmount(afterEach)

const dish = (id: number): Product => ({ id, storeId: 11, name: `Dish ${id}`, price: 40 + id })
const isCapped = { value: false }

beforeEach(() => {
  isCapped.value = false
  vi.mocked(listAllProducts).mockImplementation((_, keyword) =>
    Promise.resolve({ list: keyword ? [dish(9)] : [1, 2, 3].map(dish), capped: isCapped.value }),
  )
  const context = useContextStore()
  context.upsertStore({ id: 11, name: 'Nathan Road' } as never)
  context.storesLoaded = true
})

async function openPicker(options: Partial<PickerOptions> = {}) {
  const picker = mount(TemplateProductPicker, {
    attachTo: document.body,
    props: {
      show: true,
      storeId: 11,
      selected: [],
      ...options,
      'onUpdate:show': (show: boolean | undefined) => void picker.setProps({ show }),
    },
    global: { plugins: [messageCatalog] },
  })
  await flushPromises()
  const boxes = () => [...document.querySelectorAll<HTMLInputElement>('.product input')]
  const press = async (element?: HTMLElement | null) => {
    element?.click()
    await flushPromises()
  }
  const next = () => [...document.querySelectorAll<HTMLButtonElement>('.ui-sheet__footer .ui-btn')].at(-1)
  return { picker, boxes, press, next, picks: () => picker.emitted<[Product[]]>('select')?.at(-1)?.[0] }
}

it('takes no more products than fit, and says so', async () => {
  const { boxes, press, next, picks } = await openPicker({ max: 1 })
  for (const box of boxes().slice(0, 2)) await press(box)
  expect(boxes().map(({ checked }) => checked)).toEqual([true, false, false])
  expect(document.body.textContent).toContain('Select up to 1 products')
  await press(next())
  expect(picks()).toMatchObject([{ id: 1 }])
})

it('shows several picks once more, and begins the next opening with what was taken', async () => {
  const { picker, boxes, press, next, picks } = await openPicker()
  for (const box of boxes()) await press(box)
  await press(next())
  expect(picks()).toBeUndefined()
  await press(document.querySelector<HTMLElement>('[aria-label="Remove product: Dish 2"]'))
  await press(next())
  expect(picks()?.map(({ id }) => id)).toEqual([1, 3])
  expect(picker.props('show')).toBe(false)

  await picker.setProps({ show: true, selected: [dish(3)] })
  await flushPromises()
  expect(boxes().filter(({ checked }) => checked)).toHaveLength(1)
})

it('lets the merchant take all products back', async () => {
  const known = { ...dish(1), categoryId: 7 }
  const { boxes, press, next, picks } = await openPicker({ selected: [known], mode: 'creator' })
  expect(next()?.disabled).toBe(true)
  await press(boxes()[0])
  expect(next()?.textContent).toContain('Remove selected products')
  await press(next())
  expect(picks()).toEqual([])
})

it('asks the service for products that a long list leaves out', async () => {
  vi.useFakeTimers()
  isCapped.value = true
  const { boxes } = await openPicker()
  const field = document.querySelector<HTMLInputElement>('.ui-search input')
  if (field) field.value = 'dish 9'
  field?.dispatchEvent(new Event('input'))
  await nextTick()
  expect(boxes()).toHaveLength(0)
  await vi.advanceTimersByTimeAsync(300)
  vi.useRealTimers()
  await flushPromises()
  expect(boxes()).toHaveLength(1)
})

it('shows what has come, and at the next opening what it had, with the prices of today', async () => {
  let arrive = (_: Product[]) => {}
  vi.mocked(listAllProducts).mockImplementation((_store, _keyword, _options, showFirst) => {
    showFirst?.([dish(1)])
    return new Promise((resolve) => (arrive = (list) => resolve({ list, capped: false })))
  })
  const { picker, boxes, press, next, picks } = await openPicker({ storeId: 12 })
  const selectAll = () => document.querySelector<HTMLInputElement>('.head input')
  expect([boxes().length, selectAll()?.disabled]).toEqual([1, true])
  arrive([1, 2, 3].map(dish))
  await flushPromises()
  expect([boxes().length, selectAll()?.disabled]).toEqual([3, false])

  await picker.setProps({ show: false })
  await picker.setProps({ storeId: 12, show: true })
  expect(boxes()).toHaveLength(3)
  await press(boxes()[0])
  arrive([{ ...dish(1), price: 99 }])
  await flushPromises()
  await press(next())
  expect(picks()).toMatchObject([{ id: 1, price: 99 }])
})

import { flushPromises, mount } from '@vue/test-utils'
import { showToast } from 'vant'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { h } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { listStores, type Store } from '@/core/api/stores'
import { ApiError } from '@/core/http/errors'
import { messageCatalog, t } from '@/core/messages/catalog'
import { useSourceBack } from '@/core/navigation/sourceBack'
import { signInAs } from '@/core/stores/signInAs'
import { useUserStore } from '@/core/stores/user'
import { getGenerationTask } from '@/generation/api'
import {
  createProduct,
  createProductImageTask,
  deleteProduct,
  getProduct,
  listStoreProducts,
  updateProduct,
} from '../api'
import { listStoreCategories } from '../categoryRecord'
import type { Product, ProductPayload } from '../productRecord'
import { useOpenedProduct, type ProductOpening } from './useOpenedProduct'
import { useProductEditor, type ProductEditor } from './useProductEditor'

vi.mock('../api', async (original) => ({
  ...(await original<object>()),
  getProduct: vi.fn(),
  listStoreProducts: vi.fn(),
  createProduct: vi.fn(),
  updateProduct: vi.fn(),
  deleteProduct: vi.fn(),
  createProductImageTask: vi.fn(),
}))
vi.mock('vant')
vi.mock('../categoryRecord')
vi.mock('@/core/api/stores')
vi.mock('@/generation/api')

const JOB = 'tarvo-product-image:1:5'
const photo = { type: 'image' as const, url: '/tea.png' }
const tea: Product = { id: 5, storeId: 11, name: 'Tea', price: 22, media: [photo], updatedAt: 'v1' }
const answer = <T>(data: T) => ({ code: 0, message: '', data })
const lost = new ApiError('', { isTransportError: true })
const conflict = (product: Product) =>
  new ApiError('', { code: 409, data: { reason: 'product_conflict', product } })
const gone = new ApiError('', { code: 404, data: { reason: 'product_not_found' } })

const stores = [
  { id: 11, name: 'Nathan Road', industry: 'food' },
  { id: 12, name: 'Tseung Kwan O', industry: 'food' },
] as Store[]
let stored: Product
const keep = (product: ProductPayload) => (stored = { ...product, id: 5, updatedAt: 'v1' })
/** What stands in the store. */
const list = (...products: Product[]) =>
  vi.mocked(listStoreProducts).mockResolvedValue(answer({ list: products, total: products.length }))
beforeEach(() => {
  vi.resetAllMocks()
  stored = tea
  signInAs(1)
  vi.mocked(listStores).mockResolvedValue(answer({ list: stores, total: 2 }))
  vi.mocked(listStoreCategories).mockResolvedValue(answer([{ id: 3, storeId: 11, name: 'Drinks' }]))
  vi.mocked(getProduct).mockImplementation(async (id) => answer({ ...stored, id }))
  list()
  vi.mocked(createProduct).mockImplementation(async (product) => answer(keep(product)))
  vi.mocked(updateProduct).mockImplementation(async (_, { expectedUpdatedAt: version, ...changes }) => {
    if (version !== stored.updatedAt) throw conflict(stored)
    return answer((stored = { ...stored, ...changes, updatedAt: `${version}+` }))
  })
})
afterEach(() => vi.useRealTimers())

async function visit(address: string) {
  let opening: ProductOpening | undefined
  let editor: ProductEditor | undefined
  const Page = {
    setup() {
      const own = (opening = useOpenedProduct())
      const source = useSourceBack()
      const Editor = { setup: () => ((editor = useProductEditor(own, source)), () => null) }
      return () => (own.stage.value === 'open' ? h(Editor) : null)
    },
  }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/product/create', component: Page },
      { path: '/product/:id', component: Page },
      { path: '/:elsewhere(.*)', component: { render: () => null } },
    ],
  })
  await router.push(address)
  mount(RouterView, { global: { plugins: [router, messageCatalog] } })
  await flushPromises()
  return { stage: () => opening?.stage.value, editor, router }
}

async function open(address: string) {
  const { editor, router } = await visit(address)
  if (!editor) throw new Error('no editor')
  const { product, saves, conflicts, photo: image, leaving, ...others } = editor
  return { ...others, ...product, ...saves, ...conflicts, ...image, ...leaving, router }
}
type Opened = Awaited<ReturnType<typeof open>>

function fill({ form }: Opened, name = 'Tea'): void {
  form.value.name = name
  form.value.media = [photo]
}

it.each([
  ['is lost', () => Promise.reject(lost)],
  ['says success without the product', async () => answer(null as never)],
])(
  'makes one product, though the answer %s, the page is loaded anew and the words change',
  async (_, fail) => {
    vi.useFakeTimers()
    const editor = await open('/product/create?storeId=11&categoryId=3')
    fill(editor)
    vi.mocked(createProduct).mockImplementationOnce((product) => {
      list(keep(product)).mockRejectedValueOnce(lost)
      return fail()
    })
    expect([await editor.save(), editor.error.value]).toEqual([false, t('prod.saveUnconfirmed')])

    editor.form.value.name = 'Iced tea'
    await flushPromises()

    const reloaded = await open('/product/create')
    expect([reloaded.form.value.name, reloaded.dirty.value]).toEqual(['Iced tea', true])
    reloaded.form.value.price = '24'
    reloaded.selectStore(12)
    const saving = reloaded.save()
    await vi.advanceTimersByTimeAsync(5000)
    expect(await saving).toBe(true)
    expect([stored.price, reloaded.savedId.value, reloaded.dirty.value]).toEqual([24, 5, false])
    expect(createProduct).toHaveBeenCalledTimes(1)
    expect((await open('/product/create')).form.value.name).toBe('')
  },
)

describe('a new product whose answer was lost, when the app is opened again', () => {
  beforeEach(async () => {
    const editor = await open('/product/create?storeId=11')
    fill(editor)
    vi.mocked(createProduct).mockRejectedValueOnce(lost)
    await editor.save()
    list({ ...vi.mocked(createProduct).mock.lastCall?.[0], id: 5 } as Product)
  })

  it('makes room for the next one, wherever that is sold, once it is known to stand', async () => {
    const next = await open('/product/create?storeId=12')
    expect([next.form.value.name, next.form.value.storeId, next.isStoreFixed.value]).toEqual(['', 12, false])
    expect((await open('/product/create?storeId=11')).dirty.value).toBe(false)
    expect(showToast).toHaveBeenCalledExactlyOnceWith(t('prod.savedBefore', { name: 'Tea' }))
  })

  it('is not changed into the one that is typed over it', async () => {
    vi.mocked(listStoreProducts).mockRejectedValueOnce(lost)
    const next = await open('/product/create?storeId=11')
    expect([next.form.value.name, next.error.value]).toEqual(['Tea', t('prod.saveUnconfirmed')])
    next.form.value.name = 'Soup'
    expect(await next.save()).toBe(true)
    expect(vi.mocked(createProduct).mock.calls.map(([{ name }]) => name)).toEqual(['Tea', 'Soup'])
    expect(updateProduct).not.toHaveBeenCalled()
  })
})

it.each<[string, (editor: Opened) => unknown, string]>([
  ['waits for the merchant in its store', () => {}, 'Tea'],
  ['is gone once they begin anew', ({ restart }) => restart(), ''],
  ['is gone once it is saved', ({ save }) => save(), ''],
  [
    'is gone once they leave without it',
    async ({ router, leave }) => {
      await router.push('/devices')
      leave()
    },
    '',
  ],
])('what is typed for a new product %s', async (_, act, kept) => {
  fill(await open('/product/create?storeId=11'))
  await flushPromises()
  const reopened = await open('/product/create?storeId=11')
  expect([reopened.form.value.name, reopened.unfinishedSince.value > 0]).toEqual(['Tea', true])
  await act(reopened)
  await flushPromises()
  expect((await open('/product/create?storeId=12')).form.value.name).toBe('')
  expect((await open('/product/create?storeId=11')).form.value.name).toBe(kept)
})

it.each<[string, (editor: Opened) => unknown, string]>([
  ['waits until it is opened again', () => {}, '24'],
  ['is gone once they begin anew', ({ restart }) => restart(), '22'],
  ['is gone once it is saved', ({ save }) => save(), '24'],
  ['is known to be saved, though nobody heard the answer', () => (stored = { ...tea, price: 24 }), '24'],
  [
    'is gone once they leave without it',
    async ({ router, leave }) => {
      await router.push('/devices')
      leave()
    },
    '22',
  ],
  ['is no concern of another merchant', () => signInAs(2), '22'],
])('what is changed of a product %s', async (state, act, price) => {
  const editor = await open('/product/5')
  editor.form.value.price = '24'
  await flushPromises()
  expect((await open('/product/6')).dirty.value).toBe(false)

  const reopened = await open('/product/5')
  expect([String(reopened.form.value.price), reopened.unfinishedSince.value > 0]).toEqual(['24', true])
  await act(reopened)
  await flushPromises()
  const last = await open('/product/5')
  expect([String(last.form.value.price), last.dirty.value]).toEqual([price, state.startsWith('waits')])
})

it('asks about what a colleague has saved since a session ended on changes', async () => {
  const editor = await open('/product/5')
  editor.form.value.price = '24'
  editor.form.value.media = [photo, { type: 'image', url: '/iced.png' }]
  await flushPromises()
  useUserStore().logout()
  await flushPromises()
  stored = { ...tea, description: 'Pressed when you order.', updatedAt: 'v2' }

  signInAs(1)
  const reopened = await open('/product/5')
  expect([await reopened.save(), reopened.conflict.value?.latest]).toEqual([false, stored])
  await reopened.keepMine()
  expect(stored).toMatchObject({ price: 24, description: 'Pressed when you order.', media: { length: 2 } })
})

it('saves what was typed last, though an earlier save arrived unheard before the app was opened again', async () => {
  vi.useFakeTimers()
  const editor = await open('/product/5')
  editor.form.value.price = '24'
  vi.mocked(updateProduct).mockRejectedValueOnce(lost)
  const saving = editor.save()
  await vi.advanceTimersByTimeAsync(3000)
  expect(await saving).toBe(false)
  stored = { ...tea, ...vi.mocked(updateProduct).mock.lastCall?.[1], updatedAt: 'v2' }
  editor.form.value.price = '22'
  editor.form.value.name = 'Iced tea'
  await flushPromises()

  const reopened = await open('/product/5')
  expect([await reopened.save(), stored.price, stored.name]).toEqual([true, 22, 'Iced tea'])
})

it('takes an AI photo in beside changes that were left before', async () => {
  const editor = await open('/product/5')
  editor.form.value.price = '24'
  await flushPromises()
  localStorage.setItem(JOB, JSON.stringify({ taskId: 77, started: Date.now() }))
  const resultData = { images: ['/ai.png'] }
  vi.mocked(getGenerationTask).mockResolvedValue(answer({ id: 77, status: 'done', resultData }))
  const { form } = await open('/product/5')
  expect([form.value.price, form.value.media.length]).toEqual(['24', 2])
})

it('finds the product that it has made at once, though the answer was lost', async () => {
  const editor = await open('/product/create?storeId=11')
  fill(editor)
  vi.mocked(createProduct).mockImplementationOnce(async (product) => {
    list(keep(product))
    throw lost
  })
  expect([await editor.save(), editor.savedId.value]).toEqual([true, 5])
})

it('makes a copy beside all that look the same, though nobody heard of it at first', async () => {
  vi.useFakeTimers()
  list(tea, { ...tea, id: 6 })
  const editor = await open('/product/create?storeId=11')
  editor.copyProduct(tea)
  vi.mocked(createProduct).mockRejectedValueOnce(lost)
  expect(await editor.save()).toBe(false)
  const saving = editor.save()
  await vi.advanceTimersByTimeAsync(5000)
  expect([await saving, vi.mocked(createProduct).mock.calls.length]).toEqual([true, 2])
})

it.each<[string, () => void, object, (editor: Opened) => void]>([
  [
    'category',
    () => vi.mocked(listStoreCategories).mockResolvedValue(answer([])),
    { category: 'prod.categoryUnavailable' },
    ({ form }) => (form.value.categoryId = 0),
  ],
  [
    'store',
    () => vi.mocked(listStores).mockResolvedValue(answer({ list: stores.slice(1), total: 1 })),
    { store: 'prod.storeUnavailable' },
    ({ selectStore }) => selectStore(12),
  ],
])('names a %s that a colleague has deleted, and saves in another', async (_, remove, problems, change) => {
  const editor = await open('/product/create?storeId=11&categoryId=3')
  fill(editor)
  remove()
  vi.mocked(createProduct).mockRejectedValueOnce(new ApiError('Not found', { code: 404 }))
  expect(await editor.save()).toBe(false)
  expect([editor.fieldErrors.value, editor.error.value]).toEqual([problems, ''])
  change(editor)
  await flushPromises()
  expect(await editor.save()).toBe(true)
})

it.each([400, 1003])('sends a new product as it was corrected after a refusal (%i)', async (code) => {
  const editor = await open('/product/create')
  fill(editor, 'Best tea')
  vi.mocked(createProduct).mockRejectedValueOnce(new ApiError('Choose another name.', { code }))
  expect([await editor.save(), editor.error.value]).toEqual([false, 'Choose another name.'])
  editor.form.value.name = 'Tea'
  expect([await editor.save(), stored.name]).toEqual([true, 'Tea'])
})

it('changes the product that it has just made when the service stored something else', async () => {
  const editor = await open('/product/create')
  fill(editor)
  vi.mocked(createProduct).mockResolvedValueOnce(answer({ ...tea, name: 'Te' }))
  stored = tea
  expect([await editor.save(), editor.form.value.name, editor.dirty.value]).toEqual([false, 'Tea', true])
  expect(await editor.save()).toBe(true)
  expect(createProduct).toHaveBeenCalledTimes(1)
})

it('lays only what was changed here over what somebody else saved', async () => {
  const editor = await open('/product/5')
  stored = { ...tea, description: 'Pressed when you order.', updatedAt: 'v2' }
  editor.form.value.price = '24'
  expect([await editor.save(), editor.conflict.value?.latest]).toEqual([false, stored])
  expect(await editor.keepMine()).toBe('save')
  expect(stored).toMatchObject({ price: 24, description: 'Pressed when you order.' })
  expect(Object.keys(vi.mocked(updateProduct).mock.lastCall?.[1] ?? {}).sort()).toEqual([
    'discountPrice',
    'expectedUpdatedAt',
    'memberPrice',
    'portions',
    'price',
    'priceOnRequest',
  ])
})

it.each(['Iced tea', 'Iced lemon tea'])(
  'takes its own earlier save, whose answer was lost, for no conflict, and saves "%s"',
  async (name) => {
    vi.useFakeTimers()
    const editor = await open('/product/5')
    editor.form.value.name = 'Iced tea'
    vi.mocked(updateProduct).mockImplementationOnce(async (_, { expectedUpdatedAt: __, ...changes }) => {
      stored = { ...stored, ...changes, updatedAt: 'v2' }
      throw lost
    })
    vi.mocked(getProduct).mockRejectedValueOnce(lost).mockRejectedValueOnce(lost)
    const saving = editor.save()
    await vi.advanceTimersByTimeAsync(3000)
    expect(await saving).toBe(false)
    editor.form.value.name = name
    expect(await editor.save()).toBe(true)
    expect([editor.conflict.value, editor.dirty.value, stored.name]).toEqual([null, false, name])
  },
)

it.each([
  ['saved', async (editor: Opened) => editor.save('leave'), true, '/devices', 'Iced tea'],
  ['discarded', async () => true, true, '/devices', 'Tea'],
  ['neither', async () => true, false, '/product/5', 'Tea'],
])('holds the way out back until unsaved input is %s', async (_, decide, goes, path, name) => {
  const editor = await open('/product/5')
  editor.form.value.name = 'Iced tea'
  await editor.router.push('/devices')
  expect([editor.isAsking.value, editor.router.currentRoute.value.path]).toEqual([true, '/product/5'])
  await decide(editor)
  if (goes) editor.leave()
  else editor.stay()
  await flushPromises()
  expect([editor.router.currentRoute.value.path, stored.name]).toEqual([path, name])
  expect(listStores).toHaveBeenCalledTimes(1)
})

it('goes on with the way out once a conflict on it is settled, and stays for the latest version', async () => {
  const editor = await open('/product/5')
  for (const settle of [editor.loadLatest, editor.keepMine]) {
    stored = { ...stored, updatedAt: `${stored.updatedAt}, elsewhere` }
    editor.form.value.name = 'Iced tea'
    await editor.router.push('/devices')
    await editor.save('leave')
    expect([editor.isAsking.value, editor.router.currentRoute.value.path]).toEqual([false, '/product/5'])
    await settle()
    await flushPromises()
  }
  expect([editor.router.currentRoute.value.path, stored.name]).toEqual(['/devices', 'Iced tea'])
})

it.each<[string, ApiError | null, true | string, boolean]>([
  ['is deleted', null, true, false],
  ['was deleted by a colleague', gone, true, false],
  ['is deleted without an answer', lost, true, false],
  ['is still needed', new ApiError('In use.', { code: 409, data: null }), 'In use.', true],
])('a product that %s no longer holds the merchant back once it is gone', async (_, failure, told, holds) => {
  const editor = await open('/product/5')
  editor.form.value.name = 'Iced tea'
  if (told === true) vi.mocked(getProduct).mockRejectedValue(gone)
  if (failure) vi.mocked(deleteProduct).mockRejectedValue(failure)
  else vi.mocked(deleteProduct).mockResolvedValue(answer(null))
  expect(await editor.remove()).toBe(told)
  await editor.router.push('/products')
  expect(editor.isAsking.value).toBe(holds)
})

it('tells its own earlier deletion, whose answer was lost, as done', async () => {
  vi.useFakeTimers()
  const { editor, stage } = await visit('/product/5')
  vi.mocked(getProduct).mockRejectedValue(lost)
  vi.mocked(deleteProduct).mockRejectedValueOnce(lost).mockRejectedValue(gone)
  const removing = editor?.remove()
  await vi.advanceTimersByTimeAsync(3000)
  expect(await removing).toBe(t('common.unconfirmed'))
  expect([await editor?.remove(), stage()]).toEqual([true, 'open'])
})

it('saves a new product for its AI photo, stays on the page and adds the photo', async () => {
  vi.useFakeTimers()
  const editor = await open('/product/create')
  editor.form.value.name = 'Tea'
  vi.mocked(createProductImageTask).mockResolvedValue(answer({ taskId: 77 }))
  vi.mocked(getGenerationTask).mockResolvedValue(answer({ id: 77, status: 'processing' }))
  await editor.generateImage()
  expect([editor.router.currentRoute.value.path, editor.generating.value]).toEqual(['/product/5', true])
  expect(getProduct).not.toHaveBeenCalled()
  expect(createProductImageTask).toHaveBeenCalledWith({
    requestId: expect.any(String),
    name: 'Tea',
    description: '',
    productId: 5,
  })

  const resultData = JSON.stringify({ images: ['/ai.png'] })
  vi.mocked(getGenerationTask).mockResolvedValue(answer({ id: 77, status: 'done', resultData }))
  await vi.advanceTimersByTimeAsync(2500)
  expect([editor.generating.value, editor.form.value.media, editor.dirty.value]).toEqual([
    false,
    [{ type: 'image', url: '/ai.png' }],
    true,
  ])
})

it.each([
  // The first request may still be on its way.
  ['the same AI photo, though its product has a new name, at once', 0, 'Tea'],
  ['an AI photo of the new name later', 120_000, 'Iced tea'],
])('asks for %s after a lost answer', async (_, wait, name) => {
  vi.mocked(createProductImageTask)
    .mockRejectedValueOnce(lost)
    .mockResolvedValue(answer({ taskId: 77 }))
  vi.mocked(getGenerationTask).mockResolvedValue(answer({ id: 77, status: 'processing' }))
  const editor = await open('/product/5')
  await editor.generateImage()
  const reopened = await open('/product/5')
  expect([reopened.locked.value, reopened.error.value]).toEqual([false, t('prod.aiUnconfirmed')])
  reopened.form.value.name = 'Iced tea'
  vi.setSystemTime(Date.now() + wait)
  await reopened.generateImage()
  const names = vi.mocked(createProductImageTask).mock.calls.map(([photo]) => photo.name)
  expect([names, reopened.locked.value]).toEqual([['Tea', name], true])
})

it('reads the categories again for an AI photo, when they did not come at first', async () => {
  vi.mocked(listStoreCategories).mockRejectedValueOnce(lost)
  vi.mocked(createProductImageTask).mockResolvedValue(answer({ taskId: 77 }))
  const editor = await open('/product/5')
  expect(editor.canSave.value).toBe(false)
  await editor.generateImage()
  expect(createProductImageTask).toHaveBeenCalledTimes(1)
})

it.each([
  ['is done, and in the product already', { status: 'done', resultData: { images: [photo.url] } }, ''],
  ['failed', { status: 'failed' }, 'productPage.aiGenFailed'],
  ['is known to nobody', gone, 'prod.aiUnconfirmed'],
])('an AI photo that %s is found on the next visit and locks nothing any more', async (_, task, error) => {
  localStorage.setItem(JOB, JSON.stringify({ taskId: 77, started: Date.now() }))
  if (task instanceof Error) vi.mocked(getGenerationTask).mockRejectedValue(task)
  else vi.mocked(getGenerationTask).mockResolvedValue(answer({ id: 77, ...task } as never))
  const editor = await open('/product/5')
  await flushPromises()
  expect([editor.locked.value, editor.dirty.value, localStorage.getItem(JOB)]).toEqual([false, false, null])
  expect(editor.error.value).toBe(error && t(error))
})

it('keeps waiting for an AI photo while the service cannot say how far it is', async () => {
  localStorage.setItem(JOB, JSON.stringify({ taskId: 77, started: Date.now() }))
  vi.mocked(getGenerationTask).mockRejectedValue(lost)
  const editor = await open('/product/5')
  await flushPromises()
  expect([editor.locked.value, editor.error.value, localStorage.getItem(JOB) !== null]).toEqual([
    true,
    '',
    true,
  ])
})

it('opens for work when an AI photo takes too long, and takes the photo in beside what was typed', async () => {
  vi.useFakeTimers()
  localStorage.setItem(JOB, JSON.stringify({ taskId: 77, started: Date.now() }))
  vi.mocked(getGenerationTask).mockRejectedValue(lost)
  const editor = await open('/product/5')
  expect(editor.locked.value).toBe(true)
  await vi.advanceTimersByTimeAsync(603_000)
  expect([editor.locked.value, editor.error.value]).toEqual([false, t('prod.aiUnconfirmed')])

  editor.form.value.name = 'Iced tea'
  const late = { type: 'image' as const, url: '/ai.png' }
  stored = { ...tea, media: [photo, late], updatedAt: 'v2' }
  const resultData = { images: [late.url] }
  vi.mocked(getGenerationTask).mockResolvedValue(answer({ id: 77, status: 'done', resultData }))
  await vi.advanceTimersByTimeAsync(15_000)
  expect([editor.form.value.name, editor.form.value.media]).toEqual(['Iced tea', [photo, late]])
  expect([await editor.save(), editor.conflict.value, stored.name]).toEqual([true, null, 'Iced tea'])
})

it.each([
  [23, 0],
  [25, 1],
])('%i hours after an AI photo that never came, %i may be ordered', async (hours, orders) => {
  localStorage.setItem(JOB, JSON.stringify({ taskId: 77, started: Date.now() - hours * 3600_000 }))
  vi.mocked(getGenerationTask).mockResolvedValue(answer({ id: 77, status: 'processing' }))
  vi.mocked(createProductImageTask).mockResolvedValue(answer({ taskId: 78 }))
  const editor = await open('/product/5')
  expect(editor.locked.value).toBe(false)
  await editor.generateImage()
  expect([vi.mocked(createProductImageTask).mock.calls.length, editor.locked.value]).toEqual([
    orders,
    orders > 0,
  ])
})

it.each([
  ['a deleted product', '/product/5', () => vi.mocked(getProduct).mockRejectedValue(gone), 'missing'],
  ['a product of somebody else', '/product/5', () => (stored = { ...tea, storeId: 99 }), 'failed'],
  ['no product at all', '/product/tea', () => {}, 'failed'],
  ['a store of somebody else', '/product/create?storeId=99', () => {}, 'failed'],
])('says so when the address leads to %s', async (_, address, arrange, stage) => {
  arrange()
  expect((await visit(address)).stage()).toBe(stage)
})

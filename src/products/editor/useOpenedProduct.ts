import { ref, shallowRef, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { showToast } from 'vant'
import { latestWins } from '@/core/async/latestWins'
import { t } from '@/core/messages/catalog'
import { isId } from '@/core/records'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { getProduct, isProductNotFound } from '../api'
import type { Product } from '../productRecord'
import { isStoredAsSent } from './editorRules'
import { emptyProductForm, formToPayload, usesPortions, type ProductForm } from './form/productForm'
import { templateTypeForIndustry } from './form/productTypes'
import { unfinishedProducts, type NewProduct } from './newProduct'
import { imageJobOf } from './photo/imageJob'
import { changesOf, type ProductChanges } from './productChanges'

/** A product of the merchant's, or the beginning of a new one. */
export type OpenedProduct =
  { stored: Product; changes?: ProductChanges } | { blank: ProductForm; unfinished?: NewProduct }
export type ProductOpening = ReturnType<typeof useOpenedProduct>

/** What the page's address leads to. An editor stands on the page only while something is open. */
export function useOpenedProduct() {
  const route = useRoute()
  const router = useRouter()
  const context = useContextStore()
  const user = useUserStore()
  const begin = latestWins()
  const stage = ref<'loading' | 'failed' | 'missing' | 'open'>('loading')
  const failure = shallowRef<unknown>(null)
  const opened = shallowRef<OpenedProduct>({ blank: emptyProductForm() })
  /** 0 for a new product. */
  let openedId = 0

  async function load(): Promise<void> {
    const isCurrent = begin()
    stage.value = 'loading'
    openedId = Number(route.params.id ?? 0)
    // The session has ended, and the sign-in page is on its way.
    if (!user.userInfo) return
    try {
      await context.loadStores(true, { silent: true })
      if (!isCurrent()) return
      if (context.storesError) throw context.storesFailure
      const found: OpenedProduct =
        route.params.id === undefined ? await newOne(isCurrent) : await read(openedId)
      if (!isCurrent()) return
      const { storeId } = 'stored' in found ? found.stored : found.blank
      if (storeId) context.selectStore(storeId)
      opened.value = found
      stage.value = 'open'
    } catch (error) {
      if (!isCurrent()) return
      failure.value = error
      if (isProductNotFound(error)) markMissing()
      else stage.value = 'failed'
    }
  }

  const ownStore = (id: number) => context.stores.find((store) => store.id === id)

  async function read(id: number): Promise<OpenedProduct> {
    if (!isId(id)) throw new Error('no product has this address')
    const kept = changesOf(user.userInfo?.id, id)
    const { data } = await getProduct(id, { silent: true })
    if (data.id !== id || !ownStore(data.storeId)) throw new Error('another product')
    const changes = kept.read()
    if (!changes) return { stored: data }
    const { form, base } = changes
    if (!isStoredAsSent(formToPayload(form, usesPortions(form)), data)) return { stored: base, changes }
    // They were saved without an answer.
    kept.remove()
    return { stored: data }
  }

  async function newOne(isCurrent: () => boolean): Promise<OpenedProduct> {
    const { storeId, categoryId } = route.query
    const id = storeId === undefined ? (context.currentStoreId ?? 0) : Number(storeId) || 0
    const store = ownStore(id)
    if (id && !store) throw new Error('a store of somebody else')
    const blank = {
      ...emptyProductForm(id, Number(categoryId) || 0),
      templateType: templateTypeForIndustry(store?.industry),
    }
    return { blank, unfinished: await unfinishedIn(id, isCurrent) }
  }

  /** What was left unfinished in a store. Of what arrived after all, the merchant is only told. */
  async function unfinishedIn(storeId: number, isCurrent: () => boolean): Promise<NewProduct | undefined> {
    const drafts = unfinishedProducts(user.userInfo?.id)
    const arrived = await Promise.all(drafts.map((draft) => draft.hasArrived()))
    if (!isCurrent()) return undefined
    for (const { kept, end } of drafts.filter((_, place) => arrived[place])) {
      end()
      showToast(t('prod.savedBefore', { name: kept?.form.name }))
    }
    return drafts.find(({ kept }, place) => !arrived[place] && kept?.form.storeId === storeId)
  }

  /** The product is gone for good, and nobody waits for a photo of it. */
  function markMissing(): void {
    imageJobOf(user.userInfo?.id, openedId).remove()
    changesOf(user.userInfo?.id, openedId).remove()
    stage.value = 'missing'
  }

  /** Gives a product that was just created its own address; it stays open as it is. */
  async function moveTo(id: number): Promise<void> {
    openedId = id
    if (route.params.id === undefined) await router.replace(`/product/${id}`)
  }

  watch(
    () => [user.userInfo?.id, route.params.id, route.query.storeId] as const,
    ([userId, id], before) => {
      // A new product that was saved gets an address of its own, and is open already.
      const isOpenAlready = userId === before?.[0] && id !== undefined && Number(id) === openedId
      if (!isOpenAlready) void load()
    },
    { immediate: true },
  )

  return { stage, failure, opened, load, markMissing, moveTo }
}

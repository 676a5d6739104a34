import { computed, ref, watch } from 'vue'
import { showToast } from 'vant'
import { useRoute, useRouter } from 'vue-router'
import type { Product } from '@/core/api/productRecord'
import { deleteProduct, getProduct, isProductNotFound } from '@/core/api/products'
import { latestWins } from '@/core/async/latestWins'
import { t } from '@/core/messages/catalog'
import { isId } from '@/core/records'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { askBeforeUnload } from '@/ui/sheets/askBeforeUnload'
import { clientErrorText } from '../categories'
import { PRODUCT_MEDIA_MAX } from '../mediaFiles'
import { emptyProductForm } from '../productForm'
import { templateTypeForIndustry } from '../productTypes'
import { copiedForm, editorProblems } from './editorRules'
import { useProductImage } from './photo/useProductImage'
import { useLeaving } from './useLeaving'
import { useProductForm } from './useProductForm'
import { useSaving, type SaveIntent } from './useSaving'
import { useStoreCategories } from './useStoreCategories'

export type ProductEditor = ReturnType<typeof useProductEditor>

/** A product from the first letter to the saved record, whoever else edits it. */
export function useProductEditor() {
  const route = useRoute()
  const router = useRouter()
  const context = useContextStore()
  const user = useUserStore()
  const begin = latestWins()
  /** Asked after every wait: an answer counts only for the product that was shown before it. */
  let isStillShown = () => false
  const whileShown = () => isStillShown

  const stage = ref<'loading' | 'failed' | 'missing' | 'loaded'>('loading')
  const error = ref('')
  const uploading = ref(false)
  const deleting = ref(false)

  const record = useProductForm()
  const { form, usePortions, savedId, revision } = record
  const categories = useStoreCategories(() => form.value.storeId)
  const photo = useProductImage({ record, error, whileShown, markMissing })
  const saves = useSaving({
    record,
    error,
    whileShown,
    adopt,
    markMissing,
    problemsNow: (mayLackMedia) => {
      const known = { storeIds: context.stores.map(({ id }) => id), categories: categories.list.value }
      return editorProblems(form.value, usePortions.value, known, mayLackMedia)
    },
  })

  /** A product stays in the store in which it is, or may be, saved. */
  const isStoreFixed = computed(() => savedId.value > 0 || saves.mayStand.value)
  /** What the merchant has to wait for before anything else, even before leaving. */
  const isWorking = computed(
    () =>
      saves.saving.value ||
      saves.resolving.value ||
      deleting.value ||
      photo.starting.value ||
      categories.adding.value,
  )
  const busy = computed(() => isWorking.value || uploading.value)
  const locked = computed(() => busy.value || photo.generating.value)
  const dirty = computed(() => stage.value === 'loaded' && record.isChanged.value)
  const canSave = computed(
    () =>
      stage.value === 'loaded' &&
      !locked.value &&
      !saves.conflict.value &&
      !categories.loading.value &&
      !categories.failed.value,
  )

  const leaving = useLeaving({
    isWorking: () => isWorking.value,
    hasUnsaved: () => dirty.value || uploading.value,
    release() {
      record.settle()
      uploading.value = false
    },
    staysAt: ({ path }) => savedId.value > 0 && path === `/product/${savedId.value}`,
  })
  askBeforeUnload(() => dirty.value || busy.value)

  function adopt(product: Product): void {
    record.apply(product)
    void categories.load()
  }

  /** The product is gone for good. */
  function markMissing(): void {
    photo.clear(savedId.value || Number(route.params.id))
    saves.reset()
    error.value = ''
    stage.value = 'missing'
    leaving.finishLeave(true)
  }

  async function load(): Promise<void> {
    const isCurrent = (isStillShown = begin())
    stage.value = 'loading'
    error.value = ''
    uploading.value = false
    deleting.value = false
    leaving.finishLeave(false)
    photo.forget()
    saves.reset()
    record.start()
    void categories.load()
    try {
      await context.loadStores(true, { silent: true })
      if (!isCurrent()) return
      if (context.storesError) throw new Error('no list of stores')
      if (route.params.id === undefined) startNew()
      else {
        const product = await read(Number(route.params.id))
        if (!isCurrent()) return
        record.apply(product)
        photo.resume()
      }
      if (form.value.storeId) context.selectStore(form.value.storeId)
      stage.value = 'loaded'
      void categories.load()
    } catch (failure) {
      if (!isCurrent()) return
      if (isProductNotFound(failure)) markMissing()
      else stage.value = 'failed'
    }
  }

  const ownStore = (id: number) => context.stores.find((store) => store.id === id)

  async function read(id: number): Promise<Product> {
    if (!isId(id)) throw new Error('no product has this address')
    const { data } = await getProduct(id, { silent: true })
    if (data.id !== id || !ownStore(data.storeId)) throw new Error('another product')
    return data
  }

  function startNew(): void {
    const { storeId, categoryId } = route.query
    const id = storeId === undefined ? (context.currentStoreId ?? 0) : Number(storeId) || 0
    const store = ownStore(id)
    if (id && !store) throw new Error('a store of somebody else')
    const blank = emptyProductForm(id, Number(categoryId) || 0)
    record.start({ ...blank, templateType: templateTypeForIndustry(store?.industry) })
  }

  // A product that was just created has an address of its own, and stands there already.
  watch(
    () => [user.userInfo?.id, route.params.id, route.query.storeId] as const,
    ([userId, id], before) => {
      const isShown = userId === before?.[0] && id !== undefined && Number(id) === savedId.value
      if (!isShown) void load()
    },
    { immediate: true },
  )

  function selectStore(id: number): void {
    const store = ownStore(id)
    if (isStoreFixed.value || locked.value || !store) return
    const { templateType } = form.value
    form.value.storeId = id
    form.value.categoryId = 0
    if (templateType === 'general') form.value.templateType = templateTypeForIndustry(store.industry)
    context.selectStore(id)
    revision.value++
    void categories.load()
  }

  function setType(type: string): void {
    if (locked.value) return
    form.value.templateType = type
    if (type === 'food') return
    usePortions.value = false
    form.value.portions = []
  }

  /** In the merchant's language, as customers read them. */
  function togglePortions(): void {
    const names = ['portionLarge', 'portionMedium', 'portionSmall'].map((size) => t(`productPage.${size}`))
    const blank = { price: '', discountPrice: '', memberPrice: '' }
    form.value.portions = usePortions.value ? names.map((name) => ({ name, ...blank })) : []
  }

  async function addCategory(name: string): Promise<void> {
    const isCurrent = whileShown()
    const added = await categories.add(name)
    if (isCurrent() && categories.list.value.some(({ id }) => id === added)) form.value.categoryId = added
  }

  function copyProduct(product: Product): void {
    if (savedId.value || locked.value || !ownStore(product.storeId)) return
    record.replace(copiedForm(product, form.value, categories.list.value))
    showToast(t('productPage.copiedFrom', { name: product.name }))
  }

  async function save(intent: SaveIntent = 'save'): Promise<boolean> {
    if (!canSave.value) return false
    const isSaved = await saves.save(intent)
    // The conflict is asked about in a sheet of its own.
    if (saves.conflict.value) leaving.showLeave.value = false
    if (isSaved && intent !== 'generate') showToast(t('prod.saved'))
    return isSaved
  }

  async function keepMine(): Promise<SaveIntent | null> {
    const intent = await saves.keepMine()
    const { categoryId } = form.value
    // Elsewhere the product may have moved to a category that is newer than the list here.
    if (intent && categoryId && !categories.list.value.some(({ id }) => id === categoryId))
      void categories.load()
    if (intent === 'generate') await startPhoto()
    else if (intent) showToast(t('prod.saved'))
    if (intent === 'leave') leaving.finishLeave(true)
    return intent
  }

  function loadLatest(): void {
    const latest = saves.conflict.value?.latest
    dismissConflict()
    if (latest) adopt(latest)
  }

  function dismissConflict(): void {
    saves.closeConflict()
    leaving.finishLeave(false)
  }

  async function generateImage(): Promise<void> {
    if (locked.value || form.value.media.length >= PRODUCT_MEDIA_MAX) return
    if (await save('generate')) await startPhoto()
  }

  async function startPhoto(): Promise<void> {
    if (route.params.id === undefined) await router.replace(`/product/${savedId.value}`)
    await photo.start()
  }

  /** True when the product is gone, else why not. */
  async function remove(): Promise<boolean | string> {
    if (!savedId.value || locked.value) return false
    const isCurrent = whileShown()
    deleting.value = true
    try {
      await deleteProduct(savedId.value, { silent: true })
      if (!isCurrent()) return false
      record.settle()
      photo.clear(savedId.value)
      showToast(t('prod.deleted'))
      return true
    } catch (failure) {
      if (!isCurrent()) return false
      if (!isProductNotFound(failure)) return clientErrorText(failure, t('prod.actionFailed'))
      markMissing()
      return true
    } finally {
      if (isCurrent()) deleting.value = false
    }
  }

  const { saving, resolving, problems: fieldErrors, conflict, conflictError, conflictMedia } = saves
  const { isAdmin, genModel, generating } = photo
  const { showLeave, leaveBy, finishLeave } = leaving
  return {
    stage,
    error,
    busy,
    locked,
    dirty,
    canSave,
    load,

    form,
    usePortions,
    savedId,
    revision,
    categories,
    isStoreFixed,
    selectStore,
    setType,
    togglePortions,
    addCategory,
    copyProduct,
    uploading,

    save,
    saving,
    fieldErrors,
    conflict,
    conflictError,
    conflictMedia,
    resolving,
    keepMine,
    loadLatest,
    dismissConflict,

    isAdmin,
    genModel,
    generating,
    generateImage,

    remove,
    showLeave,
    leaveBy,
    finishLeave,
  }
}

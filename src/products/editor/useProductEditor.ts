import { computed, ref, watch } from 'vue'
import { showToast } from 'vant'
import { applyChange } from '@/core/async/applyChange'
import { latestWins } from '@/core/async/latestWins'
import { isRefused } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import type { SourceBack } from '@/core/navigation/sourceBack'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { useLeaveMenu } from '@/ui/menus/useLeaveMenu'
import { askBeforeUnload } from '@/ui/sheets/askBeforeUnload'
import { deleteProduct, getProduct, isProductNotFound } from '../api'
import type { Product } from '../productRecord'
import { copiedForm, editorProblems } from './editorRules'
import type { EditorVisit, SaveIntent } from './editorVisit'
import { templateTypeForIndustry } from './form/productTypes'
import { useProductForm } from './form/useProductForm'
import { PRODUCT_MEDIA_MAX } from './media/mediaFiles'
import { newProduct } from './newProduct'
import { useProductImage } from './photo/useProductImage'
import { changesOf } from './productChanges'
import { useConflict } from './useConflict'
import type { ProductOpening } from './useOpenedProduct'
import { useSaving } from './useSaving'
import { useSending } from './useSending'
import { useStoreCategories } from './useStoreCategories'

const silent = { silent: true }

export type ProductEditor = ReturnType<typeof useProductEditor>

/**
 * One product from the first letter to the saved record, whoever else edits it. The parts know nothing of each other;
 * what one of them means for the rest is settled here.
 */
export function useProductEditor(opening: ProductOpening, source: SourceBack) {
  const context = useContextStore()
  const user = useUserStore()
  const error = ref('')
  const uploading = ref(false)
  const deleting = ref(false)

  const opened = opening.opened.value
  const ownerId = user.userInfo?.id
  const draft = ('blank' in opened && opened.unfinished) || newProduct(ownerId)
  const record = useProductForm(opened)
  const { form, usePortions, saved, savedId, unanswered, revision, setType, togglePortions } = record
  const sending = useSending(record, draft)
  const begin = latestWins()
  const visit: EditorVisit = { record, sending, error, isHere: begin(), markMissing }
  const categories = useStoreCategories(() => form.value.storeId)
  const photo = useProductImage(visit)
  const conflicts = useConflict(visit)
  const saves = useSaving(
    visit,
    (mayLackMedia) => {
      const known = { storeIds: context.stores.map(({ id }) => id), categories: categories.list.value }
      return editorProblems(form.value, usePortions.value, known, mayLackMedia)
    },
    () => Promise.all([context.loadStores(true, silent), categories.load()]),
  )
  if (sending.mayStand.value) error.value = t('prod.saveUnconfirmed')
  const changes = () => changesOf(ownerId, savedId.value)
  /** It is saved, or given up. */
  function forget(): void {
    draft.end()
    changes().remove()
  }
  function keep(): void {
    const { value: base } = saved
    const typed = { form: form.value, unanswered: unanswered.value, keptAt: Date.now() }
    if (!record.isChanged.value) forget()
    else if (base) changes().write({ ...typed, base })
    else draft.keep(form.value)
  }
  watch([form, record.isChanged, saved, unanswered], keep, { deep: true })
  void categories.load()

  /** What the merchant has to wait for before anything else, even before leaving. */
  const isWorking = computed(() =>
    [saves.saving, conflicts.resolving, deleting, photo.starting, categories.adding].some((it) => it.value),
  )
  const busy = computed(() => isWorking.value || uploading.value)
  const locked = computed(() => busy.value || photo.generating.value)
  const canSave = computed(
    () => !locked.value && !conflicts.conflict.value && !categories.loading.value && !categories.failed.value,
  )
  /** A product stays in the store in which it is, or may be, saved. */
  const isStoreFixed = computed(() => savedId.value > 0 || sending.mayStand.value)

  const leaving = useLeaveMenu({
    source,
    isBusy: () => isWorking.value,
    tellBusy: () => showToast(t('prod.busyHint')),
    hasChanges: () => record.isChanged.value || uploading.value,
    // The address that a new product gets once it is saved.
    isKeptFor: ({ path }) => savedId.value > 0 && path === `/product/${savedId.value}`,
    release() {
      record.settle()
      forget()
      uploading.value = false
    },
  })
  askBeforeUnload(() => record.isChanged.value || busy.value)

  function markMissing(): void {
    if (!visit.isHere()) return
    opening.markMissing()
    leaving.leave()
  }

  /** Shows what was saved elsewhere. */
  function adopt(product: Product): void {
    record.apply(product)
    void categories.load()
  }

  const ownStore = (id: number) => context.stores.find((store) => store.id === id)

  function selectStore(id: number): void {
    const store = ownStore(id)
    if (isStoreFixed.value || locked.value || !store) return
    form.value.storeId = id
    form.value.categoryId = 0
    if (form.value.templateType === 'general') setType(templateTypeForIndustry(store.industry))
    context.selectStore(id)
    revision.value++
    void categories.load()
  }

  async function addCategory(name: string): Promise<void> {
    const added = await categories.add(name)
    if (categories.list.value.some(({ id }) => id === added)) form.value.categoryId = added
  }

  function copyProduct(product: Product): void {
    if (savedId.value || locked.value || !ownStore(product.storeId)) return
    record.replace(copiedForm(product, form.value, categories.list.value))
    showToast(t('productPage.copiedFrom', { name: product.name }))
  }

  async function save(intent: SaveIntent = 'save'): Promise<boolean> {
    if (!canSave.value) return false
    const outcome = await saves.save(intent === 'generate')
    if (!outcome) return false
    const latest = outcome === true ? null : outcome
    if (latest && record.isChanged.value) {
      conflicts.conflict.value = { latest, intent }
      // It is asked about in a sheet of its own.
      leaving.isAsking.value = false
      return false
    }
    if (latest) adopt(latest)
    if (intent !== 'generate') showToast(t('prod.saved'))
    return true
  }

  async function keepMine(): Promise<SaveIntent | null> {
    const intent = await conflicts.keepMine()
    const { categoryId } = form.value
    // Elsewhere the product may have moved to a category that is newer than the list here.
    if (intent && categoryId && !categories.list.value.some(({ id }) => id === categoryId))
      void categories.load()
    if (intent === 'generate') await startPhoto()
    else if (intent) showToast(t('prod.saved'))
    if (intent === 'leave') leaving.leave()
    return intent
  }

  function loadLatest(): void {
    const latest = conflicts.conflict.value?.latest
    dismissConflict()
    if (latest) adopt(latest)
  }

  function dismissConflict(): void {
    conflicts.closeConflict()
    leaving.stay()
  }

  async function generateImage(): Promise<void> {
    if (locked.value || form.value.media.length >= PRODUCT_MEDIA_MAX) return
    if (photo.isAwaited()) return void showToast(t('prod.aiAwaited'))
    // The product is saved first, for which its store's categories must be known.
    if (categories.loading.value || categories.failed.value) await categories.load()
    if (!visit.isHere()) return
    if (categories.failed.value) showToast(t('prod.categoryLoadFailed'))
    else if (await save('generate')) await startPhoto()
  }

  async function startPhoto(): Promise<void> {
    await opening.moveTo(savedId.value)
    await photo.start()
  }

  /** An own deletion had no answer. */
  let mayBeDeleted = false
  /** True when the product is gone, else why not. */
  async function remove(): Promise<boolean | string> {
    if (!savedId.value || locked.value) return false
    let isMissing = false
    deleting.value = true
    const outcome = await applyChange({
      send: () =>
        deleteProduct(savedId.value, silent).catch((failure: unknown) => {
          if (!isProductNotFound(failure)) {
            mayBeDeleted ||= !isRefused(failure)
            throw failure
          }
          isMissing = !mayBeDeleted
        }),
      isDone: () => getProduct(savedId.value, silent).then(() => false, isProductNotFound),
      refused: t('prod.actionFailed'),
    })
    deleting.value = false
    if (outcome !== true) return outcome
    if (isMissing) markMissing()
    else if (visit.isHere()) {
      record.settle()
      photo.end()
      showToast(t('prod.deleted'))
    }
    return visit.isHere()
  }

  /** As if nothing had been typed. */
  function restart(): void {
    forget()
    void opening.load()
  }

  const { isChanged: dirty, unfinishedSince } = record
  const { saving, problems: fieldErrors } = saves
  const { conflict, conflictError, conflictMedia, resolving } = conflicts
  const { isAdmin, genModel, generating } = photo
  return {
    product: {
      form,
      usePortions,
      savedId,
      revision,
      dirty,
      isStoreFixed,
      selectStore,
      setType,
      togglePortions,
      copyProduct,
    },
    categories: { ...categories, add: addCategory },
    saves: { canSave, saving, fieldErrors, save },
    conflicts: { conflict, conflictError, conflictMedia, resolving, keepMine, loadLatest, dismissConflict },
    photo: { isAdmin, genModel, generating, generateImage },
    leaving,
    error,
    busy,
    locked,
    uploading,
    unfinishedSince,
    remove,
    restart,
  }
}

import { computed, reactive, ref, watch } from 'vue'
import { showToast } from 'vant'
import { createStore, updateStore, type Store, type StorePayload } from '@/core/api/stores'
import { uploadImage } from '@/core/api/upload'
import { latestWins } from '@/core/async/latestWins'
import { ApiError, isNonRetryableError } from '@/core/http/errors'
import { checkImageType } from '@/core/media/imageIntake'
import { t } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import { confirmDiscard } from '@/ui/sheets/confirm'
import { cropLogoSquare } from './cropLogoSquare'
import {
  buildStorePayload,
  STORE_FIELDS,
  storeFormSnapshot,
  storeFormValues,
  validateStoreForm,
  type StoreFormErrors,
} from './storeForm'

export type StoreFormState = ReturnType<typeof useStoreForm>

/** What stands in the form, until it is saved, cancelled or abandoned. */
export function useStoreForm(store: () => Store | null | undefined, onSaved: (saved: Store) => void) {
  const begin = latestWins()

  const values = reactive(storeFormValues(store()))
  const errors = ref<StoreFormErrors>({})
  const formError = ref('')
  const saving = ref(false)
  const uploading = ref(false)
  const savedSnapshot = ref(storeFormSnapshot(values))
  const dirty = computed(() => storeFormSnapshot(values) !== savedSnapshot.value)

  // A field that nobody has touched follows the store: saving another one must not bring its older words back.
  watch(store, (after, before) => {
    if (!after || after.id !== before?.id) return
    const was = storeFormValues(before)
    const is = storeFormValues(after)
    for (const field of STORE_FIELDS) if (values[field] === was[field]) values[field] = is[field]
    savedSnapshot.value = storeFormSnapshot(is)
  })

  /** From here on, the answers that are still on their way change nothing. */
  function abandon(): void {
    begin()
  }

  function reset(): void {
    abandon()
    Object.assign(values, storeFormValues(store()))
    errors.value = {}
    formError.value = ''
    saving.value = false
    uploading.value = false
    savedSnapshot.value = storeFormSnapshot(values)
  }

  function cancel(): void {
    if (!saving.value) reset()
  }

  async function pickLogo(file: File): Promise<void> {
    if (checkImageType(file)) {
      errors.value.logoUrl = 'u.storeForm.logoInvalid'
      return
    }
    const isCurrent = begin()
    errors.value.logoUrl = undefined
    uploading.value = true
    let problem = 'u.storeForm.logoUnreadable'
    try {
      const logo = await cropLogoSquare(file)
      if (!isCurrent()) return
      problem = 'u.storeForm.logoFailed'
      const { data } = await uploadImage(logo)
      if (!data.url) throw new Error('upload without an address')
      if (isCurrent()) values.logoUrl = data.url
    } catch {
      if (isCurrent()) errors.value.logoUrl = problem
    } finally {
      if (isCurrent()) uploading.value = false
    }
  }

  function removeLogo(): void {
    values.logoUrl = ''
    errors.value.logoUrl = undefined
  }

  async function save(): Promise<boolean> {
    if (saving.value || uploading.value) return false
    formError.value = ''
    const before = store()
    errors.value = validateStoreForm(values, before)
    if (Object.keys(errors.value).length > 0) return false

    const isCurrent = begin()
    saving.value = true
    try {
      const payload = buildStorePayload(values, before)
      const data = before?.id ? (await updateStore(before.id, payload)).data : await create(payload)
      if (!isCurrent()) return false
      savedSnapshot.value = storeFormSnapshot(values)
      saving.value = false
      showToast(t(before?.id ? 'u.storeForm.saved' : 'u.storeForm.created'))
      onSaved({ ...before, ...data })
      return true
    } catch (error) {
      if (!isCurrent()) return false
      saving.value = false
      formError.value = refusal(error) || t('u.storeForm.saveFailed')
      return false
    }
  }

  /** Why it could not be saved. */
  function problem(): string {
    const key = Object.values(errors.value).find(Boolean)
    return key ? t(key) : formError.value
  }

  /** Whether the form may be left, asking about unsaved input. */
  async function guard(): Promise<boolean> {
    if (saving.value) return false
    return !dirty.value || confirmDiscard()
  }

  return {
    values,
    errors,
    formError,
    saving,
    uploading,
    dirty,
    abandon,
    reset,
    cancel,
    pickLogo,
    removeLogo,
    save,
    problem,
    guard,
  }
}

/** The store may stand although the answer that said so was lost: it is then new among the merchant's. */
async function create(payload: StorePayload): Promise<Store> {
  const context = useContextStore()
  const known = context.storesLoaded ? context.stores.map(({ id }) => id) : null
  try {
    return (await createStore(payload)).data
  } catch (error) {
    if (!known || isNonRetryableError(error)) throw error
    const stores = await context.loadStores(true, { silent: true })
    const created = stores.find(({ id, name }) => name === payload.name && !known.includes(id))
    if (!created) throw error
    return created
  }
}

/** The service's words, when it refused what was sent. */
function refusal(error: unknown): string {
  const isRefusal =
    error instanceof ApiError && error.code !== undefined && error.code >= 400 && error.code < 500
  return isRefusal ? error.message : ''
}

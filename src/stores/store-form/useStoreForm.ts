import { computed, reactive, ref, watch } from 'vue'
import { showToast } from 'vant'
import { updateStore, type Store } from '@/core/api/stores'
import { uploadImage } from '@/core/api/upload'
import { sendOrFind } from '@/core/async/applyChange'
import { latestWins } from '@/core/async/latestWins'
import { ApiError, isRefused, serviceErrorText } from '@/core/http/errors'
import { checkImageType } from '@/core/media/imageIntake'
import { t } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import { confirmDiscard } from '@/ui/sheets/confirm'
import { cropLogoSquare } from './cropLogoSquare'
import { newStore } from './newStore'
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
  const context = useContextStore()
  const begin = latestWins()
  let creation = newStore()
  /** What was created here, though not yet as it stands in the form. */
  let created: Store | null = null

  const values = reactive(storeFormValues(null))
  const errors = ref<StoreFormErrors>({})
  const formError = ref('')
  const saving = ref(false)
  const uploading = ref(false)
  const savedSnapshot = ref('')
  /** When it was typed, for a new store that was left before it was saved. */
  const unfinishedSince = ref(0)
  const dirty = computed(() => storeFormSnapshot(values) !== savedSnapshot.value)

  // A field that nobody has touched follows the store: saving another one must not bring its older words back.
  function follow(before: Store, now: Store): void {
    const was = storeFormValues(before)
    const is = storeFormValues(now)
    for (const field of STORE_FIELDS) if (values[field] === was[field]) values[field] = is[field]
    savedSnapshot.value = storeFormSnapshot(is)
  }
  watch(store, (now, before) => now && now.id === before?.id && follow(before, now))

  /** From here on, the answers that are still on their way change nothing. */
  function abandon(): void {
    begin()
  }

  function reset(): void {
    abandon()
    creation = newStore()
    created = null
    const typed = store() ? null : creation.typed()
    const stored = storeFormValues(store())
    Object.assign(values, typed?.values ?? stored)
    unfinishedSince.value = typed?.keptAt ?? 0
    errors.value = {}
    formError.value = typed && creation.open.value ? t('u.storeForm.saveUnconfirmed') : ''
    saving.value = false
    uploading.value = false
    savedSnapshot.value = storeFormSnapshot(stored)
  }
  reset()

  function keep(): void {
    if (store() || created) return
    if (dirty.value) creation.keep(values)
    else creation.end()
  }
  watch(values, keep)

  function restart(): void {
    creation.end()
    reset()
  }

  /** Whoever comes to try a new store once more learns that the last try went through. */
  function open(): void {
    const made = store() ? null : newStore().takeUnseen()
    reset()
    if (!made) return
    showToast(t('u.storeForm.created'))
    onSaved(made)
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
    const before = store() ?? created
    errors.value = validateStoreForm(values, before)
    if (Object.keys(errors.value).length > 0) return false

    const isCurrent = begin()
    saving.value = true
    try {
      const saved = before ? await update(before) : await create()
      if (!isCurrent()) return false
      savedSnapshot.value = storeFormSnapshot(values)
      saving.value = false
      showToast(t(store() ? 'u.storeForm.saved' : 'u.storeForm.created'))
      onSaved(saved)
      return true
    } catch (error) {
      if (!isCurrent()) return false
      saving.value = false
      const isUnclear = before ? error instanceof ApiError && !isRefused(error) : creation.open.value !== null
      formError.value =
        (isRefused(error) && serviceErrorText(error)) ||
        t(isUnclear ? 'u.storeForm.saveUnconfirmed' : 'u.storeForm.saveFailed')
      return false
    }
  }

  async function create(): Promise<Store> {
    const payload = buildStorePayload(values, null)
    const { store: made, sent } = await creation.create(payload)
    created = made
    // An earlier try went through, and the merchant has changed the words since.
    return JSON.stringify(sent) === JSON.stringify(payload) ? made : update(made)
  }

  /** The store as the service has it now. One that a colleague has deleted is gone from the app's list, too. */
  async function readAgain({ id }: Store): Promise<Store | undefined> {
    const stores = await context.loadStores(true, { silent: true })
    return context.storesError ? undefined : stores.find((each) => each.id === id)
  }

  async function update(before: Store): Promise<Store> {
    const known = await readAgain(before)
    if (!known) throw new Error('nothing to save into')
    follow(before, known)
    return sendOrFind(
      async () => ({ ...known, ...(await updateStore(known.id, buildStorePayload(values, known))).data }),
      async () => {
        const now = await readAgain(known)
        const isSaved = now && storeFormSnapshot(storeFormValues(now)) === storeFormSnapshot(values)
        return isSaved ? now : null
      },
    )
  }

  /** Why it could not be saved. */
  function problem(): string {
    const key = Object.values(errors.value).find(Boolean)
    return key ? t(key) : formError.value
  }

  /** Whether the form may be left, asking about unsaved input. */
  async function guard(): Promise<boolean> {
    if (saving.value) return false
    if (!dirty.value) return true
    const isDiscarded = await confirmDiscard()
    if (isDiscarded && !store()) creation.end()
    return isDiscarded
  }

  return {
    values,
    errors,
    formError,
    saving,
    uploading,
    dirty,
    unfinishedSince,
    abandon,
    open,
    restart,
    cancel,
    pickLogo,
    removeLogo,
    save,
    problem,
    guard,
  }
}

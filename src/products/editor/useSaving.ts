import { ref, watch } from 'vue'
import { isRefused } from '@/core/http/errors'
import { isProductNotFound } from '../api'
import type { Product } from '../productRecord'
import { FIELD_ORDER, isStoredAsSent, type EditorProblems } from './editorRules'
import type { EditorVisit } from './editorVisit'
import { formToPayload } from './form/productForm'

/** Saves the product, and makes sure that the service holds what was sent. */
export function useSaving(
  { record, sending, error, isHere, markMissing }: EditorVisit,
  problemsNow: (mayLackMedia: boolean) => EditorProblems,
  readPlaces: () => Promise<unknown>,
) {
  const { form, usePortions, savedId } = record
  const saving = ref(false)

  /** Found by the last save. They go as they are mended; new ones wait for the next save. */
  const problems = ref<EditorProblems>({})
  watch([form, usePortions], () => (problems.value = stillWrong()), { deep: true })
  function stillWrong(): EditorProblems {
    const found = FIELD_ORDER.filter((field) => problems.value[field])
    if (found.length === 0) return problems.value
    const now = problemsNow(false)
    return Object.fromEntries(found.flatMap((field) => (now[field] ? [[field, now[field]]] : [])))
  }

  /** True when it is saved, or the newer version that somebody else has saved meanwhile. */
  async function save(mayLackMedia: boolean): Promise<boolean | Product> {
    error.value = ''
    problems.value = problemsNow(mayLackMedia)
    if (Object.keys(problems.value).length > 0) return false

    const body = formToPayload(form.value, usePortions.value)
    saving.value = true
    try {
      const stored = await sending.send(body)
      if (!isStoredAsSent(body, stored)) throw new Error('stored otherwise')
      record.apply(stored)
      return isHere()
    } catch (failure) {
      const latest = sending.conflictWith(failure)
      if (latest) return isHere() && latest
      if (savedId.value && isProductNotFound(failure)) markMissing()
      else await explain(failure, mayLackMedia)
      return false
    } finally {
      saving.value = false
    }
  }

  async function explain(failure: unknown, mayLackMedia: boolean): Promise<void> {
    if (isRefused(failure)) {
      // A colleague may have deleted the category, or the whole store.
      await readPlaces()
      problems.value = problemsNow(mayLackMedia)
      if (problems.value.store || problems.value.category) return
    }
    error.value = sending.problemOf(failure)
  }

  return { saving, problems, save }
}

import { computed, ref, shallowRef, watch } from 'vue'
import { showToast } from 'vant'
import { AD_NAME_MAX, type Ad } from '@/core/api/adRecord'
import { updateAdInfo } from '@/core/api/ads'
import { changeErrorText, sendOrFind } from '@/core/async/applyChange'
import { comebacks } from '@/core/async/comebacks'
import { latestWins } from '@/core/async/latestWins'
import { adConflictReason, isRefused, isRecordMissing } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { asRecord } from '@/core/records'
import { characterCount } from '@/core/text/lengths'
import { trimmed } from '@/core/text/trimmed'
import { newerVersions } from '../newerVersion'
import { readAd } from '../readAd'

interface Problem {
  kind: 'name' | 'conflict' | 'failed'
  text: string
}

const nameOf = ({ name }: Pick<Ad, 'name'>) => trimmed(name ?? '')

/** An ad and the name that the merchant gives it. `openNewer` shows the version that has taken its place. */
export function useAdInfo(id: number, openNewer: (id: number) => void) {
  const begin = latestWins()
  const ad = shallowRef<Ad | null>(null)
  const name = ref('')
  const isLoading = ref(false)
  const isSaving = ref(false)
  const isSaved = ref(false)
  const problem = shallowRef<Problem | null>(null)
  /** A name that the service may have taken without an answer. */
  let unconfirmed = ''

  const typed = computed(() => trimmed(name.value))
  const count = computed(() => characterCount(typed.value))
  const isChanged = computed(() => ad.value !== null && typed.value !== nameOf(ad.value))
  watch(isChanged, (changed) => {
    if (changed) isSaved.value = false
  })

  function take(latest: Ad): void {
    ad.value = latest
    name.value = nameOf(latest)
    problem.value = null
    unconfirmed = ''
  }

  async function load(): Promise<void> {
    const isCurrent = begin()
    isLoading.value = true
    try {
      const latest = await readAd(id)
      const savedId = ad.value ? 0 : (await newerVersions(latest)).savedId
      if (!isCurrent()) return
      if (savedId) return openNewer(savedId)
      isSaved.value = false
      take(latest)
    } catch {
      if (!isCurrent()) return
      if (ad.value) showToast(t('adDetail.loadFailed'))
    }
    isLoading.value = false
  }

  /** The ad as it stands, if it already has that name. */
  async function findRenamed(wanted: string) {
    const latest = await readAd(id, { silent: true })
    return nameOf(latest) === wanted ? { data: latest } : null
  }

  async function rename(wanted: string) {
    // An own name without an answer would count as somebody else's edit.
    const own = unconfirmed ? await findRenamed(unconfirmed) : null
    if (own) ad.value = own.data
    unconfirmed = ''
    return updateAdInfo(id, { name: wanted, expectedEditVersion: ad.value?.editVersion })
  }

  function fail(kind: Problem['kind'], text: string): string {
    problem.value = { kind, text }
    return text
  }

  /** True when there is nothing left to save, else why not. */
  async function save(): Promise<true | string> {
    if (!ad.value || isSaving.value || isLoading.value) return t('adDetail.info.saveFailed')
    const wanted = typed.value
    if (count.value === 0 || count.value > AD_NAME_MAX) return fail('name', t('adDetail.info.nameRule'))
    if (!isChanged.value && !unconfirmed) {
      showToast(t('adDetail.info.noChanges'))
      return true
    }

    const isCurrent = begin()
    isSaving.value = true
    problem.value = null
    isSaved.value = false
    try {
      const { data } = await sendOrFind<{ data: unknown }>(
        () => rename(wanted),
        () => findRenamed(wanted),
      )
      if (!isCurrent()) return true
      take({ ...ad.value, name: wanted, ...asRecord(data) })
      isSaved.value = true
      return true
    } catch (error) {
      if (!isCurrent()) return true
      if (!isRefused(error)) unconfirmed ||= wanted
      if (isRecordMissing(error)) ad.value = null
      if (adConflictReason(error) === 'edit_conflict') return fail('conflict', t('adDetail.info.conflict'))
      return fail('failed', changeErrorText(error, t('adDetail.info.saveFailed')))
    } finally {
      isSaving.value = false
    }
  }

  function discard(): void {
    if (ad.value) name.value = nameOf(ad.value)
    problem.value = null
  }

  void load()
  watch(comebacks, () => !ad.value && !isLoading.value && load())
  return { ad, name, count, isLoading, isSaving, isSaved, isChanged, problem, load, save, discard }
}

import { computed, ref } from 'vue'
import { showToast } from 'vant'
import { getProfile, updateProfile } from '@/core/api/auth'
import { changeErrorText } from '@/core/async/applyChange'
import { latestWins } from '@/core/async/latestWins'
import { getCurrency, setCurrency } from '@/core/format/money'
import {
  fetchLocale,
  localeSetting,
  resolveLocaleSetting,
  setLocalePreference,
  t,
  type LocaleSetting,
} from '@/core/messages/catalog'
import { keepChosenTimeZone } from '@/core/stores/chosenTimeZone'
import { useUserStore, type UserInfo } from '@/core/stores/user'
import { forEachUser } from '@/settings/forEachUser'
import { getTemplateRegion, setTemplateRegion } from '@/templates/catalog/region'
import type { Preference } from './preferences'

/** Two preferences belong to the account, two to the phone. `tellBusy` hears at once when a change is being sent. */
export function useGeneralSettings(tellBusy: (isBusy: boolean) => void) {
  const user = useUserStore()
  const view = ref<'loading' | 'ready' | 'failed'>('loading')
  /** The preference whose choices are offered. */
  const opened = ref<Preference | null>(null)
  /** The choice that is being sent. */
  const sending = ref<string | null>(null)
  const error = ref('')

  const values = computed<Record<Preference, string>>(() => ({
    language: localeSetting.value,
    templateRegion: getTemplateRegion(),
    currency: getCurrency(),
    timezone: user.userInfo?.timezone || 'UTC',
  }))

  const begin = latestWins()
  let isCurrent = () => false

  function setSending(choice: string | null): void {
    sending.value = choice
    tellBusy(choice !== null)
  }

  async function load(): Promise<void> {
    const isMine = begin()
    isCurrent = isMine
    if (sending.value !== null) setSending(null)
    opened.value = null
    view.value = 'loading'
    try {
      const { data } = await getProfile()
      if (!isMine()) return
      user.setUserInfo(data)
      view.value = 'ready'
    } catch {
      if (isMine()) view.value = 'failed'
    }
  }

  function open(preference: Preference): void {
    error.value = ''
    opened.value = preference
  }

  function close(): void {
    opened.value = null
  }

  async function choose(value: string): Promise<void> {
    const preference = opened.value
    if (!preference || sending.value !== null) return
    if (value === values.value[preference]) return close()
    error.value = ''
    const isMine = isCurrent
    const failure = await save(preference, value)
    if (!isMine()) return
    error.value = failure
    if (failure) return
    close()
    showToast(t('set.saved'))
  }

  /** The empty text when the choice is saved, else why it is not. */
  function save(preference: Preference, value: string): string | Promise<string> {
    switch (preference) {
      case 'templateRegion':
        setTemplateRegion(value)
        return ''
      case 'currency':
        return saveCurrency(value)
      case 'language':
        return send(value, () => saveLanguage(value as LocaleSetting))
      case 'timezone':
        return send(value, () => saveTimeZone(value))
    }
  }

  async function send(choice: string, saveIt: () => Promise<string>): Promise<string> {
    const isMine = isCurrent
    setSending(choice)
    try {
      return await saveIt()
    } catch (failure) {
      return changeErrorText(failure, t('set.saveFailed'))
    } finally {
      if (isMine()) setSending(null)
    }
  }

  async function saveLanguage(setting: LocaleSetting): Promise<string> {
    const locale = resolveLocaleSetting(setting)
    // Without its texts the language stays, and so does the account's.
    if (!(await fetchLocale(locale))) return t('set.saveFailed')
    if (!(await changeAccount({ locale })) || (await setLocalePreference(setting))) return ''
    return t('set.localeSaveFailed')
  }

  async function saveTimeZone(timezone: string): Promise<string> {
    if (await changeAccount({ timezone })) keepChosenTimeZone(timezone)
    return ''
  }

  /** False when the merchant has left meanwhile: then nothing follows from it on this phone. */
  async function changeAccount(change: Partial<Pick<UserInfo, 'locale' | 'timezone'>>): Promise<boolean> {
    const isMine = isCurrent
    const { data } = await updateProfile(change)
    if (!isMine() || !user.userInfo) return false
    user.setUserInfo({ ...user.userInfo, ...data, ...change })
    return true
  }

  forEachUser(load)

  return { view, values, opened, sending, error, load, open, close, choose }
}

function saveCurrency(code: string): string {
  const before = getCurrency()
  if (isCurrencyKept(code)) return ''
  isCurrencyKept(before)
  return t('set.storageSaveFailed')
}

function isCurrencyKept(code: string): boolean {
  try {
    setCurrency(code)
    return true
  } catch {
    return false
  }
}

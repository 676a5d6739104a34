import { ref } from 'vue'
import { showToast } from 'vant'
import { changeErrorText, sendOrFind } from '@/core/async/applyChange'
import { latestWins } from '@/core/async/latestWins'
import { errorCode, isRefused } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { getNotificationPrefs, updateNotificationPrefs } from '@/notices/api'
import type { NotificationPreferences, NotificationPrefKey } from '@/notices/notification'
import { forEachUser } from '@/settings/forEachUser'

const silent = { silent: true }

/** Which notices the merchant wants. Each switch is sent by itself, several at a time. */
export function useNotificationPrefs() {
  /** "unsupported" by a service that keeps no preferences. */
  const view = ref<'loading' | 'ready' | 'failed' | 'unsupported'>('loading')
  const wanted = ref<Partial<NotificationPreferences>>({})
  const saving = ref<Partial<Record<NotificationPrefKey, boolean>>>({})
  const error = ref('')

  const begin = latestWins()
  let isCurrent = () => false

  async function load(): Promise<void> {
    const isMine = begin()
    isCurrent = isMine
    view.value = 'loading'
    error.value = ''
    saving.value = {}
    try {
      const { data } = await getNotificationPrefs(silent)
      if (!isMine()) return
      wanted.value = data
      view.value = 'ready'
    } catch (failure) {
      if (isMine()) view.value = errorCode(failure) === 404 ? 'unsupported' : 'failed'
    }
  }

  async function toggle(key: NotificationPrefKey): Promise<void> {
    if (saving.value[key] || view.value !== 'ready') return
    const isMine = isCurrent
    const before = wanted.value[key]
    wanted.value[key] = !before
    saving.value[key] = true
    error.value = ''
    try {
      const { data } = await sendOrFind(
        () => updateNotificationPrefs({ [key]: !before }, silent),
        async () => {
          const answer = await getNotificationPrefs(silent)
          return answer.data[key] === !before ? answer : null
        },
      )
      if (!isMine()) return
      // What the service keeps counts, also where it differs from what was sent.
      wanted.value[key] = data?.[key] ?? !before
      showToast(t('set.saved'))
    } catch (failure) {
      if (!isMine()) return
      wanted.value[key] = before
      error.value = changeErrorText(failure, t('set.notifyPrefs.saveFailed'))
      if (isRefused(failure)) showToast(t('set.notifyPrefs.notSaved'))
    }
    saving.value[key] = false
  }

  forEachUser(load)

  return { view, wanted, saving, error, load, toggle }
}

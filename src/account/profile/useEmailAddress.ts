import { ref } from 'vue'
import { showToast } from 'vant'
import type { FormError } from '@/account/shared/formError'
import { getEmailStatus, updateProfile } from '@/core/api/auth'
import { changeErrorText } from '@/core/async/applyChange'
import { t } from '@/core/messages/catalog'
import type { UserInfo } from '@/core/stores/user'

interface Page {
  /** Gives what tells later whether the profile that is shown now still is. */
  visit: () => () => boolean
  /** Notes what the service made of a new address. */
  take: (answer: Partial<UserInfo>) => void
}

/** The merchant's e-mail address: it is saved by itself, and may be verified. */
export function useEmailAddress({ visit, take }: Page) {
  const canVerify = ref(false)
  const isChanging = ref(false)

  async function askForVerification(): Promise<void> {
    const isCurrent = visit()
    const answer = await getEmailStatus().catch(() => null)
    if (isCurrent()) canVerify.value = answer?.data.enabled === true
  }

  /** Null when the address is saved, else why not. */
  async function change(address: string): Promise<FormError | null> {
    const isCurrent = visit()
    isChanging.value = true
    try {
      const { data } = await updateProfile({ email: address })
      if (!isCurrent()) return null
      take(data)
      showToast(t('set.editor.emailChanged'))
      return null
    } catch (error) {
      return { text: changeErrorText(error, t('set.editor.emailChangeFailed')) }
    } finally {
      if (isCurrent()) isChanging.value = false
    }
  }

  return { canVerify, isChanging, askForVerification, change }
}

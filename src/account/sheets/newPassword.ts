import { getProfile } from '@/core/api/auth'
import { isRefused } from '@/core/http/errors'
import { useUserStore } from '@/core/stores/user'
import { setPassword, updatePassword } from './api'

interface NewPassword {
  /** Empty for an account that has none yet. */
  current: string
  password: string
}

/**
 * Sends a new password for as long as its form stands. Once an answer got lost, nobody can call it unchanged: whoever
 * believed that would be locked out with the old one. Rejects with the service's refusal.
 */
export function newPasswordSender(): (typed: NewPassword) => Promise<'saved' | 'unknown'> {
  const user = useUserStore()
  let unanswered = ''

  return async ({ current, password }) => {
    try {
      await (current ? updatePassword(current, password) : setPassword(password))
      return 'saved'
    } catch (error) {
      if (isRefused(error) && !unanswered) throw error
    }
    unanswered ||= password
    // The session's new tokens may have got lost as well; any call brings them again, for a minute.
    const record = getProfile().catch(() => null)
    if (current) return 'unknown'
    const answer = await record
    if (answer) user.setUserInfo(answer.data)
    return answer?.data.hasPassword && password === unanswered ? 'saved' : 'unknown'
  }
}

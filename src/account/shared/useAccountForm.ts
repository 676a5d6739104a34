import { reactive } from 'vue'
import type { OAuthProvider } from '@/core/platform/oauthConfig'
import type { FormError } from './formError'

/** What sign-in and registration ask for; the user name and the password serve both. */
export interface RegistrationForm {
  username: string
  password: string
  confirm: string
  email: string
  nickname: string
  agree: boolean
}

export type FieldErrors = Partial<Record<keyof RegistrationForm, string>>

/** A social account's e-mail address already belongs to an account here. */
export interface EmailConflict {
  provider: OAuthProvider
  maskedEmail: string
}

export function useAccountForm(username: string) {
  const account = reactive({
    form: { username, password: '', confirm: '', email: '', nickname: '', agree: false } as RegistrationForm,
    passwordVisible: false,
    busy: false,
    fieldErrors: {} as FieldErrors,
    formError: null as FormError | null,
    conflict: null as EmailConflict | null,

    clearErrors(): void {
      account.fieldErrors = {}
      account.formError = null
      account.conflict = null
    },
    clearPasswords(): void {
      Object.assign(account.form, { password: '', confirm: '' })
      account.passwordVisible = false
    },
    /** Shows what a check found; true when that is nothing. */
    passes(errors: FieldErrors): boolean {
      account.clearErrors()
      account.fieldErrors = errors
      return Object.keys(errors).length === 0
    },
  })
  return account
}

export type AccountForm = ReturnType<typeof useAccountForm>

/*
 * Posts the two kinds of sign-in, by password or by social credential, and reads both answers with
 * the same reader, so that callers handle one shape of login result.
 */
import { apiClient } from '@/core/http/client'
import { readAnswer } from '@/core/http/readAnswer'
import type { SocialCredential } from '@/core/platform/oauthConfig'
import { readLoginResult } from '@/core/stores/user'

export function passwordLogin(username: string, password: string) {
  return readAnswer(apiClient.post('/auth/login', { username, password }), readLoginResult)
}

export function oauthLogin(credential: SocialCredential) {
  return readAnswer(apiClient.post('/auth/oauth/login', credential), readLoginResult)
}

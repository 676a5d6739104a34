import { showToast } from 'vant'
import { ARRIVES, inWindowTurn } from '@/core/async/inWindowTurn'
import { sameUser } from '@/core/async/sameUser'
import { phoneTimeZone } from '@/core/format/time'
import { currentLocale, t } from '@/core/messages/catalog'
import { chosenTimeZone } from '@/core/stores/chosenTimeZone'
import { useUserStore } from '@/core/stores/user'
import { AI_CONSENT_VERSION } from './aiConsentVersion'
import {
  ApiError,
  billingBlockReason,
  errorCode,
  errorReason,
  gotNoAnswer,
  isAIConsentRequiredError,
  isClientError,
  isNonRetryableError,
  isRefused,
  readEnvelope,
  serviceErrorText,
  type ApiEnvelope,
} from './errors'
import { forceLogout } from './forcedSignOut'
import { links } from './links'
import { isLoginRequest, isQuietUrl } from './quiet'
import { exchange, type Call } from './transport'

export interface PagedList<T> {
  list: T[]
  total: number
}

export interface ApiRequestOptions extends Omit<Call, 'method' | 'path' | 'body'> {
  /** No toast when this request fails. */
  silent?: boolean
  /** No toast when it fails for one of these reasons. */
  quietReasons?: readonly string[]
  /** No toast while it may still have got through: whoever asked finds out what became of it. */
  quietIfUnclear?: boolean
  /** Asks for the merchant's consent to AI processing before anything is sent. */
  aiProcessing?: true | 'assist'
  /** Its answer may bring new tokens, for the session that asked, and end the old ones. */
  issuesTokens?: boolean
}

interface ApiRequest extends Call, ApiRequestOptions {
  /** Whether whoever made the request is still signed in. Nobody else hears how it failed. */
  isSameUser: () => boolean
  /** Sent again after a refresh, which happens once. */
  replayed?: boolean
}

const REFRESH_PATH = '/auth/refresh'

/** Of two calls that exchange the session's tokens at the same moment, one would come back with tokens that no longer count. */
const inSessionTurn = <T>(call: (noteLost: () => void) => Promise<T>) => inWindowTurn('session', call)

async function send(request: ApiRequest): Promise<ApiEnvelope> {
  if (request.aiProcessing) {
    const kind = request.aiProcessing === 'assist' ? 'assist' : 'action'
    await links.requireAIConsent(kind, request.isSameUser)
  }
  const user = useUserStore()
  let { token } = user
  const attempt = async (noteLost = () => {}) => {
    // It may have waited for its turn.
    if (!request.isSameUser()) throw new ApiError('', { isTransportError: true, aborted: true })
    token = user.token
    const { refreshToken } = user
    const body = await exchange({
      ...request,
      params: request.aiProcessing ? { ...request.params, aiConsent: AI_CONSENT_VERSION } : request.params,
      headers: { ...conventionalHeaders(token), ...request.headers },
    }).catch((error: ApiError) => {
      if (gotNoAnswer(error)) noteLost()
      throw error
    })
    const answer = readEnvelope(body)
    if (request.issuesTokens && answer.code === 0) user.renewTokens(refreshToken, answer.data)
    return answer
  }
  return (request.issuesTokens ? inSessionTurn(attempt) : attempt()).then(
    (answer) => readAnswer(request, answer, token),
    (error: ApiError) => readTransportFailure(request, error, token),
  )
}

function conventionalHeaders(token: string): Record<string, string> {
  const locale = currentLocale()
  const timezone = chosenTimeZone() ?? phoneTimeZone()
  return {
    ...(token ? { Authorization: `Bearer ${token}` } : {}),
    'Accept-Language': locale,
    'X-Locale': locale,
    'X-Timezone': timezone || 'UTC',
  }
}

async function readAnswer(request: ApiRequest, answer: ApiEnvelope, sentToken: string): Promise<ApiEnvelope> {
  if (answer.code === 0) return answer
  const refusal = ApiError.fromEnvelope(answer)
  if (!request.isSameUser()) throw refusal
  if (answer.code === 401) return renewSession(request, refusal, sentToken)

  const planReason = billingBlockReason(answer)
  if (planReason) links.showBillingBlock(planReason)
  else if (isAIConsentRequiredError(answer)) links.handleAIConsentRequired(answer)
  else if (!isQuiet(request, answer)) showToast(failureText(refusal))
  throw refusal
}

async function readTransportFailure(
  request: ApiRequest,
  error: ApiError,
  sentToken: string,
): Promise<ApiEnvelope> {
  if (!request.isSameUser()) throw error
  const isSessionRefused = error.response?.status === 401 && !isLoginRequest(request.path)
  if (isSessionRefused && request.path !== REFRESH_PATH) {
    const user = useUserStore()
    user.takeNewerTokens()
    if (user.token && user.token !== sentToken && !request.replayed) {
      return send({ ...request, replayed: true })
    }
    forceLogout(error)
  } else if (!error.aborted && !isQuiet(request, error)) {
    showToast(failureText(error))
  }
  throw error
}

/** The service’s own words for a failed call, else what became of it. */
export function failureText(error: ApiError): string {
  return serviceErrorText(error) || t(gotNoAnswer(error) ? 'common.networkError' : 'common.requestFailed')
}

function isQuiet(request: ApiRequest, failure: unknown): boolean {
  return (
    request.silent === true ||
    isQuietUrl(request.path) ||
    (request.quietIfUnclear === true && !isNonRetryableError(failure)) ||
    (request.quietReasons?.includes(errorReason(failure)) ?? false)
  )
}

let refreshing: Promise<boolean> | null = null

/** An access token ran out: one refresh serves every request that waits for it, then each is sent once more. */
async function renewSession(request: ApiRequest, refusal: ApiError, sentToken: string): Promise<ApiEnvelope> {
  const user = useUserStore()
  if (request.replayed) throw refusal
  // The session was renewed meanwhile, here or in another tab.
  if (user.token !== sentToken || user.takeNewerTokens()) return send(request)

  const isFirst = !refreshing
  if (isFirst && !user.refreshToken) throw refusal
  refreshing ??= refreshTokens(request.isSameUser).finally(() => (refreshing = null))
  if (!(await refreshing)) throw refusal
  // One more turn, so that the request that began the refresh goes behind those that joined it.
  if (isFirst) await Promise.resolve()
  return send({ ...request, replayed: true })
}

/** How often a renewal that got no clear answer is sent again. */
const REPEATS = 2

/** True when there are newer tokens to go on with. */
async function refreshTokens(isSameUser: () => boolean): Promise<boolean> {
  const user = useUserStore()
  const { token } = user

  async function renew(noteLost: () => void): Promise<ApiError | null> {
    // Another window may have renewed them meanwhile, or a new password.
    if (user.takeNewerTokens() || user.token !== token) return null

    const { refreshToken } = user
    const failure = await send({
      method: 'post',
      path: REFRESH_PATH,
      body: { refreshToken },
      silent: true,
      isSameUser,
      // A refused refresh must not ask for another one.
      replayed: true,
    }).then(
      ({ data }) => (user.renewTokens(refreshToken, data) ? null : new ApiError('', { code: -1 })),
      (error: ApiError) => error,
    )
    if (isLost(failure)) noteLost()
    return user.refreshToken !== refreshToken || user.takeNewerTokens() ? null : failure
  }

  let failure = await inSessionTurn(renew)
  // The new tokens may have got lost, and the service takes the old ones only a little longer.
  for (let left = REPEATS; left > 0 && isLost(failure); left--) {
    await new Promise((resolve) => setTimeout(resolve, ARRIVES))
    failure = await inSessionTurn(renew)
  }
  if (!isSameUser()) return false
  if (!failure) return true

  // Only the service's own refusal ends a session, also in a code of its own; a weak signal or a busy service does not.
  if (isRefused(failure) && errorCode(failure) !== 429) forceLogout(failure)
  else showToast(failureText(failure))
  return false
}

const isLost = (failure: ApiError | null) => failure !== null && !isClientError(failure)

const begin = (request: Call & ApiRequestOptions) => send({ ...request, isSameUser: sameUser() })

/** Every call to the service. What its `data` is, nobody knows before `readAnswer` has looked at it. */
export const apiClient = {
  get: (path: string, options?: ApiRequestOptions) => begin({ ...options, method: 'get', path }),
  delete: (path: string, options?: ApiRequestOptions) => begin({ ...options, method: 'delete', path }),
  post: (path: string, body?: unknown, options?: ApiRequestOptions) =>
    begin({ ...options, method: 'post', path, body }),
  put: (path: string, body?: unknown, options?: ApiRequestOptions) =>
    begin({ ...options, method: 'put', path, body }),
}

import { AxiosError, isCancel } from 'axios'
import { showToast } from 'vant'
import { currentLocale, t } from '@/core/messages/catalog'
import { phoneStorage } from '@/core/storage/phoneStorage'
import { useUserStore } from '@/core/stores/user'
import { AI_CONSENT_VERSION } from './aiConsentVersion'
import {
  ApiError,
  billingBlockReason,
  serviceErrorText,
  errorReason,
  isAIConsentRequiredError,
  isClientError,
  readEnvelope,
  type ApiEnvelope,
} from './errors'
import { forceLogout } from './forcedSignOut'
import { links } from './links'
import { isLoginRequest, isQuietUrl } from './quiet'
import { transport } from './transport'

export interface PagedList<T> {
  list: T[]
  total: number
}

export interface ApiRequestOptions {
  params?: Record<string, unknown>
  headers?: Record<string, string>
  /** Milliseconds; 30 seconds when absent. */
  timeout?: number
  signal?: AbortSignal
  onUploadProgress?: (progress: { loaded: number; total?: number }) => void
  /** No toast when this request fails. */
  silent?: boolean
  /** No toast when it fails for one of these reasons. */
  quietReasons?: readonly string[]
  /** Asks for the merchant's consent to AI processing before anything is sent. */
  aiProcessing?: true | 'assist'
}

interface ApiRequest extends ApiRequestOptions {
  method: 'get' | 'post' | 'put' | 'delete'
  path: string
  body?: unknown
  replayed?: boolean
}

/** The session that a request was sent in. */
interface Sender {
  token: string
  userId: number | undefined
}

const REFRESH_PATH = '/auth/refresh'

async function send(request: ApiRequest): Promise<ApiEnvelope> {
  if (request.aiProcessing) await requireConsent(request.aiProcessing)
  const { token, userInfo } = useUserStore()
  const sender = { token, userId: userInfo?.id }
  try {
    const { data } = await transport.request<unknown>({
      method: request.method,
      url: request.path,
      data: request.body,
      params: request.aiProcessing ? { ...request.params, aiConsent: AI_CONSENT_VERSION } : request.params,
      headers: { ...request.headers, ...conventionalHeaders(token) },
      timeout: request.timeout,
      signal: request.signal,
      onUploadProgress: request.onUploadProgress,
    })
    return await readAnswer(request, readEnvelope(data), sender)
  } catch (error) {
    if (error instanceof ApiError) throw error
    return readTransportFailure(request, asTransportError(error), sender)
  }
}

async function requireConsent(aiProcessing: true | 'assist'): Promise<void> {
  if (await links.ensureAIConsent(aiProcessing === 'assist' ? 'assist' : 'action')) return
  throw new ApiError(t('aiConsent.required'), {
    code: 403,
    data: { reason: 'ai_consent_required', local: true },
  })
}

function conventionalHeaders(token: string): Record<string, string> {
  const locale = currentLocale()
  const timezone = phoneStorage.read('timezone') ?? Intl.DateTimeFormat().resolvedOptions().timeZone
  return {
    ...(token ? { Authorization: `Bearer ${token}` } : {}),
    'Accept-Language': locale,
    'X-Locale': locale,
    'X-Timezone': timezone || 'UTC',
  }
}

function asTransportError(error: unknown): ApiError {
  const answer = error instanceof AxiosError ? error.response : undefined
  return new ApiError(error instanceof Error ? error.message : String(error), {
    isTransportError: true,
    response: answer && { status: answer.status, data: answer.data },
    aborted: isCancel(error),
  })
}

async function readAnswer(request: ApiRequest, answer: ApiEnvelope, sender: Sender): Promise<ApiEnvelope> {
  if (answer.code === 0) return answer
  if (answer.code === 401) return renewSession(request, answer, sender)

  const planReason = billingBlockReason(answer)
  if (planReason) links.showBillingBlock(planReason)
  else if (isAIConsentRequiredError(answer)) links.handleAIConsentRequired(answer)
  else if (!isQuiet(request, answer)) showToast(answer.message || t('common.requestFailed'))
  throw ApiError.fromEnvelope(answer)
}

async function readTransportFailure(
  request: ApiRequest,
  error: ApiError,
  sender: Sender,
): Promise<ApiEnvelope> {
  const sessionRefused = error.response?.status === 401 && !isLoginRequest(request.path)
  if (sessionRefused && request.path !== REFRESH_PATH) {
    if (hasAnotherUser(sender)) throw error
    const { token } = useUserStore()
    if (token && sender.token && token !== sender.token && !request.replayed) {
      return send({ ...request, replayed: true })
    }
    forceLogout(token !== '', errorReason(error) === 'signed_in_elsewhere' ? 'elsewhere' : 'expired')
  } else if (!error.aborted && !isQuiet(request, error)) {
    showToast(
      error.response ? serviceErrorText(error) || t('common.requestFailed') : t('common.networkError'),
    )
  }
  throw error
}

/** Somebody else signed in meanwhile: the request is neither repeated in their name nor ends their session. */
function hasAnotherUser(sender: Sender): boolean {
  const { token, userInfo } = useUserStore()
  return token !== '' && userInfo?.id !== sender.userId
}

function isQuiet(request: ApiRequest, failure: unknown): boolean {
  return (
    request.silent === true ||
    isQuietUrl(request.path) ||
    (request.quietReasons?.includes(errorReason(failure)) ?? false)
  )
}

let refreshing: Promise<boolean> | null = null

/** An access token ran out: one refresh serves every request that waits for it, then each is sent once more. */
async function renewSession(request: ApiRequest, refusal: ApiEnvelope, sender: Sender): Promise<ApiEnvelope> {
  const user = useUserStore()
  const refused = ApiError.fromEnvelope(refusal)
  if (request.replayed || hasAnotherUser(sender)) throw refused

  const renewedMeanwhile = sender.token !== '' && user.token !== '' && user.token !== sender.token
  if (!renewedMeanwhile) {
    const isFirst = !refreshing
    if (isFirst && !user.refreshToken) throw refused
    refreshing ??= refreshTokens(user.refreshToken).finally(() => (refreshing = null))
    if (!(await refreshing)) throw refused
    // One more turn, so that the request that began the refresh goes behind those that joined it.
    if (isFirst) await Promise.resolve()
  }
  return send({ ...request, replayed: true })
}

async function refreshTokens(refreshToken: string): Promise<boolean> {
  const user = useUserStore()
  try {
    // Replayed from the start: a refused refresh must not ask for another one.
    const answer = await send({
      method: 'post',
      path: REFRESH_PATH,
      body: { refreshToken },
      silent: true,
      replayed: true,
    })
    return user.renewTokens(refreshToken, answer.data)
  } catch (error) {
    if (user.refreshToken !== refreshToken) return false
    // Only the service's own refusal ends a session; a weak signal does not.
    if (isClientError(error)) forceLogout(true, 'expired')
    else showToast(t('common.networkError'))
    return false
  }
}

type Answer<T> = Promise<ApiEnvelope<T>>

/** Every call to the service. T is the shape that the caller expects of `data`. */
export const apiClient = {
  get: <T = unknown>(path: string, options?: ApiRequestOptions) =>
    send({ ...options, method: 'get', path }) as Answer<T>,
  delete: <T = unknown>(path: string, options?: ApiRequestOptions) =>
    send({ ...options, method: 'delete', path }) as Answer<T>,
  post: <T = unknown>(path: string, body?: unknown, options?: ApiRequestOptions) =>
    send({ ...options, method: 'post', path, body }) as Answer<T>,
  put: <T = unknown>(path: string, body?: unknown, options?: ApiRequestOptions) =>
    send({ ...options, method: 'put', path, body }) as Answer<T>,
}

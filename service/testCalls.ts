import type { ApiEnvelope } from '@/core/http/errors'
import type { AuthTokens, UserInfo } from '@/core/stores/user'
import { createService } from './app'

type Answer<T> = ApiEnvelope<T> & { status: number }
type SignedIn = AuthTokens & { user: UserInfo }

/** A service with a fresh seed, and a phone that calls it. */
export function startService() {
  const service = createService()

  async function call<T = unknown>(
    request: string,
    body?: unknown,
    token = '',
    headers = {},
  ): Promise<Answer<T>> {
    const [method = 'GET', path = ''] = request.split(' ')
    const address = path.startsWith('/service') ? path : `/api/v1${path}`
    const response = await service.request(`http://127.0.0.1:5173${address}`, {
      method,
      body: body === undefined ? undefined : JSON.stringify(body),
      headers: {
        'X-Locale': 'en-US',
        'X-Timezone': 'UTC',
        ...(token && { Authorization: `Bearer ${token}` }),
        ...headers,
      },
    })
    return { status: response.status, ...((await response.json()) as ApiEnvelope<T>) }
  }

  const signIn = async (username = 'mei.noodles', password = 'sovella-demo-1') =>
    (await call<SignedIn>('POST /auth/login', { username, password })).data
  return { service, call, signIn }
}

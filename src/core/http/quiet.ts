const LOGIN_PATHS = [
  '/auth/login',
  '/auth/register',
  '/auth/password/forgot',
  '/auth/password/reset',
  '/auth/oauth/login',
]

// The screens behind these show the failure themselves.
const QUIET_PATHS = [
  ...LOGIN_PATHS,
  '/auth/password',
  '/auth/password/set',
  '/auth/oauth/config',
  '/auth/oauth/bind',
  '/auth/oauth/identities',
  '/auth/profile',
  '/auth/logout',
  '/auth/email/status',
  '/billing/orders',
  '/billing/usage',
  '/billing/plans',
]

const withoutQuery = (path: string) => path.split('?', 1)[0] ?? ''

export function isQuietUrl(path: string): boolean {
  const url = withoutQuery(path)
  return QUIET_PATHS.some((quiet) => url.endsWith(quiet)) || /\/auth\/oauth\/identities\/[^/]+$/.test(url)
}

/** An HTTP 401 on these is a refused sign-in, never an ended session. */
export function isLoginRequest(path: string): boolean {
  const url = withoutQuery(path)
  return LOGIN_PATHS.some((login) => url.endsWith(login))
}

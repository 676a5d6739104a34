import { useUserStore, type UserInfo } from './user'

/** For tests: signs in a merchant with this id, and with tokens named after them. */
export function signInAs(id: number, details: Partial<UserInfo> = {}): ReturnType<typeof useUserStore> {
  const user = useUserStore()
  user.signIn({
    accessToken: `token-${id}`,
    refreshToken: `refresh-${id}`,
    user: { id, ...details } as UserInfo,
  })
  return user
}

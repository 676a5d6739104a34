import { apiClient } from '@/core/http/client'

const APP_UPDATE_TIMEOUT = 15_000

/** Asks for a release that is newer than the installed one. The answer decides what is installed: read it with care. */
export function getAppUpdate(channel: number, versionCode: number) {
  return apiClient.get('/app/update', {
    params: { channel, versionCode },
    silent: true,
    timeout: APP_UPDATE_TIMEOUT,
  })
}

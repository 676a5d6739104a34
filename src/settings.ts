import { version } from '../package.json'

/** Everything that a build can set. Without a service address the app talks to the address it came from. */
export const settings = {
  serviceUrl: import.meta.env.VITE_SERVICE_URL ?? '',
  versionName: version,
  versionCode: 11200,
  releaseChannel: import.meta.env.VITE_RELEASE_CHANNEL ?? 'stable',
  siteOrigins: (import.meta.env.VITE_SITE_ORIGINS ?? '').split(',').filter(Boolean),
} as const

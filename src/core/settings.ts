import { version } from '../../package.json'

const list = (value = '') =>
  value
    .split(',')
    .map((entry) => entry.trim().toLowerCase())
    .filter(Boolean)

const withoutSlash = (address = '') => address.replace(/\/$/, '')

/** Everything that a build can set. Without a service address the app talks to the address it came from. */
export const settings = {
  serviceUrl: withoutSlash(import.meta.env.VITE_SERVICE_URL),
  versionName: version,
  /** The Android app looks for newer versions of itself on channel 0 only. */
  releaseChannel: Number(import.meta.env.VITE_RELEASE_CHANNEL || 0),
  /** At 0 the Android app sells nothing, as on iOS. */
  androidPurchases: Number(import.meta.env.VITE_ANDROID_PURCHASES || 100),
  siteOrigins: list(import.meta.env.VITE_SITE_ORIGINS || 'https://www.example.com').map(withoutSlash),
  /** Pictures and films from these hosts, and from the buckets of this store, can be asked for in any size. */
  mediaHosts: list(import.meta.env.VITE_MEDIA_HOSTS),
  mediaStoreDomain: import.meta.env.VITE_MEDIA_STORE_DOMAIN ?? '',
  /** Where the maker's sample pictures of template styles lie; without it they come from the service only. */
  mediaBaseUrl: withoutSlash(import.meta.env.VITE_MEDIA_BASE_URL),
  /** Who runs the app, as its settings and reports name them. */
  operatorName: import.meta.env.VITE_OPERATOR_NAME || 'Sovella',
  productEmail: import.meta.env.VITE_PRODUCT_EMAIL || 'hello@example.com',
  supportEmail: import.meta.env.VITE_SUPPORT_EMAIL || 'help@example.com',
} as const

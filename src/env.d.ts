/// <reference types="vite/client" />

interface ImportMetaEnv {
  readonly VITE_SERVICE_URL?: string
  readonly VITE_SITE_ORIGINS?: string
  readonly VITE_ANDROID_PURCHASES?: string
  readonly VITE_RELEASE_CHANNEL?: string
  readonly VITE_MEDIA_HOSTS?: string
  readonly VITE_MEDIA_STORE_DOMAIN?: string
  readonly VITE_MEDIA_BASE_URL?: string
  readonly VITE_OPERATOR_NAME?: string
  readonly VITE_PRODUCT_EMAIL?: string
  readonly VITE_SUPPORT_EMAIL?: string
}

/// <reference types="vite/client" />

interface ImportMetaEnv {
  readonly VITE_SERVICE_URL?: string
  readonly VITE_SITE_ORIGINS?: string
  readonly VITE_RELEASE_CHANNEL?: string
}
